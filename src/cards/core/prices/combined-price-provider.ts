/*
 * Presents the functions of `combined-prices` as a `PriceProvider`. The lookups are plain
 * functions held as fields, while `getQuote` adds the rules for a displayed price and `getPrice`
 * takes its number from there. The points listed here tell which currency an empty quote is
 * labelled with.
 */
import type { Nil } from '#util';
import { type CardLike, type PricePoint, TIX } from '../records';
import * as prices from './combined-prices';
import {
  PriceProvider,
  type PriceQuery,
  type PriceQuote,
  TICKETS_DESCRIPTION,
} from './price-provider';
import { combinedSortProperties } from './price-sort-properties';

export type { PriceDetail, PriceDetailQuery, PriceSummaryQuery } from './combined-prices';

/** The default source: it mixes vendors, so that nearly every card has a price. */
export class CombinedPriceProvider extends PriceProvider {
  static readonly instance = new CombinedPriceProvider();

  protected readonly id = 'quivane';
  protected readonly name = 'Quivane';
  protected readonly defaultPoint = 'market';
  protected readonly points: readonly PricePoint[] = [
    {
      name: 'Auto',
      value: 'market',
      group: 'lowest',
      prop: 'usd',
      currency: 'USD',
      desc: 'Combine sources to display the most relevant price whenever possible.',
    },
    {
      name: 'Low',
      value: 'low',
      group: 'lowest',
      prop: 'usd',
      currency: 'USD',
      desc: 'Combine sources but display the lowest price whenever possible.',
    },
    {
      name: 'Mid',
      value: 'mid',
      group: 'average',
      prop: 'usd',
      currency: 'USD',
      desc: 'Combine sources but display the median price whenever possible.',
    },
    {
      name: 'Tix',
      value: TIX,
      group: 'lowest',
      prop: 'tix',
      currency: 'TIX',
      desc: TICKETS_DESCRIPTION,
    },
    {
      name: 'Euro',
      value: 'eur',
      group: 'lowest',
      prop: 'eur',
      currency: 'EUR',
      desc: 'Only show prices from European sources.',
    },
  ];

  /**
   * These functions don't use `this`, so they can be held as fields and called detached from the
   * provider.
   */
  readonly getPriceDetail = prices.getPriceDetail;
  readonly getDefaultPrice = prices.getDefaultPrice;
  readonly getPriceSummary = prices.getPriceSummary;
  readonly getPriceSummaryPoint = prices.getPriceSummaryPoint;
  readonly cardFinishSummarySuffix = prices.cardFinishSummarySuffix;

  getCurrency(query?: PriceQuery): string {
    return this.getPoint(query?.point)?.currency ?? 'USD';
  }

  getPrice(card: CardLike | Nil, query?: PriceQuery): number | undefined {
    return this.getQuote(card, query).price;
  }

  override getQuote(card: CardLike | Nil, query: PriceQuery = {}): PriceQuote {
    const { point, variation } = query;
    // Without a point and a variation this yields the card's default price, which may be in
    // tickets. With `market` named, a card that is only online gets no ticket price.
    let found = prices.getPriceDetail(card, { point, variation, defaultSimilar: true });
    // A ticket price of 0 counts as missing, too. A foil card with nothing but an average
    // `tix_foil` of 6 is then quoted at 6 TIX.
    if (!found.price && point === TIX) {
      found = prices.getPriceSummary(card, { point, variation, range: 'average' });
    }
    // The currency found goes before that of the point, as the two can differ: asked for euros, a
    // card with just a market price of 3 is quoted as 3 USD.
    return { price: found.price ?? undefined, currency: found.currency ?? this.getCurrency(query) };
  }

  getSortProperties(query?: PriceQuery): string[] {
    return combinedSortProperties(query?.point);
  }
}
