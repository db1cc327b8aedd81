/*
 * Puts one binder on screen and ties its shared state to the life cycle of the page. The view
 * state is built while the fields are set up, and the shortcuts, menu and template read from it.
 * Entering and leaving flip one signal, which decides whether this page sets the active binder,
 * stores its filters and answers the back button. Two subscriptions act once each after the binder
 * has settled: one has its issues fixed, the other records it as recently viewed.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  signal,
  type Signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { close, cloudUpload, create, sync } from 'ionicons/icons';
import { combineLatest, debounceTime, filter, take } from 'rxjs';
import { CollectionService } from '#collection/core';
import { AuthService, RecentItemsService } from '#core';
import { BackButtonService, NamedOutletService, PortalContentComponent } from '#navigation';
import { ShortcutsComponent } from '#platform';
import { MasterDetailComponent, MasterDetailPage } from '#shell/frame';
import { NavMenuItemComponent } from '#shell/menu';
import { SignInExpiredComponent } from '#shell/services';
import { EmptyStateComponent, RequestFailedComponent, TitleCasePipe } from '#ui';
import { BINDER_ROUTES } from '../binder-routes';
import { ROUTED_BINDER_PROVIDERS } from '../routed-binder';
import { BinderCardsComponent } from './binder-cards-component';
import { BinderChoiceBarComponent } from './binder-choice-bar-component';
import { BinderConflictComponent } from './binder-conflict-component';
import { BinderHeaderComponent } from './binder-header-component';
import { BinderSearchBarComponent } from './binder-search-bar-component';
import { BinderSearchOptionsComponent } from './binder-search-options-component';
import { binderShortcuts } from './binder-shortcuts';
import { BinderTopBarComponent } from './binder-top-bar-component';
import { BinderView } from './binder-view';
import { EntryControlsComponent } from './entry-controls-component';
import { EntryDetailsComponent } from './entry-details-component';

const REPAIR_DELAY_MS = 100;
const RECENT_DELAY_MS = 1000;

/** One binder: its entries to look through and select, or the catalogue to add from while it is unlocked. */
@Component({
  selector: 'app-binder-view',
  imports: [
    BinderCardsComponent,
    BinderChoiceBarComponent,
    BinderConflictComponent,
    BinderHeaderComponent,
    BinderSearchBarComponent,
    BinderSearchOptionsComponent,
    BinderTopBarComponent,
    EmptyStateComponent,
    EntryControlsComponent,
    EntryDetailsComponent,
    MasterDetailComponent,
    NavMenuItemComponent,
    PortalContentComponent,
    RequestFailedComponent,
    ShortcutsComponent,
    SignInExpiredComponent,
    TitleCasePipe,
  ],
  providers: ROUTED_BINDER_PROVIDERS,
  templateUrl: './binder-view-page.html',
  styles: 'qv-notification-block { margin: var(--q-3); box-shadow: var(--q-edge) }',
})
export class BinderViewPage extends MasterDetailPage {
  private readonly collection = inject(CollectionService);
  private readonly cards: Signal<BinderCardsComponent | undefined> =
    viewChild(BinderCardsComponent);
  /** A page that was left stays alive, and must not take the keys or the active binder. */
  private readonly isShown = signal(true);

  protected readonly hasExpired = inject(AuthService).hasExpired;
  protected readonly outlets = inject(NamedOutletService);
  /**
   * Has to stand above the shortcuts, which read its mode, entries and search at once. The offset
   * callback looks up the card list only when called, so until that list is rendered it gives
   * undefined.
   */
  protected readonly view = new BinderView({
    page: this,
    offsetOf: (index) => this.cards()?.offsetOf(index),
  });
  protected readonly shortcuts = [
    ...binderShortcuts(this.view.mode, this.view.entries),
    ...this.view.search.shortcuts,
  ];
  /**
   * Null while there is no binder id, as the route can't be built without one.
   */
  protected readonly toolsRoute = computed(() => {
    const id = this.view.id();
    return id ? BINDER_ROUTES.tools(id) : null;
  });
  protected readonly menu = {
    sync: () => this.collection.syncBinders(),
    save: () => this.view.mode.save(),
    cancel: () => this.view.mode.editBinderCancel(),
    edit: () => this.view.mode.setEditing(true),
  };

  constructor() {
    super();
    addIcons({ close, cloudUpload, create, sync });
    // Runs again when the page is shown or hidden or the id changes; untracked keeps whatever the
    // calls inside read from becoming a further trigger. On leaving, the id counts as undefined:
    // the filters are told so, but the active binder is left for the next page to set.
    effect(() => {
      const id = this.isShown() ? this.view.id() : undefined;
      untracked(() => {
        this.view.filters.storeWith(id);
        // An id that the store does not hold makes the active binder null, so no id without an
        // entity becomes active.
        if (id) this.collection.store.setActive(this.collection.query.hasEntity(id) ? id : null);
      });
    });
    const back = inject(BackButtonService).registerBackHandler({
      handle: (event) => this.isShown() && this.view.handleBackClicked(event),
    });
    inject(DestroyRef).onDestroy(() => back.unsubscribe());
    this.repairOnce();
    this.rememberOnce();
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.isShown.set(true);
    this.view.search.enter();
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.isShown.set(false);
    // Typed notes may still be waiting for their pause to end, and leaving doesn't destroy the
    // page, so they are written here.
    this.view.mode.writeNotes();
  }

  /**
   * Waits until the binder has not changed for 100 ms, then asks whether it may be edited. As the
   * filter comes before take(1), a refused binder doesn't use up the single run and a later
   * emission gets its chance. Call it from the constructor, since takeUntilDestroyed without an
   * argument needs an injection context.
   */
  private repairOnce(): void {
    this.view.active.binder$
      .pipe(
        debounceTime(REPAIR_DELAY_MS),
        filter(() => this.view.canEdit()),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe((binder) => this.collection.fixIssues(binder));
  }

  /**
   * Nothing is recorded until both streams have emitted and then kept quiet for a second: a binder
   * at 0 ms and its card at 300 ms are recorded at 1300 ms. Needs the constructor's injection
   * context too.
   */
  private rememberOnce(): void {
    const recent = inject(RecentItemsService);
    const { binder$, populatedFeaturedCard$ } = this.view.active;
    combineLatest([binder$, populatedFeaturedCard$])
      .pipe(
        debounceTime(RECENT_DELAY_MS),
        filter(() => !this.view.notFound() && !this.view.isTouring),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(([binder, featuredCard]) =>
        recent.addRecentlyViewedBinder({ ...binder, featuredCard }),
      );
  }
}
