import type { VectorClock } from '#util';
import type { PopulatedSimulatorCard, SimulatorGameState } from './game-state';
import type { ReducedDeck } from './reduced-deck';

/** What a participant holds after a reset, until the next deal. */
export type EmptyGameState = { [Key in keyof SimulatorGameState]?: undefined };

export interface SimulationParticipant {
  /** The player's user id at a hosted table, else a UUID for each deck. */
  id: string;
  /** The users who may act for this participant. Empty or absent lets anyone act. */
  controllers?: string[];
  deck?: ReducedDeck;
  /** Read it with `stateOf`, which takes an empty record for none. */
  state?: SimulatorGameState | EmptyGameState | null;
  /** How many turns the player has had, and of these the ones before the game was last reset. */
  turn?: { num: number; start?: number };
  /** The changes that a hosted seat has taken in, counted for each of the player's devices. */
  clock?: VectorClock;
  /** On this device only: the server has not confirmed the seat as it is stored. */
  unsent?: boolean;
}

/** One game table, as it is stored and shared. */
export interface Simulation {
  /** The deck's id for a table that was opened on a deck. */
  id: string;
  /** The invite code of a hosted table. */
  code: string | null;
  metadata: Record<string, unknown>;
  source: 'user' | 'deck';
  /** The host's user id, or the deck's id. */
  sourceId: string;
  participants: SimulationParticipant[];
  created?: Date | string;
  updated?: Date | string;
}

/** An opening hand that was thrown back or kept, for statistics. */
export interface StartingHandRecord {
  sessionId: string;
  cards: PopulatedSimulatorCard[];
  /** The cards that were put on the bottom of the library, last first. */
  replaced: PopulatedSimulatorCard[];
  deck: { id?: string; format?: string; name?: string };
  mulligan: number;
  type: 'london';
  kept: boolean;
  sideboarded: boolean;
}

/** The participant's game, if it has been dealt. */
export function stateOf(
  participant: Pick<SimulationParticipant, 'state'> | null | undefined,
): SimulatorGameState | undefined {
  const state = participant?.state;
  return state?.id ? state : undefined;
}
