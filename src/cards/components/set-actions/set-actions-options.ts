import type { Observable } from 'rxjs';
import type { Card } from '#cards/core';
import type { Nil } from '#util';
import type { CollectedBySet } from './collection-access';

export interface SetCardGroup {
  name: string;
  cards: readonly Card[];
}

export interface SetShareOptions {
  event?: Event | Nil;
  /** The cards of the checklist. */
  cards?: readonly Card[] | Nil;
  /** Leaves out the entry that shares the set without its cards. */
  cardsOnly?: boolean;
  /** Adds owned counts to the checklist. */
  collectedBySet$?: Observable<CollectedBySet>;
}

export interface SetMenuOptions {
  event?: Event | Nil;
  /** False leaves out the share entries. */
  share?: boolean;
  /** The card groups of the set. Each gets a menu entry that adds it to a binder. */
  groups?: readonly SetCardGroup[] | Nil;
}

export interface AddToBinderButtonOptions {
  /** The words that name what is added. */
  descriptor?: string;
  /** The whole set when empty or missing. */
  population?: readonly Card[] | Nil;
}

export interface SetBulkPurchaseOptions extends Pick<AddToBinderButtonOptions, 'population'> {
  /** How many copies of each card to add. Defaults to 1. */
  quantity?: number;
}
