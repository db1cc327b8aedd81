import { createDictionary, type Nil, Objects, Uuids } from '#util';
import type { CardEntryFields } from '../records';

/** The least that an index needs of an entry. */
export interface IndexedEntry extends CardEntryFields {
  id?: string;
  oracle_id?: string;
}

/** Entries by card (`oracle_id`), then by printing (`id`). It holds no empty lists. */
export type CardIndex<T = IndexedEntry> = Record<string, Record<string, T[]>>;

/** Copies the entries that name a card and a printing, and gives each a `refId` if it has none. */
export function indexify<T extends IndexedEntry>(
  entries: readonly (T | Nil)[] | Nil,
): CardIndex<T & { refId: string }> {
  const index = createDictionary<Record<string, (T & { refId: string })[]>>();
  for (const entry of Objects.isArray(entries) ? entries : []) {
    if (!entry?.id || !entry.oracle_id) continue;
    const printings = (index[entry.oracle_id] ??= createDictionary());
    const refId = entry.refId || Uuids.generateUUID();
    // Copied as in `listify`.
    (printings[entry.id] ??= []).push(Object.assign({ refId }, entry, { refId }));
  }
  return index;
}

/** Copies all entries, with the ids under which they stand. */
export function listify<T extends object>(
  index: CardIndex<T> | Nil,
): (T & { id: string; oracle_id: string })[] {
  const list: (T & { id: string; oracle_id: string })[] = [];
  if (!Objects.isObject(index)) return list;
  for (const [oracle_id, printings] of Object.entries(index)) {
    for (const [id, entries] of Object.entries(printings ?? {})) {
      for (const entry of entries ?? []) {
        // The build turns a spread into a slow helper, and filling an empty object is slow too once
        // thousands of records with ids for keys have started from one.
        list.push(Object.assign({ id, oracle_id }, entry, { id, oracle_id }));
      }
    }
  }
  return list;
}

/** Orders entries by `refId`; those without one come last. */
export function compareRefIds(a: CardEntryFields | Nil, b: CardEntryFields | Nil): number {
  if (a?.refId && b?.refId) return a.refId.localeCompare(b.refId);
  return Number(!a?.refId) - Number(!b?.refId);
}
