import * as deep from './deep';
import * as kinds from './kinds';
import * as paths from './paths';
import * as records from './records';

export type { MergeOptions } from './deep';
export type { Falsy, Nil } from './kinds';

/** Helpers for records: dotted paths, deep copies, merges and comparisons, and tests of kind. */
export const Objects = { ...deep, ...kinds, ...paths, ...records } as const;
