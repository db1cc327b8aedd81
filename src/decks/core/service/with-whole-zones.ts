import { ALL_ZONES, type DeckLike } from '../records';
import { wholeOf } from '../stored-lists';

/**
 * A page's copy of a deck, fit to be written: the zones of a populated deck or of a search hit give
 * way to the entries that they were made from, and a zone that is nil says nothing.
 */
export function withWholeZones<D extends DeckLike>(deck: D): D {
  const whole = { ...deck };
  for (const zone of ALL_ZONES) {
    if (deck[zone]) whole[zone] = wholeOf(deck[zone]);
    else delete whole[zone];
  }
  return whole;
}
