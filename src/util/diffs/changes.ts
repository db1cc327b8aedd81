import { isObject, type Nil } from '../objects/kinds';

/** Whether a list of diff entries, or of records that describe changes, holds a change. */
export function hasDifference(diff: unknown): boolean {
  return (
    Array.isArray(diff) &&
    diff.some((entry) =>
      Array.isArray(entry) ? entry[0] !== 0 : isObject(entry) && Object.keys(entry).length > 0,
    )
  );
}

/** Whether a diff, or a record of diffs by property, holds a change. */
export function isDifferent(diff: unknown): boolean {
  if (!isObject(diff)) return hasDifference(diff);
  return Object.values(diff).some((value) =>
    Array.isArray(value) ? hasDifference(value) : value != null,
  );
}

/** Deletes, in place, the properties of a record of diffs that hold no change. */
export function removeCommon(diffRecord: object | Nil): void {
  for (const [key, value] of Object.entries(diffRecord ?? {})) {
    if (isCommon(value)) delete (diffRecord as Record<string, unknown>)[key];
  }
}

function isCommon(value: unknown): boolean {
  if (Array.isArray(value)) return !value.length || (value.length === 1 && value[0]?.[0] === 0);
  return isObject(value) ? !Object.keys(value).length : value == null || value === '';
}
