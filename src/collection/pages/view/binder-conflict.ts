import { type Binder, getCardCount, sumQuantities } from '#collection/core';
import { type BinderDiff, BinderPatch } from '#decks/core';
import type { Nil } from '#util';

export interface BinderConflictDetails {
  /** Copies that were added and removed here, and entries of which only the details changed. */
  stats: { cards: Record<'added' | 'removed' | 'changed' | 'total', number> };
  totals: { current: number; head: number };
}

/** How this device's binder differs from the incoming one. */
export function describeConflict(
  current: Binder,
  head: Binder | Nil,
): { diff?: BinderDiff; changes: Record<string, number>; details: BinderConflictDetails } {
  const diff = head ? BinderPatch.diff(current, head) : undefined;
  const fields = Object.entries(diff ?? {}).flatMap(([name, value]) => (value ? name : []));
  const entries = diff?.cards ?? [];
  const countOf = (field: string) => (field === 'cards' ? entries.length : 1);
  const changes = diff
    ? {
        ...Object.fromEntries(fields.map((field) => [field, countOf(field)])),
        total: fields.length,
      }
    : ({} as Record<string, number>);

  const added = sumQuantities(entries.filter(({ quantity }) => quantity > 0));
  const removed = Math.abs(sumQuantities(entries.filter(({ quantity }) => quantity < 0)));
  const changed = entries.filter(({ quantity }) => !quantity).length;
  const stats = { cards: { added, removed, changed, total: added + removed + changed } };
  const totals = { current: getCardCount(current.cards), head: getCardCount(head?.cards) };
  return { diff, changes, details: { stats, totals } };
}
