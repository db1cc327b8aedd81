/*
 * Gives read access to the catalogue's state: display settings, the search filters that apply now,
 * and whether any of them are active. The filters come from the store or, in entity scope, from a
 * provider that an open page has registered, with the store's global filters laid on top. The
 * questions about active filters all build on that one stream or on the same parser. Fields are
 * initialised from top to bottom and use one another at once, so a stream must stand below those
 * it is built from.
 */
import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  distinctUntilChanged,
  map,
  type Observable,
  switchMap,
  type Unsubscribable,
} from 'rxjs';
import { Query } from '#platform';
import { allowedOrDefault, type Nil } from '#util';
import {
  type AllowedValues,
  QueryParser,
  type SearchFilter,
  type SearchFilters,
  type SearchOptions,
} from '../query';
import { CARD_SORT_MODES } from '../sorting/card-sort-mode';
import {
  CARDS_INITIAL_STATE,
  type CardsState,
  type CardsUI,
  COLLECTION_SEARCH_IN_MODES,
  COLLECTION_SEARCH_MODES,
  GAMES_MODES,
  type SearchFiltersScope,
} from './cards-state';
import { CardsStore } from './cards-store';
import { globalFiltersOf, holdsCondition } from './filter-maps';

/** Lets an open deck or binder keep search filters of its own. */
export interface FilterStorageProvider {
  /** Names the scope: "This Deck". */
  label: string;
  /**
   * May give nothing, which readers treat as no filters.
   */
  get(): SearchFilters | Nil;
  select(): Observable<SearchFilters | Nil>;
  /**
   * Gets the complete filters, not just the changed ones, so an implementation can replace what it
   * holds.
   */
  set(filters: SearchFilters): void;
}

@Service()
export class CardsQuery extends Query<CardsState> {
  /**
   * Has to stay the first field, because the streams below pipe from it while the instance is
   * being built.
   */
  private readonly provider = new BehaviorSubject<FilterStorageProvider | null>(null);

  readonly parser = new QueryParser();

  readonly filterStorageProvider$ = this.provider.asObservable();
  /**
   * Stays silent when one provider directly replaces another, as the answer is still true.
   */
  readonly isFilterStorageProviderRegistered$ = this.provider.pipe(
    map(Boolean),
    distinctUntilChanged(),
  );

  readonly selectDisplayMode$ = this.selectUI('displayMode');
  readonly selectGamesMode$ = this.selectUI('gamesMode', GAMES_MODES);
  readonly selectGroupByMode$ = this.selectUI('groupByMode');
  readonly selectSortByMode$ = this.selectUI('sortByMode', CARD_SORT_MODES);
  readonly selectFilterTerm$ = this.selectUI('filterTerm');
  readonly selectRemoveContentWarnings$ = this.selectUI('removeContentWarnings');
  readonly selectCollectionSearchMode$ = this.selectUI(
    'collectionSearchMode',
    COLLECTION_SEARCH_MODES,
  );
  readonly selectCollectionSearchInMode$ = this.selectUI(
    'collectionSearchInMode',
    COLLECTION_SEARCH_IN_MODES,
  );

  readonly selectMotionView$ = this.select(({ motion }) => motion.view).pipe(
    allowedOrDefault({ default: CARDS_INITIAL_STATE.motion.view }),
  );

  readonly selectSearchFiltersScope$ = this.select(({ search }) => search.filtersScope).pipe(
    allowedOrDefault<SearchFiltersScope>({ default: 'global' }),
  );

  /** The filters that apply now: the global ones, or those of the open deck or binder. */
  readonly selectSearchFiltersCurrent$: Observable<SearchFilters> = combineLatest([
    this.selectSearchFiltersScope$,
    this.provider,
  ]).pipe(
    switchMap(([scope, provider]) => {
      // Entity scope without a provider falls back to the store, so the filters still work when no
      // deck or binder is open.
      const stored$ = this.select(({ search }) => search.filtersActive);
      if (scope === 'global' || !provider) return stored$;
      // The global filters are spread last and so win over a filter of the same name from the
      // provider. Nothing is emitted until `select()` has given a first value, so a provider
      // should emit on subscription.
      return combineLatest([provider.select(), stored$]).pipe(
        map(([own, stored]) => ({ ...own, ...globalFiltersOf(stored ?? {}) })),
      );
    }),
    allowedOrDefault<SearchFilters>({ default: {} }),
  );

  /** Whether any filter is set that is more than a setting of the search. */
  readonly selectSearchFiltersActiveStrict$ = this.fromFilters((filters) =>
    Object.values(filters).some((filter) => !!filter && filter.group !== 'settings'),
  );

  /**
   * The field initialisers run right after `super` returns, which is why they can already call
   * `select`.
   */
  constructor() {
    super(inject(CardsStore));
  }

  selectSearchFiltersParsed$(allowed?: AllowedValues | Nil): Observable<SearchOptions> {
    return this.fromFilters((filters) => this.parser.parseFilters(filters, allowed));
  }

  selectSearchFiltersActive$(allowed?: AllowedValues | Nil): Observable<boolean> {
    // Asks the parsed result, so a filter that parses to no condition doesn't count. The strict
    // variant looks at the raw filters instead, and there a filter without a group counts as well.
    return this.fromFilters((filters) =>
      holdsCondition(this.parser.parseFilters(filters, allowed)),
    );
  }

  selectSearchFiltersActiveGroup$(group: SearchFilter['group']): Observable<boolean> {
    // Rebuilds an object from the matching entries, since the parser takes filters by name.
    // Cleared filters are null, hence the `?.`.
    return this.fromFilters((filters) => {
      const members = Object.entries(filters).filter(([, filter]) => filter?.group === group);
      return this.areFiltersActive(Object.fromEntries(members));
    });
  }

  areFiltersActive(filters: SearchFilters | Nil): boolean {
    return holdsCondition(this.parser.parseFilters(filters));
  }

  getSearchFilterScope(): SearchFiltersScope {
    return this.getValue().search.filtersScope ?? 'global';
  }

  getFilterStorageProvider(): FilterStorageProvider | null {
    return this.provider.value;
  }

  isFilterStorageProviderRegistered(): boolean {
    return !!this.provider.value;
  }

  /** Takes the place of the one before, whose handle then no longer does anything. */
  registerFilterStorageProvider(provider: FilterStorageProvider): Unsubscribable {
    this.provider.next(provider);
    return {
      unsubscribe: () => {
        // A new page may register before the old one has left. Without this check the late
        // `unsubscribe` of the old page would remove its successor. The comparison is by identity,
        // so an object registered twice is removed by either handle.
        if (this.provider.value === provider) this.provider.next(null);
      },
    };
  }

  /**
   * The fallback is the initial state of the same key, so defaults are kept in one place. Given a
   * list, a value outside it is replaced too: the sort mode 'date: added' comes out as 'name'.
   */
  private selectUI<Key extends keyof CardsUI>(
    key: Key,
    allowed?: readonly CardsUI[Key][],
  ): Observable<CardsUI[Key]> {
    return this.select(({ ui }) => ui[key]).pipe(
      allowedOrDefault({ allowed, default: CARDS_INITIAL_STATE.ui[key] }),
    );
  }

  /**
   * Reads `selectSearchFiltersCurrent$` at the time of the call, so a field that uses this helper
   * must be declared after that stream.
   */
  private fromFilters<T>(project: (filters: SearchFilters) => T): Observable<T> {
    return this.selectSearchFiltersCurrent$.pipe(map(project), allowedOrDefault<T>());
  }
}
