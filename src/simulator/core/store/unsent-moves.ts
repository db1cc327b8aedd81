import { type Simulation, type SimulationParticipant, stateOf } from '../records';

/**
 * Whether the user's stored seat goes before the server's. A deal that has got further on the server
 * was played on with another device, after only the answer to this one was lost.
 */
function isAhead(stored: SimulationParticipant, fetched: SimulationParticipant): boolean {
  const [ours, theirs] = [stateOf(stored), stateOf(fetched)];
  const isBehind = ours && ours.id === theirs?.id && ours.version < theirs.version;
  return !!stored.unsent && !isBehind;
}

/** The fetched table, in which the user's own seat keeps the changes that it hasn't sent. */
export function keepUnsentMoves(
  fetched: Simulation,
  stored: Simulation | undefined,
  userId: string | undefined,
): Simulation {
  const own = stored?.participants.find(({ id }) => id === userId);
  if (!own) return fetched;
  const participants = fetched.participants.map((participant) =>
    participant.id === own.id && isAhead(own, participant) ? own : participant,
  );
  return { ...fetched, participants };
}
