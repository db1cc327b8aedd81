import type { CardPriceMotion, PriceTrendPoint } from '#cards/core/pure';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
import { HISTORY_DAYS, PERIODS, perPeriod, PriceHistory } from './price-history';

/** Adds the price history to a card of the sample. For real cards none is known, or invented. */
export function withPriceMotion(card: FullCard, { facts }: Catalogue): FullCard {
  if (!facts.isSample) return card;
  const history = new PriceHistory(card);
  const table = (metric: 'difference' | 'percent') =>
    perPeriod((days) =>
      Object.fromEntries(
        history.points.map((point) => [point, history.change(point, days)[metric]]),
      ),
    );
  const price_motion: CardPriceMotion = {
    ...perPeriod((days) => history.series(days)),
    motion: { difference: table('difference'), percent: table('percent') },
  };
  return { ...card, price_motion };
}

/** One chart joins the three lists, so they don't overlap: the further back, the coarser. */
export function priceTrendsOf(card: FullCard): Record<keyof typeof PERIODS, PriceTrendPoint[]> {
  const history = new PriceHistory(card);
  return {
    daily: history.series(PERIODS.daily, 0, 28),
    weekly: history.series(PERIODS.weekly, 35, 84),
    monthly: history.series(PERIODS.monthly, HISTORY_DAYS),
  };
}
