/*
 * Turns the stored collection state into streams for display and puts defaults in place of missing
 * settings. Plain settings go through one helper, and the finish filter is looked up in its
 * tables. All streams of the quantity filter share one normalising function, so the single fields
 * and the combined state follow the same rules. The binder streams build on lists inherited from
 * the base class.
 */
import { inject, Service } from '@angular/core';
import { asapScheduler, debounceTime, map, type Observable } from 'rxjs';
import { COLLECTION_SEARCH_IN_MODES, COLLECTION_SEARCH_MODES } from '#cards/core';
import { ACCESS_ACTIONS } from '#core';
import { StoredListsQuery } from '#decks/core';
import { allowedOrDefault, equal, type Nil, shareDistinct } from '#util';
import {
  type Binder,
  BINDER_SORT_MODES,
  FINISH_FILTER_OPERATORS,
  FINISH_FILTERS,
  QUANTITY_FILTER_CUSTOM,
  QUANTITY_FILTER_NONE,
  QUANTITY_FILTER_OPERATORS,
  QUANTITY_FILTERS,
  type QuantityFilterState,
} from '../records';
import { getAllOracleIds, getTotalCardCount, isBinderType } from '../rules';
import {
  type BinderUIState,
  COLLECTION_STATE_DEFAULTS as DEFAULTS,
  type CollectionState,
  type CollectionUI,
  type QuantityFilterSettings,
} from './collection-state';
import { CollectionStore } from './collection-store';

/** The reading side of the collection. It needs only the store, so that any page can afford it. */
@Service()
export class CollectionQuery extends StoredListsQuery<Binder, BinderUIState, CollectionState> {
  /** The binders that the user works with. */
  readonly selectActiveBinders$ = this.inUse$;
  readonly selectSyncableBinders$ = this.syncable$;
  readonly selectTotalCardCount$ = this.selectActiveBinders$.pipe(
    map(getTotalCardCount),
    shareDistinct(),
  );

  readonly selectBinderSortMode$ = this.selectSetting('binderSortMode', BINDER_SORT_MODES);
  readonly selectCollectionSearchMode$ = this.selectSetting(
    'collectionSearchMode',
    COLLECTION_SEARCH_MODES,
  );
  /**
   * The type of this setting adds 'current' to the shared modes, so the list has to add it too, or
   * a stored 'current' would not be among the allowed values.
   */
  readonly selectCollectionSearchInMode$ = this.selectSetting('collectionSearchInMode', [
    'current',
    ...COLLECTION_SEARCH_IN_MODES,
  ]);
  /**
   * From here on no list of allowed values is given, only the default.
   */
  readonly selectDefaultType$ = this.selectSetting('defaultType');
  readonly selectDisplayMode$ = this.selectSetting('displayMode');
  readonly selectGroupByMode$ = this.selectSetting('groupByMode');
  readonly selectInventoryMatchMode$ = this.selectSetting('inventoryMatchMode');
  readonly selectSortByMode$ = this.selectSetting('sortByMode');

  /**
   * Emits the table entry, not the stored name. Without a finish filter, or with a name that the
   * table lacks, it is the first entry, so the order of the table matters.
   */
  readonly selectFinishFilter$ = this.select(
    ({ ui }) =>
      FINISH_FILTERS.find(({ name }) => name === ui.finishFilter?.mode) ?? FINISH_FILTERS[0],
  );
  readonly selectFinishFilterOperator$ = this.select(
    ({ ui }) =>
      FINISH_FILTER_OPERATORS.find(({ value }) => value === ui.finishFilter?.operator) ??
      FINISH_FILTER_OPERATORS[0],
  );
  readonly selectFinishFilterInSearchResults$ = this.select(({ ui }) => !!ui.finishFilter?.results);

  readonly selectQuantityFilter$ = this.selectOfQuantityFilter('mode');
  readonly selectQuantityFilterMerged$ = this.selectOfQuantityFilter('merged');
  readonly selectQuantityFilterInSearchResults$ = this.selectOfQuantityFilter('results');
  readonly selectQuantityFilterOperator$ = this.selectOfQuantityFilter('operator');
  readonly selectQuantityFilterValue$ = this.selectOfQuantityFilter('value');
  /** Waits for the end of the turn, since a screen sets mode, operator and value one by one. */
  readonly selectQuantityFilterState$ = this.select(({ ui }) => ui.quantityFilter).pipe(
    debounceTime(0, asapScheduler),
    map(toFilterState),
    shareDistinct(equal),
  );

  readonly selectPrefs$ = this.select(({ prefs }) => prefs ?? DEFAULTS.prefs);
  /**
   * Falls back for missing prefs and for missing tags alike, to the one array in the defaults and
   * not to a new one.
   */
  readonly selectPrefsTags$ = this.select(({ prefs }) => prefs?.tags ?? DEFAULTS.prefs.tags);

  constructor() {
    // The field initialisers above run once this call has returned, so the base class must have
    // set up what they read, such as `inUse$` and `syncable$`.
    super(inject(CollectionStore), ACCESS_ACTIONS.collection.EDIT_BINDER);
  }

  /**
   * Without a type, the cards of all syncable binders count. An empty array is truthy, so it is
   * still passed to `isBinderType`. Sorting makes the result independent of the order of the
   * binders.
   */
  selectOracleIds$({ type }: { type?: string | readonly string[] } = {}): Observable<string[]> {
    return this.selectSyncableBinders$.pipe(
      map((binders) => binders.filter((binder) => !type || isBinderType(binder, type))),
      map((binders) => getAllOracleIds(binders).sort()),
    );
  }

  private selectSetting<K extends keyof CollectionUI>(
    key: K,
    allowed?: readonly CollectionUI[K][],
  ) {
    return this.select(({ ui }) => ui[key]).pipe(
      allowedOrDefault<CollectionUI[K]>({ allowed, default: DEFAULTS.ui[key] }),
    );
  }

  private selectOfQuantityFilter<K extends keyof QuantityFilterState>(key: K) {
    return this.select(({ ui }) => toFilterState(ui.quantityFilter)[key]);
  }
}

/**
 * Accepts null or partial settings and fills in every field. Mode and operator become table
 * entries, which the comparisons below match by reference.
 */
function toFilterState(settings: Partial<QuantityFilterSettings> | Nil): QuantityFilterState {
  const mode = QUANTITY_FILTERS.find(({ name }) => name === settings?.mode) ?? QUANTITY_FILTERS[0];
  const operator =
    QUANTITY_FILTER_OPERATORS.find(({ value }) => value === settings?.operator) ??
    QUANTITY_FILTER_OPERATORS[0];
  // A stored 0 is kept, as "= 0" needs it; only null or undefined gives the default of 6.
  const value = settings?.value ?? DEFAULTS.ui.quantityFilter.value;
  const results = !!settings?.results;
  // Cards that the binder lacks pass these filters, so a search has to leave out those that fail.
  const admitsNone =
    mode === QUANTITY_FILTER_NONE ||
    (mode === QUANTITY_FILTER_CUSTOM &&
      (operator.value === '<' || (operator.value === '=' && value < 1)));
  // With the custom mode, "< 6" or "= 0" sets `admitsNone`, and "= 1" doesn't. `inverted` also
  // needs `results`, so the same "< 6" stays uninverted while search results are not filtered.
  // `active` is false just for the first table entry, which is also what an unknown or missing
  // mode becomes.
  return {
    mode,
    operator,
    value,
    results,
    merged: !!settings?.merged,
    active: mode !== QUANTITY_FILTERS[0],
    inverted: results && admitsNone,
  };
}
