/*
 * Sets up the deck store with its defaults and the normalizing of decks, and offers partial
 * updates of the settings, the preferences and one deck's own UI record.
 */
import { Service } from '@angular/core';
import { EntityStoreWithUI } from '#platform';
import type { Deck } from '../records';
import { DECK_UI_DEFAULTS, type DeckUI } from './deck-ui';
import {
  DECKS_STATE_DEFAULTS,
  type DecksPrefs,
  type DecksState,
  type DecksUI,
  migrateDecksUI,
} from './decks-state';
import { toStoredDeck } from './to-stored-deck';

/** Every deck that this device knows. Pages read it through `DecksQuery`, and write through `DecksService`. */
@Service()
export class DecksStore extends EntityStoreWithUI<Deck, DeckUI, DecksState> {
  constructor() {
    super(DECKS_STATE_DEFAULTS, {
      name: 'decks',
      shared: ['prefs'],
      uiDefaults: DECK_UI_DEFAULTS,
      normalize: toStoredDeck,
    });
  }

  updateUI(fields: Partial<DecksUI>): void {
    // Migrates before merging, since a newly chosen 'visual' on a record without a version would
    // otherwise turn into 'stacks'.
    this.update(({ ui }) => ({ ui: { ...migrateDecksUI(ui), ...fields } }));
  }

  updatePrefs(fields: Partial<DecksPrefs>): void {
    // The merge is shallow, so given `tags` replace the whole list.
    this.update(({ prefs }) => ({ prefs: { ...prefs, ...fields } }));
  }

  updateDeckUI(id: string, fields: Partial<DeckUI>): void {
    this.ui.update(id, fields);
  }
}
