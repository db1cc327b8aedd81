/** Whether a lookup record has a truthy field of its own under a name. */
export function isMarked(lookup: object | null | undefined, name: unknown): boolean {
  const key = String(name);
  return !!lookup && Object.hasOwn(lookup, key) && !!Reflect.get(lookup, key);
}
