/*
 * Binds the simulator table's keys to calls on its services and returns the bindings as a list.
 * The services are injected once, while the checks and lookups run at each key press. All actions
 * pass through one wrapper, which stops the event and then drops the action while a card is held.
 * The phase keys add a check of their own; the participant and zone keys work without it.
 */
import { inject } from '@angular/core';
import type { Shortcut } from '#platform';
import {
  type SimulationParticipant,
  SimulationParticipantsService,
  SimulatorService,
} from '#simulator/core';
import { DomEvents, type Nil } from '#util';
import { DragObserver } from '../grid/drag-observer';
import { ZoneViews } from '../play/zone-views';
import { TableStatus } from '../table-status';
import { TableTurns } from './table-turns';

/** The table's keys. Needs the page's injection context. */
export function initShortcuts(): Shortcut[] {
  const simulator = inject(SimulatorService);
  const participants = inject(SimulationParticipantsService);
  const status = inject(TableStatus);
  const turns = inject(TableTurns);
  const views = inject(ZoneViews);
  const drags = inject(DragObserver);

  // A running mulligan blocks the phase keys even for someone who can pass the turn.
  const mayStep = () => status.canPassTurn() && !simulator.isResolvingMulligans();
  const view = (part: SimulationParticipant | Nil) => part && participants.viewParticipant(part.id);
  const shortcut = (key: string, description: string, act: () => unknown): Shortcut => ({
    key,
    description,
    label: 'Simulator',
    preventDefault: true,
    command: (event) => {
      DomEvents.stopPropagation(event);
      // The card in the air belongs to the board and the zone that are on screen.
      if (!drags.isHeld()) act();
    },
  });
  // Left halts at "untap" and right at "end", so neither arrow crosses into another turn. Space
  // has no such limit: from "end", nextPhase() passes the turn.
  return [
    shortcut('space', 'Next phase / pass priority', () => mayStep() && turns.nextPhase()),
    shortcut(
      'left',
      'Prev. phase',
      () => mayStep() && simulator.phase !== 'untap' && simulator.setPrevPhase(),
    ),
    shortcut(
      'right',
      'Next phase',
      () => mayStep() && simulator.phase !== 'end' && simulator.setNextPhase(),
    ),
    shortcut('up', 'Prev. participant', () => view(participants.getPrevParticipant())),
    shortcut('down', 'Next participant', () => view(participants.getNextParticipant())),
    shortcut(']', 'Next zone/view', () => views.onNextViewHandler()),
    shortcut('[', 'Prev. zone/view', () => views.onPrevViewHandler()),
  ];
}
