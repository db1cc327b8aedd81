/*
 * Gives pages one place to read catalogue data and to change filters and display settings.
 * Reference data runs from the client through the cache into shared streams, while filter state is
 * read through the query object and written through the store. Custom filters and visibility
 * wishes live in this object and last as long as their registrations. The fields are initialised
 * in order: the injected ones come first because the streams below use them at once, and the later
 * streams build on the earlier ones. Signing out resets the store.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  defer,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  switchMap,
  type Unsubscribable,
} from 'rxjs';
import { AuthService } from '#core';
import { transaction } from '#platform';
import { equal, type Nil, shareDistinct } from '#util';
import { CardPopulater } from '../database';
import type { AllowedValues, SearchFilters, SearchOptions } from '../query';
import {
  QuickSearch,
  type QuickSearchConfig,
  type QuickSearchOptions,
  type QuickSearchResult,
} from '../quick-search';
import type { Card, CardSet } from '../records';
import { CardSearchClient, type CardSetDictionary, type QuickSearchValue } from '../search';
import { type CardSortMode, getSortConfiguration } from '../sorting/card-sort-mode';
import { CardsCache, type CardsCacheOptions } from './cards-cache';
import { CardsQuery, type FilterStorageProvider } from './cards-query';
import type {
  CollectionSearchInMode,
  CollectionSearchMode,
  GamesMode,
  SearchFiltersScope,
} from './cards-state';
import { CardsStore } from './cards-store';
import {
  anyEnabled,
  anyTrue,
  type CustomSearchFilter,
  CustomSearchFilters,
  type FilterSection,
} from './custom-search-filters';
import { globalFiltersOf, mergeFilters, scopedFiltersOf } from './filter-maps';
import { normalizeAllowedValues, type NormalizedAllowedValues } from './normalize-allowed-values';
import {
  type PriceMotionData,
  type PriceMotionOptions,
  type PriceMotionView,
  toPriceMotionData,
} from './price-motion';
import { Registrations } from './registrations';

/**
 * Lifetimes of cache entries, in seconds.
 */
const HOUR = 3600;
const DAY = 86_400;

/** Which controls of the search options are shown. */
export type FilterVisibility = Record<'exact' | 'sort' | 'unique', boolean>;

/** A deck or a binder. */
export interface WithFeaturedCard {
  featuredCard?: { id?: string | Nil } | Nil;
}

/** The catalogue as the pages see it: its reference data, search filters and display settings. */
@Service()
export class CardsService {
  private readonly client = inject(CardSearchClient);
  private readonly cache = inject(CardsCache);
  private readonly store = inject(CardsStore);
  private readonly query = inject(CardsQuery);
  private readonly populater = inject(CardPopulater);
  private readonly quickSearch = inject(QuickSearch);

  /**
   * These two hold streams and callbacks of open pages, so they stay out of the store, and reset()
   * leaves them registered.
   */
  private readonly customFilters = new CustomSearchFilters();
  private readonly visibilityWishes = new Registrations<Partial<FilterVisibility>>();

  /**
   * An answer without a document becomes an empty object, since normalizeAllowedValues() reads
   * fields from it and would throw on null.
   */
  readonly allowedValues$: Observable<AllowedValues> = this.cached('card_allowed_values', DAY, () =>
    this.client.getAllowedValues().pipe(map(({ doc }) => doc ?? {})),
  );
  readonly filtersAllowed$ = this.allowedValues$;

  /**
   * Calls a method during initialisation, which works because the cache is already injected and
   * the request itself waits for a subscriber.
   */
  readonly quickSearchValues$ = this.loadQuickSearchValues();

  readonly cardSets$ = this.cached('card_sets_cache', 3 * DAY, () =>
    this.client.getSets().pipe(map(({ docs }) => docs)),
  );

  /**
   * The dictionary is requested by the codes of the sets, so a load may first load the sets. A
   * failure there fails the dictionary too.
   */
  readonly cardSetDictionary$ = this.cached('card_set_dictionary', 3 * DAY, () =>
    this.cardSets$.pipe(
      switchMap((sets) => this.client.getSetDictionary(sets.map(({ code }) => code))),
    ),
  );

  /** Filters can be read without the allowed values, and offline they have to be. */
  private readonly allowedIfKnown$ = this.filtersAllowed$.pipe(catchError(() => of(undefined)));
  /**
   * After a failed load the outer stream ends with undefined, but the inner selection stays
   * subscribed and keeps reporting.
   */
  readonly searchFiltersActive$ = this.allowedIfKnown$.pipe(
    switchMap((allowed) => this.query.selectSearchFiltersActive$(allowed)),
    shareDistinct(),
  );
  readonly customFiltersActive$ = this.customFilters.selectActive().pipe(shareDistinct());
  readonly filtersActive$ = anyTrue([this.searchFiltersActive$, this.customFiltersActive$]).pipe(
    shareDistinct(),
  );

