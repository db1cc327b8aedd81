/*
 * Deals the user's own boards anew by emptying their stored state, on request or after a deck
 * edit. Both ways end in `reset`, which picks the boards, writes each through `resetParticipant`,
 * and then has the engine view and start the first. `isDeckUpdatedCheck` stores the edited deck
 * before it calls `reset`, so that the new game is dealt from it. The target is the simulation
 * that `TableStatus` shows.
 */
import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getDeckURL, isDeckValidForSimulation } from '#decks/core';
import {
  decksDiffer,
  type ReducedDeck,
  restartTurns,
  type SimulationParticipant,
  SimulationParticipantsService,
  SimulationService,
  SimulatorService,
} from '#simulator/core';
import { ignoreCancel, PromptsService } from '#ui';
import { TableSheets } from '../../actions/table-sheets';
import { TableStatus } from '../table-status';

type Scope = 'current' | 'all';

/** Starts games anew: on request, or because the deck was edited since the game began. */
@Injectable()
export class GameReset {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly provider = inject(SimulationService);
  private readonly status = inject(TableStatus);
  private readonly sheets = inject(TableSheets);
  private readonly prompts = inject(PromptsService);
  private readonly nav = inject(NavController);

  /** Resets every board that the user plays, or with `active` the one on screen. */
  async reset({ active, prompt }: { active?: boolean; prompt?: boolean } = {}): Promise<void> {
    // With `prompt` the answer alone decides and `active` is ignored.
    const scope = prompt ? await this.askForScope() : active ? 'current' : 'all';
    const { participants } = this;
    const own = participants
      .getParticipants()
      .filter((part) => participants.isController(undefined, part))
      .filter((part) => scope === 'all' || (scope && participants.isActingParticipant(part)));
    // A cancelled prompt leaves the scope undefined, which the filter above matches to no board,
    // so it ends here with nothing changed.
    if (!own[0]) return;
    // The fewest turns have the turn, so one who starts anew among others would get several in a row.
    const isForAll = own.length === participants.getParticipants().length;
    const isShared = participants.isMultiUser();
    for (const part of own) {
      // Two boards that one user resets together both go back to turn 0. One of three seats at a
      // shared table gets its turn from `restartTurns`. One of two local boards gets no turn value
      // at all.
      const turn = isForAll ? { num: 0 } : isShared ? restartTurns(part) : undefined;
      this.resetParticipant({ id: part.id, turn });
    }
    participants.viewParticipant(own[0].id, { reset: true });
    this.simulator.start();
  }

  /** Offers a restart if the participant's deck is no longer the one that was dealt. */
  async isDeckUpdatedCheck(
    part: SimulationParticipant,
    current: ReducedDeck,
    isStillOpen: () => boolean,
  ): Promise<void> {
    const saved = part.deck;
    if (!saved || !decksDiffer(current, saved)) return;
    // When the dealt deck can't be played but the edited one can, there is no old game worth
    // continuing, so the question is skipped.
    const isRepaired = !isDeckValidForSimulation(saved) && isDeckValidForSimulation(current);
    const restarts = isRepaired || (await this.askForNewVersion());
    // The prompt may be answered after the page has lost its game, and a write or navigation would
    // then hit whatever is open now.
    if (!isStillOpen()) return;

    // Checks the deck that would really be played: the edited one after a restart, otherwise the
    // one dealt before.
    if (!isDeckValidForSimulation(restarts ? current : saved)) {
      await this.prompts.notifyMessage({
        message:
          'Not enough cards to begin simulation. (Must have at least seven cards in main deck.)',
      });
      await this.nav.navigateBack(getDeckURL(current));
    } else if (restarts && this.participants.isController(undefined, part)) {
      this.resetParticipant({ id: part.id, deck: current });
      await this.reset();
    }
  }

  /** An empty state has the participant dealt a new game when it is next shown. */
  private resetParticipant(changes: SimulationParticipant): void {
    // Before a simulation is open there is no record to write to, so the change is dropped.
    const simulationId = this.status.simulation()?.id;
    if (!simulationId) return;
    this.provider.updateSimulationParticipant(simulationId, { ...changes, state: {} });
  }

  private async askForScope(): Promise<Scope | undefined> {
    // Set by the button's handler and read once the prompt has been answered.
    let chosen: Scope | undefined;
    const button = (text: string, scope: Scope) => ({
      text,
      role: scope === 'all' ? 'destructive' : undefined,
      handler: () => void (chosen = scope),
    });
    // One user with several local boards can choose between them. At a shared table the only
    // button is 'Reset', with scope 'all', which `reset` still narrows to the boards this user
    // controls.
    const hasChoice = this.participants.isMultiParticipant() && !this.participants.isMultiUser();
    const question = this.prompts.promptChoice({
      header: 'Reset simulation?',
      message: 'You will flee this battlefield.',
      cancelVisible: true,
      buttons: hasChoice
        ? [button('All', 'all'), button('Current', 'current')]
        : [button('Reset', 'all')],
    });
    return this.sheets.answerOf(question).then(() => chosen, ignoreCancel);
  }

  /**
   * Cancel is a valid answer here and means to go on with the old deck, so it becomes false
   * instead of a rejection.
   */
  private askForNewVersion(): Promise<boolean> {
    return this.prompts
      .verifyProceed({
        header: 'Deck updated since last simulation',
        message: 'Restart using the new version, or continue where you left off?',
        cancelLabel: 'Continue',
        proceedLabel: 'Use new version',
      })
      .then(
        () => true,
        (error: unknown) => ignoreCancel(error) ?? false,
      );
  }
}
