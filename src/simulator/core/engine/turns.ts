/*
 * Moves the game through its phases and handles life, messages and suspended cards. Each operation
 * calls `game.next` before it changes `game.current`, directly or through a helper.
 * `playNextPhase` combines the others, with `asOneStep` around them.
 */
import { hasSuspendAbility } from '#cards/core';
import { OPS, SIMULATOR_PHASE_ORDER, type SimulatorCard, type SimulatorPhase } from '../records';
import type { Game } from './game';
import { get } from './lookups';
import { move } from './moves';
import { draw } from './opening-hand';
import { complete } from './population';

export function phaseOf(game: Game): SimulatorPhase {
  return game.current.phase ?? 'untap';
}

/** A text that names no phase changes nothing. */
export function setPhase(game: Game, name: string | undefined): void {
  const phase = SIMULATOR_PHASE_ORDER.find((known) => known === name?.trim().toLowerCase());
  if (!phase) return;
  game.next({ group: 'phase' });
  game.current.phase = phase;
  game.commit(`Moved to ${phase} phase.`);
}

export function stepPhase(game: Game, step: 1 | -1): void {
  const position = SIMULATOR_PHASE_ORDER.indexOf(phaseOf(game)) + step;
  // Wraps both ways. One past the last phase, the remainder is 0, the first phase; one before the
  // first it stays -1, which `at` reads as the last.
  setPhase(game, SIMULATOR_PHASE_ORDER.at(position % SIMULATOR_PHASE_ORDER.length));
}

/** Goes to the next phase and does what happens in it, which one undo takes back. */
export function playNextPhase(game: Game): void {
  const left = phaseOf(game);
  const hasSuspended = game.zone('exile').some((card) => isSuspended(game, card));
  // Chosen by the phase being left: leaving upkeep draws, and leaving untap does the upkeep if a
  // suspended card waits in exile.
  const act = left === 'upkeep' ? draw : left === 'untap' && hasSuspended ? upkeep : undefined;
  if (!act) return stepPhase(game, 1);
  game.asOneStep(() => {
    stepPhase(game, 1);
    act(game);
  });
}

/** Logs a message, which the other players of a shared table are shown. */
export function sendPriorityMessage(game: Game, text: string): void {
  game.next({ group: 'priority' });
  game.commit(`"${text}"`, { operation: OPS.PRIORITY_PASS });
}

export function updateLifeTotal(game: Game, total: number): void {
  game.report('update-life-total');
  game.next({ group: OPS.LIFE_CHANGED });
  game.current.life = { ...game.current.life, total };
  game.commit(`Life total changed to ${total}.`, { group: 'last', operation: OPS.LIFE_CHANGED });
}

function isSuspended(game: Game, card: SimulatorCard): boolean {
  return !!card.counters && hasSuspendAbility(complete(game, card));
}

export function upkeep(game: Game): void {
  // Loops over a copy, since a card that loses its last counter leaves exile meanwhile and the one
  // after it could be skipped.
  for (const card of [...game.zone('exile')]) removeSuspendCounter(game, card);
}

/** With its last counter, a suspended card goes from exile onto the stack. */
export function removeSuspendCounter(game: Game, card: SimulatorCard): void {
  // Looks the card up again, as the one passed in may be outdated or no longer in exile.
  const live = get(game, card, 'exile');
  if (!live || !isSuspended(game, live)) return;
  // From 2 counters, 1 is left and the card stays; from 1, 0 is left and it moves.
  const left = (live.counters ?? 0) - 1;
  const remove = () => {
    live.counters = left;
    game.log(`Removed ${left ? 'a' : 'the last'} suspend counter from ${live.name}.`);
    if (!left) move(game, live, null, 'exile', 'stack', { target: 'bottom' });
    game.publish();
  };
  game.asOneStep(remove, { group: 'suspend' });
}
