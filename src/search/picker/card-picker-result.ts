import type { Card, Finish } from '#cards/core';

/** How a chosen card is written into a deck or binder that may already hold it. */
export const CARD_MERGE_MODES = ['append', 'merge', 'overwrite'] as const;

export type CardMergeMode = (typeof CARD_MERGE_MODES)[number];

/** What the user chose in a picker. A choice that the picker didn't offer is null. */
export interface CardPickerResult {
  /** The card that was selected last. */
  selected: Card | undefined;
  selections: Card[];
  quantity: number | null;
  finish: Finish | null;
  merge: CardMergeMode | null;
  zone: string | null | undefined;
  /** The user asked to delete the entry. Test this first: `selected` may be set as well. */
  delete?: boolean;
}
