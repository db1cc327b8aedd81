/*
 * Runs the binder view's search as a chain of streams. Term, filters and settings settle into one
 * edit state, which together with the entries held at that moment becomes a query. The query feeds
 * both the paged requests to the back end and the building of rows, and the rows are sorted last.
 * Changes of printing are logged beside the chain, so that an edited row stays in the results
 * until a different search is sent. The streams depend on each other, so the order of assignments
 * in the constructor matters.
 */
import { computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  asyncScheduler,
  auditTime,
  BehaviorSubject,
  combineLatest,
  concat,
  debounceTime,
  defer,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
  of,
  switchMap,
  take,
  tap,
  throttleTime,
  timer,
} from 'rxjs';
import { type CardSearch, PagedSearch, type SearchPageController } from '#cards/components';
import {
  type CardIndex,
  type CardLike,
  CardSearchClient,
  CardsService,
  getSortConfiguration,
  indexify,
  PriceService,
} from '#cards/core';
import {
  ActiveBinderService,
  BINDER_TYPE_KEYS,
  type CardVersionChange,
  CollectionIndexAnalyzer,
  CollectionQuery,
  DeckIndexAnalyzer,
  mergeIndexResult,
  type PopulatedBinderEntry,
  type SelectionEntry,
} from '#collection/core';
import { equal, shareDistinct } from '#util';
import type { BinderEditState } from './binder-edit-state';
import {
  type BinderSearchQuery,
  binderSearchQuery,
  heldResultsOptions,
  heldRows,
  isNameSearch,
  shownRows,
} from './binder-search-rules';
import { RowSorter } from './row-sorter';

/**
 * Serves twice: as the wait for inputs that change together, and as the margin by which rows wait
 * longer than requests.
 */
const SETTLING_MS = 10;
/**
 * Rows of a back end search wait for this plus SETTLING_MS, 60 ms in all, so that the request has
 * gone out before the pages are read.
 */
const REQUEST_DELAY_MS = 50;
/** An edit shows in its own row at once. Sorting the list again waits until that is drawn. */
const AFTER_EDIT_MS = 50;
const EDIT_BURST_MS = 500;

/** Turns the binder view's term, filters and edit mode into its rows. Needs an injection context. */
export class BinderSearch {
  private readonly active = inject(ActiveBinderService);
  private readonly binders = inject(CollectionIndexAnalyzer);
  private readonly decks = inject(DeckIndexAnalyzer);
  private readonly client = inject(CardSearchClient);
  private readonly prices = inject(PriceService);
  private readonly settings = inject(CollectionQuery);
  /** Each entry's changes of printing during this search, which keep its row among the results. */
  private readonly versionChanges$ = new BehaviorSubject<
    Record<string, readonly CardVersionChange[]>
  >({});
  private readonly query$: Observable<BinderSearchQuery>;

  readonly pages;
  readonly editState;
  readonly visibleCards$: Observable<readonly PopulatedBinderEntry[]>;
  /** Undefined until the binder's cards have arrived. */
  readonly visibleCards;
  /** The term is matched on the device, so it may be matched at every key. */
  readonly isLocal = computed(() => {
    // Evaluated when first read, by which time the constructor has set editState. Before the first
    // state arrives the answer is false.
    const state = this.editState();
    return !!state && !state.editing && isNameSearch(state);
  });

