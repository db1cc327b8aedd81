import type { CardStats, CollectionSearchInMode, CollectionSearchMode } from '#cards/core';
import type { StoredListUI, TagPref } from '#decks/core';
import type {
  Binder,
  BinderCardSortMode,
  BinderSelection,
  BinderSortMode,
  BinderType,
  InventoryMatchMode,
} from '../records';

/** A binder's UI record, which stays on this device. */
export interface BinderUIState extends StoredListUI<Binder> {
  editing: boolean;
  selectedCards: BinderSelection;
  /** The statistics from the last time that the binder's value was computed. */
  stats?: CardStats;
  /** The price source of `stats`, since different sources have points of the same name. */
  statsSource?: string;
}

/** The binder's statistics, unless they were computed by another price source. */
export function statsOf(
  { stats, statsSource }: BinderUIState,
  source: string,
): CardStats | undefined {
  // Older records don't name their source.
  return (statsSource ?? source) === source ? stats : undefined;
}

export interface FinishFilterSettings {
  /** The name of one of the `FINISH_FILTERS`. */
  mode: string;
  /** The value of one of the `FINISH_FILTER_OPERATORS`. */
  operator: string;
  /** Applies to search results too. */
  results: boolean;
}

export interface QuantityFilterSettings {
  /** The name of one of the `QUANTITY_FILTERS`. */
  mode?: string;
  /** The value of one of the `QUANTITY_FILTER_OPERATORS`. */
  operator: string;
  value: number;
  merged: boolean;
  results: boolean;
}

/** The display settings of the whole collection. */
export interface CollectionUI {
  binderSortMode: BinderSortMode;
  collectionSearchMode: CollectionSearchMode;
  collectionSearchInMode: CollectionSearchInMode | 'current';
  /** Preselected for a new binder. */
  defaultType: BinderType | null;
  displayMode: string;
  groupByMode: string;
  inventoryMatchMode: InventoryMatchMode;
  sortByMode: BinderCardSortMode;
  finishFilter: FinishFilterSettings;
  quantityFilter: QuantityFilterSettings;
}

export interface CollectionState {
  prefs: { tags: TagPref[] };
  ui: CollectionUI;
}

export const BINDER_UI_DEFAULTS: Omit<BinderUIState, 'id'> = { editing: false, selectedCards: {} };

export const COLLECTION_STATE_DEFAULTS: CollectionState = {
  prefs: { tags: [] },
  ui: {
    binderSortMode: 'name: a-z',
    collectionSearchMode: 'disabled',
    collectionSearchInMode: 'any',
    defaultType: null,
    displayMode: 'visual',
    groupByMode: 'type: mv',
    inventoryMatchMode: 'any',
    sortByMode: 'name',
    finishFilter: { mode: 'any', operator: '=', results: false },
    quantityFilter: { operator: '<', value: 6, merged: false, results: false },
  },
};
