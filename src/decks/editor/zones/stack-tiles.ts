import { CardGrouping, type CardListCard } from '#cards/core';

const STACK_SIZE = 4;
/** Of one entry. Thousands of tiles would hang the browser, and the first one shows the count. */
const MAX_TILES = 100;

export interface StackTile<Entry> {
  entry: Entry;
  /** Which copy of the entry it is. */
  index: number;
  isTop: boolean;
  key: string;
}

/** Lays out a tile for each copy, in stacks of four. */
export function stackTiles<Entry extends CardListCard & { quantity: number }>(
  entries: readonly Entry[],
  mode: string,
): StackTile<Entry>[][] {
  // Stacking copies what it is given, and the rows need their entries as they are.
  const places = entries.map(({ oracle_id, quantity }, place) => ({
    oracle_id,
    quantity: Math.min(quantity, MAX_TILES),
    place,
  }));
  return CardGrouping.getStacks(places, { stackSize: STACK_SIZE, mode }).map(({ cards }) =>
    cards.map(({ place, index }, position) => {
      const entry = entries[place]!;
      const isTop = position === cards.length - 1;
      // One more copy shifts all that follow. Each stack then keeps its tile for the card on top.
      return { entry, index, isTop, key: isTop ? 'top' : `${entry.refId} ${index}` };
    }),
  );
}
