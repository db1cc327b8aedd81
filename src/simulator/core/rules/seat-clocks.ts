import { hasSeen, type VectorClock } from '#util';
import type { SimulationParticipant, SimulatorGameState } from '../records';
import { calculateChecksum } from './checksum';

/** The clock of a seat after one more change by the given device. */
export function tick(clock: VectorClock | undefined, deviceId: string): VectorClock {
  return { ...clock, [deviceId]: (clock?.[deviceId] ?? 0) + 1 };
}

/**
 * How this device's copy of the user's own seat stands to the server's. They have "parted" when
 * each holds a change that the other lacks. A back end that keeps no clocks leaves them the "same".
 */
export function compareSeats(
  ours: SimulationParticipant,
  theirs: SimulationParticipant,
): 'same' | 'newer' | 'older' | 'parted' {
  if (!theirs.clock) return 'same';
  const clock = ours.clock ?? {};
  if (hasSeen(clock, theirs.clock)) return hasSeen(theirs.clock, clock) ? 'same' : 'newer';
  return hasSeen(theirs.clock, clock) ? 'older' : 'parted';
}

/**
 * Whether a game has only given back borrowed cards. Each device of the player does so by itself,
 * so it is no move that could overtake one made elsewhere.
 */
export function hasOnlyReturned(before: SimulatorGameState, after: SimulatorGameState): boolean {
  const ids = new Set(after.battlefield.map(({ simulatorId }) => simulatorId));
  const battlefield = before.battlefield.filter(({ simulatorId }) => ids.has(simulatorId));
  return (
    battlefield.length < before.battlefield.length &&
    calculateChecksum({ ...before, battlefield }) === calculateChecksum(after)
  );
}
