import { Numbers } from '#util';

/** An input transform: the integer at the start of a value ("12px" gives 12), else 0. */
export function wholeNumber(value: unknown): number {
  return Numbers.ensureInteger(value);
}
