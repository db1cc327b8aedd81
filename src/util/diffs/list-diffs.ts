/*
 * Records which items entered or left a list and replays that either way. Positions are not
 * recorded: patching appends what was added, so an undo may restore the members in another order.
 */
import { diffValues } from '../arrays/comparing';
import { removeArrayItem } from '../arrays/in-place';
import type { Nil } from '../objects/kinds';
import type { ArrayDiff } from './diff-formats';

/** The items that only one of the lists holds, in the order of their texts. */
export function diffArray<T>(
  newList: readonly T[] | Nil,
  oldList: readonly T[] | Nil,
): ArrayDiff<T> {
  // A differing value is in one list only, so membership in the new one settles its sign.
  const current = new Set(newList);
  return diffValues(newList ?? [], oldList ?? [])
    .sort()
    .map((value) => [current.has(value) ? 1 : -1, value]);
}

export function diffArrayProp<K extends string, T>(
  newRecord: { readonly [P in K]?: readonly T[] | null } | Nil,
  oldRecord: { readonly [P in K]?: readonly T[] | null } | Nil,
  property: K,
): ArrayDiff<T> {
  return diffArray<T>(newRecord?.[property] || [], oldRecord?.[property] || []);
}

export function patchArray<T>(oldList: readonly T[] | Nil, diff: ArrayDiff<T> | Nil): T[] {
  const list = [...(oldList ?? [])];
  for (const [op, value] of diff ?? []) {
    if (op > 0) list.push(value);
    else removeArrayItem(list, value);
  }
  return list;
}

export function unpatchArray<T>(newList: readonly T[] | Nil, diff: ArrayDiff<T> | Nil): T[] {
  // With the signs swapped, undoing is an ordinary patch, and the stored diff stays untouched.
  return patchArray(
    newList,
    diff?.map(([op, value]) => [op > 0 ? -1 : 1, value]),
  );
}
