import { listify } from '#cards/core/pure';
import {
  type Binder,
  type BinderPricePoint,
  type BinderPriceTrends,
  type Listed,
  sumQuantities,
} from '#collection/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import { toCents } from '../prices/cents';
import { priceTrendsOf } from '../prices/price-motion';

const PERIODS = ['daily', 'weekly', 'monthly'] as const;
const DOLLAR_POINTS = ['low', 'mid', 'market', 'high'] as const;

/** What today's entries were worth on earlier days. Empty while the catalogue has no history. */
export function binderTrends(binder: Binder, catalogue: Catalogue): BinderPriceTrends {
  const trends: BinderPriceTrends = { daily: [], weekly: [], monthly: [] };
  const { priceDays } = catalogue;
  if (!priceDays) return trends;
  const sumsByDay = new Map<unknown, BinderPricePoint>();

  for (const [id, entries] of Map.groupBy(listify(binder.cards), (entry) => entry.id)) {
    const card = catalogue.byId(id);
    if (!card) continue;
    const history = priceTrendsOf(card, priceDays);
    const foils = sumQuantities(entries.filter(isFoil));
    const others = sumQuantities(entries) - foils;
    for (const period of PERIODS) {
      for (const prices of history[period]) {
        let sums = sumsByDay.get(prices.date);
        if (!sums) sumsByDay.set(prices.date, (sums = { date: prices.date }));
        if (!trends[period].includes(sums)) trends[period].push(sums);
        const foil = amountOf(prices, 'foil');
        for (const point of DOLLAR_POINTS) {
          const plain = amountOf(prices, point);
          const value = others * (plain || foil) + foils * (foil || plain);
          sums[point] = toCents(amountOf(sums, point) + value);
        }
      }
    }
  }
  // A printing has no point for the days before its first price.
  for (const period of PERIODS)
    trends[period].sort((a, b) => `${a.date}`.localeCompare(`${b.date}`));
  return trends;
}

function isFoil({ details, foil }: Listed): boolean {
  return details?.finish ? details.finish !== 'nonfoil' : !!foil;
}

function amountOf(prices: Partial<BinderPricePoint>, point: string): number {
  return Number(prices[point]) || 0;
}
