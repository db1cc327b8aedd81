/*
 * Describes what the deck store keeps beside the decks: the active id, the tag preferences and the
 * display settings. The display mode types are derived from constant arrays, so one list serves
 * both the compiler and run time. The defaults supply the starting state, and the migration brings
 * an older settings record to the current layout before the store merges changes into it.
 */
import type {
  CardSortMode,
  CollectionSearchInMode,
  CollectionSearchMode,
  TagGroupMode,
} from '#cards/core';
import type { PriceSummaryRange } from '../rules';
import type { TagPref } from '../stored-lists';
import type { DeckSortMode } from './deck-sort';

export const DECK_DISPLAY_MODES = ['arena', 'compact', 'list', 'stacks', 'visual'] as const;
export type DeckDisplayMode = (typeof DECK_DISPLAY_MODES)[number];

/**
 * Unlike the modes for a single deck, these lack 'stacks' and add 'default', which is also the
 * starting value.
 */
export const DECK_SEARCH_DISPLAY_MODES = ['arena', 'compact', 'list', 'visual', 'default'] as const;
export type DeckSearchDisplayMode = (typeof DECK_SEARCH_DISPLAY_MODES)[number];

/** How the user likes decks to be shown. */
export interface DecksUI {
  collectionSearchMode: CollectionSearchMode;
  collectionSearchInMode: CollectionSearchInMode | 'current';
  colorCountingMode: string;
  defaultFormat: string | null;
  displayCardPrices: boolean;
  displayCardFinish: boolean;
  displayMissingCards: boolean;
  displayProblems: boolean;
  displayMode: DeckDisplayMode;
  displayModeStacks: string;
  groupByMode: string;
  groupTagsMode: TagGroupMode;
  searchDisplayMode: DeckSearchDisplayMode;
  showCommandersInList: boolean;
  /** The order of the cards in a deck. */
  sortByMode: CardSortMode;
  /** The order of lists of decks. */
  sortMode: DeckSortMode;
  priceSummaryRange: PriceSummaryRange;
  /** The layout of this record. */
  version: number;
}

export interface DecksPrefs {
  tags: TagPref[];
}

export interface DecksState {
  active: string | null;
  prefs: DecksPrefs;
  ui: DecksUI;
}

export const DECKS_STATE_DEFAULTS: DecksState = {
  active: null,
  prefs: { tags: [] },
  ui: {
    collectionSearchMode: 'disabled',
    collectionSearchInMode: 'any',
    colorCountingMode: 'cards',
    defaultFormat: null,
    displayCardPrices: false,
    displayCardFinish: false,
    displayMissingCards: true,
    displayProblems: true,
    displayMode: 'stacks',
    displayModeStacks: 'default',
    groupByMode: 'type: mv',
    groupTagsMode: 'first group',
    searchDisplayMode: 'default',
    showCommandersInList: false,
    sortByMode: 'name',
    sortMode: 'name: a-z',
    priceSummaryRange: 'average',
    version: 1,
  },
};

/** The record in the current layout. Before version 1, "visual" was the name of the stacks. */
export function migrateDecksUI(ui: DecksUI): DecksUI {
  // A missing version compares as false and so falls through to the migration, while a current
  // record comes back as the same object.
  if (ui?.version >= 1) return ui;
  // Without a version, 'visual' becomes 'stacks' and 'list' stays. The version stamp keeps a
  // 'visual' chosen later from being converted too.
  return { ...ui, ...(ui?.displayMode === 'visual' && { displayMode: 'stacks' }), version: 1 };
}
