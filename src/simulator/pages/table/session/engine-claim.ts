import { inject, Service } from '@angular/core';
import { Subscription } from 'rxjs';
import {
  SharedSimulationService,
  SimulationParticipantsService,
  SimulatorInteractionService,
  SimulatorService,
} from '#simulator/core';

/**
 * There is one engine, but several table pages can be alive in Ionic's page stack. Only the page
 * that holds the claim saves, syncs and tears down.
 */
@Service()
export class EngineClaim {
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly simulator = inject(SimulatorService);
  private readonly realtime = inject(SharedSimulationService);
  private held?: Subscription;

  /**
   * Ends the claim before, and gives an empty engine. What the claimant adds to the result ends
   * with its claim, before the engine is torn down.
   */
  take(): Subscription {
    this.release(this.held);
    return (this.held = new Subscription());
  }

  /** Does nothing for a claim that has already passed to another page. */
  release(claim: Subscription | undefined): void {
    if (!claim || claim !== this.held) return;
    this.held = undefined;
    claim.unsubscribe();
    this.interaction.teardown();
    this.participants.teardown();
    this.simulator.teardown();
    this.realtime.teardown();
  }
}
