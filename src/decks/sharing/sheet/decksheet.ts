import type { User } from '#core';
import type { DeckLike, PopulatedDeckCard } from '#decks/core/pure';
import type { Nil } from '#util';

export type DecksheetDeck = DeckLike<PopulatedDeckCard>;

/** A copy of the deck with the entries of one page. */
export type DecksheetPage = DecksheetDeck & Record<'main' | 'sb', PopulatedDeckCard[]>;

export interface DecksheetPlayer {
  firstname: string;
  lastname: string;
  dcinumber: string;
}

export interface DecksheetEvent {
  /** An ISO date and time, of which the date is printed. */
  startTime?: string;
  place?: { name?: string };
  name?: string;
}

export interface DecksheetEntry {
  deck: DecksheetDeck;
  player?: DecksheetPlayer | Nil;
}

export interface DecksheetOptions {
  /** A data URL by default, "raw" for the bytes, or "save" to download "decklist.pdf". */
  outputtype?: 'dataurlstring' | 'raw' | 'save';
  player?: DecksheetPlayer | Nil;
  /** Read when there is no `player`. */
  user?: User | Nil;
  event?: DecksheetEvent | Nil;
}

export type DecksheetOutput = string | ArrayBuffer | undefined;

export interface DecksheetPageOptions extends Pick<DecksheetOptions, 'player' | 'event'> {
  /** Whether the page has the sideboard section. */
  sideboard?: boolean;
  /** The counts of the whole deck. They default to those of the page. */
  totalMain?: number;
  totalSb?: number;
}
