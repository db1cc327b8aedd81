import type { ActionSheetOptions } from '@ionic/core/components';
import type { Observable } from 'rxjs';
import type { Card, CardLike, CardRef } from '#cards/core';
import type { User } from '#core';
import type { Deck, DeckZone } from '#decks/core';
import type { ActionMenuEntry } from '#ui';
import type { Nil } from '#util';

/** An entry as a deck screen shows it: with its card record, and the zone that it stands in. */
export type ZoneEntry = CardLike & CardRef & { zone: DeckZone };

/** Options of the action sheet, such as `header`, are handed on to it. */
export interface DeckMenuOptions extends Omit<ActionSheetOptions, 'buttons'> {
  /** The calling screen's own entries. */
  buttons?: readonly ActionMenuEntry[];
  /** The tap that opens the menu. */
  event?: Event | Nil;
  /** The deck's cards, from a screen that holds them already. */
  population$?: Observable<readonly Card[] | Nil>;
  user?: User | Nil;
  /** The zones of the text download. */
  zones?: DeckZone | readonly DeckZone[];
}

export interface PrintingChangeOptions {
  /** Gets the changed entry, and the old one after an undo, so that a selection can follow. */
  onChangedFn?: (entry: ZoneEntry) => unknown;
}

export interface CardMenuOptions extends DeckMenuOptions, PrintingChangeOptions {
  readonly?: boolean;
}

export interface CommandMenuOptions extends DeckMenuOptions, PrintingChangeOptions {
  moveToMainLabel?: string;
  /** Lets the commander's menu offer a further commander. */
  addCommanderFn?: (deck: Deck) => unknown;
}

export interface GroupMenuOptions extends DeckMenuOptions {
  /** The name of the group. */
  group?: string;
  groupByMode?: string;
  /** The tag that the group stands for. */
  tag?: string;
}
