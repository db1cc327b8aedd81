import type { CardStats } from '#cards/core';
import type { Nil } from '#util';
import {
  type Deck,
  type DeckBracket,
  type DeckCard,
  type DeckLike,
  type DeckViolation,
  type DeckWinRecord,
  type DeckZoneKey,
  DEFAULT_BRACKET,
} from '../records';
import { countCards, type ZoneCounts } from '../rules';
import type { StoredListUI } from '../stored-lists';

export interface SelectedDeckCard extends Omit<DeckCard, 'details' | 'foil'> {
  zone: DeckZoneKey;
}

/** The summary of a deck's main and sideboard cards that lists show. */
export interface DeckStats {
  colors: string[];
  /** The card counts, without tokens. */
  counts: ZoneCounts;
  stats: CardStats;
}

/** A deck's UI record, which stays on this device. */
export interface DeckUI extends StoredListUI<Deck>, Partial<DeckStats> {
  editing: boolean;
  selectedCards: SelectedDeckCard[];
  record: DeckWinRecord;
  /** The violations from the last successful validation, like `bracket`. */
  violations: DeckViolation[];
  bracket: DeckBracket;
  /** The step of the history that the deck has been taken back to for a look. */
  previewChangeId?: string | null;
}

/** The counts that were worked out for a deck, unless it has gained or lost cards since. */
export function getKnownCounts(
  deck: DeckLike,
  ui: Partial<DeckStats> | Nil,
): ZoneCounts | undefined {
  return ui?.stats?.total === countCards(deck) ? ui.counts : undefined;
}

export const DECK_UI_DEFAULTS: Omit<DeckUI, 'id'> = {
  editing: false,
  selectedCards: [],
  record: { wins: 0, losses: 0, draws: 0 },
  violations: [],
  bracket: { ...DEFAULT_BRACKET },
};
