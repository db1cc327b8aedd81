import type { Card, CardIndex } from '#cards/core';
import {
  type BinderEntry,
  findStoredEntry,
  type PopulatedBinderEntry,
  toCurrentForm,
} from '#collection/core';

/**
 * A row as the binder holds it now. Rows are snapshots, and those of a search know only their
 * finish, so whatever shows or changes an entry reads it through this. Without one the quantity is 0.
 */
export function withStoredEntry(
  row: PopulatedBinderEntry,
  cards: CardIndex<BinderEntry> | undefined,
  cardOf: (id: string) => Card | undefined,
): PopulatedBinderEntry {
  const stored = findStoredEntry({ cards }, row);
  if (!stored) return row.quantity ? { ...row, quantity: 0 } : row;
  const { id, quantity, details } = toCurrentForm(stored);
  if (id === row.id && quantity === row.quantity && details === row.details) return row;
  return { ...row, ...(id !== row.id && cardOf(id)), id, quantity, details };
}
