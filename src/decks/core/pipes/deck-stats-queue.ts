import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { concatMap, firstValueFrom, lastValueFrom, merge, skip } from 'rxjs';
import { CardPopulater, type StatsOptions } from '#cards/core';
import { ServedCatalogue } from '#core';
import { transaction } from '#platform';
import { Arrays, Threads, Time } from '#util';
import { DeckPopulater, type Populated } from '../population';
import type { Deck } from '../records';
import { countEntries } from '../rules';
import { DecksService } from '../service';
import { PrecacheQueue } from '../stored-lists';

/** A quick scroll queues hundreds of decks, which in one go would stall the list. */
const DECKS_PER_LOOKUP = 20;
/** How long summaries are worked out before the list may draw again. */
const TURN_MILLIS = 8;

/**
 * Works out the summaries of the decks that lists show, together and once for each content. A
 * change of the price settings or of the catalogue has all of them worked out again.
 */
@Service()
export class DeckStatsQueue {
  private readonly decks = inject(DecksService);
  private readonly populater = inject(DeckPopulater);
  private readonly queue = new PrecacheQueue<Deck>((waiting) => this.run(waiting));
  /** The decks of which some cards could not be loaded. */
  private readonly incomplete = new Set<string>();

  constructor() {
    merge(this.decks.pricing$.pipe(skip(1)), inject(ServedCatalogue).changed$)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        // The old sums lack the new price point, and would show as a price of 0.
        const outdated = this.decks.query.ui.getAll({ filterBy: ({ stats }) => !!stats });
        transaction(() => {
          for (const { id } of outdated) this.decks.updateDeckUI(id, { stats: undefined });
        });
        this.queue.repeat();
      });
    inject(CardPopulater)
      .retries$.pipe(takeUntilDestroyed())
      .subscribe(() => this.queue.repeat(this.incomplete));
  }

  add(deck: Deck): void {
    this.queue.add(deck, [deck.main, deck.sb, deck.command, deck.format]);
  }

  private async run(waiting: Deck[]): Promise<void> {
    const pricing = await firstValueFrom(this.decks.pricing$);
    // The decks that were queued last are those on screen.
    for (const [index, slice] of Arrays.chunk(waiting, DECKS_PER_LOOKUP).reverse().entries()) {
      if (index) await Threads.yield();
      await this.measure(slice, pricing);
    }
  }

  /** Measures them again if some prices were old, which also move where nobody opens the deck. */
  private async measure(decks: Deck[], pricing: StatsOptions): Promise<void> {
    const populated$ = this.populater.populateDecks(decks, { maxAgeMillis: Time.DAY });
    const measured$ = populated$.pipe(concatMap((all) => this.storeStats(decks, all, pricing)));
    await lastValueFrom(measured$, { defaultValue: undefined });
  }

  private async storeStats(
    decks: Deck[],
    populated: readonly Populated<Deck>[],
    pricing: StatsOptions,
  ): Promise<void> {
    let turnStart = performance.now();
    for (const [index, deck] of populated.entries()) {
      if (performance.now() - turnStart > TURN_MILLIS) {
        await Threads.yield();
        turnStart = performance.now();
      }
      const [found, wanted] = [countEntries(deck), countEntries(decks[index])];
      if (found < wanted) this.incomplete.add(deck.id);
      else this.incomplete.delete(deck.id);
      // Without any card, the sums of an earlier time are better than none.
      if (!found && wanted) continue;
      try {
        this.decks.updateDeckUI(deck.id, await this.decks.getDeckStats(deck, pricing));
      } catch (error) {
        console.error('Failed to update stats for deck', deck.id, error);
      }
    }
  }
}
