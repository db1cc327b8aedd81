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

  const [restOfA, restOfB] = withoutSharedEnds(a ?? [], b ?? []);
  for (const entry of restOfA) if (entry) tally(entry, 1);
  for (const entry of restOfB) if (entry) tally(entry, -1);
  return [...byKey.values()].flat();
}

/** An edit shares the entries around it with the list as it was, and those need no closer look. */
function withoutSharedEnds<T>(a: readonly T[], b: readonly T[]): [T[], T[]] {
  const shorter = Math.min(a.length, b.length);
  let start = 0;
  while (start < shorter && a[start] === b[start]) start++;
  let end = 0;
  while (start + end < shorter && a[a.length - 1 - end] === b[b.length - 1 - end]) end++;
  return [a.slice(start, a.length - end), b.slice(start, b.length - end)];
}

/** Alike for records whose keys only stand in another order, and for an empty record and none. */
function canonicalText(value: unknown): string {
  if (!Objects.isObject(value) || value instanceof Date) return JSON.stringify(value ?? {});
  const keys = Object.keys(value).sort();
  return JSON.stringify(Object.fromEntries(keys.map((key) => [key, value[key]])));
}
