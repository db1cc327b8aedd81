import { Service } from '@angular/core';
import type { Deck } from '#decks/core';
import type { DeckPickerOptions } from './deck-picker-options';
import { ListPickerOpener } from './list-picker-opener';
import { ANY_KIND, type ListPickerOutcome } from './list-picker-options';

/** Asks the user for one of their decks. The dialog's code is loaded on first use. */
@Service()
export class DeckPickerService {
  /** The value of the format filter that means any format. */
  static readonly ALL = ANY_KIND;

  private readonly opener = new ListPickerOpener<Deck>(
    'deck',
    () => import('./modal-deck-picker-component').then((m) => m.ModalDeckPickerComponent),
    ({ format }) => format,
  );

  /** A deck was chosen only if the outcome has `selected`. Fails while a picker is open. */
  chooseDeck(options: DeckPickerOptions = {}): Promise<ListPickerOutcome<Deck>> {
    return this.opener.open(options);
  }
}

export const DeckPickerModule = [DeckPickerService];
