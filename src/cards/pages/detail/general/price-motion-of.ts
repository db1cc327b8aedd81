import {
  type Card,
  getSupportedFinish,
  type PriceMotionView,
  type PriceTrendPoint,
} from '#cards/core';

/** The fewest prices for which a chart line is drawn. */
const FEWEST_PRICES = 4;

export interface CardDetailPriceMotion {
  /** The chosen price point, or its foil counterpart for a printing that is only made in foil. */
  point: string;
  series: readonly PriceTrendPoint[];
  /** Whether the series is worth a chart. */
  available: boolean;
  /** Whether prices are known over the period. If not, the change is given as 0. */
  isChangeKnown: boolean;
  /** The price change in US dollars. */
  difference: number;
  percent: number;
}

export function priceMotionOf(
  card: Card,
  { period, point: chosen }: Pick<PriceMotionView, 'period' | 'point'>,
): CardDetailPriceMotion {
  const isPlain = getSupportedFinish(card, { default: 'nonfoil' }) === 'nonfoil';
  const point = isPlain ? chosen || 'market' : chosen === 'eur' ? 'eur_foil' : 'foil';
  const history = card.price_motion?.[period];
  const series = Array.isArray(history) ? history : [];
  const { difference, percent } = card.price_motion?.motion ?? {};
  return {
    point,
    series,
    available: series.filter((day) => day[point]).length >= FEWEST_PRICES,
    isChangeKnown: difference?.[period]?.[chosen] !== undefined,
    difference: difference?.[period]?.[chosen] ?? 0,
    percent: percent?.[period]?.[chosen] ?? 0,
  };
}
