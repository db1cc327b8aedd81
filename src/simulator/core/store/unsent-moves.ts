import { type Simulation, type SimulationParticipant } from '../records';
import { compareSeats } from '../rules';

/**
 * The fetched table, in which the user's own seat keeps the changes that the server lacks. They are
 * sent, or found to be overtaken, when the table is opened.
 */
export function keepUnsentMoves(
  fetched: Simulation,
  stored: Simulation | undefined,
  userId: string | undefined,
): Simulation {
  const own = stored?.participants.find(({ id }) => id === userId);
  if (!own) return fetched;
  const merge = (theirs: SimulationParticipant): SimulationParticipant => {
    const order = compareSeats(own, theirs);
    if (order === 'newer') return { ...own, unsent: true };
    return order === 'parted' || (order === 'same' && own.unsent) ? own : theirs;
  };
  const participants = fetched.participants.map((one) => (one.id === own.id ? merge(one) : one));
  return { ...fetched, participants };
}
