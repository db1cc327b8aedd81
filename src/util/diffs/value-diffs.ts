// Values are compared and patched through their JSON texts.

import { clone } from '../objects/deep';
import type { Nil } from '../objects/kinds';
import { getOwn, setOwn } from '../objects/own-keys';
import { get } from '../objects/paths';
import { getCombinedKeys } from '../objects/records';
import { Strings } from '../strings';
import { hasDifference } from './changes';
import type { DiffOptions, ObjectDiff, PatchOptions, StringDiff } from './diff-formats';
import { applyDiff, diffString, reverse } from './text-diffs';

const FALSY_JSON_TEXTS = ['""', '0', 'false', 'null'];

export function diffAny(newValue: unknown, oldValue: unknown, options?: DiffOptions): StringDiff {
  return diffString(JSON.stringify(newValue), JSON.stringify(oldValue), options);
}

/** The diff of one property, or [] if it is unchanged. A nil value counts as the empty text. */
export function diffProp<T>(
  newRecord: T,
  oldRecord: T,
  pathOrFn: string | ((record: T) => unknown),
  options?: DiffOptions,
): StringDiff {
  const read = (record: T) =>
    (typeof pathOrFn === 'string' ? get(record, pathOrFn) : pathOrFn(record)) ?? '';
  const diff = diffAny(read(newRecord), read(oldRecord), options);
  return hasDifference(diff) ? diff : [];
}

/** A diff for every key of either record, the unchanged ones included. */
export function diffObject(
  newRecord: object | Nil,
  oldRecord: object | Nil,
  options?: DiffOptions,
): ObjectDiff {
  const read = (record: object | Nil, key: string) => getOwn(record as ObjectDiff | Nil, key);
  return Object.fromEntries(
    getCombinedKeys(newRecord, oldRecord).map((key) => [
      key,
      diffAny(read(newRecord, key), read(oldRecord, key), options),
    ]),
  );
}

/** The patched value; the empty text where the diff leads to no value at all. */
export function patchAny<T>(value: T | Nil, diff: StringDiff, options?: PatchOptions): T {
  return patchJson(value, diff, options) as T;
}

/** Turns the new value back into the old one. */
export function unpatchAny<T>(value: T | Nil, diff: StringDiff, options?: PatchOptions): T {
  // The diff is reversed, not its hunks: each hunk's place counts on those before it having been
  // applied, so reversed hunks miss their place behind a long insertion.
  return patchJson(value, reverse(diff), options, diff) as T;
}

export function patchObject<T extends object>(
  record: T | Nil,
  diff: ObjectDiff | Nil,
  options?: PatchOptions,
): T {
  return patchProperties(record, diff, patchAny, options);
}

export function unpatchObject<T extends object>(
  record: T | Nil,
  diff: ObjectDiff | Nil,
  options?: PatchOptions,
): T {
  return patchProperties(record, diff, unpatchAny, options);
}

/** Reads a patched JSON text. A text that no longer parses is still better than none. */
export function parseSafe(text: string, source: unknown): unknown {
  try {
    return JSON.parse(text);
  } catch (cause) {
    if (typeof source === 'string') return text;
    throw new Error('Failed to parse patch result', { cause });
  }
}

function patchJson(
  value: unknown,
  diff: StringDiff,
  options?: PatchOptions,
  stored?: StringDiff,
): unknown {
  const copy = clone(value);
  const patched = applyDiff(copy ? JSON.stringify(copy) : falsyStart(diff), diff, options, stored);
  return patched && parseSafe(patched, copy);
}

/** Empty values get dropped or swapped in storage, so the diff says which one it was made from. */
function falsyStart(diff: StringDiff): string {
  const start = diff.map(([op, text]) => (op > 0 ? '' : text)).join('');
  return FALSY_JSON_TEXTS.includes(start) ? start : '';
}

function patchProperties<T extends object>(
  record: T | Nil,
  diff: ObjectDiff | Nil,
  patch: typeof patchAny,
  options?: PatchOptions,
): T {
  const copy = clone(record ?? {}) as Record<string, unknown>;
  for (const [key, propertyDiff] of Object.entries(diff ?? {})) {
    try {
      const value = patch(getOwn(copy, key), propertyDiff, options);
      if (options?.retainEmpty || !Strings.isNilOrEmpty(value)) setOwn(copy, key, value);
      else delete copy[key];
    } catch (cause) {
      const reason = cause instanceof Error ? cause.message : String(cause);
      throw new Error(`${reason} (Patching property '${key}'). Is the diff reversed?`, { cause });
    }
  }
  return copy as T;
}
