import { inject, Service } from '@angular/core';
import { areDecksDifferent, changeDeck, type PendingEntryEdits } from '../card-lists';
import { DecksClient } from '../client';
import type { Deck } from '../records';
import { DecksQuery, type DecksState, DecksStore, type DeckUI } from '../store';
import { StoredListsSync } from '../stored-lists';

/** Keeps the user's decks and the back end's in step. A deck is always sent whole. */
@Service()
export class DeckSync extends StoredListsSync<Deck, DeckUI, DecksState> {
  static readonly SYNC_EVENT = 'DECK_SYNC';

  constructor() {
    super(inject(DecksStore), {
      noun: 'deck',
      client: inject(DecksClient),
      query: inject(DecksQuery),
      isDifferent: areDecksDifferent,
      redo: (deck, edit) => changeDeck(deck, (edit as PendingEntryEdits).changes),
    });
  }

  getSyncEventKey(): string {
    return DeckSync.SYNC_EVENT;
  }

  /** The decks that take part in sync. */
  getDecks(): Promise<Deck[]> {
    return this.getLocalItems();
  }

  async getDecksByUI(filterBy?: (ui: DeckUI) => boolean): Promise<Deck[]> {
    await this.ready();
    const { query } = this.writer;
    return query.getMany(query.ui.getAll({ filterBy }).map(({ id }) => id));
  }

  /** The back end puts its own `stats` into the details of every deck that it stores. */
  protected override asSaved(deck: Deck): Deck {
    return { ...deck, details: { ...deck.details, stats: undefined } };
  }
}
