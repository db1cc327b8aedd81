/*
 * Narrows a binder's rows to those in a selection, matching them by `refId` or, where that is
 * missing, by `id`.
 */
import { listify } from '#cards/core';
import type { BinderSelection, PopulatedBinderEntry } from '#collection/core';

/** The rows that a selection names, each with its selected quantity. */
export function selectedRows(
  rows: readonly PopulatedBinderEntry[],
  selection: BinderSelection,
): PopulatedBinderEntry[] {
  const keyOf = ({ refId, id }: { refId?: string; id: string }) => refId || id;
  const quantities = new Map(listify(selection).map((entry) => [keyOf(entry), entry.quantity]));
  if (!quantities.size) return [];
  return rows.flatMap((row) => {
    const quantity = quantities.get(keyOf(row));
    if (!quantity) return [];
    // For a row of 3, selecting 2 gives a copy with quantity 2, while selecting 5 gives the row
    // itself, still with 3.
    return quantity >= row.quantity ? row : { ...row, quantity };
  });
}
