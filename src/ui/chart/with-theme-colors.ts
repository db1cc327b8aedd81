/**
 * A deep copy in which every `var(--name)` has its value, also where a function answers with one:
 * a canvas knows no style variables. The chart library, which writes into what it is given, never
 * gets hold of a source's own lists that way.
 */
export function withThemeColors<T>(value: T, read: (variable: string) => string): T {
  const resolve = (part: unknown, key = ''): unknown => {
    if (typeof part === 'string') {
      const variable = /^var\((--[\w-]+)\)$/.exec(part)?.[1];
      return (variable && read(variable)) || part;
    }
    if (typeof part === 'function' && /color$/i.test(key)) {
      return (...args: unknown[]) => resolve(part(...args));
    }
    if (Array.isArray(part)) return part.map((entry) => resolve(entry));
    if (!part || Object.getPrototypeOf(part) !== Object.prototype) return part;
    return Object.fromEntries(
      Object.entries(part).map(([name, entry]) => [name, resolve(entry, name)]),
    );
  };
  return resolve(value) as T;
}
