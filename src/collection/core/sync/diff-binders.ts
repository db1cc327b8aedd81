import { type BinderDiff, BinderPatch } from '#decks/core';
import type { Binder } from '../records';

/** In a file of its own, so that the text diff library is loaded only when a patch is made. */
export function diffBinders(earlier: Binder, later: Binder): BinderDiff {
  return BinderPatch.diff(later, earlier);
}
