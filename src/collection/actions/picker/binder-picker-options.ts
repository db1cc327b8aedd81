/*
 * Narrows the options and result of the general list picker to binders, and adds the settings that
 * only a choice of binder needs.
 */
import type { Card, Finish } from '#cards/core';
import type { Binder } from '#collection/core';
import type { ListPickerOptions, ListPickerResult } from '#decks/picker';
import type { Nil } from '#util';

/**
 * Lets a setting depend on the chosen binder together with the card and finish.
 */
type OfPlacement<Answer> = (binder: Binder, version: Card | undefined, finish: Finish) => Answer;

export interface BinderPickerOptions extends ListPickerOptions<Binder> {
  selectedBinder?: Binder | Nil;
  restrictToTypes?: string | readonly (string | Nil)[] | Nil;
  showTypeSelect?: boolean;
  /** Whether to offer the merge modes for the selected binder. */
  showMerge?: boolean | OfPlacement<unknown>;
  showWarning?: OfPlacement<string | Nil>;
}

export type BinderPickerResult = ListPickerResult<Binder>;
