import { type Simulation, type SimulationParticipant, stateOf } from '../records';

/** Whether the stored participant has played on in the deal that the server knows. */
export function hasUnsentMoves(
  stored: SimulationParticipant | undefined,
  fetched: SimulationParticipant,
): boolean {
  const [ours, theirs] = [stateOf(stored), stateOf(fetched)];
  return !!ours && ours.id === theirs?.id && ours.version > theirs.version;
}

/** The fetched table, in which the user's own participant keeps the moves that it hasn't sent. */
export function keepUnsentMoves(
  fetched: Simulation,
  stored: Simulation | undefined,
  userId: string | undefined,
): Simulation {
  const own = stored?.participants.find(({ id }) => id === userId);
  if (!own) return fetched;
  const participants = fetched.participants.map((participant) =>
    participant.id === own.id && hasUnsentMoves(own, participant) ? own : participant,
  );
  return { ...fetched, participants };
}
