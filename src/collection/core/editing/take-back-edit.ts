import { equal, getOwn, setOwn } from '#util';
import type { Binder, BinderEntry } from '../records';

type Printings = Readonly<Record<string, BinderEntry[]>>;

/**
 * The stored binder without the edit that led from `before` to `after`. Only the entries that this
 * edit touched, and the featured card if it changed, get their earlier state.
 */
export function takeBackEdit(stored: Binder, before: Binder, after: Binder): Binder {
  const cards = { ...stored.cards };
  for (const key of new Set([...Object.keys(before.cards), ...Object.keys(after.cards)])) {
    const [earlier, later, now] = [before, after, stored].map((one) => getOwn(one.cards, key));
    if (earlier === later) continue;
    const printings = now === later ? earlier : layOver(now, earlier, later);
    if (printings && Object.keys(printings).length) setOwn(cards, key, printings);
    else delete cards[key];
  }
  const restored = { ...stored, cards };
  if (before.featuredCard === after.featuredCard) return restored;
  return { ...restored, featuredCard: before.featuredCard ?? null };
}

/** An entry goes by its `refId`, so it is found even if it has changed its printing since. */
function layOver(now: Printings = {}, earlier: Printings = {}, later: Printings = {}): Printings {
  const touched = new Set([...refIdsOnlyIn(earlier, later), ...refIdsOnlyIn(later, earlier)]);
  const ids = new Set([...Object.keys(earlier), ...Object.keys(now)]);
  const lists = [...ids].map((id): [string, BinderEntry[]] => [
    id,
    [
      ...(getOwn(earlier, id) ?? []).filter(({ refId }) => touched.has(refId)),
      ...(getOwn(now, id) ?? []).filter(({ refId }) => !touched.has(refId)),
    ],
  ]);
  return Object.fromEntries(lists.filter(([, entries]) => entries.length));
}

function refIdsOnlyIn(one: Printings, other: Printings): (string | undefined)[] {
  return Object.entries(one).flatMap(([id, entries]) =>
    entries
      .filter((entry) => !getOwn(other, id)?.some((twin) => equal(twin, entry)))
      .map(({ refId }) => refId),
  );
}
