import { InjectionToken, type TemplateRef } from '@angular/core';
import type { Card, CardLike, CardSortMode, Finish, SearchOptions } from '#cards/core';
import type { Nil } from '#util';

/** What a caller may set on the card picker. Flags are off unless they say otherwise. */
export interface CardPickerProps {
  /** Merged over the picker's own search options, in place of the user's preferences. */
  opts?: SearchOptions | Nil;
  /** The caller's cards. Without a term, the catalogue is searched for these alone. */
  population?: readonly CardLike[] | Nil;
  /** Never looks beyond the population. */
  populationOnly?: boolean;
  /** Shows the population without a request while the term is empty. */
  populationDefault?: boolean;
  /** Filters the population for a term, without a request. */
  populationSearchFn?: ((term: string) => (card: Card) => unknown) | Nil;
  filterResults?: ((card: Card) => unknown) | Nil;
  /** The field that bare words are matched against; "name" by default. */
  searchProperty?: string;
  /** The search is among the printings of one card. */
  searchSet?: boolean;
  searchPlaceholder?: string;
  /** Milliseconds until a typed term counts; 300 by default. */
  debounceTime?: number;
  /** Shows the search bar even with `populationDefault`. */
  showSearch?: boolean;
  /** False hides the sort select; a list replaces the usual modes. */
  showSortModes?: false | readonly CardSortMode[] | Nil;
  multiple?: boolean;
  /** On by default. */
  allowDeselect?: boolean;
  initialSelection?: CardLike | readonly CardLike[] | Nil;
  initialFinish?: Finish | Nil;
  initialQuantity?: number | Nil;
  /** On by default. */
  showFinishSelect?: boolean;
  showQuantitySelect?: boolean;
  showQuantitySelectMax?: number | Nil;
  /** Badges for the finishes of each printing. */
  showIndicators?: boolean;
  showPrices?: boolean;
  /** A short label at the end of each row. */
  showDetailLabels?: ((card: Card) => string | Nil) | Nil;
  showDelete?: boolean;
  submitText?: string;
  title?: string | Nil;
  /** The heading of a notice above the search. */
  headerText?: string | Nil;
  headerMessage?: string | Nil;
  /** The caller registers the icon. */
  headerIcon?: string | Nil;
  headerIconColor?: string;
  /** Shown above the finish and quantity buttons. */
  templateDetailsEdit?: TemplateRef<unknown> | Nil;
  templateDetailsEditContext?: object | Nil;
}

export const CARD_PICKER_PROPS = new InjectionToken<CardPickerProps>('CARD_PICKER_PROPS');
