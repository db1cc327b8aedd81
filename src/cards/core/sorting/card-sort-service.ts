/*
 * Offers the list orders as static members for callers that sort with a comparator. The wrappers
 * below turn the comparators and rankings of `card-comparators` into factories of one shape: call
 * one with the options and pass the result to `sort`. The instance methods are shortcuts that do
 * both steps.
 */
import { Service } from '@angular/core';
import type { CardLike } from '../records';
import * as order from './card-comparators';
import type { CardComparator, CardSortOptions, Ranking } from './card-comparators';
import { sortByMode } from './sort-by-mode';

type ComparatorFactory = (options?: CardSortOptions) => CardComparator;
type RankingFactory = (options?: CardSortOptions) => Ranking;

/**
 * Drops the options, so the comparator is the same one for each caller.
 */
const fixed =
  (comparator: CardComparator): ComparatorFactory =>
  () =>
    comparator;
/**
 * The ranking is built when the factory is called, so other options need a new comparator.
 */
const rising =
  (ranking: RankingFactory): ComparatorFactory =>
  (options) =>
    order.comparatorOf(ranking(options));
/**
 * Reverses the tie-break as well: cards of equal price run from z to a here, and from a to z with
 * `rising`.
 */
const falling =
  (ranking: RankingFactory): ComparatorFactory =>
  (options) =>
    order.reversed(order.comparatorOf(ranking(options)));

/**
 * The orders of card lists in memory. Prefer `sortByMode` for long lists: it reads each price or
 * date once, where a comparator has to read it for every comparison.
 */
@Service()
export class CardSortService {
  static readonly SORT_ID = order.byId;
  static readonly SORT_FOIL = order.byFoil;
  static readonly SORT_ALPHABETICAL = fixed(order.alphabetical);
  static readonly SORT_CMC_ALPHABETICAL = fixed(order.byCmcAlphabetical);
  static readonly SORT_COLOR_ALPHABETICAL = fixed(order.byColorAlphabetical);
  static readonly SORT_DATE_ADDED_LOW_HIGH = rising(order.dateAddedRanking);
  static readonly SORT_DATE_ADDED_HIGH_LOW = falling(order.dateAddedRanking);
  static readonly SORT_DATE_RELEASED_LOW_HIGH = rising(order.releaseRanking);
  static readonly SORT_DATE_RELEASED_HIGH_LOW = falling(order.releaseRanking);
  static readonly SORT_MV_LOW_HIGH = fixed(order.byManaValue);
  static readonly SORT_MV_HIGH_LOW = fixed(order.reversed(order.byManaValue));
  static readonly SORT_NAME_SET_CODE = fixed(order.byNameSetCode);
  static readonly SORT_PRICE_LOW_HIGH = rising(order.priceRanking);
  static readonly SORT_PRICE_HIGH_LOW = falling(order.priceRanking);
  static readonly SORT_SET_CODE_NAME = fixed(order.bySetCodeName);
  static readonly SORT_SET_COLLECTOR_NUMBER = rising(order.collectorNumberRanking);
  static readonly GET_PRICE_FN = order.priceReader;
  static readonly sortByMode = sortByMode;

  /**
   * Reorders `cards` itself and returns the same array. The order is a `fixed` one, so `options`
   * have no effect.
   */
  sortCards<T extends CardLike>(cards: T[], options?: CardSortOptions): T[] {
    return cards.sort(CardSortService.SORT_CMC_ALPHABETICAL(options));
  }

  sortCardsAlphabetical<T extends CardLike>(cards: T[], options?: CardSortOptions): T[] {
    return cards.sort(CardSortService.SORT_ALPHABETICAL(options));
  }
}
