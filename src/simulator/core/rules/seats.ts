import type { Nil } from '#util';
import {
  type Simulation,
  SIMULATION_MAX_PARTICIPANTS,
  type SimulationParticipant,
} from '../records';

type Table = Simulation | Nil;

export function isHosted(simulation: Table): boolean {
  return !!simulation?.code;
}

export function isFull(simulation: Table): boolean {
  return (simulation?.participants?.length ?? 0) >= SIMULATION_MAX_PARTICIPANTS;
}

export function canAddParticipant(simulation: Table): boolean {
  return !!simulation && !isFull(simulation);
}

/** Whether another deck can be played on this device. */
export function canAddLocalParticipant(simulation: Table): boolean {
  return canAddParticipant(simulation) && !isHosted(simulation);
}

/** Whether another player can be invited. */
export function canAddRemoteParticipant(simulation: Table): boolean {
  return canAddParticipant(simulation) && isHosted(simulation);
}

/** The first deck of a local table always stays. */
export function canRemoveLocalParticipant(simulation: Table, participantId: string | Nil): boolean {
  const position = simulation?.participants.findIndex(({ id }) => id === participantId) ?? -1;
  return position > 0 && !isHosted(simulation);
}

export function isHostedBy(userId: string | Nil, simulation: Table): boolean {
  return !!userId && isHosted(simulation) && simulation?.sourceId === userId;
}

export function isParticipant(userId: string | Nil, simulation: Table): boolean {
  if (!userId || !simulation) return false;
  return (
    simulation.sourceId === userId ||
    simulation.participants.some(
      ({ id, controllers }) => id === userId || controllers?.includes(userId),
    )
  );
}

/** How many turns the participant has had at the table, which decides whose turn it is. */
export function turnOf(participant: SimulationParticipant | Nil): number {
  return participant?.turn?.num ?? 0;
}

/** The turn record of a player who starts anew while the others may play on, and keeps their place. */
export function restartTurns(participant: SimulationParticipant): SimulationParticipant['turn'] {
  return { num: turnOf(participant), start: turnOf(participant) };
}

/** How many turns the participant has had in the game that it plays. */
export function turnsSinceReset(participant: SimulationParticipant | Nil): number {
  return turnOf(participant) - (participant?.turn?.start ?? 0);
}

/** The turn number at which a newcomer starts. */
export function fewestTurns(participants: readonly SimulationParticipant[]): number {
  return participants.length ? Math.min(...participants.map(turnOf)) : 0;
}

/** It is the turn of whoever has had the fewest; the earlier seat wins a tie. */
export function whoseTurn(
  participants: readonly SimulationParticipant[],
): SimulationParticipant | undefined {
  const fewest = fewestTurns(participants);
  return participants.find((participant) => turnOf(participant) === fewest);
}
