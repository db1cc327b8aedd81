import type { ArenaLogEvent } from '#desktop/core/pure';
import { MadeUpLog, type PoolCard } from '#desktop/core/testing';

export const MESSAGES = 5000;

/** Ten games of 5,000 messages, in each of which two decks of 255 cards are played out. */
export function longGames(pool: readonly PoolCard[]): ArenaLogEvent[][] {
  return Array.from({ length: 10 }, (_, seed) => {
    const steps = new MadeUpLog(pool, seed, 17).match({ turns: 600, winners: ['player'] });
    const events = [...steps].map(({ event }) => event);
    return [...events.slice(0, MESSAGES), ...events.slice(-2)];
  });
}
