import * as building from './building';
import * as comparing from './comparing';
import * as drawing from './drawing';
import * as inPlace from './in-place';
import * as keyed from './keyed';

export type { KeySelector } from './keyed';

/** Helpers for lists: building, indexing, comparing, drawing and editing in place. */
export const Arrays = { ...building, ...comparing, ...drawing, ...inPlace, ...keyed } as const;
