/** Beyond this, counting the other record's keys costs more than looking for a difference first. */
const MANY_KEYS = 1000;

/** Deep equality. Shared parts cost one comparison, so a small edit of a large value is cheap. */
export function equal(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) {
    return Number.isNaN(a) && Number.isNaN(b);
  }
  if (Array.isArray(a)) return Array.isArray(b) && equalLists(a, b);

  const prototype = prototypeOf(a);
  if (prototype !== prototypeOf(b)) return false;
  if (prototype === Object.prototype) return equalRecords(a, b);

  if (a instanceof Map) return equalMaps(a, b as typeof a);
  if (a instanceof Set) return equalSets(a, b as typeof a);
  if (ArrayBuffer.isView(a)) return equalViews(a, b as typeof a);
  // Dates and boxed values.
  if (prototype.valueOf !== Object.prototype.valueOf) return a.valueOf() === b.valueOf();
  // Patterns, URLs, errors.
  if (prototype.toString !== Object.prototype.toString) return a.toString() === b.toString();
  return equalRecords(a, b);
}

/** A lookup table without a prototype comes back from storage as a plain record: they are alike. */
function prototypeOf(value: object): object {
  return Object.getPrototypeOf(value) ?? Object.prototype;
}

function equalLists(a: readonly unknown[], b: readonly unknown[]): boolean {
  if (a.length !== b.length) return false;
  for (let i = a.length - 1; i >= 0; i--) {
    if (a[i] !== b[i] && !equal(a[i], b[i])) return false;
  }
  return true;
}

function equalRecords(a: object, b: object): boolean {
  const keys = Object.keys(a);
  const isLarge = keys.length > MANY_KEYS;
  if (!isLarge && keys.length !== Object.keys(b).length) return false;
  for (let i = keys.length - 1; i >= 0; i--) {
    const key = keys[i] as keyof typeof a;
    if (!Object.hasOwn(b, key) || !equal(a[key], b[key])) return false;
  }
  return !isLarge || keys.length === Object.keys(b).length;
}

function equalMaps(a: Map<unknown, unknown>, b: Map<unknown, unknown>): boolean {
  if (a.size !== b.size) return false;
  for (const [key, value] of a) {
    if (!b.has(key) || !equal(value, b.get(key))) return false;
  }
  return true;
}

function equalSets(a: Set<unknown>, b: Set<unknown>): boolean {
  return a.size === b.size && [...a].every((member) => b.has(member));
}

function equalViews(a: ArrayBufferView, b: ArrayBufferView): boolean {
  if (a.byteLength !== b.byteLength) return false;
  const others = elementsOf(b);
  return elementsOf(a).every((element, i) => element === others[i]);
}

function elementsOf(view: ArrayBufferView): Uint8Array {
  return view instanceof DataView
    ? new Uint8Array(view.buffer, view.byteOffset, view.byteLength)
    : (view as Uint8Array);
}
