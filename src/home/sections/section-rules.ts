import type { Card, CardSet } from '#cards/core';
import type { FeaturedResultDeck } from '#metagame/core';
import { Sort, Time } from '#util';

const RECENT_SET_AGE = 30 * Time.DAY;
const PREVIEW_AGE = 3 * Time.DAY;
const SHOWN_SETS = 6;
const STARS = new Map([
  ['premier', 3],
  ['large', 2],
  ['medium', 1],
]);

const timeOf = (date: string | undefined) => Date.parse(date ?? '') || 0;

/** The newest main sets that have cards and are yet to come or at most 30 days old. */
export function latestSpoilerSets(sets: readonly CardSet[], now = Date.now()): CardSet[] {
  const listed = sets.filter(
    ({ released, card_count = 0, parent_set_code, code }) =>
      timeOf(released) > now - RECENT_SET_AGE &&
      card_count > 0 &&
      (!parent_set_code || parent_set_code === code),
  );
  return Sort.desc(listed, ({ released }) => timeOf(released)).slice(0, SHOWN_SETS);
}

/** A set's preview counts as ongoing until three days after its release. */
export function isFutureishDate(date: string | undefined, now = Date.now()): boolean {
  return timeOf(date) > now - PREVIEW_AGE;
}

/** The stars of an event, from 0 to 3. One without a size counts as "medium". */
export function eventRating({ size }: { size?: string | null }): number {
  return STARS.get((size || 'medium').trim().toLowerCase()) ?? 0;
}

export function isBasic({ card_faces }: Pick<Card, 'card_faces'>): boolean {
  return !!card_faces?.[0]?.supertypes?.some((type) => type.toLowerCase() === 'basic');
}

/** A deck that was never named goes by its event's name, which is then not repeated. */
export function featuredNames({ deck, result }: FeaturedResultDeck) {
  const isNamed = deck.name !== 'Untitled';
  return { title: isNamed ? deck.name : result.name, deck: isNamed ? deck.name : undefined };
}
