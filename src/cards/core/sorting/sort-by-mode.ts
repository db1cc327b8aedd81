/*
 * Picks the order that belongs to a mode and applies it to the caller's own array. Orders by date,
 * price or collector number go through `sortByRanking`, which takes a ranking and a direction. The
 * others are plain comparators handed to `sort`.
 */
import type { Nil } from '#util';
import type { CardLike } from '../records';
import * as order from './card-comparators';
import type { CardSortOptions } from './card-comparators';

export type { CardComparator, CardPriceSortOptions, CardSortOptions } from './card-comparators';

/** Sorts the list in place and returns it. A text that is no mode sorts by name. */
export function sortByMode<L extends (CardLike | Nil)[] | Nil>(
  mode: string | Nil,
  cards: L,
  options?: CardSortOptions,
): L {
  // A null or undefined list is handed back as it came, so callers need no check of their own.
  if (Array.isArray(cards)) sortInPlace(mode, cards, options);
  return cards;
}

function sortInPlace<T extends CardLike | Nil>(
  mode: string | Nil,
  cards: T[],
  options?: CardSortOptions,
): T[] {
  switch (mode) {
    case 'color: a-z':
      return cards.sort(order.byColorAlphabetical);
    case 'date: added':
      return order.sortByRanking(cards, order.dateAddedRanking(options), 'desc');
    case 'date: oldest first':
      return order.sortByRanking(cards, order.releaseRanking(options), 'asc');
    case 'date: recent first':
      return order.sortByRanking(cards, order.releaseRanking(options), 'desc');
    case 'mv: high to low':
      return cards.sort(order.reversed(order.byManaValue));
    case 'mv: low to high':
      return cards.sort(order.byManaValue);
    case 'price: high to low':
      return order.sortByRanking(cards, order.priceRanking(options), 'desc');
    case 'price: low to high':
      return order.sortByRanking(cards, order.priceRanking(options), 'asc');
    case 'set: a-z':
      return cards.sort(order.bySetCodeName);
    case 'set: collector number':
      return order.sortByRanking(cards, order.collectorNumberRanking(), 'asc');
    // Besides 'name', a missing mode and both 'type' modes end here.
    default:
      return cards.sort(order.byNameSetCode);
  }
}
