import type { CardDetails, CardRef } from '#cards/core/pure';
import { type Binder, getRefList } from '#collection/core/pure';
import { Dates, Uuids } from '#util';

export type ImportedEntry = CardRef & { quantity: number; details?: CardDetails };

/** What the import dialog closes with. It has no `cards` if it was cancelled. */
export interface BinderImportResult {
  cards?: readonly ImportedEntry[];
  text: string;
}

/**
 * Copies go to the first entry that the binder has of their printing and finish. All others become
 * entries of their own, one for each line, with their details.
 */
export function toQuantityChanges(binder: Binder, imported: readonly ImportedEntry[]) {
  const now = new Date();
  return imported.map(({ id, oracle_id, quantity, details }) => {
    const held = getRefList(binder, { id, oracle_id }).find(
      (entry) => entry.refId && entry.details?.finish === details?.finish,
    );
    const added = (Dates.ensureDate(details?.added) ?? now).toISOString();
    const refId = held?.refId ?? Uuids.generateUUID();
    return { card: { id, oracle_id, refId, details: { ...details, added } }, delta: quantity };
  });
}
