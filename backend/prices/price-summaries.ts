import type { CurrencyPrices, PriceRange } from '#cards/core/pure';
import type { FullCard } from '../catalogue/full-card';
import { toCents } from './cents';
import { FINISH_SUFFIXES } from './to-prices';

type Summary = Record<PriceRange, CurrencyPrices>;

interface Printing {
  row: number;
  market: CurrencyPrices;
  /** The cheapest offers, where they are known. */
  low: CurrencyPrices;
  /** Oversized and gold-bordered printings are no copies to play with. */
  playable: boolean;
}

/** A printing that costs more than so many times the median is no common version. */
const COLLECTORS_FACTOR = 3;

function averageOfCommon(ascending: number[]): number {
  const median = ascending[(ascending.length - 1) >> 1] ?? 0;
  const common = ascending.filter((amount) => amount <= median * COLLECTORS_FACTOR);
  return toCents(common.reduce((sum, amount) => sum + amount) / common.length);
}

function summarise(all: Printing[]): Summary {
  const printings = all.some(({ playable }) => playable)
    ? all.filter(({ playable }) => playable)
    : all;
  const summary: Summary = { lowest: {}, budget: {}, average: {}, highest: {} };
  const keys = new Set(
    printings.flatMap(({ market }) => Object.keys(market) as (keyof CurrencyPrices)[]),
  );
  for (const key of keys) {
    const amounts = printings.flatMap(({ market }) => market[key] ?? []).sort((a, b) => a - b);
    summary.lowest[key] = Math.min(...amounts, ...printings.flatMap(({ low }) => low[key] ?? []));
    summary.budget[key] = amounts[0];
    summary.average[key] = averageOfCommon(amounts);
    summary.highest[key] = amounts.at(-1);
  }
  return summary;
}

/** Sums up the prices of each card over all its printings. */
export class PriceSummaries {
  private readonly cards = new Map<string, Printing[]>();

  add(row: number, { oracle_id, prices, oversized, border_color }: FullCard): void {
    const low: CurrencyPrices = {};
    for (const suffix of FINISH_SUFFIXES)
      low[`usd${suffix}`] = prices.tcgplayer?.[`prices${suffix}`]?.low;
    const printings = this.cards.get(oracle_id) ?? [];
    const playable = !oversized && border_color !== 'gold';
    printings.push({ row, market: prices.scryfall ?? {}, low, playable });
    this.cards.set(oracle_id, printings);
  }

  /** Leaves out the cards without any price. */
  *finish(): Generator<{ oracleId: string; rows: number[]; summary: Summary }> {
    for (const [oracleId, printings] of this.cards) {
      const summary = summarise(printings);
      if (!Object.keys(summary.budget).length) continue;
      yield { oracleId, rows: printings.map(({ row }) => row), summary };
    }
  }
}
