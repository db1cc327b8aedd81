import { type Nil, Numbers } from '#util';
import type { CardLike } from '../records';
import { isSameCard } from '../sorting/card-predicates';

export type EntryPredicate<T = CardLike> = (entry: T, card: T) => boolean;

export interface AddCardOptions<T> {
  /** The most copies that one entry may hold; 0 means any number. */
  maxQuantity?: number | string | Nil;
  comparator?: EntryPredicate<T>;
  afterAddFn?: (entry: T) => void;
}

/** Gives the number of copies added, which is negative for an entry lowered to its limit. */
export function addCardTo<T extends CardLike>(
  list: T[] | Nil,
  card: T | Nil,
  quantity?: number | string | Nil,
  options?: AddCardOptions<T>,
): number {
  const wanted = Numbers.ensureInteger(quantity);
  if (!list || !card || wanted <= 0) return 0;
  let entry = findCardIn(list, card, options);
  if (!entry) list.push((entry = { ...structuredClone(card), quantity: 0 }));

  const held = entry.quantity ?? 0;
  const limit = Numbers.ensureInteger(options?.maxQuantity);
  // A card's own limit is negative where a deck may hold any number of it.
  const added = limit > 0 ? Math.min(wanted, limit - held) : wanted;
  entry.quantity = held + added;
  options?.afterAddFn?.(entry);
  return added;
}

/** Gives the number of copies removed. An entry left without copies leaves the list. */
export function removeCardFrom<T extends CardLike>(
  list: T[] | Nil,
  card: T | Nil,
  quantity?: number | string | Nil,
  options?: Pick<AddCardOptions<T>, 'comparator'>,
): number {
  const entry = findCardIn(list, card, options);
  if (!list || !entry) return 0;
  const held = entry.quantity ?? 0;
  const removed = Math.max(Math.min(Numbers.ensureInteger(quantity), held), 0);
  entry.quantity = held - removed;
  if (entry.quantity < 1) list.splice(list.indexOf(entry), 1);
  return removed;
}

export function findCardIn<T extends CardLike>(
  list: readonly T[] | Nil,
  card: T | Nil,
  options?: Pick<AddCardOptions<T>, 'comparator'>,
): T | null {
  const matches = options?.comparator ?? isSameCard;
  return (card && list?.find((entry) => matches(entry, card))) ?? null;
}
