import * as changes from './changes';
import * as lists from './list-diffs';
import { cleanup, diffString, dmp, patchString, reverse } from './text-diffs';
import * as values from './value-diffs';

/**
 * Diffs of texts, values, lists and records that can be stored, shown, and applied either way.
 * This brings the diff library along: code of the first load that only asks whether a diff holds a
 * change imports `isDifferent` or `hasDifference` by itself.
 */
export const Diffs = {
  dmp,
  cleanup,
  diffString,
  patchString,
  reverse,
  ...changes,
  ...lists,
  ...values,
} as const;
