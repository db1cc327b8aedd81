/*
 * Picks random decks from tournament results and returns them with colours, prices, finisher and
 * result. The finishes are first indexed by deck id; the ids are drawn from that index, and after
 * loading and populating, the same index gives each deck its finish back. Decks that don't come
 * back from loading are missing from the result, so it may be shorter than the limit.
 */
import { inject, Service } from '@angular/core';
import { type Observable, of, switchMap } from 'rxjs';
import { CardValuationService } from '#cards/core';
import {
  DeckPopulater,
  DecksService,
  getCombinedZones,
  getDeckColors,
  type PopulatedDeck,
} from '#decks/core';
import { Arrays } from '#util';
import type { FeaturedResultDeck, TournamentResult } from './metagame-records';

type Finish = Pick<FeaturedResultDeck, 'finisher' | 'result'>;

/** The part of `MetagameService` that draws finishers at random and readies their decks. */
@Service()
export class FeaturedResults {
  private readonly decks = inject(DecksService);
  private readonly populater = inject(DeckPopulater);
  private readonly valuation = inject(CardValuationService);

  /** Fails when decks were drawn and none of them came, so that this can't pass for "none". */
  draw(results: readonly TournamentResult[], limit: number): Observable<FeaturedResultDeck[]> {
    const finishes = finishesByDeck(results);
    // Drawing from the map's keys means that a deck with several finishes has the same chance as
    // any other and can't be drawn for each of them.
    const ids = Arrays.random([...finishes.keys()], limit);
    // Without any deck there is nothing to load, and the empty list is a valid answer, unlike an
    // empty load further down.
    if (!ids.length) return of([]);
    return this.decks.loadDecks$(ids, { force: true }).pipe(
      switchMap((decks) => {
        if (!decks.length) throw new Error('The decks of the results could not be loaded.');
        return this.populater.populateDecks(decks, { loadMissing: true });
      }),
      switchMap((decks) => this.describe(decks, finishes)),
    );
  }

  private async describe(decks: readonly PopulatedDeck[], finishes: Map<string, Finish>) {
    const featured: FeaturedResultDeck[] = [];
    // The prices are awaited one deck after another, which keeps the order of the populated decks.
    for (const deck of decks) {
      const finish = finishes.get(deck.id);
      const prices = await this.valuation.getStats(
        getCombinedZones(deck, { zones: ['main', 'sb'] }),
      );
      const colors = getDeckColors(deck).map(({ code }) => code);
      // The index is keyed by the ids that were asked for; a deck that comes back under another id
      // has no finish and is left out.
      if (finish) featured.push({ colors, deck, prices, ...finish });
    }
    return featured;
  }
}

function finishesByDeck(results: readonly TournamentResult[]): Map<string, Finish> {
  const finishes = new Map<string, Finish>();
  for (const result of results) {
    for (const finisher of result.finishers ?? []) {
      // A later finish replaces an earlier one of the same deck: if it stands in results A and B,
      // in that order, B is kept. Finishers without a deck id are skipped, as they have nothing to
      // load.
      if (finisher.deckId) finishes.set(finisher.deckId, { finisher, result });
    }
  }
  return finishes;
}
