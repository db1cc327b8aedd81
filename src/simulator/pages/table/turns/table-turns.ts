import { inject, Injectable } from '@angular/core';
import {
  type SimulationParticipant,
  SimulationParticipantsService,
  SimulationService,
  SimulatorService,
} from '#simulator/core';
import { ScopedTimer } from '#ui';
import type { Nil } from '#util';
import { TableSheets } from '../../actions/table-sheets';
import { TableLink } from '../session/table-link';
import { TableStatus } from '../table-status';

/** The next player's board is seen for a moment before its cards untap. */
const UNTAP_DELAY_MS = 250;
/** How long a second click may take that belongs to a double click. */
const DOUBLE_CLICK_MS = 500;

interface TurnChange {
  turn?: number;
  adjustment?: number;
}

/** Steps through phases and turns. The participant with the lowest turn number has the turn. */
@Injectable()
export class TableTurns {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly provider = inject(SimulationService);
  private readonly status = inject(TableStatus);
  private readonly sheets = inject(TableSheets);
  private readonly link = inject(TableLink);
  private readonly untap = new ScopedTimer();
  private readonly passed = new ScopedTimer();

  /** Goes to the next phase, and does what happens in it. */
  nextPhase(): void {
    // Until the untap the phase still reads "end", and a quick second step would pass again.
    if (this.untap.pending) return;
    const { simulator } = this;
    const left = simulator.phase;
    simulator.playNextPhase();
    if (left === 'end') this.passTurn();
  }

  /** A double click passes once. */
  passTurn(turn?: number): void {
    if (this.passed.pending) return;
    const { simulator, participants } = this;
    const acting = participants.getActingParticipant();
    const current = participants.getCurrentTurnParticipant() ?? acting;
    const next = participants.getNextTurnParticipant() ?? acting;
    if (!current || !next || !this.plays(current)) return;
    this.passed.start(DOUBLE_CLICK_MS);
    this.adjustTurnCount(current, { turn, adjustment: 1 });
    if (participants.isMultiUser()) return;

    simulator.gamelogAppend('Passed the turn.', { operation: 'pass-turn' });
    // Unpublished, the line would not be saved before the board changes.
    simulator.setCurrentState(simulator.current, { notify: false });
    participants.viewParticipant(next.id);
    const beginTurn = this.sheets.forThisDeal(() => {
      if (!this.plays(next) || simulator.isResolvingMulligans()) return;
      simulator.asOneStep(() => {
        simulator.setPhase('untap');
        simulator.rotationReset();
      });
    });
    this.untap.start(UNTAP_DELAY_MS, beginTurn);
  }

  adjustTurnCount(participant: SimulationParticipant, { turn, adjustment = 0 }: TurnChange): void {
    const { simulator } = this;
    const simulationId = this.status.simulation()?.id;
    if (!simulationId || !this.plays(participant)) return;
    const num = turn ?? (participant.turn?.num ?? 0) + adjustment;
    const changes = { id: participant.id, turn: { ...participant.turn, num } };
    this.provider.updateSimulationParticipant(simulationId, changes);
    if (!this.participants.isMultiUser()) return simulator.setPhase('end');

    // Nobody untaps for the passer here. Left at "end", their next step would pass again.
    void this.link.changeOwnGame(() => {
      if (simulator.phase !== 'untap') simulator.setPhase('untap');
    });
  }

  async showTurnMenu(trigger?: Event | Nil): Promise<void> {
    const { participants } = this;
    const current = participants.getCurrentTurnParticipant();
    const next = participants.getNextTurnParticipant();
    if (!current || !next) return;
    const hasTurn = this.plays(current);
    const isLocal = !participants.isMultiUser();
    const forAll = (change: TurnChange) => () =>
      participants.getParticipants().forEach((part) => this.adjustTurnCount(part, change));
    await this.sheets.show({
      trigger,
      header: `Turn ${participants.getCurrentTurnNum()} actions`,
      subHeader: `Current player: ${participants.getParticipantName(current.id)}`,
      cssClass: 'action-sheet-turn-menu',
      showEvent: 'turn-menu-show',
      cancelEvent: 'turn-menu-cancel',
      entries: [
        {
          when: isLocal,
          text: 'Reset turns',
          role: 'destructive',
          icon: 'refresh-outline',
          handler: forAll({ turn: 0 }),
        },
        {
          when: hasTurn,
          text: 'Increase by 1',
          icon: 'add-outline',
          handler: forAll({ adjustment: 1 }),
        },
        {
          when: hasTurn && isLocal && participants.getCurrentTurnNum(current.id) > 0,
          text: 'Decrease by 1',
          icon: 'remove-outline',
          handler: forAll({ adjustment: -1 }),
        },
        {
          when: hasTurn,
          text:
            next.id === current.id
              ? 'Next turn'
              : `Pass turn to ${participants.getParticipantName(next.id)}`,
          icon: 'arrow-forward-outline',
          handler: () => this.passTurn(),
        },
      ],
    });
  }

  private plays(participant: SimulationParticipant): boolean {
    return this.participants.isController(undefined, participant);
  }
}
