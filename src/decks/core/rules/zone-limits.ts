import type { CardLike } from '#cards/core/pure';
import { getOwn, type Nil } from '#util';
import type { DeckLike } from '../records';
import { FORMATS, isCommanderDeck, isFormat, isOtherFormat, isSingletonDeck } from './deck-formats';

/** By zone and then by card, the entries as `getZoneMap` merges them. */
export type ZoneMaps = Partial<Record<string, Record<string, CardLike>>>;

const PLAYSET = 4;

export function getZoneMinimum(deck: DeckLike | Nil, zone: string): number {
  if (zone !== 'main') return 0;
  if (isFormat(deck, [FORMATS.BRAWL.value, FORMATS.OATHBREAKER.value])) return 60;
  if (isFormat(deck, FORMATS.TINY_LEADERS.value)) return 50;
  if (isCommanderDeck(deck)) return 100;
  return isFormat(deck, FORMATS.DRAFT.value) ? 40 : 60;
}

/** 0 where there is no maximum. */
export function getZoneMaximum(_deck: DeckLike | Nil, zone: string): number {
  return zone === 'sb' ? 15 : 0;
}

/** How many copies of the card the deck may hold; negative for any number. */
export function getMaxQuantity(deck: DeckLike | Nil, card?: CardLike | Nil): number {
  if (isOtherFormat(deck?.format)) return -1;
  return card?.max_quantity || (isSingletonDeck(deck) ? 1 : PLAYSET);
}

/** Whether the one zone has a copy of the card to give, and the other has room for it. */
export function canMoveCardZone(
  zoneMaps: ZoneMaps | Nil,
  card: CardLike | Nil,
  source: string,
  target: string,
  { maxQuantity = PLAYSET }: { maxQuantity?: number } = {},
): boolean {
  if (!card?.oracle_id) return false;
  const from = getOwn(zoneMaps?.[source], card.oracle_id);
  const to = getOwn(zoneMaps?.[target], card.oracle_id);
  return (from?.quantity ?? 0) > 0 && (!to || maxQuantity < 0 || (to.quantity ?? 0) < maxQuantity);
}
