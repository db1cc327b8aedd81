import { equal } from './equal';
import type { Nil } from './kinds';
import { getOwn, isPlainRecord, setOwn } from './own-keys';

export interface MergeOptions {
  /** Makes the result share no record or list with the inputs. */
  clone?: boolean;
  /** Combines two lists under the same key. Without it the source's list wins. */
  arrayMerge?(target: unknown[], source: unknown[], options: MergeOptions): unknown[];
}

/** A deep copy of what JSON carries: dates become texts, and absent values are dropped. */
export function clone<T>(value: T): T {
  return value ? JSON.parse(JSON.stringify(value) ?? 'null') : value;
}

/** With the mode "stringify" the JSON texts are compared, so the order of keys matters. */
export function areDeeplyEqual(a: unknown, b: unknown, options?: { mode?: 'stringify' }): boolean {
  if (a === b) return true;
  return options?.mode === 'stringify' ? JSON.stringify(a) === JSON.stringify(b) : equal(a, b);
}

/** A new record of both inputs. The source wins; plain records are merged key by key. */
export function merge<T extends object, S extends object>(
  target: T | Nil,
  source: S | Nil,
  options: MergeOptions = {},
): T & S {
  const merged = mergeRecords(target ?? {}, source ?? {}, options);
  return (options.clone ? copyContainers(merged) : merged) as T & S;
}

export function mergeAll<T extends object>(
  records: readonly (T | Partial<T> | Nil)[],
  options: MergeOptions = {},
): T {
  return records.reduce<object>((merged, record) => merge(merged, record, options), {}) as T;
}

function mergeRecords(target: object, source: object, options: MergeOptions): object {
  const merged: Record<string, unknown> = { ...target };
  for (const [key, value] of Object.entries(source)) {
    setOwn(merged, key, mergeValues(getOwn(merged, key), value, options));
  }
  return merged;
}

function mergeValues(target: unknown, source: unknown, options: MergeOptions): unknown {
  if (isPlainRecord(target) && isPlainRecord(source)) return mergeRecords(target, source, options);
  if (options.arrayMerge && Array.isArray(target) && Array.isArray(source)) {
    return options.arrayMerge(target, source, options);
  }
  return source;
}

function copyContainers(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copyContainers);
  if (!isPlainRecord(value)) return value;
  const copy: Record<string, unknown> = {};
  for (const key of Object.keys(value)) setOwn(copy, key, copyContainers(value[key]));
  return copy;
}
