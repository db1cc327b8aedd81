/*
 * Counts entries through `countZone` for display in menus, so an empty list gives "0 cards".
 */
import type { CardLike } from '#cards/core';
import { countZone } from '#decks/core';

/** "1 card" or "12 cards". */
export function describeCopies(entries: readonly CardLike[]): string {
  const count = countZone(entries);
  return `${count} card${count === 1 ? '' : 's'}`;
}
