/*
 * Declares the state that CardsStore holds, with the values it starts from. The lists of modes are
 * constant arrays from which the types are derived, so a new mode is added in one place and is
 * known both at run time and to the compiler.
 */
import type { SearchFilters } from '../query';
import type { CardSortMode } from '../sorting';
import type { PriceMotionView } from './price-motion';

export const COLLECTION_SEARCH_MODES = ['any', 'none', 'haves', 'wants', 'custom'] as const;
/**
 * "disabled" is a valid state, and the initial one, but is left out of the list, so code that goes
 * through the list won't meet it.
 */
export type CollectionSearchMode = (typeof COLLECTION_SEARCH_MODES)[number] | 'disabled';

export const COLLECTION_SEARCH_IN_MODES = ['any', 'binders', 'decks'] as const;
export type CollectionSearchInMode = (typeof COLLECTION_SEARCH_IN_MODES)[number];

export const GAMES_MODES = ['all', 'digital', 'paper'] as const;
export type GamesMode = (typeof GAMES_MODES)[number];

/** Whether the filters are the same everywhere, or kept by the deck or binder that is open. */
export type SearchFiltersScope = 'global' | 'entity';

export interface CardsUI {
  collectionSearchMode: CollectionSearchMode;
  collectionSearchInMode: CollectionSearchInMode;
  displayMode: string;
  gamesMode: GamesMode;
  groupByMode: string;
  sortByMode: CardSortMode;
  /** The last query text. */
  filterTerm: string;
  removeContentWarnings: boolean;
}

export interface CardsState {
  motion: { view: PriceMotionView };
  search: {
    /**
     * In the entity scope with a provider, changes here are limited to the global filters.
     */
    filtersActive: SearchFilters;
    filtersSaved: SearchFilters[];
    filtersScope: SearchFiltersScope;
  };
  ui: CardsUI;
}

export const CARDS_INITIAL_STATE: CardsState = {
  motion: {
    view: { category: 'interests', period: 'daily', metric: 'difference', point: 'market' },
  },
  search: { filtersActive: {}, filtersSaved: [], filtersScope: 'global' },
  ui: {
    collectionSearchMode: 'disabled',
    collectionSearchInMode: 'any',
    displayMode: 'visual',
    gamesMode: 'all',
    groupByMode: 'product',
    sortByMode: 'name',
    filterTerm: '',
    removeContentWarnings: false,
  },
};
