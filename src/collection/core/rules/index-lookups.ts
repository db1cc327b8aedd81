import type { CardIndex, CardLike, IndexedEntry } from '#cards/core/pure';
import { getOwn, type Nil } from '#util';
import type { BinderLike, Listed } from '../records';
import { sumQuantities } from './binder-contents';

type Place = Pick<CardLike, 'id' | 'oracle_id'>;

export interface FindOptions<Entry> {
  /** Whether to match only this printing, rather than all printings of the card. */
  exact?: boolean;
  predicate?: (entry: Entry) => unknown;
}

/** Copies of the entries of a card, each with the keys under which it stands. */
export function indexFindAll<T extends IndexedEntry>(
  index: CardIndex<T> | Nil,
  at: Place | Nil,
  { exact, predicate }: FindOptions<Listed<T>> = {},
): Listed<T>[] {
  const found: Listed<T>[] = [];
  visitEntries(index, at, exact, (entry, id, oracle_id) => {
    // Every tile gets here. The build turns a spread into a slow helper, and filling an empty
    // object is slow too once thousands of records with ids for keys have started from one.
    const copy = Object.assign({ id, oracle_id }, entry, { id, oracle_id });
    if (!predicate || predicate(copy)) found.push(copy);
  });
  return found;
}

/** The entries of a card as they are stored. */
export function indexFindStored<T extends IndexedEntry>(
  index: CardIndex<T> | Nil,
  at: Place | Nil,
  { exact, predicate }: FindOptions<T> = {},
): T[] {
  const found: T[] = [];
  visitEntries(index, at, exact, (entry) => {
    if (!predicate || predicate(entry)) found.push(entry);
  });
  return found;
}

/** The entries with the card's `refId`, in any printing. Without one, only its own printing's. */
export function indexFindRef<T extends IndexedEntry>(
  index: CardIndex<T> | Nil,
  card: CardLike | Nil,
): T[] {
  return indexFindStored(index, card, {
    exact: !card?.refId,
    predicate: (entry) => hasSameRefId(entry, card),
  });
}

/**
 * The entry with the row's `refId` as the binder holds it, in any printing unless `exact`. A page's
 * row may be older, and a search row has no details but the finish, so every action starts here.
 */
export function findStoredEntry(
  binder: BinderLike | Nil,
  row: CardLike,
  { exact = !row.refId } = {},
): Listed | undefined {
  const predicate = (entry: Listed) => hasSameRefId(entry, row);
  return indexFindAll(binder?.cards, row, { exact, predicate })[0];
}

export function getRefQuantity(index: CardIndex | Nil, card: CardLike | Nil): number {
  return sumQuantities(indexFindRef(index, card));
}

/** Whether two entries have the same `refId`. Also true when both lack one. */
export function hasSameRefId(a: IndexedEntry | Nil, b: IndexedEntry | Nil): boolean {
  return (a?.refId || null) === (b?.refId || null);
}

/** Whether b is the entry that a stands for. A card without a `refId` goes by printing and finish. */
export function refMatches(a: IndexedEntry | Nil, b: IndexedEntry | Nil): boolean {
  if (!a) return false;
  if (a.refId) return a.refId === b?.refId;
  return a.id === b?.id && (!a.details || a.details.finish === b?.details?.finish);
}

function visitEntries<T>(
  index: CardIndex<T> | Nil,
  at: Place | Nil,
  exact: boolean | undefined,
  visit: (entry: T, id: string, oracleId: string) => void,
): void {
  if (!at?.oracle_id) return;
  const printings = getOwn(index, at.oracle_id);
  if (!printings) return;
  for (const id of exact ? [at.id ?? ''] : Object.keys(printings)) {
    for (const entry of getOwn(printings, id) ?? []) if (entry) visit(entry, id, at.oracle_id);
  }
}
