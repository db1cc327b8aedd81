import { Numbers } from '#util';

/** For inputs: the whole number at the start of a value, else 0. */
export function wholeNumber(value: unknown): number {
  return Numbers.ensureInteger(value);
}
