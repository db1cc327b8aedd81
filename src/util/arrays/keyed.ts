import type { Nil } from '../objects/kinds';
import { createDictionary, fieldReader } from '../objects/own-keys';

export type FieldOf<T> = keyof NonNullable<T> & string;

/** The name of the field that holds an item's key, or a function that gives the key. */
export type KeySelector<T> = FieldOf<T> | ((item: T) => unknown);

export interface UniqueOptions<T> {
  indexProp?: KeySelector<T>;
  mode?: 'table';
}

/** The selector as a function. Without one, an item is its own key. */
export function getIndexFn<T>(keyOrFn?: KeySelector<T> | '' | null): (item: T) => unknown {
  if (typeof keyOrFn === 'function') return keyOrFn;
  return keyOrFn?.trim() ? fieldReader(keyOrFn) : (item) => item;
}

/** A lookup table of the items; of two with one key the later wins. */
export function toDictionary<T>(
  items: readonly T[] | Nil,
  keyOrFn?: KeySelector<T>,
): Record<string, T> {
  const keyOf = getIndexFn(keyOrFn);
  const dictionary = createDictionary<T>();
  for (const item of items ?? []) dictionary[String(keyOf(item))] = item;
  return dictionary;
}

/** A lookup table of the items that share each key. Items without a key are left out. */
export function toDictionaryTable<T>(
  items: readonly T[] | Nil,
  keyOrFn?: KeySelector<T>,
): Record<string, T[]> {
  const keyOf = getIndexFn(keyOrFn);
  const table = createDictionary<T[]>();
  for (const item of items ?? []) {
    const key = keyOf(item);
    if (key != null) (table[String(key)] ??= []).push(item);
  }
  return table;
}

/** The distinct items, in order. With a key, the last item of each key stands in the first's place. */
export function uniqueValues<T>(values: readonly T[] | Nil, options: UniqueOptions<T> = {}): T[] {
  if (!Array.isArray(values)) return (values || []) as T[];
  if (!options.indexProp && options.mode !== 'table') {
    return [...new Set<T>(values)].filter((value) => !Number.isNaN(value));
  }
  const keyOf = getIndexFn(options.indexProp);
  return [...new Map<unknown, T>(values.map((value) => [keyOf(value), value])).values()];
}

/** The first item of each key, without nil items. */
export function uniqueValuesByKey<T>(values: readonly T[], key: FieldOf<T>): NonNullable<T>[];
export function uniqueValuesByKey<T>(
  values: readonly T[] | undefined,
  key: FieldOf<T>,
): NonNullable<T>[] | undefined;
export function uniqueValuesByKey(values: unknown, key: string): unknown {
  if (!Array.isArray(values)) return values;
  const keyOf = fieldReader(key);
  const seen = new Set<string>();
  return values.filter((value) => {
    if (value == null) return false;
    const text = String(keyOf(value));
    return !seen.has(text) && seen.add(text);
  });
}

/** One entry per key. It starts as a copy of the key's first item, so `mergeFn` may change it. */
export function mergeObjectsByKey<T extends object>(
  items: readonly T[],
  keyOrFn: KeySelector<T>,
  mergeFn: (merged: T, item: T) => T,
): T[] {
  const keyOf = getIndexFn(keyOrFn);
  const entries = new Map<unknown, T>();
  for (const item of items) {
    const key = keyOf(item);
    const merged = entries.get(key);
    entries.set(key, merged ? mergeFn(merged, item) : { ...item });
  }
  return [...entries.values()];
}
