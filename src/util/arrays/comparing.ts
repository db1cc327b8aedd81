import type { Nil } from '../objects/kinds';
import { createDictionary, fieldReader, getOwn } from '../objects/own-keys';
import { type FieldOf, getIndexFn, type KeySelector } from './keyed';

export function arrayContainsAny(
  list: readonly unknown[] | Nil,
  candidates: readonly unknown[] | Nil,
): boolean {
  if (!Array.isArray(list) || !Array.isArray(candidates)) return false;
  return candidates.some((candidate) => list.indexOf(candidate) >= 0);
}

/**
 * Whether two lists, or two records, hold the same. Unlike `equal` it takes dates by identity,
 * functions by their source, and a missing key as an absent value.
 */
export function areEqual(a: unknown, b: unknown, options?: { shallow?: boolean }): boolean {
  if (a === b) return true;
  const same = options?.shallow ? (x: unknown, y: unknown) => x === y : areItemsEqual;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.findIndex((item, index) => !same(item, b[index])) < 0;
  }
  if (!isRecord(a) || !isRecord(b)) return false;
  const keys = Object.keys(a);
  return keys.length === Object.keys(b).length && keys.every((key) => same(a[key], getOwn(b, key)));
}

/** The items of each list that no other list holds. Empty when all have the same members. */
export function diff<T>(...lists: (readonly T[])[]): T[] {
  return keepAgainstOthers(lists, (others) => {
    const members = new Set(others);
    return (item) => !members.has(item);
  });
}

/** Like `diff`, with items matched by a field or by a predicate of two items. */
export function diffObject<T>(
  keyOrPredicate: FieldOf<T> | ((item: T, other: T) => unknown),
  ...lists: (readonly T[])[]
): T[] {
  return keepAgainstOthers(lists, (others) => {
    if (typeof keyOrPredicate === 'function') {
      return (item) => !others.some((other) => keyOrPredicate(item, other));
    }
    const keyOf = fieldReader(keyOrPredicate);
    const keys = new Set(others.map(keyOf));
    keys.delete(NaN);
    return (item) => !keys.has(keyOf(item));
  });
}

/** The items whose key only one list holds, and the copies that are left over of shared keys. */
export function diffValuesObject<T>(
  keyOrFn: KeySelector<T> | undefined,
  ...lists: (readonly T[])[]
): T[] {
  const keyOf = getIndexFn(keyOrFn);
  const tallies = createDictionary<{ items: T[]; holders: Set<number> }>();
  lists.forEach((list, holder) => {
    for (const item of list) {
      const tally = (tallies[String(keyOf(item))] ??= { items: [], holders: new Set() });
      tally.items.push(item);
      tally.holders.add(holder);
    }
  });
  return Object.values(tallies).flatMap(({ items, holders }) =>
    holders.size === 1 ? items : items.slice(0, items.length % holders.size),
  );
}

export function diffValues<T>(...lists: (readonly T[])[]): T[] {
  return diffValuesObject(undefined, ...lists);
}

function keepAgainstOthers<T>(
  lists: (readonly T[])[],
  testAgainst: (others: T[]) => (item: T) => boolean,
): T[] {
  return lists.flatMap((list, position) =>
    list.filter(testAgainst(lists.flatMap((other, index) => (index === position ? [] : other)))),
  );
}

function areItemsEqual(a: unknown, b: unknown): boolean {
  return typeof a === 'function' && typeof b === 'function'
    ? String(a) === String(b)
    : areEqual(a, b);
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return Object.prototype.toString.call(value) === '[object Object]';
}
