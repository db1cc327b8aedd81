/*
 * Adds up what a list of cards cost or is worth, in US dollars. Both exported functions walk the
 * list once, skip empty entries and hand each card to a `Valuer`, which looks up a price, converts
 * it and multiplies it by the quantity. `getCostBasis` returns a single sum and prefers a recorded
 * purchase price, while `getCardStats` also counts copies and rarities and adds to several price
 * sums in place. In both, the `summary` option decides whether amounts come from the card's own
 * prices or from its summary.
 */
import { type Nil, Numbers } from '#util';
import { getSupportedFinish } from '../analyzer/card-rules';
import { convertAmount } from '../currencies/amounts';
import type { CurrencyConfig } from '../currencies/currency-config';
import { lookUpPrice, lookUpPriceSummary, type PriceConfig } from '../prices/pure';
import { type CardLike, type PriceRange, type PriceResult, type Rarity, TIX } from '../records';
import { type CardStats, emptyCardStats } from './card-stats';

export type ValuedCards = readonly (CardLike | Nil)[] | Nil;

/** The prices and rates under which a whole list is valued. */
export interface ValuationTerms {
  config: PriceConfig;
  rates: Pick<CurrencyConfig, 'rates'> | Nil;
}

export interface BasisOptions {
  /** `default` lets a card without a price count at its average. It is on without any `detail`. */
  detail?: { point?: string | Nil; default?: boolean };
  /** Values each card by its summary over all printings, not by its own price. */
  summary?: boolean;
  /** Prices the entry's finish and nothing else; otherwise tickets may stand in. */
  useVariation?: boolean;
}

export interface StatsOptions extends BasisOptions {
  /** The cards that it rejects are worth nothing wherever a summary price would count. */
  priceFilter?: (card: CardLike) => boolean;
}

/** What the cards cost in US dollars: the price paid where it is recorded, else their value. */
export function getCostBasis(
  cards: ValuedCards,
  terms: ValuationTerms,
  { detail, summary, useVariation }: BasisOptions = {},
): number {
  const valuer = new Valuer(terms, { detail, useVariation });
  let basis = 0;
  for (const card of cards ?? []) {
    if (!card || (summary && !card.prices?.summary)) continue;
    const paid = card.details?.priceAcquired;
    // The recorded amount is per copy and is added as it stands, without conversion: 2.5 paid for
    // each of 4 copies adds 10. A negative amount adds 0 and so can't lower the basis.
    if (Numbers.isNumeric(paid)) basis += Math.max(paid * quantityOf(card), 0);
    else if (summary) basis += valuer.inRange(card, detail?.point || 'usd', 'average');
    else basis += valuer.atPointOrAverage(card, detail?.point || 'market');
  }
  return basis;
}

export function getCardStats(
  cards: ValuedCards,
  terms: ValuationTerms,
  options: StatsOptions = {},
): CardStats {
  const stats = emptyCardStats();
  const point = options.detail?.point;
  // The asked point gets its key before the loop, so the result has it even for an empty list.
  if (point) stats.prices[point] = 0;

  const valuer = new Valuer(terms, options);
  const addPrices = options.summary ? addSummaryPrices : addOwnPrices;
  for (const card of cards ?? []) {
    if (!card) continue;
    const quantity = quantityOf(card);
    const rarity = card.rarity as Rarity;
    stats.total += quantity;
    // A rarity without a key of its own is not tallied, but its copies are still in `total`, so
    // the rarities can add up to less.
    if (Object.hasOwn(stats.rarities, rarity)) stats.rarities[rarity] += quantity;
    addPrices(stats.prices, card, valuer, point);
  }
  return stats;
}

type Sums = CardStats['prices'];

function addSummaryPrices(sums: Sums, card: CardLike, valuer: Valuer, asked: string | Nil): void {
  if (!card.prices?.summary) return;
  const point = asked || 'usd';
  sums.eur += valuer.inRange(card, 'eur', 'average');
  sums.tix += valuer.inRange(card, TIX, 'average');
  sums.budget += valuer.inRange(card, point, 'budget');
  sums.low += valuer.inRange(card, point, 'lowest');
  sums.market += valuer.inRange(card, point, 'average');
  sums.high += valuer.inRange(card, point, 'highest');
}

const DOLLAR_POINTS = ['low', 'market', 'high'] as const;
const SUMMED_POINTS: readonly string[] = [...DOLLAR_POINTS, 'eur', TIX];

function addOwnPrices(sums: Sums, card: CardLike, valuer: Valuer, asked: string | Nil): void {
  // Without a euro point, the lowest summary price stands in only if the fallback is on. Tickets
  // take their average summary in either case.
  if (valuer.hasPoint('eur')) sums.eur += valuer.atPoint(card, 'eur');
  else if (valuer.fallsBack) sums.eur += Math.max(valuer.inRange(card, 'eur', 'lowest'), 0);

  if (valuer.hasPoint(TIX)) sums.tix += valuer.atPoint(card, TIX);
  else sums.tix += Math.max(valuer.inRange(card, TIX, 'average'), 0);

  for (const point of DOLLAR_POINTS) sums[point] += valuer.atPointOrAverage(card, point);
  // A point that is summed above is skipped here, or asking for `market` would count each card
  // twice.
  if (asked && !SUMMED_POINTS.includes(asked)) {
    sums[asked] = (sums[asked] ?? 0) + valuer.atPointOrAverage(card, asked);
  }
}

/** Gives the worth of all copies of an entry in US dollars. */
class Valuer {
  readonly fallsBack: boolean;

  constructor(
    private readonly terms: ValuationTerms,
    private readonly options: StatsOptions,
  ) {
    // Leaving out `detail` turns the fallback on, but a `detail` with nothing except a `point`
    // turns it off.
    this.fallsBack = !options.detail || !!options.detail.default;
  }

  hasPoint(point: string): boolean {
    return this.terms.config.provider.hasPoint(point);
  }

  atPoint(card: CardLike, point: string): number {
    const finish = card.details?.finish ?? 'nonfoil';
    const query = this.options.useVariation
      ? { point, variation: getSupportedFinish(card, { finish }) }
      : { point, default: true };
    return Math.max(this.worth(card, lookUpPrice(card, query, this.terms.config)), 0);
  }

  atPointOrAverage(card: CardLike, point: string): number {
    const value = this.atPoint(card, point);
    // An own price of 0 counts as missing, so it is what sends a card on to its average.
    if (value || !this.fallsBack || !card.prices?.summary) return value;
    return Math.max(this.inRange(card, point, 'average'), 0);
  }

  inRange(card: CardLike, point: string, range: PriceRange): number {
    const { priceFilter } = this.options;
    // The filter sits here and not in `atPoint`, so a rejected card keeps its own price and loses
    // just the summary.
    if (priceFilter && !priceFilter(card)) return 0;
    return this.worth(card, lookUpPriceSummary(card, { point, range }));
  }

  private worth(card: CardLike, { price, currency }: PriceResult): number {
    const exchange = { sourceCurrency: currency, config: this.terms.rates };
    // The currency is that of the price found, not of the point asked for, since a lookup may
    // answer in another one. At 2 dollars after conversion, 3 copies give 6.
    return quantityOf(card) * convertAmount(price, 'USD', exchange);
  }
}

function quantityOf(card: CardLike): number {
  return Numbers.ensureInteger(card.quantity, 1);
}
