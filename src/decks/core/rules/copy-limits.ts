// Whether an entry may gain, lose or move a copy. Rows, keys, menus and forms all ask here.

import { type CardLike, isSameOracleCard } from '#cards/core/pure';
import { type Nil, Numbers } from '#util';
import { type DeckLike, type DeckZoneKey, zoneOf } from '../records';
import { isCurrentCommander, isCurrentCompanion } from './command-zone';
import { countZone } from './zone-counts';
import { getMaxQuantity } from './zone-limits';

export interface MoveFlags {
  canMoveLeft: boolean;
  canMoveRight: boolean;
}

/** 1 for a commander's copy in the main deck and a companion's in the sideboard; otherwise 0. */
export function getMinQuantity(
  deck: DeckLike | Nil,
  zone: DeckZoneKey,
  card: CardLike | Nil,
): 0 | 1 {
  if (zone === 'sb') return isCurrentCompanion(deck, card) ? 1 : 0;
  return zone === 'main' && isCurrentCommander(deck, card) ? 1 : 0;
}

/** `entry` is populated, since a card can have a limit of its own. */
export function canGainCopy(deck: DeckLike | Nil, entry: CardLike | Nil): boolean {
  const maximum = getMaxQuantity(deck, entry);
  return !!entry && (maximum < 0 || Numbers.ensureInteger(entry.quantity) < maximum);
}

export function canLoseCopy(
  deck: DeckLike | Nil,
  zone: DeckZoneKey,
  entry: CardLike | Nil,
): boolean {
  return Numbers.ensureInteger(entry?.quantity) > getMinQuantity(deck, zone, entry);
}

/** Whether a row hides its options: it has no copy to spare, or it is a commander's. */
export function areControlsDisabled(
  deck: DeckLike | Nil,
  zone: DeckZoneKey,
  entry: CardLike | Nil,
): boolean {
  const leads = zone === 'main' && isCurrentCommander(deck, entry);
  return !canLoseCopy(deck, zone, entry) || (leads && !isCurrentCompanion(deck, entry));
}

/**
 * Whether the source zone has the card, in any printing, and the target has room for that many
 * copies. A zone that lacks the card takes any number.
 */
export function canMoveCopies(
  deck: DeckLike | Nil,
  source: DeckZoneKey,
  target: DeckZoneKey,
  card: CardLike | Nil,
  quantity: number | string | Nil = 1,
): boolean {
  const copiesIn = (zone: DeckZoneKey) =>
    countZone(zoneOf(deck, zone).filter((entry) => isSameOracleCard(entry, card)));
  if (source === target || copiesIn(source) <= getMinQuantity(deck, source, card)) return false;
  const [held, maximum] = [copiesIn(target), getMaxQuantity(deck, card)];
  return held === 0 || maximum < 0 || held + Numbers.ensureInteger(quantity) <= maximum;
}

/** The two move buttons of the row of `entry` in `zone`. Each moves one copy between the pair. */
export function getMoveFlags(
  deck: DeckLike | Nil,
  zone: DeckZoneKey,
  entry: CardLike | Nil,
  left: DeckZoneKey,
  right: DeckZoneKey,
): MoveFlags {
  const isFree = canLoseCopy(deck, zone, entry);
  return {
    canMoveLeft: isFree && canMoveCopies(deck, right, left, entry),
    canMoveRight: isFree && canMoveCopies(deck, left, right, entry),
  };
}
