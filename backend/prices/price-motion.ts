/*
 * Turns the known prices of a printing into plain data in two shapes: series and changes attached
 * to a copy of the card, and three lists that join into one chart. Both build a PriceHistory per
 * call and take their steps from the same periods.
 */
import type { CardPriceMotion, PriceTrendPoint } from '#cards/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
import {
  type PERIODS,
  perPeriod,
  type PriceDays,
  PriceHistory,
  TREND_RANGES,
} from './price-history';

/** Adds the price history to a card, if the catalogue has one. */
export function withPriceMotion(card: FullCard, { priceDays }: Catalogue): FullCard {
  if (!priceDays) return card;
  const history = new PriceHistory(card, priceDays);
  const table = (metric: 'difference' | 'percent') =>
    perPeriod((days) =>
      Object.fromEntries(
        history.points.flatMap((point) => {
          const change = history.change(point, days);
          return change ? [[point, change[metric]]] : [];
        }),
      ),
    );
  // All three series reach back the same 90 days and differ only in step: 1, 7 or 30 days.
  const price_motion: CardPriceMotion = {
    ...perPeriod((days) => history.series(days)),
    motion: { difference: table('difference'), percent: table('percent') },
  };
  return { ...card, price_motion };
}

/** Three lists for one chart: the further back, the coarser. */
export function priceTrendsOf(
  card: FullCard,
  days: PriceDays,
): Record<keyof typeof PERIODS, PriceTrendPoint[]> {
  const history = new PriceHistory(card, days);
  // Days 0 to 29 go by day, 30 to 89 by week and 90 to 365 by month, so no day is in two lists.
  return {
    daily: history.series(...TREND_RANGES.daily),
    weekly: history.series(...TREND_RANGES.weekly),
    monthly: history.series(...TREND_RANGES.monthly),
  };
}
