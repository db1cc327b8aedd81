import { inject, Service } from '@angular/core';
import { map, merge, share, type Subscription, tap } from 'rxjs';
import { SimulatorService } from '../engine';
import { cardsPutBack } from '../engine/opening-hand';
import type { SimulatorGameState, StartingHandRecord } from '../records';
import { SimulationService } from './simulation-service';

/** Posts every opening hand that is thrown back or kept. */
@Service()
export class StartingHandReporter {
  private readonly simulator = inject(SimulatorService);
  private readonly simulations = inject(SimulationService);

  private readonly reports$ = merge(
    this.simulator.mulligan$.pipe(map((state) => this.recordOf(state, false))),
    this.simulator.keep$.pipe(map((state) => this.recordOf(state, true))),
  ).pipe(
    // The game doesn't wait for the post. A failure goes to the application's error handler.
    tap((record) => setTimeout(() => void this.simulations.saveStartingHand(record))),
    share(),
  );

  /** Reports until unsubscribed. A hand is posted once, however many pages have called this. */
  initBeforeGameActionsTracking(): Subscription {
    return this.reports$.subscribe();
  }

  private recordOf(state: SimulatorGameState, kept: boolean): StartingHandRecord {
    const deck = this.simulator.getDeck();
    return {
      sessionId: this.simulator.sessionId,
      cards: this.simulator.populateCards(deck, state.hand),
      replaced: this.simulator.populateCards(deck, cardsPutBack(state)),
      deck: { id: deck?.id, format: deck?.format, name: deck?.name },
      mulligan: (state.opts.mulliganCount ?? 0) + (kept ? 0 : 1),
      type: 'london',
      kept,
      sideboarded: false,
    };
  }
}
