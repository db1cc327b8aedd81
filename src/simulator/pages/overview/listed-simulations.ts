import { getDeckName } from '#decks/core';
import { isHosted, isParticipant, type Simulation, updatedAt } from '#simulator/core';
import { Sort } from '#util';

export const RECENT = 'recent';
export const SHARED = 'saved & shared';
const RECENT_LIMIT = 10;

/** The rows of a segment, last played first. Other people's tables are never listed. */
export function listedSimulations(
  stored: readonly Simulation[],
  segment: string | null,
  userId: string | undefined,
): Simulation[] {
  const own = Sort.desc(stored, updatedAt).filter(
    (one) => !isHosted(one) || isParticipant(userId, one),
  );
  return segment === SHARED ? own.filter(isHosted) : own.slice(0, RECENT_LIMIT);
}

/** For example "Burn vs. Elves". */
export function titleOf({ participants }: Simulation): string {
  return participants.map(({ deck }) => getDeckName(deck)).join(' vs. ');
}
