import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { Subscription } from 'rxjs';
import {
  SharedSimulationService,
  type Simulation,
  SimulationAnalyzer,
  SimulationParticipantsService,
  type SimulationRealtimeSync,
} from '#simulator/core';
import { PromptsService } from '#ui';
import { SimulatorActionsService } from '../../actions/simulator-actions-service';

const MOVES_LOST = {
  message: 'You played on with another device, so your last moves on this one are gone.',
  color: 'warning',
  duration: 10_000,
};

/** The page's end of the live link to a shared table. */
@Injectable()
export class TableLink {
  private readonly participants = inject(SimulationParticipantsService);
  private readonly realtime = inject(SharedSimulationService);
  private readonly analyzer = inject(SimulationAnalyzer);
  private readonly actions = inject(SimulatorActionsService);
  private readonly prompts = inject(PromptsService);
  private readonly nav = inject(NavController);
  private sync?: SimulationRealtimeSync;

  /** Keeps the table in step with the server for as long as the claim lasts. */
  connect(simulation: Simulation, claim: Subscription): void {
    const sync = (this.sync = this.realtime.initRealtimeSync(simulation.id));
    const isWatching = !simulation.participants.some((one) => this.participants.isMe(one));
    claim.add(
      sync.participantRemoved$.subscribe((removed) => {
        const hasEnded = !this.participants.getParticipants(simulation.id).length;
        if (this.participants.isMe(removed)) void this.exit(!this.analyzer.isHost(simulation));
        else if (isWatching && hasEnded) void this.exit();
      }),
    );
    claim.add(
      sync.messageReceived$.subscribe(
        ({ message }) => void this.prompts.notifyMessage({ message }),
      ),
    );
    claim.add(sync.movesLost$.subscribe(() => void this.prompts.notifyMessage(MOVES_LOST)));
    claim.add(sync.connect());
    claim.add(() => (this.sync = undefined));
  }

  async leave(simulation: Simulation): Promise<void> {
    try {
      await this.actions.leaveSimulation(simulation);
    } catch {
      await this.prompts.notifyMessage({ message: 'Failed to leave simulation.', color: 'danger' });
      return;
    }
    await this.nav.navigateBack('/simulate');
  }

  /** Runs an engine operation on the user's own game, whichever board is on screen, and sends it. */
  async changeOwnGame(change: () => void): Promise<void> {
    await this.sync?.updateOwnGame(change);
  }

  /**
   * A guest was removed by the host, or has left on another device. A host loses the seat only with
   * the table, when another device or the server has deleted it.
   */
  private async exit(isGuest = false): Promise<void> {
    await this.nav.navigateBack('/simulate');
    await this.prompts.notifyMessageAlert({
      header: 'Exiting simulation',
      message: isGuest
        ? 'You are no longer part of this simulation.'
        : 'This simulation no longer exists.',
    });
  }
}
