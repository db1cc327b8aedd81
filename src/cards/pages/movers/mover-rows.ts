import type { Card, PriceMover } from '#cards/core';
import { Numbers, Objects, Sort, Strings } from '#util';

export type MoverRow = PriceMover & Card;

/** The largest moves first, up or down. Equal ones keep their order. */
export function sortMovers(movers: readonly PriceMover[], metric: string): PriceMover[] {
  const sizeOf = (mover: PriceMover) =>
    Math.abs(Numbers.ensureFloat(Objects.get(mover, metric || 'difference'), 0));
  return Sort.desc(movers, sizeOf);
}

/** The rows that have every word of the text in their names or their set. */
export function filterMovers(rows: readonly MoverRow[], text: string): MoverRow[] {
  const pattern = Strings.generateFuzzyRegex(text);
  return rows.filter(({ name, flavor_name, set_code, set_name }) =>
    pattern.test([name, flavor_name, set_code, set_name].join('')),
  );
}
