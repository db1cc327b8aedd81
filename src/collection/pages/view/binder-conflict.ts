/*
 * Compares two versions of a binder and returns their diff, the counts of its changes, and the
 * statistics and totals for the conflict view.
 */
import { type Binder, getCardCount } from '#collection/core';
import { type ChangeStats, changeStats, countChanges } from '#decks/components';
import { type BinderDiff, BinderPatch } from '#decks/core';
import type { Nil } from '#util';

export interface BinderConflictDetails {
  stats: { cards: ChangeStats };
  totals: { current: number; head: number };
}

/** How this device's binder differs from the incoming one. */
export function describeConflict(
  current: Binder,
  head: Binder | Nil,
): { diff?: BinderDiff; changes: Record<string, number>; details: BinderConflictDetails } {
  // Without a head there is no diff: the helpers below then receive undefined, while
  // `totals.current` is still counted as usual.
  const diff = head ? BinderPatch.diff(current, head) : undefined;
  const changes = countChanges(diff, { cards: 'cards' });
  const stats = { cards: changeStats(diff?.cards) };
  const totals = { current: getCardCount(current.cards), head: getCardCount(head?.cards) };
  return { diff, changes, details: { stats, totals } };
}
