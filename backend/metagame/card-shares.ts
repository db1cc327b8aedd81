import { type Deck, zoneOf } from '#decks/core/pure';
import { Numbers } from '#util';

export interface CardShare {
  /** One of the printings that are played. */
  id: string;
  oracle_id: string;
  /** The share of the decks that play the card, with one decimal. */
  percent: number;
  /** The mean number of copies among those decks. */
  quantity: number;
  /** The copies in all decks together. */
  copies: number;
}

/** Counts the cards in these zones of the decks, whatever their printings. Most played first. */
export function cardShares(decks: readonly Deck[], zones: readonly ('main' | 'sb')[]): CardShare[] {
  const counts = new Map<string, { id: string; copies: number; decks: number; last?: Deck }>();
  for (const deck of decks) {
    for (const { id, oracle_id, quantity } of zones.flatMap((zone) => zoneOf(deck, zone))) {
      let count = counts.get(oracle_id);
      if (!count) counts.set(oracle_id, (count = { id, copies: 0, decks: 0 }));
      count.copies += quantity;
      if (count.last !== deck) count.decks++;
      count.last = deck;
    }
  }
  return [...counts]
    .map(([oracle_id, { id, copies, decks: playing }]) => ({
      id,
      oracle_id,
      copies,
      percent: Numbers.round((100 * playing) / decks.length, 1),
      quantity: copies / playing,
    }))
    .sort((a, b) => b.percent - a.percent || b.quantity - a.quantity);
}
