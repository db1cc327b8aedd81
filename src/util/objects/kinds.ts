export type Nil = null | undefined;
export type Falsy = Nil | false | 0 | '';

export function isNil(value: unknown): value is Nil {
  return value == null;
}

/** True for records, dates and other keyed values, but not for lists. */
export function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** True for finite numbers only: not for NaN, and not for numeric texts. */
export function isNumber(value: unknown): value is number {
  return Number.isFinite(value);
}

/** Unlike `Array.isArray`, this also narrows read-only lists. */
export function isArray(value: unknown): value is readonly unknown[] {
  return Array.isArray(value);
}

export function isString(value: unknown): value is string {
  return typeof value === 'string';
}

/** True for anything that can be awaited, and for functions declared `async`. */
export function isPromiseLike(value: unknown): boolean {
  if (!value) return false;
  return (
    typeof (value as { then?: unknown }).then === 'function' ||
    Object.prototype.toString.call(value) === '[object AsyncFunction]'
  );
}
