import { getOwn, type Nil } from '#util';

/** Which printings a deck's price is taken from: "exact" is the ones that it holds. */
export const PRICE_SUMMARY_RANGES = ['lowest', 'budget', 'average', 'exact', 'highest'] as const;
export type PriceSummaryRange = (typeof PRICE_SUMMARY_RANGES)[number];

const POINTS_BY_RANGE = { lowest: 'low', budget: 'budget', average: 'market', highest: 'high' };

/** Points in a currency of their own, which an average keeps. */
const CURRENCY_POINTS: readonly unknown[] = ['eur', 'tix'];

export function getPriceStatsPointForRange(
  range: string | Nil,
  { point }: { point?: string } = {},
): string | undefined {
  if (range === 'exact' || (range === 'average' && CURRENCY_POINTS.includes(point))) return point;
  return getOwn(POINTS_BY_RANGE, range ?? '');
}

export function getPriceRange(
  range: PriceSummaryRange,
): Exclude<PriceSummaryRange, 'exact'> | null {
  return range === 'exact' ? null : range;
}
