import type { Observable } from 'rxjs';
import type { Nil } from '#util';
import type { SearchOptions } from '../query';
import type { Card } from '../records';

/** How references to cards are filled with the cards' fields. */
export interface RefPopulationOptions<Ref = object> {
  /** The cards to choose from. The operations that fetch take a stream here, in place of a fetch. */
  population?: readonly Card[] | Observable<readonly Card[]> | Nil;
  /** The field of a reference that holds the key, if it is not named like the card's. */
  targetProp?: string;
  filterPopulation?: (card: Card) => unknown;
  /** The only fields that are taken from a card. */
  filterKeys?: readonly string[];
  /** The keys that a reference keeps even though its card has the same field. */
  retainRefKeys?: readonly string[] | ((ref: Ref) => object | Nil);
  /** Hears of a reference without a card, and may return something to stand in for it. */
  onInvalidRef?: (ref: Ref) => Partial<Card> | Nil | void;
  /** Further conditions of the fetch. */
  searchOptions?: SearchOptions;
  selectKeys?: readonly string[];
  /** Fetches the cards that the given population lacks. */
  loadMissing?: boolean;
}
