import {
  type Card,
  type CardStats,
  getAllColorIdentities,
  getAverageCMC,
  mergeCardStats,
  type SetStats,
  sortColors,
} from '#cards/core';

/** Fewer days than this make no trend line worth showing. */
export const MIN_TREND_DAYS = 4;

/** The figures of a list of cards, such as a set or a binder. */
export interface ListTotals {
  stats: CardStats;
  averageCMC: number;
  colors: string[];
  basis: number;
  cards: { total: number; unique: number };
  sets: number;
}

export function totalsOf(cards: readonly Card[], { codes, ...bySet }: SetStats): ListTotals {
  const stats = mergeCardStats(codes.map((code) => bySet.stats[code]));
  const colors = getAllColorIdentities(cards, {
    includeColorless: true,
    fallbackToColorless: true,
  });
  return {
    stats,
    averageCMC: getAverageCMC(cards),
    colors: sortColors(colors.map(({ code }) => code)),
    basis: codes.reduce((sum, code) => sum + (bySet.basis[code] ?? 0), 0),
    cards: { total: stats.total, unique: new Set(cards.map((card) => card.oracle_id)).size },
    sets: codes.length,
  };
}

/** The value less the cost, in whole cents: two sums of the same prices may differ far below one. */
export function gainOf(
  { stats, basis }: Pick<ListTotals, 'stats' | 'basis'>,
  point: string,
): number {
  const value = stats.prices[point];
  return value === undefined ? 0 : Math.round((value - basis) * 100) / 100;
}

/**
 * The term that finds exactly this value: "keywords:Flash" would also find Flashback. Unquoted, the
 * second word of "First strike" would be a name.
 */
export function searchTermOf(field: string, value: string): string {
  return /\s/.test(value) ? `${field}="${value}"` : `${field}=${value}`;
}
