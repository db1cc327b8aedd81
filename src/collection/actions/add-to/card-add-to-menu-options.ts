import type { DeckZoneKey } from '#decks/core';
import type { ActionMenuEntry } from '#ui';
import type { Nil } from '#util';

export type CardListType = 'deck' | 'binder';

export interface CardMoveSource {
  id: string;
  /** Without it the cards are added, and stay in the source. */
  type?: CardListType;
  /** The entries' zone. Defaults to the first zone that holds each. */
  zone?: DeckZoneKey | Nil;
}

export interface CardAddToMenuOptions {
  /** The tap that opens the menu. */
  event?: Event | Nil;
  /** The deck or binder whose page opens the menu. It is not offered as a quick target. */
  origin?: { id?: string | Nil } | Nil;
  /** The caller's own entries, which come first. */
  buttons?: readonly ActionMenuEntry[];
  /** The quantity at which the picker starts for a single card. Defaults to 1. */
  initialQuantity?: number;
  /** Called in the transaction that adds or moves the cards. */
  onAdd?: () => unknown;
  /** Called in the transaction that takes a move back. */
  onUndo?: () => unknown;
}
