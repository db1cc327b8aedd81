import { type BinderDiff, BinderPatch } from '#decks/core';
import type { Binder } from '../records';

/** Diffs two binders. It has its own file so that the text diff library loads only when needed. */
export function diffBinders(earlier: Binder, later: Binder): BinderDiff {
  return BinderPatch.diff(later, earlier);
}
