import type { CardPrices, PriceTrendPoint } from '#cards/core/pure';
import type { FullCard } from '../catalogue/full-card';
import { toCents } from './cents';

export const HISTORY_DAYS = 90;

/** The length of each period in days. */
export const PERIODS = { daily: 1, weekly: 7, monthly: 30 };

export function perPeriod<Value>(valueOf: (days: number) => Value): Record<string, Value> {
  return Object.fromEntries(
    Object.entries(PERIODS).map(([period, days]) => [period, valueOf(days)]),
  );
}

/**
 * One chart joins these three, so they don't overlap: step, first and last day before the end. The
 * first day of the weekly range is the one that the movers of a month look back to.
 */
export const TREND_RANGES = {
  daily: [PERIODS.daily, 0, PERIODS.monthly - 1],
  weekly: [PERIODS.weekly, PERIODS.monthly, HISTORY_DAYS - 1],
  monthly: [PERIODS.monthly, HISTORY_DAYS, 365],
} as const;

export const DAY = 86_400_000;

export interface PriceChange {
  current: number;
  difference: number;
  percent: number;
}

export function pointsOf({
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

/** The days for which prices are known: made up for the sample, kept from bulk files otherwise. */
export interface PriceDays {
  /** The time of the newest day, which has the catalogue's own prices. */
  readonly end: number;
  /** How many days before the end each one lies, ascending from 0. */
  readonly daysAgo: readonly number[];
  /** Looks up a printing's earlier prices. */
  pricesOf(card: FullCard): (point: string, daysAgo: number) => number | undefined;
}

/** The first of the days in every stretch of `step` days, from `from` days ago to `to` days ago. */
export function thinOut(
  daysAgo: readonly number[],
  step: number,
  from: number,
  to: number,
): number[] {
  const inRange = daysAgo.filter((day) => day >= from && day <= to);
  const stretchOf = (day = -Infinity) => Math.floor((day - from) / step);
  return inRange.filter((day, at) => stretchOf(day) !== stretchOf(inRange[at - 1]));
}

/** The prices of one printing over time. */
export class PriceHistory {
  /** The names of the price points that the printing has. */
  readonly points: string[];
  private readonly priceAt: ReturnType<PriceDays['pricesOf']>;

  constructor(
    card: FullCard,
    private readonly days: PriceDays,
  ) {
    const today = pointsOf(card.prices);
    this.points = Object.keys(today).filter((point) => today[point]);
    this.priceAt = days.pricesOf(card);
  }

  /** Oldest first: a point every `step` days, from `from` days ago back to `to` days ago. */
  series(step: number, from = 0, to = HISTORY_DAYS): PriceTrendPoint[] {
    return thinOut(this.days.daysAgo, step, from, to)
      .reverse()
      .flatMap((daysAgo) => {
        const prices = this.points
          .map((point) => [point, this.priceAt(point, daysAgo)] as const)
          .filter(([, price]) => price);
        // Noon, which is the same day in nearly every time zone.
        const date = `${new Date(this.days.end - daysAgo * DAY).toISOString().slice(0, 10)}T12:00:00.000Z`;
        return prices.length ? { date, ...Object.fromEntries(prices) } : [];
      });
  }

  /** Against the day that long ago, else the next known one up to twice as long ago. */
  change(point: string, days: number): PriceChange | undefined {
    const then = this.days.daysAgo.find((day) => day >= days && day <= 2 * days);
    const [current, before] = [this.priceAt(point, 0), then && this.priceAt(point, then)];
    if (!current || !before) return undefined;
    const difference = toCents(current - before);
    return { current, difference, percent: toCents((difference / before) * 100) };
  }
}
