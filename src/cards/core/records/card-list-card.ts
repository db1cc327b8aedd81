import type { Card } from './card';
import type { Finish } from './vocabularies';

/** The least that names a printing. */
export interface CardRef {
  id: string;
  oracle_id: string;
  quantity?: number;
}

/** What a user has recorded about one entry of a deck or binder. */
export interface CardDetails {
  added?: Date | string | null;
  finish?: Finish;
  /** Older entries have this flag beside or instead of `finish`. */
  foil?: boolean;
  /** The index of the face to show, and to count for mana value and type. */
  face?: number;
  /** Overrides the card's mana value. */
  cmc?: number;
  /** Overrides the shown face's type line. */
  types?: string;
  tags?: string[];
  /** In a deck whose cards count as owned: "haves" (as when absent), "wants", "custom" or "trades". */
  type?: string;
  language?: string;
  condition?: string;
  alteration?: string;
  signing?: string;
  notes?: string;
  /** The price paid per copy in US dollars, the unit of `priceSale` too. */
  priceAcquired?: number;
  priceSale?: number;
}

/** What an entry of a list adds to the card that it names. */
export interface CardEntryFields {
  /** Negative in lists of changes. */
  quantity?: number;
  /** Tells apart the entries of one printing in one list. */
  refId?: string;
  zone?: string;
  details?: CardDetails;
}

/** An entry of a deck, binder or other list, merged with its card. */
export interface CardListCard extends Card, CardEntryFields {}

/**
 * A partial card or entry. The rule functions take this type and have defaults for missing fields.
 */
export type CardLike = Partial<CardListCard>;
