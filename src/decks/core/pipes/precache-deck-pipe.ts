import { inject, Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import type { Deck } from '../records';
import { DeckStatsQueue } from './deck-stats-queue';

/** Shows nothing, but has the summary of a listed deck worked out into its UI record. */
@Pipe({ name: 'precacheDeck' })
export class PrecacheDeckPipe implements PipeTransform {
  private readonly queue = inject(DeckStatsQueue);

  transform(deck: Deck | Nil): undefined {
    if (deck?.id) this.queue.add(deck);
  }
}