  readonly getSortConfiguration = getSortConfiguration;

  constructor() {
    // takeUntilDestroyed() without an argument needs an injection context, so this has to stay in
    // the constructor.
    inject(AuthService)
      .deauthenticated$.pipe(takeUntilDestroyed())
      .subscribe(() => this.reset());
  }

  loadAllowedValues(): Observable<NormalizedAllowedValues> {
    // Normalising builds new objects each time, so repeats can only be recognised by a deep
    // comparison.
    return this.allowedValues$.pipe(map(normalizeAllowedValues), shareDistinct(equal));
  }

  loadCardSets(): Observable<CardSet[]> {
    return this.cardSets$;
  }

  loadCardSetDictionary(): Observable<CardSetDictionary> {
    return this.cardSetDictionary$;
  }

  loadQuickSearchValues(): Observable<QuickSearchValue[]> {
    return this.cached('card_quick_search_values', DAY, () =>
      this.client.getQuickSearchValues().pipe(map(({ docs }) => docs)),
    );
  }

  loadRecentlyAddedCards(): Observable<Card[]> {
    // Reversing works in place, so it is done on a copy: [a, b, c] is cached as [c, b, a] and the
    // response keeps its order.
    return this.cached('recently_added_cards', 3 * HOUR, () =>
      this.client.getRecentlyAddedCards(1).pipe(map(({ docs }) => [...docs].reverse())),
    );
  }

  loadPriceMotion(options?: CardsCacheOptions): Observable<PriceMotionData> {
    // A missing document still gives usable data: no categories, empty option lists and the
    // current time as its date.
    const movers$ = this.client
      .getMoversAndShakers()
      .pipe(map(({ doc }) => toPriceMotionData(doc)));
    return this.cache.loadMovers$(movers$, options).pipe(shareDistinct());
  }

  getPriceMotionOptions(data: PriceMotionData): Observable<PriceMotionOptions> {
    // The options were already worked out with the data, so this emits once and completes.
    return of(data.options);
  }

  loadFeaturedCards(lists: Observable<readonly WithFeaturedCard[] | Nil>): Observable<Card[]> {
    // Lists without a featured card drop out, because flatMap() flattens the empty array to
    // nothing. Sorting makes the comparison ignore order: decks giving ["b", "a"] after ["a", "b"]
    // load nothing again. A new set of ids abandons a load still under way, and a null list
    // populates no ids.
    return lists.pipe(
      // Only the ids are compared: a deep look at every deck on each edit would cost far more.
      map((list) => (list ?? []).flatMap(({ featuredCard }) => featuredCard?.id || []).sort()),
      distinctUntilChanged<string[]>(equal),
      switchMap((ids) => this.populater.populate(ids)),
    );
  }

  /** Matches the terms in a worker, which lives as long as the subscription. */
  getQuickSearchWorker<Value extends QuickSearchValue = QuickSearchValue>(
    terms: Observable<string | Nil>,
    options: Observable<QuickSearchOptions<Value>> = of({}),
    config?: QuickSearchConfig,
  ): Observable<QuickSearchResult<Value>[]> {
    return this.quickSearch.inWorker(terms, options, this.namesAs<Value>(), config);
  }

  /** Matches one term on the page's own thread, which suits small populations. */
  getQuickSearchResults<Value extends QuickSearchValue = QuickSearchValue>(
    term: string | Nil,
    options: QuickSearchOptions<Value> = {},
  ): Observable<QuickSearchResult<Value>[]> {
    return this.quickSearch.inPage(term, options, this.namesAs<Value>());
  }

  getParsedSearchFilters$(): Observable<SearchOptions> {
    return this.allowedIfKnown$.pipe(
      switchMap((allowed) => this.query.selectSearchFiltersParsed$(allowed)),
    );
  }

  getActiveFilterGroups$(): Record<`${FilterSection}$`, Observable<boolean>> {
    // A section is active through either kind of filter. A custom filter registered without a
    // section counts in neither group here, though it does count in customFiltersActive$.
    const isActive = (section: FilterSection) =>
      anyTrue([
        this.query.selectSearchFiltersActiveGroup$(section),
        this.customFilters.selectActive(section),
      ]);
    return { advanced$: isActive('advanced'), general$: isActive('general') };
  }

  areFiltersActive$(): Observable<boolean> {
    return this.filtersActive$;
  }

  areCustomFiltersActive$(): Observable<boolean> {
    return this.customFiltersActive$;
  }

  /** Asks about the given custom filters, or without any about the search filters. */
  areSearchFiltersActive$(
    custom?: CustomSearchFilter | readonly CustomSearchFilter[],
  ): Observable<boolean> {
    // An empty array is truthy, so it answers false and doesn't fall back to the search filters. A
    // custom filter without an "enabled" stream adds nothing to the answer.
    return custom ? anyEnabled([custom].flat()) : this.searchFiltersActive$;
  }

