import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { auditTime, concatMap, firstValueFrom, Subject } from 'rxjs';
import { AuthService } from '#core';
import { Dates } from '#util';
import { DeckPopulater } from '../population';
import type { Deck } from '../records';
import { DecksService } from '../service';

const GATHER_MILLIS = 1500;

/** Works out the summaries of the decks that lists show, together and once for each saved version. */
@Service()
export class DeckStatsQueue {
  private readonly decks = inject(DecksService);
  private readonly populater = inject(DeckPopulater);

  /** By deck, the time of the version that was last queued. */
  private readonly history = new Map<string, number>();
  private readonly requests = new Map<string, Deck>();
  private readonly requested = new Subject<void>();

  constructor() {
    this.requested
      .pipe(
        auditTime(GATHER_MILLIS),
        concatMap(() => this.run()),
        takeUntilDestroyed(),
      )
      .subscribe();

    // The summaries go with the decks, and are needed again when the user comes back.
    inject(AuthService)
      .deauthenticated$.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.history.clear();
        this.requests.clear();
      });
  }

  add(deck: Deck): void {
    const updated = Dates.ensureDate(deck.updated)?.getTime() ?? Date.now();
    if (updated <= (this.history.get(deck.id) ?? 0)) return;
    this.history.set(deck.id, updated);
    this.requests.set(deck.id, deck);
    this.requested.next();
  }

  private async run(): Promise<void> {
    const waiting = [...this.requests.values()];
    this.requests.clear();
    const range = await firstValueFrom(this.decks.query.selectPriceSummaryRange$);
    const point = await firstValueFrom(this.decks.getPriceStatsPoint$());
    const options = { detail: { point }, summary: range !== 'exact', useVariation: true };

    for (const deck of await firstValueFrom(this.populater.populateDecks(waiting))) {
      try {
        this.decks.updateDeckUI(deck.id, await this.decks.getDeckStats(deck, options));
      } catch (error) {
        console.error('Failed to update stats for deck', deck.id, error);
      }
    }
  }
}
