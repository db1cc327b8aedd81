export interface PercentOptions {
  /** How to make the result whole; `false` keeps the fraction. To the nearest by default. */
  round?: boolean | 'ceil' | 'floor';
  /** `false` lets the result go beyond 100. */
  bound?: boolean;
}

/** Halves go up, towards positive infinity. */
export function round(value: number, decimals = 0): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}

/** The part as a percentage of the whole. Rounding and the cap apply to its size, not its sign. */
export function percent(part: number, whole: number, options: PercentOptions = {}): number {
  if (part === 0) return 0;
  const size = Math.abs(whole);
  let value = 100 * (1 - (size - Math.abs(part)) / size);
  if (options.round === 'ceil') value = Math.ceil(value);
  else if (options.round === 'floor') value = Math.floor(value);
  else if (options.round !== false) value = Math.round(value);
  if (options.bound !== false) value = Math.min(value, 100);
  return part * whole < 0 ? -value : value;
}

export function getOrdinalSuffix(n: number | null | undefined): string {
  if (!n) return '';
  const isTeen = Math.floor(n / 10) % 10 === 1;
  return (!isTeen && ['th', 'st', 'nd', 'rd'][n % 10]) || 'th';
}

/** "1st", "22nd", "113th"; 0 stays "0". */
export function formatOrdinal(n: number | null | undefined): string {
  return `${n}${getOrdinalSuffix(n)}`;
}
