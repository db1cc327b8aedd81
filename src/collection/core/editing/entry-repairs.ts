import { listify } from '#cards/core/pure';
import { Numbers, Uuids } from '#util';
import type { BinderEntry, Listed } from '../records';
import type { BinderDraft } from './edit-binder';

/** Gives a new `refId` to every entry that lacks or shares one. Tells whether there was any. */
export function repairRefIds(draft: BinderDraft): boolean {
  const uses = Map.groupBy(listify(draft.cards), ({ refId }) => refId);
  const isSound = ({ refId }: BinderEntry) => !!refId && uses.get(refId)?.length === 1;

  const repaired: Listed[] = [];
  const wasDamaged = rewrite(draft, isSound, (entries, { id, oracle_id }) => {
    for (const entry of entries.filter((one) => !isSound(one))) {
      if (!entry.refId && Numbers.ensureInteger(entry.quantity) <= 0) continue;
      // An entry was doubled by a change of printing, and remembers the one that it came from.
      const printing = (entry.refId && entry.id) || id;
      repaired.push({ ...entry, refId: Uuids.generateUUID(), id: printing, oracle_id });
    }
    return entries.filter(isSound);
  });
  for (const entry of repaired) draft.setEntries(entry, [...draft.entriesAt(entry), entry]);
  return wasDamaged;
}

/** Gives a finish to every entry from before there were details. Tells whether there was any. */
export function repairFinishes(draft: BinderDraft): boolean {
  return rewrite(
    draft,
    ({ details }) => !!details,
    (entries) => entries.map((entry) => (entry.details ? entry : toCurrentForm(entry))),
  );
}

/** The entry with a finish among its details, in place of the older flag. */
export function toCurrentForm<Entry extends BinderEntry>(entry: Entry): Entry {
  if (entry.details?.finish) return entry;
  const details = { ...entry.details, finish: entry.foil ? 'foil' : 'nonfoil' };
  // Copied as in `listify`.
  const current = Object.assign({ details }, entry, { details });
  delete current.foil;
  return current as Entry;
}

/** Rewrites the lists that hold an entry which is not sound, and tells whether there were any. */
function rewrite(
  draft: BinderDraft,
  isSound: (entry: BinderEntry) => boolean,
  change: (entries: BinderEntry[], printing: { id: string; oracle_id: string }) => BinderEntry[],
): boolean {
  let changed = false;
  for (const [oracle_id, printings] of Object.entries(draft.cards)) {
    for (const [id, entries] of Object.entries(printings)) {
      if (entries.every(isSound)) continue;
      draft.setEntries({ id, oracle_id }, change(entries, { id, oracle_id }));
      changed = true;
    }
  }
  return changed;
}
