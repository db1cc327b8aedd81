import type { Nil } from '#util';
import type { CardSet, Rarity } from '../records';

export interface CardStats {
  /** The number of copies: each entry counts with its quantity. */
  total: number;
  /** Sums in US dollars, also those of euro and ticket prices, and of any point asked for. */
  prices: Record<'eur' | 'budget' | 'low' | 'high' | 'market' | 'tix', number> &
    Record<string, number>;
  rarities: Record<Rarity, number>;
}

export interface SetProgress {
  /** The distinct printings at hand. */
  count: number;
  /** 0 for a set of unknown size. */
  percent: number;
}

/** The statistics of a list, split by set. All records go by set code. */
export interface SetStats {
  /** The newest set first. */
  codes: string[];
  sets: Record<string, CardSet>;
  names: Record<string, string>;
  progress: Record<string, SetProgress>;
  stats: Record<string, CardStats>;
  basis: Record<string, number>;
}

export function emptyCardStats(): CardStats {
  return {
    total: 0,
    prices: { eur: 0, budget: 0, low: 0, high: 0, market: 0, tix: 0 },
    rarities: { common: 0, uncommon: 0, rare: 0, mythic: 0, special: 0 },
  };
}

export function mergeCardStats(stats: CardStats | Nil | readonly (CardStats | Nil)[]): CardStats {
  const merged = emptyCardStats();
  for (const one of [stats].flat()) {
    merged.total += one?.total ?? 0;
    addAll(merged.prices, one?.prices);
    addAll(merged.rarities, one?.rarities);
  }
  return merged;
}

function addAll(sums: Record<string, number>, amounts: Record<string, number> | Nil): void {
  for (const [key, amount] of Object.entries(amounts ?? {})) sums[key] = (sums[key] ?? 0) + amount;
}
