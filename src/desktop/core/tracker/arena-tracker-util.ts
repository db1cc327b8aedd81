import type { ArenaCardEntry, ArenaDeck } from './records';

/** Arena's quantity for "as many as you like". */
const UNLIMITED = 9999;

export const ArenaTrackerUtil = {
  /** Milliseconds of a monotonic clock. */
  now(): number {
    return globalThis.performance?.now() ?? Date.now();
  },

  /** Each card of the main lists once, at the highest quantity that one of them has. */
  aggregateDeckLists(decks: readonly Partial<ArenaDeck>[] = []): ArenaCardEntry[] {
    const cards = new Map<number, ArenaCardEntry>();
    for (const entry of decks.flatMap(({ main }) => main ?? [])) {
      const first = cards.get(entry.arena_id) ?? entry;
      cards.set(entry.arena_id, { ...first, quantity: Math.max(first.quantity, entry.quantity) });
    }
    return [...cards.values()].sort((a, b) => a.arena_id - b.arena_id);
  },

  countDeckCards({ main }: Pick<ArenaDeck, 'main'>): number {
    return main.reduce((sum, { quantity }) => sum + (quantity === UNLIMITED ? 1 : quantity), 0);
  },
};
