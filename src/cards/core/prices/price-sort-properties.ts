import { FINISHES, TIX } from '../records';
import { finishSuffix } from './price-provider';

/** The combined source sorts on the prices of all finishes in turn. */
export function combinedSortProperties(point?: string | null): string[] {
  const amount = point === 'low' || point === 'mid' ? point : 'market';
  return FINISHES.map(finishSuffix).map((suffix) =>
    point === 'eur' || point === TIX
      ? `prices.scryfall.${point}${suffix}`
      : `prices.tcgplayer.prices${suffix}.${amount}`,
  );
}

export const DEFAULT_SORT_PROPERTIES: readonly string[] = combinedSortProperties();
