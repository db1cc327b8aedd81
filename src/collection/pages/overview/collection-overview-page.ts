/*
 * Shows the list of binders and starts the syncs that keep it up to date. Text from the search bar
 * flows through the search's `term$` into the list, and the menu for all binders reads its binders
 * from there. Entering the page and becoming authenticated both ask for a sync through one method,
 * which waits for the auth service and uses a single timer. Menus are handed to the actions
 * service and navigation to the named outlets.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  add,
  book,
  listOutline,
  pieChart,
  searchOutline,
  share,
  shareSocial,
  swapVertical,
} from 'ionicons/icons';
import {
  EndOfResultsComponent,
  oncePerPress,
  PriceComponent,
  sortModeText,
} from '#cards/components';
import { BinderActionsService } from '#collection/actions';
import { type Binder, BINDER_SORT_MODES, CollectionService } from '#collection/core';
import { AuthService, PlatformService, UserQuery } from '#core';
import { ListsNoticeComponent, OverviewSearch } from '#decks/components';
import { NamedOutletService, PortalContentComponent } from '#navigation';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import { LoginButtonComponent, SignupWizardService } from '#shell/services';
import {
  ChoiceComponent,
  DebouncedClickDirective,
  ignoreCancel,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  NotificationBlockComponent,
  PromptsService,
  ScopedTimer,
  SearchBarComponent,
  TourStepDirective,
} from '#ui';
import { DomEvents } from '#util';
import { BINDER_ROUTES } from '../binder-routes';
import { BinderList } from './binder-list';
import { BinderListRowComponent } from './binder-list-row-component';

const SYNC_DELAY_MS = 300;
const PURGE_DELAY_MS = 5000;
const GLOBAL_SEARCH = ['tools', 'search'];

/** The user's binders, or for a visitor two samples. */
@Component({
  selector: 'app-collection-overview',
  imports: [
    BinderListRowComponent,
    ChoiceComponent,
    DebouncedClickDirective,
    EndOfResultsComponent,
    IonButton,
    IonIcon,
    ListsNoticeComponent,
    LoadingSpinnerComponent,
    LoginButtonComponent,
    MasterDetailComponent,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    NavHeaderComponent,
    NotificationBlockComponent,
    PortalContentComponent,
    PriceComponent,
    RouterLink,
    SearchBarComponent,
    ToolButtonsComponent,
    TourStepDirective,
  ],
  templateUrl: './collection-overview-page.html',
  styleUrl: './collection-overview-page.css',
})
export class CollectionOverviewPage extends MasterDetailPage {
  private readonly actions = inject(BinderActionsService);
  private readonly auth = inject(AuthService);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly signup = inject(SignupWizardService);
  private readonly isApple = inject(PlatformService).is('ios');
  private readonly searchbar = viewChild(SearchBarComponent);
  private readonly syncTimer = new ScopedTimer();

  protected readonly collection = inject(CollectionService);
  /**
   * The order of these fields matters: `searchbar` must exist before the search is built on it,
   * and the search before the list takes its `term$`.
   */
  protected readonly search = new OverviewSearch(this.searchbar);
  protected readonly list = new BinderList(this.search.term$);
  private readonly isAuthKnown = signal(false);
  protected readonly lastSync = this.collection.lastSync;
  /**
   * True until the auth service has answered, then only for a signed-in user whose sync is
   * running. With no user it turns false at once, even if `lastSync` says 'running'.
   */
  protected readonly loading = computed(
    () => !this.isAuthKnown() || (!!this.auth.user() && this.lastSync() === 'running'),
  );
  protected readonly signedIn = toSignal(this.auth.isAuthenticated$);
  protected readonly cached = toSignal(inject(UserQuery).selectImageCacheEnabled('binders'), {
    initialValue: false,
  });
  protected readonly isWide = mediaSignal('>sm');
  protected readonly sortModes = BINDER_SORT_MODES;
  protected readonly sortText = sortModeText;

  private readonly openBinderMenu = oncePerPress((binder: Binder) => {
    // The mere presence of `sn` lets the statistics page use the binder's name as its title, in
    // place of 'Stats & Analysis'.
    const viewStats = () =>
      this.outlets.navigate(BINDER_ROUTES.stats(binder.id), { queryParams: { sn: true } });
    void this.actions.showActionsMenu(binder, {
      buttons: [
        {
          text: 'Share',
          icon: this.isApple ? 'share' : 'share-social',
          handler: () => this.actions.showShareMenu(binder),
        },
        { text: 'View Stats', icon: 'pie-chart', handler: viewStats },
      ],
    });
  });

  constructor() {
    super();
    // Icons are registered under their dashed names, so `shareSocial` and `pieChart` are what the
    // menu finds as 'share-social' and 'pie-chart'. A name used in a menu needs its icon here.
    addIcons({ add, book, listOutline, pieChart, searchOutline, share, shareSocial, swapVertical });
    void this.auth.ready().then(() => this.isAuthKnown.set(true));
    // `takeUntilDestroyed` without an argument needs an injection context, so this must stay in
    // the constructor. A sync after signing in starts with no delay, unlike the one on entering
    // the page.
    this.auth.authenticated$.pipe(takeUntilDestroyed()).subscribe(() => void this.update(0));
    // Runs once for each page instance, five seconds after it is built, whether or not anybody is
    // signed in.
    new ScopedTimer().start(PURGE_DELAY_MS, () => void this.collection.purgeLRU());
  }

  /**
   * Ionic may keep a page alive and show it again without constructing it, so the sync on entry
   * belongs in this hook and not in the constructor.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    void this.update(SYNC_DELAY_MS);
  }

  protected async addBinder(): Promise<void> {
    if (this.auth.isAuthenticated()) return void (await this.outlets.navigate(BINDER_ROUTES.add));
    // `ignoreCancel` is the second argument of `then`, so it sees only a prompt that was rejected.
    // An error from `goToSignup` is not swallowed by it.
    await this.prompts
      .verifyProceed({
        header: 'Sign up or log in to manage your collection.',
        message: 'Your cards will automatically sync and back-up to the cloud.',
        proceedLabel: "Let's go!",
      })
      .then(() => this.signup.goToSignup(), ignoreCancel);
  }

  /**
   * Before the list has any binders to give, the menu opens for an empty array.
   */
  protected showActionsMenu(): void {
    void this.actions.showAggregateActionsMenu(this.list.binders() ?? []);
  }

  protected showBinderMenu(binder: Binder, event: Event): void {
    DomEvents.stopPropagation(event);
    // The stored binder is preferred, so the menu acts on its current state and not on the copy
    // that the row was drawn from. One that the store lacks is used as given.
    this.openBinderMenu(this.collection.query.getEntity(binder.id) ?? binder);
  }

  protected goToGlobalRecentSearch(): void {
    void this.outlets.navigate(GLOBAL_SEARCH, {
      outlet: 'tools',
      skipLocationChange: true,
      queryParams: { segment: 'recent' },
    });
  }

  /**
   * The check comes after the wait, because the auth state may not be settled before `ready`
   * resolves. For a visitor the method ends there, and no sync is started.
   */
  private async update(delay: number): Promise<void> {
    await this.auth.ready();
    if (!this.auth.isAuthenticated()) return;
    this.syncTimer.start(delay, () => void this.collection.syncBinders());
  }
}
