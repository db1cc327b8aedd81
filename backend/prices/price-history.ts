import type { CardPrices, PriceTrendPoint } from '#cards/core/pure';
import type { FullCard } from '../catalogue/full-card';
import { SeededRandom } from '../random/seeded-random';
import { shareOf, toCents } from './cents';

export const HISTORY_DAYS = 90;

/** The length of each period in days. */
export const PERIODS = { daily: 1, weekly: 7, monthly: 30 };

export function perPeriod<Value>(valueOf: (days: number) => Value): Record<string, Value> {
  return Object.fromEntries(
    Object.entries(PERIODS).map(([period, days]) => [period, valueOf(days)]),
  );
}

const DAY = 86_400_000;

export interface PriceChange {
  current: number;
  difference: number;
  percent: number;
}

function pointsOf({
  tcgplayer,
  scryfall,
  cardkingdom,
}: CardPrices): Record<string, number | undefined> {
  return {
    ...tcgplayer?.prices,
    foil: tcgplayer?.prices_foil?.market ?? tcgplayer?.prices_etched?.market,
    eur: scryfall?.eur,
    eur_foil: scryfall?.eur_foil,
    tix: scryfall?.tix,
    buy: cardkingdom?.usd_buy,
  };
}

/** A walk backwards from 1: a trend of the card's own, some noise, and now and then a jump. */
function walk(seed: string): number[] {
  const random = new SeededRandom(`history ${seed}`);
  const trend = random.between(-0.004, 0.004);
  let factor = 1;
  const earlier = Array.from({ length: HISTORY_DAYS }, () => {
    const jump = random.chance(0.02) ? random.between(-0.25, 0.25) : 0;
    return (factor *= 1 + trend + random.between(-0.025, 0.025) + jump);
  });
  return [1, ...earlier];
}

/** The made-up history of a printing of the sample. It ends today, at the printing's prices. */
export class PriceHistory {
  /** The names of the price points that the printing has. */
  readonly points: string[];
  private readonly today: Record<string, number | undefined>;
  private readonly factors: number[];

  constructor({ id, prices }: FullCard) {
    this.today = pointsOf(prices);
    this.points = Object.keys(this.today).filter((point) => this.today[point]);
    this.factors = walk(id);
  }

  /** Oldest first: a point every `step` days, from `from` days ago back to `to` days ago. */
  series(step: number, from = 0, to = HISTORY_DAYS): PriceTrendPoint[] {
    const series: PriceTrendPoint[] = [];
    for (let daysAgo = from; this.points.length && daysAgo <= to; daysAgo += step) {
      series.unshift({
        // Noon, which is the same day in nearly every time zone.
        date: `${new Date(Date.now() - daysAgo * DAY).toISOString().slice(0, 10)}T12:00:00.000Z`,
        ...Object.fromEntries(this.points.map((point) => [point, this.priceAt(point, daysAgo)])),
      });
    }
    return series;
  }

  change(point: string, days: number): PriceChange {
    const [current, before] = [this.priceAt(point, 0), this.priceAt(point, days)];
    const difference = toCents(current - before);
    return { current, difference, percent: before && toCents((difference / before) * 100) };
  }

  private priceAt(point: string, daysAgo: number): number {
    return shareOf(this.today[point], this.factors[daysAgo] ?? 1) ?? 0;
  }
}
