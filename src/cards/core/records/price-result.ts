import type { PriceRange } from './card-prices';
import type { Finish } from './vocabularies';

/** A finish, or "default" for the one in which the card is held. */
export type PriceVariation = Finish | 'default';

/** One of the prices that a source offers, such as "Low" or "Market". */
export interface PricePoint {
  name: string;
  /** The key under which the preferences store this price point. */
  value: string;
  /** The part of the key under which the source finds the amount. */
  prop: string;
  desc: string;
  group?: 'lowest' | 'average';
  currency?: string;
}

export interface PriceResult {
  /** "USD", "EUR" or "TIX". */
  currency: string | null;
  point: string | null;
  /** 0 when the card has none. */
  price: number;
  variation: PriceVariation | null;
  /** Whether the card's default price stood in for the one asked for. */
  default?: boolean;
  /** The range, when the price sums up all printings. */
  summary?: PriceRange;
}

export const EMPTY_PRICE: Readonly<PriceResult> = {
  price: 0,
  currency: null,
  point: null,
  variation: null,
};

export const PRICE_NOT_AVAILABLE = 'N/A';

/** The price point of event tickets. Their currency code is "TIX". */
export const TIX = 'tix';
