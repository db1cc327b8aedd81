import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { StatsOptions } from '#cards/core';
import { Arrays, Threads } from '#util';
import { DeckPopulater } from '../population';
import type { Deck } from '../records';
import { DecksService } from '../service';
import { PrecacheQueue, updatedTimeOf } from '../stored-lists';

/** A quick scroll queues hundreds of decks, which in one go would stall the list. */
const DECKS_PER_LOOKUP = 20;
/** How long summaries are worked out before the list may draw again. */
const TURN_MILLIS = 8;

/** Works out the summaries of the decks that lists show, together and once for each saved version. */
@Service()
export class DeckStatsQueue {
  private readonly decks = inject(DecksService);
  private readonly populater = inject(DeckPopulater);
  private readonly queue = new PrecacheQueue<Deck>((waiting) => this.run(waiting));

  add(deck: Deck): void {
    this.queue.add(deck, updatedTimeOf(deck) || Date.now());
  }

  private async run(waiting: Deck[]): Promise<void> {
    const range = await firstValueFrom(this.decks.query.selectPriceSummaryRange$);
    const point = await firstValueFrom(this.decks.getPriceStatsPoint$());
    const options = { detail: { point }, summary: range !== 'exact', useVariation: true };

    // The decks that were queued last are those on screen.
    for (const [index, slice] of Arrays.chunk(waiting, DECKS_PER_LOOKUP).reverse().entries()) {
      if (index) await Threads.yield();
      await this.measure(slice, options);
    }
  }

  private async measure(decks: Deck[], options: StatsOptions): Promise<void> {
    const populated = await firstValueFrom(this.populater.populateDecks(decks));
    let turnStart = performance.now();
    for (const deck of populated) {
      if (performance.now() - turnStart > TURN_MILLIS) {
        await Threads.yield();
        turnStart = performance.now();
      }
      try {
        this.decks.updateDeckUI(deck.id, await this.decks.getDeckStats(deck, options));
      } catch (error) {
        console.error('Failed to update stats for deck', deck.id, error);
      }
    }
  }
}
