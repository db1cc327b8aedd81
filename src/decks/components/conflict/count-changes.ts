import { getOwn } from '#util';

/**
 * Counts a diff, such as `{ name: 1, side: 3, total: 2 }`: two fields changed, and three entries in
 * one of them. `lists` names the fields that hold entries, such as `{ sb: 'side' }`.
 */
export function countChanges(
  diff: object | undefined,
  lists: Record<string, string>,
): Record<string, number> {
  if (!diff) return {};
  const counts = Object.entries(diff).flatMap(([field, value]: [string, unknown]) => {
    const list = getOwn(lists, field);
    if (list && Array.isArray(value)) return [[list, value.length] as const];
    return value ? [[field, 1] as const] : [];
  });
  return { ...Object.fromEntries(counts), total: counts.length };
}
