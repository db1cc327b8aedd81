/*
 * Types for calling the deck picker, which extend those shared by the list pickers with formats,
 * zones and merging.
 */
import type { Observable } from 'rxjs';
import type { Card, Finish } from '#cards/core';
import type { Deck } from '#decks/core';
import type { Nil } from '#util';
import type { ListPickerOptions, ListPickerResult } from './list-picker-options';

/**
 * Zone and card can be undefined, so a callback has to handle both.
 */
type OfPlacement<Answer> = (
  deck: Deck,
  zone: string | undefined,
  card: Card | undefined,
  finish: Finish,
) => Answer;

export interface DeckPickerOptions extends ListPickerOptions<Deck> {
  selectedDeck?: Deck | Nil;
  /**
   * Null entries are allowed in the list, so callers need not filter them out first.
   */
  restrictToFormats?: string | readonly (string | Nil)[] | Nil;
  showFormatSelect?: boolean;
  showFormatSelectInitialValue?: string | Nil;
  /** The choices of the format filter. Defaults to the formats of the decks. */
  formats?: Observable<readonly string[]>;
  onFormatSelected?: (format: string) => unknown;
  showZoneSelect?: boolean;
  showMerge?: boolean | OfPlacement<unknown>;
  showWarning?: OfPlacement<string | Nil>;
}

export type DeckPickerResult = ListPickerResult<Deck>;
