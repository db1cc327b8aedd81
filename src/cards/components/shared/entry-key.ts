import type { CardLike } from '#cards/core';
import type { Nil } from '#util';

/** Equal for all records of one entry of a list, and for no other entry. */
export function entryKey(card: CardLike | Nil): string {
  return `${card?.id} ${card?.refId} ${card?.zone}`;
}
