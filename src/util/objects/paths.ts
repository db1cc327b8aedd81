import { mergeAll, type MergeOptions } from './deep';
import { isObject, type Nil } from './kinds';
import { hasField, setOwn } from './own-keys';

/** One dotted path, or several. */
export type Paths = string | readonly string[];

/**
 * Walks down the parts of a path. A list on the way is walked element by element, and a text,
 * number, boolean or null on the way is the result. `create` adds missing records; `pick` gives
 * a skeleton that holds only the path instead of the value at its end.
 */
export function manipulateObjectDeep(
  value: unknown,
  parts: readonly string[],
  create = false,
  pick = false,
): unknown {
  const walked: string[] = [];
  let current = value;
  for (const [index, part] of parts.entries()) {
    if (!part) break;
    if (isObject(current)) {
      if (create && !hasField(current, part)) setOwn(current, part, {});
      current = hasField(current, part) ? current[part] : undefined;
      walked.push(part);
    } else if (!Array.isArray(current)) {
      return current;
    }
    if (Array.isArray(current) && index < parts.length - 1) {
      current = walkElements(current, parts.slice(index + 1), create, pick);
      break;
    }
  }
  if (!pick || current === undefined) return current;
  return walked.reduceRight<unknown>((inner, part) => ({ [part]: inner }), current);
}

function walkElements(
  list: readonly unknown[],
  parts: readonly string[],
  create: boolean,
  pick: boolean,
): unknown[] | undefined {
  const results = list
    .map((element) => manipulateObjectDeep(element, parts, create, pick))
    .filter((result) => result !== undefined);
  if (!results.length) return undefined;
  return pick ? results : results.map((result) => ({ [parts[0]!]: result }));
}

/** The value at a dotted path; the caller names the type that it expects there. */
export function get<T = unknown>(
  value: unknown,
  path: string | Nil,
  create = false,
  pick = false,
): T | undefined {
  if (!value || !path) return undefined;
  return manipulateObjectDeep(value, path.split('.'), create, pick) as T | undefined;
}

export function getNestedProperty<T = unknown>(value: unknown, path: string | Nil): T | undefined {
  return get<T>(value, path);
}

/** Stores a value at a dotted path, in place, adding the records that are missing on the way. */
export function set<T>(value: T, path: string | Nil, newValue: unknown): T {
  if (!value || !path) return value;
  const parts = path.split('.');
  const key = parts.pop();
  const parent = manipulateObjectDeep(value, parts, true);
  if (key && isObject(parent)) setOwn(parent, key, newValue);
  return value;
}

/** Whether every path leads to a value; null counts as one. */
export function exists(value: unknown, paths: Paths | Nil): boolean {
  if (!value || !paths) return false;
  return [paths].flat().every((path) => get(value, path) !== undefined);
}

export function hasNestedProperty(value: unknown, path: string | Nil): boolean {
  return exists(value, path);
}

export function hasNestedProperties(value: unknown, paths: readonly string[]): boolean {
  return paths.every((path) => exists(value, path));
}

/** A new record that holds only the given paths. */
export function pick<T extends object, K extends keyof T & string>(
  value: T,
  paths: K | readonly K[],
  options?: MergeOptions,
): Pick<T, K>;
export function pick<T>(value: T, paths: Paths | Nil, options?: MergeOptions): Partial<T>;
export function pick(value: unknown, paths: Paths | Nil, options: MergeOptions = {}): unknown {
  if (!value || !paths) return value;
  const skeletons = [paths].flat().map((path) => {
    const picked = get(value, path, false, true);
    if (isObject(picked)) return picked;
    return picked || picked === undefined ? undefined : set({}, path, picked);
  });
  return mergeAll(skeletons, options);
}
