import { getSupportedFinish, listify } from '#cards/core/pure';
import {
  type Binder,
  type BinderPricePoint,
  type BinderPriceTrends,
  type Listed,
  sumQuantities,
} from '#collection/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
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
    // As in the binder's total: each finish by its own price, and without one at nothing.
    const foils = sumQuantities(entries.filter((entry) => isFoil(card, entry)));
    const others = sumQuantities(entries) - foils;
    for (const period of PERIODS) {
      for (const prices of history[period]) {
        let sums = sumsByDay.get(prices.date);
        if (!sums) sumsByDay.set(prices.date, (sums = { date: prices.date }));
        if (!trends[period].includes(sums)) trends[period].push(sums);
        const ofFoils = foils * amountOf(prices, 'foil');
        for (const point of DOLLAR_POINTS) {
          const value = others * amountOf(prices, point) + ofFoils;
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

/** A printing without the entry's finish counts in the one that it has. */
function isFoil(card: FullCard, { details, foil }: Listed): boolean {
  const finish = details?.finish ?? (foil ? 'foil' : 'nonfoil');
  return getSupportedFinish(card, { finish, default: 'nonfoil' }) !== 'nonfoil';
}

function amountOf(prices: Partial<BinderPricePoint>, point: string): number {
  return Number(prices[point]) || 0;
}