  /**
   * query$ must be assigned before requests() is called, since that reads it at once. The rows
   * read pages only later, on subscription, but need it set by then.
   */
  constructor(controller: SearchPageController, editing$: Observable<boolean>) {
    const editState$ = this.statesOf(controller, editing$);
    this.editState = toSignal(editState$);
    this.query$ = editState$.pipe(
      // Read once for each search: adding a copy must not take its row out of the results.
      switchMap((state) =>
        combineLatest([this.active.cards$, this.collected$(state)]).pipe(
          take(1),
          map(([own, collected]) => binderSearchQuery(state, own, collected)),
        ),
      ),
      shareDistinct(),
    );
    this.pages = new PagedSearch(this.requests(), controller.retries$);
    // Kept apart from the rows, so that a new order or new prices sort the rows at hand without
    // building them again.
    const sorter$ = combineLatest([this.settings.selectSortByMode$, this.prices.getPriceFn$]).pipe(
      map((order) => new RowSorter<PopulatedBinderEntry>(...order)),
    );
    this.visibleCards$ = combineLatest([
      this.query$.pipe(switchMap((query) => this.rowsOf(query))),
      sorter$,
    ]).pipe(
      map(([rows, sorter]) => sorter.sort(rows)),
      takeUntilDestroyed(),
      shareDistinct(),
    );
    this.visibleCards = toSignal(this.visibleCards$);
  }

  /** The held entries that the search shows, over all its pages. Fails if the search does. */
  readonly cardsInView$: Observable<CardIndex<SelectionEntry>> = defer(async () => {
    // This initializer runs before the constructor body has set query$. Because of defer, the
    // field is read on subscription, and each subscriber gets a fresh answer.
    const [query, own] = await firstValueFrom(
      combineLatest([this.query$, this.active.currentCards$]),
    );
    // Without options the device answers by name, and heldRows then ignores the empty results.
    // Otherwise the ids of all matches are needed, not just those of the pages loaded so far.
    const results = query.opts
      ? await firstValueFrom(
          this.client.requireAllCards({
            ...heldResultsOptions(query, own),
            select: ['id'],
            force: true,
          }),
        )
      : [];
    const rows = heldRows(query, own, results);
    return indexify(
      rows.map(({ id, oracle_id, refId, quantity }) => ({ id, oracle_id, refId, quantity })),
    );
  });

  /**
   * Appends to copies of the log and of the entry's list, so the former value stays untouched. An
   * entry moved from a to a2 and then a3 has two changes under one key as long as its refId stays
   * the same, and the last one names the present printing.
   */
  logVersionChange(current: PopulatedBinderEntry, next: PopulatedBinderEntry): void {
    const log = this.versionChanges$.value;
    const key = current.refId ?? current.id;
    this.versionChanges$.next({ ...log, [key]: [...(log[key] ?? []), { current, next }] });
  }

  private statesOf(
    controller: SearchPageController,
    editing$: Observable<boolean>,
  ): Observable<BinderEditState> {
    const catalogue = inject(CardsService);
    const { settings } = this;
    // With the filters switched off, fixed values stand in at once, so that combineLatest need not
    // wait for the catalogue.
    const filters$ = controller.filtersEnabled$.pipe(
      switchMap((enabled) =>
        combineLatest({
          enabled: of(enabled),
          // A binder opens without waiting for the filters' allowed values, and so offline too.
          filters: enabled ? catalogue.getParsedSearchFilters$() : of({}),
          filtersActive: enabled ? controller.filtersActive$ : of(false),
        }),
      ),
    );
    // Emits once every member has a value. Only the binder's id counts, so other changes to the
    // binder do not restart the wait below.
    const plain$ = combineLatest({
      binderId: this.active.binder$.pipe(
        map(({ id }) => id),
        distinctUntilChanged(),
      ),
      editing: editing$,
      filterTerm: controller.term$,
      finishFilterInSearchResults: settings.selectFinishFilterInSearchResults$,
      collectionSearchMode: settings.selectCollectionSearchMode$,
      collectionSearchInMode: settings.selectCollectionSearchInMode$,
    });
    // Inputs that change within 10 ms of each other give one state, and a state equal to the last
    // is dropped. Switching the filters off clears the finish predicate and the quantity filter
    // here, so later steps need not check for it. Without a term or active filters, searchActive
    // is false and the whole binder shows.
    return combineLatest([
      plain$,
      filters$,
      settings.selectFinishFilter$,
      settings.selectQuantityFilterState$,
    ]).pipe(
      debounceTime(SETTLING_MS),
      map(([plain, { enabled, filters, filtersActive }, finish, quantity]) => ({
        ...plain,
        filters,
        finishFilter: enabled && finish.name !== 'any' ? finish.predicate : undefined,
        filterQuantity: { ...quantity, active: enabled && quantity.active },
        searchActive: !!plain.filterTerm || filtersActive,
      })),
      shareDistinct<BinderEditState>(equal),
    );
  }

