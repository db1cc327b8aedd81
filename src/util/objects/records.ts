import type { Falsy, Nil } from './kinds';
import { createDictionary, getOwn, setOwn } from './own-keys';

export interface KeyFilter {
  filter?: (key: string) => unknown;
}

type ValueOf<T> = T[keyof T & (string | number)];

/** Drops the entries whose value is nil: in place, or from a shallow copy with `clone`. */
export function deleteNils<T>(value: T, options?: { clone?: boolean }): T {
  if (!value) return value;
  const record = (options?.clone ? { ...value } : value) as Record<string, unknown>;
  for (const key of Object.keys(record)) {
    if (record[key] == null) delete record[key];
  }
  return record as T;
}

/** A lookup table from each value to its key; of two keys with one value the later wins. */
export function flip<T extends object>(record: T): Record<string, keyof T & string> {
  const flipped = createDictionary<keyof T & string>();
  for (const [key, value] of Object.entries(record)) {
    flipped[String(value)] = key as keyof T & string;
  }
  return flipped;
}

export function invert<T extends object>(record: T | Nil): Record<string, keyof T & string> {
  return flip(record ?? ({} as T));
}

/** A copy under new keys. A key that the mapping doesn't name stays as it is. */
export function renameKeys<T extends object>(
  record: T,
  mapping: Readonly<Record<string, string | Falsy>> | ((key: string) => string | Falsy),
): Record<string, ValueOf<T>> {
  return mapEntries(record, (key, value) => {
    const renamed = (typeof mapping === 'function' ? mapping(key) : getOwn(mapping, key)) || key;
    return renamed ? { [renamed]: value } : undefined;
  });
}

/** A new record with every value replaced. */
export function map<T extends object, R>(
  record: T,
  fn: (value: ValueOf<T>) => R,
): { -readonly [K in keyof T]: R };
export function map<T extends object, R>(
  record: T,
  fn: (value: ValueOf<T>) => R,
  options: KeyFilter,
): Record<string, R>;
export function map<T extends object, R>(
  record: T,
  fn: (value: ValueOf<T>) => R,
  options?: KeyFilter,
): Record<string, R> {
  requireFunction(fn);
  return Object.fromEntries(entriesOf(record, options).map(([key, value]) => [key, fn(value)]));
}

/** A shallow copy of the entries whose keys pass the filter. */
export function filter<T extends object>(
  record: T,
  options?: KeyFilter,
): Record<string, ValueOf<T>> {
  return Object.fromEntries(entriesOf(record, options));
}

/** Turns each entry into any number of entries, and joins them; later ones win. */
export function mapEntries<T extends object, R>(
  record: T,
  fn: (key: string, value: ValueOf<T>) => Readonly<Record<string, R>> | Falsy,
  options?: KeyFilter,
): Record<string, R> {
  requireFunction(fn);
  const mapped: Record<string, R> = {};
  for (const [key, value] of entriesOf(record, options)) {
    for (const [newKey, newValue] of Object.entries(fn(key, value) || {})) {
      setOwn(mapped, newKey, newValue);
    }
  }
  return mapped;
}

/** The distinct keys of all records, in the order in which they are first met. */
export function getCombinedKeys(...records: (object | Nil)[]): string[] {
  return [...new Set(records.flatMap((record) => Object.keys(record ?? {})))];
}

function entriesOf<T extends object>(record: T, options?: KeyFilter): [string, ValueOf<T>][] {
  const entries = Object.entries(record);
  const passes = options?.filter;
  return passes ? entries.filter(([key]) => passes(key)) : entries;
}

function requireFunction(fn: unknown): void {
  if (!fn) throw new Error('Map function is required.');
}
