/*
 * Filters entries by how many copies they have, per entry or summed per card.
 */
import type { IndexedEntry } from '#cards/core/pure';
import { type Nil, Numbers } from '#util';
import type { QuantityFilterState } from '../records';

export function filterByQuantity<T extends IndexedEntry>(
  entries: T[] | Nil,
  state: QuantityFilterState | Nil,
): T[] {
  if (!entries || !state?.active) return entries ?? [];
  const test = state.mode.predicate ?? state.operator.predicate(state.value);
  const keeps = (entry: T) => test(entry) !== !!state.inverted;
  if (!state.merged) return entries.filter(keeps);

  // The sums cover just the entries passed in. The test gets a copy with the sum in place of the
  // quantity, while the originals are returned.
  const sums = new Map<string | undefined, number>();
  for (const { oracle_id, quantity } of entries) {
    sums.set(oracle_id, (sums.get(oracle_id) ?? 0) + Numbers.ensureInteger(quantity));
  }
  return entries.filter((entry) => keeps({ ...entry, quantity: sums.get(entry.oracle_id) }));
}
