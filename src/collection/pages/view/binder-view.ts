/*
 * Builds and connects the parts behind the binder screen. The search controller comes first, the
 * results are drawn from it and the lock, and the entries build on all three; the rows found then
 * go back to the controller to be shown. What the route says about the binder is passed through
 * from one routed source, so the pieces agree on its id and on who may edit. Menu actions share
 * one path, which writes pending notes before it hands over the binder.
 */
import { computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { combineLatest, filter, map } from 'rxjs';
import { SearchPageController, type SearchPageOptions } from '#cards/components';
import { type CardLike, PriceService } from '#cards/core';
import { BinderActionsService } from '#collection/actions';
import { ActiveBinderService, type Binder, CollectionQuery, getBinderName } from '#collection/core';
import type { BackButtonEvent } from '#navigation';
import { RoutedBinder } from '../routed-binder';
import { BinderEntries } from './binder-entries';
import { BinderFilters } from './binder-filters';
import { BinderSearch } from './binder-search';
import { EditMode } from './edit-mode';
import { sortRows } from './sort-rows';

/** The state of the binder view, which all pieces of its screen share. Needs an injection context. */
export class BinderView {
  private readonly actions = inject(BinderActionsService);
  private readonly routed = inject(RoutedBinder);

  readonly active = inject(ActiveBinderService);
  readonly binder = this.routed.binder;
  readonly id = this.routed.id;
  readonly canEdit = this.routed.canEdit;
  /** A guided tour shows the lock on any binder. It opens only for those who may edit. */
  readonly isTouring = !!inject(ActivatedRoute).snapshot.queryParamMap.get('tour');
  readonly notFound = this.routed.notFound;
  readonly hasFailed = this.routed.hasFailed;
  /**
   * Stays undefined or null, like the binder itself, until there is one to name.
   */
  readonly name = computed(() => this.binder() && getBinderName(this.binder()));
  readonly numEntries = toSignal(this.active.numEntries$);
  readonly syncState = toSignal(this.active.syncState$);

  readonly mode = new EditMode();
  readonly filters = new BinderFilters();
  readonly search: SearchPageController;
  readonly results: BinderSearch;
  readonly entries: BinderEntries;
  readonly searchActive = computed((): boolean => !!this.results.editState()?.searchActive);

  /**
   * Emits once both the sort mode and the price function are known, in the order in which sortRows
   * takes them after the rows.
   */
  private readonly order$ = combineLatest([
    inject(CollectionQuery).selectSortByMode$,
    inject(PriceService).getPriceFn$,
  ]);

  constructor({ page, offsetOf }: Pick<SearchPageOptions, 'page' | 'offsetOf'>) {
    // The open callback reads this.entries only when an entry is opened. It can't be passed
    // directly, because the entries are built further down and need this controller themselves.
    this.search = new SearchPageController({
      page,
      offsetOf,
      listId: 'binder-cards',
      customFilters: this.filters.settings,
      keepsFiltersOnReset: true,
      entries: { label: 'Binder Entries', open: (entry) => this.entries.openDetails(entry) },
    });
    this.results = new BinderSearch(this.search, this.mode.editing$);
    this.entries = new BinderEntries(this.search, this.results, this.mode);
    this.results.visibleCards$.subscribe((rows) => this.search.showCards(rows));

    const navigation = inject(NavController);
    const requestedId = toSignal(this.routed.requestedId$);
    // Deletions of other binders are filtered out by comparing with the id the route asks for. The
    // null for the detail outlet closes a pane that may still show the deleted binder.
    this.actions
      .onPostDelete()
      .pipe(
        filter(({ id }) => id === requestedId()),
        takeUntilDestroyed(),
      )
      .subscribe(
        () =>
          void navigation.navigateBack([
            '/',
            { outlets: { primary: ['collection'], detail: null } },
          ]),
      );
  }

  /** Asks again for the binder that could not be loaded. */
  retry(): void {
    this.routed.retry();
  }

  /**
   * Without a search bar only the unlocking is left, and setEditing ignores it for those who may
   * not edit.
   */
  unlockAndSearch(): void {
    void this.search.searchbar()?.setFocus();
    this.mode.setEditing(true);
  }

  /** While there is a search, going back clears it instead of leaving the page. */
  handleBackClicked(event: BackButtonEvent): void {
    const bar = this.search.searchbar();
    // Text in the bar is enough even if the search isn't active yet. With neither, the event is
    // not cancelled, so going back takes its usual course.
    if (!this.searchActive() && !bar?.hasValue()) return;
    event.detail.cancel();
    void bar?.clear(null, { focus: 'restore' });
    this.search.updateFilterTerm('');
    this.search.enableFilters(false);
  }

  showBinderActions(): void {
    this.act((binder) => this.actions.showActionsMenu(binder));
  }

  showShareMenu(): void {
    // Gives a stream rather than a list, so the cards are sorted anew whenever the sort mode or
    // the prices change.
    const sortFn$ = (cards: CardLike[]) =>
      this.order$.pipe(map((order) => sortRows(cards, ...order)));
    this.act((binder) => this.actions.showShareMenu(binder, { sortFn$ }));
  }

  showImportBinder(): void {
    this.act((binder) => this.actions.importCards(binder));
  }

  showBulkPurchaseMenu(): void {
    this.act((binder) => this.actions.showBulkPurchaseMenu(binder));
  }

  showBinderBulkActions(): void {
    // The lock is read once, as the menu opens, while the cards in view are passed as a stream and
    // can still change.
    const options = { editing: this.mode.editing(), cardsInView$: this.results.cardsInView$ };
    this.act((binder) =>
      this.actions.showBulkOperationsMenu(binder, this.entries.selection(), options),
    );
  }

  /**
   * Notes are written before the binder is read, or the action could get one without the last
   * typed text. With no binder the action is skipped, though the notes are still written.
   */
  private act(action: (binder: Binder) => unknown): void {
    this.mode.writeNotes();
    const binder = this.binder();
    if (binder) action(binder);
  }
}
