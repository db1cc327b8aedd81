import type { CardLike } from '#cards/core/pure';
import { type Nil, Numbers, Objects } from '#util';

export interface EntryIdOptions<T = CardLike> {
  /** What makes entries of the two lists versions of one entry: a field, or a function. */
  idProp?: (keyof T & string) | ((entry: T) => unknown);
}

export interface EntryKeyOptions<T> extends EntryIdOptions<T> {
  /** The fields that are compared besides id and quantity. */
  include?: readonly (keyof T & string)[];
}

export interface UnmatchedEntry<T> {
  entry: T;
  id: string;
  /** 1 for an entry of the first list, -1 for one of the second. */
  side: 1 | -1;
}

/** The entries that find no equal in the other list. Each entry is the equal of one other at most. */
export function unmatchedEntries<T extends CardLike>(
  a: readonly T[] | Nil,
  b: readonly T[] | Nil,
  { idProp = 'oracle_id', include = [] }: EntryKeyOptions<T> = {},
): UnmatchedEntry<T>[] {
  const byKey = new Map<string, UnmatchedEntry<T>[]>();
  const tally = (entry: T, side: 1 | -1) => {
    const id = JSON.stringify(typeof idProp === 'function' ? idProp(entry) : entry[idProp]);
    const fields = include.map((field) => canonicalText(entry[field])).join();
    const key = `i:${id}p:${fields}q:${Numbers.ensureInteger(entry.quantity)}`;
    const waiting = byKey.get(key);
    if (!waiting) byKey.set(key, [{ entry, id, side }]);
    else if (waiting[0]?.side === -side) waiting.pop();
    else waiting.push({ entry, id, side });
  };

  const [restOfA, restOfB] = withoutShared(a ?? [], b ?? []);
  for (const entry of restOfA) if (entry) tally(entry, 1);
  for (const entry of restOfB) if (entry) tally(entry, -1);
  return [...byKey.values()].flat();
}

/** Edits share the entries that they don't touch with the list as it was, and those need no closer look. */
function withoutShared<T>(a: readonly T[], b: readonly T[]): [T[], T[]] {
  const inB = new Set(b);
  const shared = a.filter((entry) => inB.has(entry));
  const restOf = (list: readonly T[]) => {
    // A record that stands in a list twice is taken out once.
    const pending = new Set(shared);
    return list.filter((entry) => !pending.delete(entry));
  };
  return [restOf(a), restOf(b)];
}

/** Alike for records whose keys only stand in another order, and for an empty record and none. */
function canonicalText(value: unknown): string {
  if (!Objects.isObject(value) || value instanceof Date) return JSON.stringify(value ?? {});
  const keys = Object.keys(value).sort();
  return JSON.stringify(Object.fromEntries(keys.map((key) => [key, value[key]])));
}
