import type { CardListCard } from '#cards/core';
import type { DeckZone } from '#decks/core';

/** What a row shows: a card with the fields of its entry. The quantity is 0 outside the deck. */
export type RowCard = CardListCard & { refId: string; quantity: number };

/** A row's card with the zone for which it is shown. */
export type ZoneCard = RowCard & { zone: DeckZone };

/** Cards that the cursor walks. Search results and recommendations have the zone "none". */
export interface ShownGroup {
  name?: string;
  zone?: string;
  cards: readonly CardListCard[];
}