  /** The entries among which "Search my cards" looks. */
  private collected$(state: BinderEditState): Observable<readonly CardLike[]> {
    const { binderId, collectionSearchMode: mode, collectionSearchInMode: place } = state;
    // The empty list comes at once, since the query is built only when both its sources have
    // emitted.
    if (!state.editing || !state.searchActive || mode === 'disabled') return of([]);
    // The index left out is replaced by null, as combineLatest needs a value from both. Mode
    // "none" gathers all types too, because the query then excludes what was found. Of the places,
    // "current" keeps entries of this binder, "any" keeps all, and the rest keep those from
    // elsewhere.
    return combineLatest([
      place === 'decks' ? of(null) : this.binders.findAllCollected$('all'),
      place === 'decks' || place === 'any' ? this.decks.findAllCollected$('all') : of(null),
    ]).pipe(
      map((results) => mergeIndexResult(...results)),
      map((result) =>
        BINDER_TYPE_KEYS.filter((type) => mode === 'any' || mode === 'none' || mode === type)
          .flatMap((type) => result[type])
          .filter(
            (entry) => place === 'any' || (entry.binderId === binderId) === (place === 'current'),
          ),
      ),
    );
  }

  /**
   * Emits null when the device can answer. The sort is part of the request, so a new order asks
   * the back end again. A request that differs from the last clears the log of printing changes,
   * which belonged to the former search. An empty log is left alone, as setting it would build the
   * rows again for nothing.
   */
  private requests(): Observable<CardSearch | null> {
    return combineLatest([
      this.query$,
      this.settings.selectSortByMode$,
      this.prices.getPriceSortPropertiesFn$,
    ]).pipe(
      debounceTime(REQUEST_DELAY_MS),
      map(([{ state, opts }, mode, getPriceSortPropertiesFn]) => {
        const sort = getSortConfiguration(mode, { prices: { getPriceSortPropertiesFn } });
        const queryParserOpts = { optionsOverrideTerms: true };
        return opts && { term: state.filterTerm, options: { ...opts, sort, queryParserOpts } };
      }),
      distinctUntilChanged<CardSearch | null>(equal),
      tap(() => Object.keys(this.versionChanges$.value).length && this.versionChanges$.next({})),
    );
  }

  private rowsOf(query: BinderSearchQuery): Observable<readonly PopulatedBinderEntry[]> {
    const own$ = this.active.populatedCards$;
    if (!query.state.searchActive) {
      // Edits at 0, 100 and 200 ms pass the first step at 50, 150 and 250 ms. The second lets the
      // one at 50 through and then the latest at 550, so a burst costs two sorts instead of three.
      const edited$ = own$.pipe(
        auditTime(AFTER_EDIT_MS),
        throttleTime(EDIT_BURST_MS, asyncScheduler, { leading: true, trailing: true }),
      );
      // The first list shows without delay. Should the same list arrive again through the slower
      // path, it is dropped.
      return concat(own$.pipe(take(1)), edited$).pipe(distinctUntilChanged());
    }
    // The results at hand are still those of the former query, until this one is sent.
    const results$ = query.opts
      ? timer(REQUEST_DELAY_MS + SETTLING_MS).pipe(switchMap(() => this.pages.cards$))
      : of([]);
    // New results, a logged change or an edited entry each build the rows anew, and switchMap
    // discards a build still under way. The entries are read live, while the query keeps the ids
    // it was made with.
    return combineLatest([results$, this.versionChanges$]).pipe(
      switchMap(([results, changes]) =>
        this.active.currentCards$.pipe(switchMap((own) => shownRows(query, own, results, changes))),
      ),
    );
  }
}
