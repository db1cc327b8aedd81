import { Arrays } from '#util';
import { countZone, type DeckLike, type DeckZone, wholeOf } from '#decks/core';

/**
 * How many copies a populated deck lacks in these zones. It needs the zones as the populater made
 * them: a copy of a zone no longer knows what it was made from.
 */
export function countUnloaded(deck: DeckLike, zones: readonly DeckZone[]): number {
  // Commanders stand in the main deck too, and count once.
  const counted = zones.includes('main') ? zones.filter((zone) => zone !== 'command') : zones;
  return Arrays.sum(counted.map((zone) => countZone(wholeOf(deck[zone])) - countZone(deck[zone])));
}
