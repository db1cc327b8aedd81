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

/** What today's entries were worth on earlier days. Empty for real cards, which have no history. */
export function binderTrends(binder: Binder, catalogue: Catalogue): BinderPriceTrends {
  const trends: BinderPriceTrends = { daily: [], weekly: [], monthly: [] };
  if (!catalogue.facts.isSample) return trends;

  for (const [id, entries] of Map.groupBy(listify(binder.cards), (entry) => entry.id)) {
    const card = catalogue.byId(id);
    if (!card) continue;
    const history = priceTrendsOf(card);
    const foils = sumQuantities(entries.filter(isFoil));
    const others = sumQuantities(entries) - foils;
    for (const period of PERIODS) {
      // Every printing's history has the same days.
      for (const [day, prices] of history[period].entries()) {
        const sums = (trends[period][day] ??= { date: prices.date });
        const foil = amountOf(prices, 'foil');
        for (const point of DOLLAR_POINTS) {
          const plain = amountOf(prices, point);
          const value = others * (plain || foil) + foils * (foil || plain);
          sums[point] = toCents(amountOf(sums, point) + value);
        }
      }
    }
  }
  return trends;
}

function isFoil({ details, foil }: Listed): boolean {
  return details?.finish ? details.finish !== 'nonfoil' : !!foil;
}

function amountOf(prices: Partial<BinderPricePoint>, point: string): number {
  return Number(prices[point]) || 0;
}
