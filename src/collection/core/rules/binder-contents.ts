import { type CardIndex, type CardRef, listify } from '#cards/core/pure';
import { type CardCoordinate, CardIndexOperations } from '#decks/core/pure';
import { getOwn, type Nil, Numbers, Objects, Uuids } from '#util';
import type { BinderEntry, BinderLike, Listed } from '../records';

type Binders = BinderLike | Nil | readonly (BinderLike | Nil)[];

export interface CombinedEntriesOptions<Entry> {
  /** Takes the place of the usual test, which asks for a printing and at least one copy. */
  filter?: (entry: Listed<Entry>) => unknown;
  /** Appends the binder's image, with the quantity 0. */
  includeFeaturedCard?: boolean;
}

export function getAllOracleIds(binders: Binders): string[] {
  return [...new Set([binders].flat().flatMap((binder) => Object.keys(binder?.cards ?? {})))];
}

export function getAllIds(binders: Binders): string[] {
  const ids = new Set<string>();
  for (const binder of [binders].flat()) {
    for (const printings of Object.values(binder?.cards ?? {})) {
      for (const id of Object.keys(printings ?? {})) ids.add(id);
    }
  }
  return [...ids];
}

export function getCombined<Entry extends BinderEntry = BinderEntry>(
  binder: BinderLike<Entry> | Nil,
  { filter = isCounted, includeFeaturedCard }: CombinedEntriesOptions<NoInfer<Entry>> = {},
): Listed<Entry>[] {
  const entries = listify(binder?.cards).filter((entry) => filter(entry));
  if (includeFeaturedCard && binder?.featuredCard?.id) {
    // The image is populated along with the entries, so it is of their kind.
    const picture = { ...binder.featuredCard, refId: Uuids.generateUUID(), quantity: 0 };
    entries.push(picture as Listed<BinderEntry> as Listed<Entry>);
  }
  return entries;
}

/** The binder's entries of one card, by printing. */
export function getRefOracleId<Entry extends BinderEntry = BinderEntry>(
  binder: BinderLike<Entry> | Nil,
  at: Pick<CardRef, 'oracle_id'> | Nil,
): Record<string, Entry[]> {
  return (at && getOwn(binder?.cards, at.oracle_id)) ?? {};
}

export function getRefList<Entry extends BinderEntry = BinderEntry>(
  binder: BinderLike<Entry> | Nil,
  at: CardRef | Nil,
): Entry[] {
  return (at && getOwn(getRefOracleId(binder, at), at.id)) ?? [];
}

export function getRef<Entry extends BinderEntry = BinderEntry>(
  binder: BinderLike<Entry> | Nil,
  at: CardCoordinate | Nil,
): Entry | undefined {
  return CardIndexOperations.instance.getRefFrom(binder?.cards, at);
}

export function getCardCount(index: CardIndex | Nil): number {
  return CardIndexOperations.instance.getTotalQuantity(index);
}

export function getBinderCardCount(binder: BinderLike | Nil): number {
  return getCardCount(binder?.cards);
}

export function getEntryCount(index: CardIndex | Nil): number {
  let count = 0;
  for (const printings of Object.values(index ?? {})) {
    for (const entries of Object.values(printings ?? {})) count += entries?.length ?? 0;
  }
  return count;
}

/** Trusts a binder's stored total, unless that is 0. */
export function getTotalCardCount(binders: Binders): number {
  let total = 0;
  for (const binder of [binders].flat()) {
    if (!Objects.isObject(binder?.cards)) continue;
    total += Numbers.ensureInteger(binder.totalCards) || getCardCount(binder.cards);
  }
  return total;
}

/** The sum of the entries' quantities, of which an unreadable one counts 0. */
export function sumQuantities(entries: readonly { quantity?: number }[] | Nil): number {
  let total = 0;
  for (const entry of entries ?? []) total += Numbers.ensureInteger(entry?.quantity);
  return total;
}

function isCounted({ id, quantity }: Listed): boolean {
  return !!id.trim() && Numbers.ensureInteger(quantity) > 0;
}
