import type { Nil } from '../objects/kinds';

/** Draws `n` items without repetition, or all of them if there are fewer. */
export function random<T>(values: readonly T[] | Nil, n: number): T[] {
  if (!values) return [];
  // Only the places that were drawn are remembered, so that a small draw copies no large list.
  const moved = new Map<number, number>();
  const drawn: T[] = [];
  for (let remaining = values.length; remaining > 0 && drawn.length < n; remaining--) {
    const place = randomBelow(remaining);
    drawn.push(values[moved.get(place) ?? place] as T);
    moved.set(place, moved.get(remaining - 1) ?? remaining - 1);
  }
  return drawn.reverse();
}

/** The items in random order: a new list, or with `inline` the given one. */
export function shuffle<T>(values: readonly T[], options?: { inline?: boolean }): T[] {
  const list = options?.inline ? (values as T[]) : [...values];
  for (let last = list.length - 1; last >= 0; last--) {
    const other = randomBelow(last + 1);
    [list[last], list[other]] = [list[other] as T, list[last] as T];
  }
  return list;
}

function randomBelow(limit: number): number {
  return Math.floor(Math.random() * limit);
}
