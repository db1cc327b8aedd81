import { from, lastValueFrom, mergeMap, toArray } from 'rxjs';
import type { Card } from '#cards/core/pure';

/** Keeps the line and the back end busy, and leaves the browser connections for other requests. */
const SEARCHES_AT_ONCE = 4;

/** The cards found for all groups, in the groups' order. After a failure no further search starts. */
export async function searchSideBySide<Group>(
  groups: readonly Group[],
  search: (group: Group) => Promise<Card[]>,
): Promise<Card[]> {
  const found: Card[][] = [];
  const searches$ = from(groups).pipe(
    mergeMap(async (group, at) => (found[at] = await search(group)), SEARCHES_AT_ONCE),
  );
  await lastValueFrom(searches$.pipe(toArray()));
  return found.flat();
}
