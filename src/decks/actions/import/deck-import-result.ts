import type { NewDeck } from '#decks/core';

export const IMPORTED_ZONES = ['main', 'sb', 'maybe'] as const;

/** What the import modal ends with: no deck and an empty text after a cancel. */
export interface DeckImportResult {
  deck?: NewDeck;
  text: string;
}
