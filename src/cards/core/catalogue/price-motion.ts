import { type Nil, Objects } from '#util';
import type { Card } from '../records';
import type { MoversAndShakers, PriceMoverCategories } from '../search';

/** Names one list of movers. */
export interface PriceMotionView {
  category: string;
  period: string;
  metric: string;
  point: string;
}

/** The currency of a history's amounts at a price point, such as "eur_foil". */
export function currencyOfPoint(point: string | Nil): string {
  return /^(eur|tix)/.exec(point ?? '')?.[0].toUpperCase() ?? 'USD';
}

/** What can be chosen for each part of a view. */
export type PriceMotionOptions = Record<keyof PriceMotionView, string[]>;

export interface PriceMotionData {
  categories: PriceMoverCategories;
  population?: Card[];
  /** The date of the data. */
  queried: string;
  options: PriceMotionOptions;
}

export function toPriceMotionData(movers: MoversAndShakers | Nil): PriceMotionData {
  const categories = movers?.categories ?? {};
  const periods = valuesOf([categories]);
  const metrics = valuesOf(periods);
  return {
    categories,
    population: movers?.population,
    queried: movers?.queried ?? new Date().toISOString(),
    options: {
      category: Object.keys(categories),
      period: Objects.getCombinedKeys(...periods),
      metric: Objects.getCombinedKeys(...metrics),
      point: Objects.getCombinedKeys(...valuesOf(metrics)),
    },
  };
}

function valuesOf<T>(records: (Record<string, T> | Nil)[]): T[] {
  return records.flatMap((record) => Object.values(record ?? {}));
}
