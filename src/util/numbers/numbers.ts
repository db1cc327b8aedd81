import * as arithmetic from './arithmetic';
import * as random from './random';
import * as reading from './reading';

export type { PercentOptions } from './arithmetic';

/** Lenient reading of numbers, rounding, percentages, ordinals and random numbers. */
export const Numbers = { ...arithmetic, ...random, ...reading } as const;
