import { Dates, getOwn, type Nil, Numbers } from '#util';
import { hasFinish } from '../analyzer/card-rules';
import type { PriceOptions } from '../prices/price-lookups';
import { type CardLike, EMPTY_PRICE, type PriceResult, type PriceVariation } from '../records';

export type CardComparator = (a: CardLike | Nil, b: CardLike | Nil) => number;

export interface CardPriceSortOptions {
  getVariationFn?: (card: CardLike) => PriceVariation | Nil;
  getPriceFn?: (card: CardLike, options: PriceOptions) => Pick<PriceResult, 'price'>;
}

/** Sort options. All of them are passed on to the price function. */
export interface CardSortOptions extends PriceOptions {
  /** `addedProp` is the field of the details that says when an entry was added. */
  dates?: { addedProp?: string };
  /** `false` leaves cards of one release day as they stand. */
  fallbackAlphabetical?: boolean;
  prices?: CardPriceSortOptions;
}

/** An order by a number that takes some work to find, and by `tieBreak` among equal numbers. */
export interface Ranking {
  rankOf: (card: CardLike) => number;
  tieBreak: Compare;
}

type Compare = (a: CardLike, b: CardLike) => number;

export const byId: CardComparator = (a, b) => {
  if (!a || !b) return 0;
  return a.id && b.id ? collate(a.id, b.id) : Number(!a.id) - Number(!b.id);
};

export const byFoil: CardComparator = (a, b) =>
  Number(hasFinish(a, 'foil')) - Number(hasFinish(b, 'foil'));

export const alphabetical = absentLast(
  (a, b) =>
    compareCodes(a.name?.toLowerCase(), b.name?.toLowerCase()) || byId(a, b) || byFoil(a, b),
);

export const byCmcAlphabetical = absentLast(
  (a, b) => (a.cmc ?? 0) - (b.cmc ?? 0) || alphabetical(a, b),
);

export const byColorAlphabetical = absentLast(
  (a, b) => compareCodes(a.colors?.join(''), b.colors?.join('')) || alphabetical(a, b),
);

/** A card without a mana value ties with any other. */
export const byManaValue = absentLast(
  (a, b) => (a.cmc ?? NaN) - (b.cmc ?? NaN) || alphabetical(a, b),
);

export const byNameSetCode = absentLast(
  (a, b) =>
    collate(a.name, b.name) || collate(a.set_code, b.set_code) || byId(a, b) || byFoil(a, b),
);

export const bySetCodeName = absentLast(
  (a, b) => collate(a.set_code, b.set_code) || collate(a.name, b.name) || byFoil(a, b),
);

export function dateAddedRanking(options?: CardSortOptions): Ranking {
  const field = options?.dates?.addedProp ?? 'added';
  return {
    rankOf: (card) => timeOf(getOwn(card.details as Record<string, unknown> | Nil, field)),
    tieBreak: alphabetical,
  };
}

export function releaseRanking(options?: CardSortOptions): Ranking {
  return {
    rankOf: (card) => timeOf(card.released_at),
    tieBreak: options?.fallbackAlphabetical === false ? () => 0 : alphabetical,
  };
}

export function collectorNumberRanking(): Ranking {
  const numberOf = (card: CardLike) => Numbers.ensureInteger(card.collector_number);
  return {
    ...releaseRanking(),
    tieBreak: (a, b) =>
      (a.set_code && collate(a.set_code, b.set_code)) ||
      numberOf(a) - numberOf(b) ||
      collate(a.name, b.name) ||
      byFoil(a, b),
  };
}

export function priceRanking(options?: CardSortOptions): Ranking {
  const priceOf = priceReader(options);
  return {
    rankOf: (card) => priceOf(card).price || 0,
    tieBreak: (a, b) => collate(a.name, b.name) || byId(a, b) || byFoil(a, b),
  };
}

export function priceReader(
  options: CardSortOptions = {},
): (card: CardLike) => Pick<PriceResult, 'price'> {
  const { getPriceFn, getVariationFn } = options.prices ?? {};
  if (!getPriceFn) return () => EMPTY_PRICE;
  if (getVariationFn) {
    // All cards of a variation share their options: to copy them for each took a third of the sort.
    const optionsOf = new Map<PriceVariation | Nil, PriceOptions>();
    return (card) => {
      const variation = getVariationFn(card);
      const shared = optionsOf.get(variation) ?? { ...options, variation };
      optionsOf.set(variation, shared);
      return getPriceFn(card, shared);
    };
  }
  const asHeld: PriceOptions = { ...options, variation: 'default' };
  return (card) => getPriceFn(card, asHeld);
}

export function comparatorOf({ rankOf, tieBreak }: Ranking): CardComparator {
  return absentLast((a, b) => rankOf(a) - rankOf(b) || tieBreak(a, b));
}

/** The opposite order, its tie-breaks included. */
export function reversed(compare: CardComparator): CardComparator {
  return (a, b) => compare(b, a);
}

/**
 * Sorts in place as the ranking's comparator would. Each card is ranked once, and cards are only
 * compared with those of the same rank.
 */
export function sortByRanking<T extends CardLike | Nil>(
  cards: T[],
  ranking: Ranking,
  direction: 'asc' | 'desc',
): T[] {
  const falling = direction === 'desc';
  if (!cards.every(Boolean)) {
    const compare = comparatorOf(ranking);
    return cards.sort(falling ? reversed(compare) : compare);
  }

  const byRank = new Map<number, CardLike[]>();
  // A falling order is the rising one turned round; turning the list first keeps it stable.
  for (const card of (falling ? [...cards].reverse() : cards) as CardLike[]) {
    const rank = ranking.rankOf(card);
    const equals = byRank.get(rank);
    if (equals) equals.push(card);
    else byRank.set(rank, [card]);
  }
  let position = 0;
  for (const rank of Float64Array.from(byRank.keys()).sort()) {
    for (const card of byRank.get(rank)!.sort(ranking.tieBreak)) cards[position++] = card as T;
  }
  return falling ? cards.reverse() : cards;
}

function absentLast(compare: Compare): CardComparator {
  return (a, b) => (a && b ? compare(a, b) : Number(!a) - Number(!b));
}

function collate(a: string | Nil, b: string | Nil): number {
  return a === b ? 0 : (a ?? '').localeCompare(b ?? '');
}

function compareCodes(a = '', b = ''): number {
  return Number(a > b) - Number(a < b);
}

function timeOf(date: unknown): number {
  return Dates.ensureDate(date)?.getTime() ?? 0;
}
