import type { CardDetails, CardRef } from '#cards/core/pure';
import { type Binder, type BinderEntry, getRefList } from '#collection/core/pure';
import { Dates, equal, Uuids } from '#util';
import { ownFinishOf } from '../own-finish-of';

export type ImportedEntry = CardRef & { quantity: number; details?: CardDetails };

/** What the import dialog closes with. It has no `cards` if it was cancelled. */
export interface BinderImportResult {
  cards?: readonly ImportedEntry[];
  text: string;
}

/**
 * Copies go to the first entry of their printing and finish that says all that their line says: a
 * German copy must not become an English one. All others become entries of their own, one for each
 * line, with their details.
 */
export function toQuantityChanges(binder: Binder, imported: readonly ImportedEntry[]) {
  const now = Dates.localNow();
  return imported.map(({ id, oracle_id, quantity, details }) => {
    const held = getRefList(binder, { id, oracle_id }).find(
      (entry) => entry.refId && canTake(entry, details),
    );
    const added = (Dates.ensureDate(details?.added) ?? now).toISOString();
    const refId = held?.refId ?? Uuids.generateUUID();
    return { card: { id, oracle_id, refId, details: { ...details, added } }, delta: quantity };
  });
}

function canTake(held: BinderEntry, { added: _, finish, ...details }: CardDetails = {}) {
  // An entry from before there were details names no finish, or only by the legacy flag.
  if ((ownFinishOf(held) ?? 'nonfoil') !== (finish ?? 'nonfoil')) return false;
  return Object.entries(details).every(([name, value]) =>
    equal(held.details?.[name as keyof CardDetails], value),
  );
}
