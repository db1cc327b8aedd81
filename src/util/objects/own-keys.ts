// Tags, zones and binder names are typed by people and end up as keys. These functions keep
// "constructor" and "__proto__" as ordinary as any other word.

/** An empty lookup table that inherits nothing, so that any text is a safe key. */
export function createDictionary<T>(): Record<string, T> {
  return Object.create(null);
}

/** The record's own value under the key, never an inherited one. */
export function getOwn<T>(
  record: Readonly<Record<string, T>> | null | undefined,
  key: string | null | undefined,
): T | undefined {
  return record != null && key != null && Object.hasOwn(record, key) ? record[key] : undefined;
}

export function setOwn<T>(record: Record<string, T>, key: string, value: T): void {
  if (key === '__proto__') {
    Object.defineProperty(record, key, {
      value,
      enumerable: true,
      writable: true,
      configurable: true,
    });
  } else {
    record[key] = value;
  }
}

/** Whether the value has the field, itself or by its class; what all objects inherit is no field. */
export function hasField(value: object, key: string): boolean {
  return key in Object.prototype ? Object.hasOwn(value, key) : key in value;
}

/** Reads one field by name, as `hasField` sees it. A nil item has no fields. */
export function fieldReader(key: string): (item: unknown) => unknown {
  return key in Object.prototype
    ? (item) => getOwn(item as Record<string, unknown>, key)
    : (item) => (item as Record<string, unknown> | undefined)?.[key];
}

/** True for data records as JSON gives them, as opposed to lists, dates and class instances. */
export function isPlainRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}
