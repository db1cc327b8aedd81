import type { ActionSheetOptions } from '@ionic/core/components';
import type { Observable } from 'rxjs';
import type { CardIndex, CardLike, CardRef } from '#cards/core';
import type { BinderSelection, PopulatedBinderEntry, QuantityChange } from '#collection/core';
import type { ActionMenuEntry } from '#ui';
import type { Nil } from '#util';

/** A row of a binder page: an entry with the fields of its card, or a search result. */
export type BinderRow = CardLike & CardRef;

/** Settings of the action sheet, such as `header`, win over the menu's own. */
export interface BinderMenuOptions extends Omit<ActionSheetOptions, 'buttons'> {
  /** The tap that opens the menu. */
  event?: Event | Nil;
  /** The caller's own entries. */
  buttons?: readonly ActionMenuEntry[];
}

export interface BinderShareMenuOptions extends BinderMenuOptions {
  /** Puts the cards of an export into the order of the page. */
  sortFn$?: (cards: PopulatedBinderEntry[]) => Observable<readonly CardLike[]>;
}

export interface BinderCardChangeOptions {
  selection?: BinderSelection | Nil;
  /** The change made an entry, under a `refId` that the row didn't have. */
  onRefCreated?: (change: QuantityChange) => unknown;
  onRefRemoved?: (change: QuantityChange) => unknown;
}

export interface BinderCardVersionOptions {
  /** Called after a change of printing, and with the former entry after its undo. */
  onChangedFn?: (entry: BinderRow, printing: BinderRow) => unknown;
}

export interface BinderCardMenuOptions extends BinderCardVersionOptions {
  event?: Event | Nil;
  /** With it the menu offers to select or deselect the entry. */
  selection?: BinderSelection | Nil;
  /** Those of the slot "start" go near the top, the others near the bottom. */
  buttons?: readonly (ActionMenuEntry & { slot?: 'start' | 'end' })[];
}

export interface BinderSelectionMenuOptions {
  event?: Event | Nil;
  /** Whether the binder is unlocked. */
  editing?: boolean;
  /** The entries that the page's search shows. It is subscribed only when an action needs it. */
  cardsInView$?: Observable<CardIndex> | Nil;
}
