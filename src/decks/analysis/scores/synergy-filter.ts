import { signal } from '@angular/core';

/** Which synergies the statistics page lists. It lasts as long as the page. */
export class SynergyFilter {
  readonly collectionMode = signal<'all' | 'mine'>('all');
  readonly deckMode = signal<'all' | 'deck'>('deck');

  /** All cards anywhere would have nothing to do with the deck, so "all" keeps to the deck. */
  updateCardSynergyCollectionMode(mode: 'all' | 'mine'): void {
    this.collectionMode.set(mode);
    if (mode === 'all') this.deckMode.set('deck');
  }

  updateCardSynergyDeckMode(mode: 'all' | 'deck'): void {
    this.deckMode.set(mode);
  }
}
