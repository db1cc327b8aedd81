import { Numbers } from '#util';

/** Rounds shares of a whole. With `trim`, the last ones give way so that 100 is never passed. */
export function roundPercentages(
  shares: readonly number[],
  precision: number,
  trim: boolean,
): number[] {
  let total = 0;
  return shares.map((share) => {
    const rounded = Numbers.round(share * 100 || 0, precision);
    const shown = trim ? Numbers.round(Math.min(rounded, 100 - total), precision) : rounded;
    total += shown;
    return shown;
  });
}