  registerSearchFilter(filter: CustomSearchFilter): Unsubscribable {
    // The caller must unsubscribe when its page closes; until then the filter keeps counting as
    // active and being reset.
    return this.customFilters.register(filter);
  }

  registerFilterVisibility(key: keyof FilterVisibility, shown: boolean): Unsubscribable {
    return this.visibilityWishes.add({ [key]: shown });
  }

  /** The filter visibility that was registered last among the pages that are still open. */
  getFilterVisibility$(): Observable<FilterVisibility> {
    // Later wishes overwrite earlier ones key by key. After { sort: false } and then { sort: true
    // } the sort control shows; once the second is unsubscribed, it hides again. Keys without a
    // wish stay true.
    return this.visibilityWishes.all$.pipe(
      map((wishes) => Object.assign({ exact: true, sort: true, unique: true }, ...wishes)),
    );
  }

  /** Changes the filters of the current scope. A null entry removes its filter. */
  updateSearchFilters(changes: SearchFilters): void {
    // Read once, so that both writes below go by the same scope.
    const provider = this.scopedStorage();
    transaction(() => {
      // With a provider the changes are split: of { name, cmc }, "cmc" goes to the provider and
      // "name" to the store. Without one the provider isn't touched and the store takes both.
      provider?.set(mergeFilters(provider.get(), scopedFiltersOf(changes)));
      this.store.updateSearchFilters(provider ? globalFiltersOf(changes) : changes);
    });
  }

  resetSearchFilters(): void {
    transaction(() => {
      // In the entity scope the store's filters are emptied as well as the provider's, since the
      // store still holds the global ones.
      this.scopedStorage()?.set({});
      this.store.resetSearchFilters();
      this.customFilters.reset();
    });
  }

  async toggleSearchFiltersScope(): Promise<SearchFiltersScope> {
    // Only the place where filters are kept changes; none are copied between the store and the
    // provider.
    const scope = this.query.getSearchFilterScope() === 'global' ? 'entity' : 'global';
    this.updateSearchFiltersScope(scope);
    return scope;
  }

  updateSearchFiltersScope(scope: SearchFiltersScope): void {
    this.store.updateSearchFiltersScope(scope);
  }

  updateMotionView(view: Partial<PriceMotionView>): void {
    // The store expects a whole view, so the partial one is laid over the current one: changing
    // only the metric keeps category, period and point.
    this.store.updateMotion({ view: { ...this.store.getValue().motion.view, ...view } });
  }

  updateDisplayMode(displayMode: string): void {
    // This and the setters below each patch a single field and leave the other settings alone.
    this.store.updateUI({ displayMode });
  }

  updateGamesMode(gamesMode: GamesMode): void {
    this.store.updateUI({ gamesMode });
  }

  updateGroupByMode(groupByMode: string): void {
    this.store.updateUI({ groupByMode });
  }

  updateSortByMode(sortByMode: CardSortMode): void {
    this.store.updateUI({ sortByMode });
  }

  updateFilterTerm(filterTerm: string): void {
    this.store.updateUI({ filterTerm });
  }

  updateCollectionSearchMode(collectionSearchMode: CollectionSearchMode): void {
    this.store.updateUI({ collectionSearchMode });
  }

  updateCollectionSearchInMode(collectionSearchInMode: CollectionSearchInMode): void {
    this.store.updateUI({ collectionSearchInMode });
  }

  removeContentWarnings(removeContentWarnings: boolean): void {
    this.store.updateUI({ removeContentWarnings });
  }

  reset(): void {
    // Touches the store alone: filters held by a storage provider and the registrations of open
    // pages remain.
    this.store.reset();
  }

  /** Loads on the first subscription, and again on the next one after a failure. */
  private cached<T>(key: string, ttl: number, request: () => Observable<T>): Observable<T> {
    // defer() builds the request at subscription, so a stream can be declared without calling the
    // client. The key names the cache entry, so different kinds of data need different keys.
    return this.cache.load$(key, defer(request), { ttl }).pipe(shareDistinct());
  }

  /** A caller who names a richer type of value also brings the population. */
  private namesAs<Value extends QuickSearchValue>(): Observable<Value[]> {
    // The cast checks nothing at run time; these are always the plain catalogue values.
    return this.quickSearchValues$ as Observable<Value[]>;
  }

  private scopedStorage(): FilterStorageProvider | null {
    // Null means that the store takes all filters. That is so in the global scope, and in the
    // entity scope while no provider is set.
    const isGlobal = this.query.getSearchFilterScope() === 'global';
    return isGlobal ? null : this.query.getFilterStorageProvider();
  }
}
