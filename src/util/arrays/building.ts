import { ensureFloat, ensureInteger } from '../numbers/reading';
import type { Falsy, Nil } from '../objects/kinds';
import { get } from '../objects/paths';

type ItemOf<T> = T extends readonly (infer Item)[] ? Item : T;

/** The value itself if it is a list, else a list that holds it, even when it is nil. */
export function arrayify<T>(value: T | readonly T[]): T[];
export function arrayify<T>(value: T): ItemOf<T>[];
export function arrayify(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [value];
}

/** The truthy items: 0 and the empty text go too. */
export function nonNullValues<T>(values: readonly T[] | Nil): Exclude<T, Falsy>[] {
  return Array.isArray(values) ? values.filter(Boolean) : [];
}

const forTexts =
  (change: (text: string) => string) =>
  <L>(values: L): L extends readonly (infer T)[] ? (T extends string ? string : T)[] : L =>
    (Array.isArray(values)
      ? values.map((value) => (typeof value === 'string' ? change(value) : value))
      : values) as never;

export const toLowerCase = forTexts((text) => text.toLowerCase());
export const toUpperCase = forTexts((text) => text.toUpperCase());
export const trim = forTexts((text) => text.trim());

/** One list of all arguments; those that are lists contribute their items. */
export function concat<A extends unknown[]>(...values: A): ItemOf<A[number]>[] {
  return ([] as unknown[]).concat(...values) as ItemOf<A[number]>[];
}

/** Consecutive slices of `size` items. Without a usable size all items form one slice. */
export function chunk<T>(values: readonly T[] | Nil, size = 0): T[][] {
  if (!values) return [];
  const step = size >= 1 ? Math.floor(size) : values.length;
  const slices: T[][] = [];
  for (let start = 0; start < values.length; start += step) {
    slices.push(values.slice(start, start + step));
  }
  return slices;
}

export function interleave<T, S>(
  values: readonly T[],
  separator: S,
  options: { leading?: boolean; trailing?: boolean } = {},
): (T | S)[] {
  const sequence: (T | S)[] = options.leading ? [separator] : [];
  for (const value of values) sequence.push(value, separator);
  if (!options.trailing) sequence.pop();
  return sequence;
}

/** `n` whole numbers, counting up. */
export function range(
  n: number | string | Nil,
  options: { startFrom?: number | string } = {},
): number[] {
  const start = ensureInteger(options.startFrom);
  return Array.from({ length: ensureInteger(n) }, (_, index) => start + index);
}

/** The sum of the items, or of their values at a dotted path. What is no number counts as 0. */
export function sum(values: readonly unknown[] | Nil, path?: string): number {
  let total = 0;
  for (const value of values ?? []) total += ensureFloat(path ? get(value, path) : value);
  return total;
}

/** All subsets, the empty one first. An item that is a list joins a subset with all its items. */
export function powerSet<T>(values: readonly T[]): ItemOf<T>[][] {
  const subsets: ItemOf<T>[][] = [[]];
  for (const value of values) {
    for (const subset of [...subsets]) subsets.push(subset.concat(value as ItemOf<T>));
  }
  return subsets;
}

export function unpowerSet<T>(values: readonly T[]): ItemOf<T>[][] {
  return powerSet(values).slice(1);
}

/** Asks one item after another and gives the first truthy answer, else the last one. */
export async function someAsync<T, R>(
  items: readonly T[],
  predicate: (item: T, index: number, items: readonly T[]) => R | PromiseLike<R>,
): Promise<R | false> {
  let answer: R | false = false;
  for (const [index, item] of items.entries()) {
    answer = await predicate(item, index, items);
    if (answer) break;
  }
  return answer;
}
