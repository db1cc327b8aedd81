// Everything here changes the list that it is given, for holders that keep one list object.

import type { Nil } from '../objects/kinds';
import { fieldReader } from '../objects/own-keys';
import type { FieldOf } from './keyed';

export interface MatchOptions<S, T> {
  /** Whether two items are the same; by identity unless given. */
  comparator?: (sourceItem: S, targetItem: T) => unknown;
}

const identical = (a: unknown, b: unknown) => a === b;

/** Keeps the items that pass. Mind the order of the test's arguments: the index comes first. */
export function filterInPlace<L extends unknown[] | Nil>(
  list: L,
  keep: (index: number, item: NonNullable<L>[number]) => unknown,
): L {
  if (!list || typeof keep !== 'function') return list;
  let kept = 0;
  for (let index = 0; index < list.length; index++) {
    const item = list[index];
    if (keep(index, item)) list[kept++] = item;
  }
  list.length = kept;
  return list;
}

/** Removes the first occurrence of the item. */
export function removeArrayItem<L extends unknown[] | Nil>(
  list: L,
  item: NonNullable<L>[number],
): L {
  const index = list?.indexOf(item) ?? -1;
  if (index >= 0) list?.splice(index, 1);
  return list;
}

/** Like a list's own `splice`, except that a start beyond either end acts on the front. */
export function splice<L extends unknown[] | Nil>(
  list: L,
  start: number,
  deleteCount?: number | null,
  ...items: NonNullable<L>[number][]
): L {
  return spliceArray(list, start, deleteCount, items);
}

/** `splice` with the new items as one list, which may be longer than a call takes arguments. */
export function spliceArray<L extends unknown[] | Nil>(
  list: L,
  start: number,
  deleteCount?: number | null,
  items?: readonly NonNullable<L>[number][] | null,
): L {
  if (!list) return list;
  const inserted = [...(items ?? [])];
  const count = Math.max(deleteCount ?? list.length - start, 0);
  const removed = list.splice(Math.abs(start) > list.length ? 0 : start);
  const tail = removed.splice(count);
  for (const item of inserted.concat(tail)) list.push(item);
  return removed as L;
}

/** Appends the source items that the target lacks. */
export function merge<T>(
  source: readonly T[] | Nil,
  target: T[] | Nil,
  { comparator = identical }: MatchOptions<T, T> = {},
): void {
  if (!source || !target) return;
  for (const item of source) {
    if (!target.some((held) => comparator(item, held))) target.push(item);
  }
}

/** Removes the target items that the source lacks, and gives them. */
export function purge<S, T>(
  source: readonly S[],
  target: T[] | Nil,
  { comparator = identical }: MatchOptions<S, T> = {},
): T[] {
  const removed: T[] = [];
  filterInPlace(target, (_, held) => {
    const wanted = source.some((item) => comparator(item, held));
    if (!wanted) removed.push(held);
    return wanted;
  });
  return removed;
}

/** Gives the target the members of the source, keeping those it has. Returns what it lost. */
export function sync<T>(
  source: readonly T[],
  target: T[] | Nil,
  options?: MatchOptions<T, T>,
): T[] {
  merge(source, target, options);
  return purge(source, target, options);
}

export function syncByProperty<T>(
  source: readonly T[],
  target: T[] | Nil,
  property: FieldOf<T>,
): T[] {
  const keyOf = fieldReader(property);
  return sync(source, target, { comparator: (a, b) => keyOf(a) === keyOf(b) });
}
