import type { Card } from '#cards/core';
import type { Deck } from '#decks/core';

export const REQUIRED_CARD_PROPERTIES = [
  'id',
  'oracle_id',
  'card_faces',
  'collector_number',
  'name',
  'set_code',
] as const;

export const REDUCED_CARD_PROPERTIES = [
  ...REQUIRED_CARD_PROPERTIES,
  'all_parts',
  'border_color',
  'cmc',
  'colors',
  'color_identity',
  'layout',
  'mana_cost',
  'max_quantity',
  'quantity',
] as const;

/** As much of a deck's card as the table keeps and sends. */
export interface ReducedCard extends Pick<
  Card,
  Exclude<(typeof REDUCED_CARD_PROPERTIES)[number], 'quantity'>
> {
  quantity: number;
  /** The name, rules texts and type lines, for the library filter. */
  searchText: string;
}

/** A deck that can be played without the catalogue. It is shared, so never changed in place. */
export interface ReducedDeck extends Deck<ReducedCard> {
  tokens: ReducedCard[];
  /** Attractions, contraptions, schemes, planes and phenomena. */
  other: ReducedCard[];
}
