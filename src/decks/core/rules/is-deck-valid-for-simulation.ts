import type { Nil } from '#util';
import { type DeckLike, zoneOf } from '../records';
import { isCurrentCommander } from './command-zone';
import { countZone } from './zone-counts';

const OPENING_HAND = 7;

/** Whether the library, which is the main deck without its commanders, holds an opening hand. */
export function isDeckValidForSimulation(deck: DeckLike | Nil): boolean {
  const library = zoneOf(deck, 'main').filter((entry) => !isCurrentCommander(deck, entry));
  return countZone(library) >= OPENING_HAND;
}
