import { type CardLike, type CardRef, isSameOracleCard } from '#cards/core/pure';
import { type Nil, Numbers } from '#util';
import { type DeckCard, type DeckLike, type DeckZoneKey, zoneOf } from '../records';

/** Whether an entry of a list is the one that `card` stands for. */
export type EntryComparator = (entry: CardLike, card: CardLike) => boolean;

export interface EntryMatchOptions {
  comparator?: EntryComparator;
}

type List<T> = readonly T[] | Nil;

function updateList<T extends CardRef>(
  list: List<T>,
  card: CardLike | Nil,
  changes: Partial<NoInfer<T>>,
  options?: EntryMatchOptions,
): T[] {
  if (!card) return (list ?? []) as T[];
  const matches = matcherOf(card, options);
  return (list ?? []).map((entry) => (matches(entry) ? { ...entry, ...changes } : entry));
}

/** All matching entries get the first one's quantity plus the difference, and go at 0 or below. */
function updateListCardQuantityDifference<T extends CardRef>(
  list: readonly T[],
  card: CardRef,
  difference: number,
  options?: EntryMatchOptions,
): (T | DeckCard)[] {
  const first = list.find(matcherOf(card, options));
  const quantity = Numbers.ensureInteger(first?.quantity) + Numbers.ensureInteger(difference);
  if (!first) return quantity > 0 ? updateListCardAdd(list, card, quantity) : (list as T[]);
  return quantity > 0
    ? updateListCardQuantity(list, card, quantity, options)
    : updateListCardRemove(list, card, options);
}

function updateListCardAdd<T extends CardRef>(
  list: List<T>,
  { id, oracle_id }: CardRef,
  quantity: number,
): (T | DeckCard)[] {
  return [...(list ?? []), { id, oracle_id, quantity }];
}

function updateListCardRemove<T extends CardRef>(
  list: List<T>,
  card: CardLike | Nil,
  options?: EntryMatchOptions,
): T[] {
  const matches = matcherOf(card, options);
  return (list ?? []).filter((entry) => !matches(entry));
}

function updateListCardQuantity<T extends CardRef>(
  list: List<T>,
  card: CardLike | Nil,
  quantity: number,
  options?: EntryMatchOptions,
): T[] {
  return updateList(list, card, { quantity } as Partial<T>, options);
}

/** Changes the printing of the matching entries. */
function updateListVersion<T extends CardRef>(
  list: List<T>,
  card: CardLike | Nil,
  id: string,
  options?: EntryMatchOptions,
): T[] {
  return updateList(list, card, { id } as Partial<T>, options);
}

function matcherOf(card: CardLike | Nil, options?: EntryMatchOptions) {
  const comparator = options?.comparator ?? isSameOracleCard;
  return (entry: CardLike) => !!card && comparator(entry, card);
}

/** Makes an update of a list into the same update of one zone of a deck. */
function onZone<Args extends unknown[]>(update: (list: DeckCard[], ...args: Args) => DeckCard[]) {
  return <D extends DeckLike | Nil>(deck: D, zone: DeckZoneKey, ...args: Args): D =>
    deck && { ...deck, [zone]: update(zoneOf(deck, zone), ...args) };
}

/**
 * Updates of a list of entries, and of one zone of a deck. They leave their input as it is and
 * share with it whatever they don't change. Without a comparator every entry of the card matches.
 */
export const CardListUpdates = {
  updateList,
  updateListCardQuantityDifference,
  updateListCardAdd,
  updateListCardRemove,
  updateListCardQuantity,
  updateListVersion,
  updateDeckCardQuantityDifference: onZone(updateListCardQuantityDifference<DeckCard>),
  updateDeckCardAdd: onZone(updateListCardAdd<DeckCard>),
  updateDeckCardRemove: onZone(updateListCardRemove<DeckCard>),
  updateDeckCardQuantity: onZone(updateListCardQuantity<DeckCard>),
  updateDeckCardVersion: onZone((list, card: CardRef, options?: EntryMatchOptions) =>
    updateListVersion(list, card, card?.id, options),
  ),
} as const;
