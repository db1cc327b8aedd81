import type { Card } from '#cards/core';
import type { ListMatch } from '#decks/core';

export const SEGMENTS = ['cards', 'decks', 'recent', 'rules', 'trade'] as const;
export type Segment = (typeof SEGMENTS)[number];

/** How many cards, decks and binders the quick search shows of each. */
export const QUICK_SEARCH_LIMIT = 5;

/** A card in a row. Without an `id` its printing is still to be chosen by the user's preferences. */
export interface CardEntry {
  oracle_id: string;
  name: string;
  id?: string;
  match?: ListMatch;
}

/** What the row of a deck or binder needs. The state is persisted, so it holds no more. */
export interface ItemEntry {
  type: 'deck' | 'binder';
  id: string;
  name: string;
  description?: string;
  colors?: readonly string[];
  date?: string | Date;
  match?: ListMatch;
}

export interface GlobalSearchResults {
  /** The normalised term that was searched for. */
  term: string;
  /** The number of all card names that match. */
  matchCount: number;
  cards: readonly CardEntry[];
  decks: readonly ItemEntry[];
  binders: readonly ItemEntry[];
}

export interface RulesSearchState {
  topicId?: string | null;
  subtopicId?: string | null;
  /** Where the list of subtopics was scrolled to when one of them was opened. */
  prevPosition?: number;
}

export type SelectedCard = CardEntry & { quantity: number };

export interface DeckSearchState {
  /** "any", or a format in lower case. */
  format: string;
  selectedCards: readonly SelectedCard[];
  matchingDecks: readonly ItemEntry[];
}

export interface GlobalSearchState {
  /** The records of the cards in `lastResult` and in the selection, by `keyOf` their entries. */
  lastPopulation: Partial<Record<string, Card>>;
  lastResult: GlobalSearchResults;
  segment: Segment;
  filterTerm: string;
  rules: RulesSearchState;
  decks: DeckSearchState;
}

export const INITIAL_STATE: GlobalSearchState = {
  lastPopulation: {},
  lastResult: { term: '', matchCount: 0, cards: [], decks: [], binders: [] },
  segment: 'recent',
  filterTerm: '',
  rules: {},
  decks: { format: 'any', selectedCards: [], matchingDecks: [] },
};

export function keyOf(entry: CardEntry): string {
  return entry.id ?? entry.oracle_id;
}

export function getSegmentName(segment: Segment): string {
  const names = {
    cards: 'Quick search',
    decks: 'Deck search',
    recent: 'Recent items',
    rules: 'Rules search',
    trade: 'Trade tool',
  };
  return names[segment];
}

export function getSegmentSearchPlaceholder(segment: Segment): string {
  const placeholders = {
    cards: 'Search cards, decks & binders',
    decks: 'Select cards',
    recent: 'Search cards, decks & binders',
    rules: 'Search rules',
    trade: 'Search / add to trade',
  };
  return placeholders[segment];
}
