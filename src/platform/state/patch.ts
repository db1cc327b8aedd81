/** Fields to write over a record, or a function that works them out from it. */
export type Patch<T> = Partial<T> | ((current: T) => Partial<T>);

/** The record with the patch laid over it; the very same record when no field changes. */
export function applyPatch<T extends object>(current: T, patch: Patch<T>): T {
  const fields = typeof patch === 'function' ? patch(current) : patch;
  for (const key in fields) {
    if (!Object.is(fields[key], current[key])) return { ...current, ...fields };
  }
  return current;
}
