import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CardEntryFields, CardIndex, CardLike, Finish } from '#cards/core';
import type { Nil } from '#util';

/** As much of a binder as adding a set to it needs. */
export interface TargetBinder {
  id: string;
  name?: string;
  /** The owner. */
  sourceId?: string | Nil;
  cards?: CardIndex<CardEntryFields> | Nil;
}

export interface BinderRequest {
  filterResults: (binder: TargetBinder) => boolean;
  showQuantitySelect: boolean;
  showFinishSelect: boolean;
  finishOptionsDefault: Finish[];
  /** Tells the user that copies are added to the entries at hand. */
  mergeModes: ['merge'];
}

export interface BinderChoice {
  selected?: TargetBinder | Nil;
  finish?: Finish | Nil;
  quantity?: number | string | Nil;
}

export interface BinderAccess {
  chooseBinder(request: BinderRequest): Promise<BinderChoice | Nil>;
  /** The binder as it is stored at this moment. */
  getBinder(id: string): TargetBinder | Nil;
  /** Merges these fields into the stored binder, in one update. */
  updateBinder(fields: {
    id: string;
    cards: CardIndex<CardEntryFields>;
    totalCards: number;
  }): unknown;
}

/** Loads the binder picker and the collection. Where the root gives none, sets can't be added. */
export const BINDER_ACCESS = new InjectionToken<() => Promise<BinderAccess>>('BINDER_ACCESS');

/** What the user owns of each set, by the set's code. It is empty until the sets are known. */
export type CollectedBySet = Readonly<
  Record<string, Observable<{ inventory: { haves: readonly CardLike[] } }>>
>;

/** Provides the owned counts by set. Without a provider, checklists are written without them. */
export const COLLECTED_BY_SET = new InjectionToken<Observable<CollectedBySet>>('COLLECTED_BY_SET');
