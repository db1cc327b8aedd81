import { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Card, CardLike, Finish } from '#cards/core';
import type { TagPref } from '#decks/core';
import type { CardMergeMode, CardPickerResult } from '#search/picker';
import type { Nil } from '#util';

/** The value of the kind filter that lets every list through. */
export const ANY_KIND = 'All';

/** What a list picker needs to know of a deck or binder. */
export interface PickableList {
  id: string;
  featuredCard?: { id: string } | null;
  inventoryEnabled?: boolean;
}

/** What the callers of the deck picker and of the binder picker may set alike. */
export interface ListPickerOptions<List> {
  title?: string;
  submitText?: string;
  /** The lists to choose from. Defaults to the user's own. */
  population$?: Observable<readonly List[]>;
  filterResults?: (list: List) => unknown;
  /** On by default, but the bar shows only for ten lists or more. */
  showSearchBar?: boolean;
  /** On by default. Without it the lists are sorted by name. */
  showSortModeSelect?: boolean;
  /** Gives a line to show above a list's name. */
  showLabels?: (list: List) => string | Nil;
  /** The card that is being placed. */
  showVersionSelect?: CardLike | Nil;
  showVersionSelectDisabled?: boolean;
  showFinishSelect?: boolean | 'conditional';
  /** The finishes on offer while there is no card. */
  finishOptionsDefault?: readonly Finish[] | Nil;
  showQuantitySelect?: boolean;
  /** The largest quantity that can be chosen; 0 means any. */
  showQuantitySelectMax?: number | Nil;
  /** Defaults to 1. */
  initialQuantity?: number | Nil;
  /** The modes on offer. Where none can be chosen, the first one is described. */
  mergeModes?: readonly CardMergeMode[] | Nil;
}

/** Where and how the card would be placed, as things stand. */
export interface Placement<List> {
  list: List;
  zone: string | undefined;
  card: Card | undefined;
  finish: Finish;
}

/** The filter by a deck's format or a binder's type. */
export interface KindFilter<List> {
  label: string;
  description: string;
  kindOf(list: List): string | Nil;
  /** Lists only these kinds, and says so. */
  restrictTo?: string | readonly (string | Nil)[] | Nil;
  /** Whether the user may choose a kind. */
  selectable?: boolean;
  initial?: string | Nil;
  /** The choices. Defaults to the kinds of the lists. */
  options$?: Observable<readonly string[]>;
  onSelected?(kind: string): unknown;
}

/** All in which the deck picker and the binder picker differ. */
export interface ListPickerRules<List, Mode extends string = string> {
  noun: 'deck' | 'binder';
  population$: Observable<readonly List[]>;
  selected?: List | Nil;
  search(term: string, lists: readonly List[]): Observable<readonly List[]>;
  sortModes: readonly Mode[];
  sortMode$: Observable<Mode>;
  setSortMode(mode: Mode): void;
  sort(lists: readonly List[], mode: Mode | 'name: a-z'): readonly List[];
  kind: KindFilter<List>;
  nameOf(list: List): string;
  /** The short lines at the end of a row. */
  summaryOf(list: List): readonly (string | Nil)[];
  tagsOf?(list: List): readonly TagPref[];
  emptyText(kind: string): string;
  /** Whether the list is chosen in order to put cards into it. */
  receivesCards: boolean;
  /** Whether the footer offers finish, quantity, zone or merge mode for this list. */
  hasCardOptions(list: List): boolean;
  showZoneSelect?: boolean;
  /** Absent for lists without zones. */
  zonesOf?(list: List): readonly string[];
  offersMerge(placement: Placement<List>): unknown;
  warningOf(placement: Placement<List>): string | Nil;
}

export interface ListPickerResult<List> extends Omit<CardPickerResult, 'selected' | 'delete'> {
  selected: List;
  /** The chosen printing of the card that is being placed. */
  version: Card | undefined;
}

/** An empty record after the close button, and nothing after a swipe, the backdrop or Back. */
export type ListPickerOutcome<List> = Partial<ListPickerResult<List>> | undefined;

/** The caller's options, for the component that `ListPickerOpener` shows. */
export const LIST_PICKER_OPTIONS = new InjectionToken<object>('LIST_PICKER_OPTIONS');
