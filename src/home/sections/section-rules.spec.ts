/*
 * Checks the pure rules of the sections with dates counted from the present, so that the cases
 * don't age. The small builders make a set from a code and an age in days, and the expected lists
 * then name sets by their code.
 */
import type { CardSet } from '#cards/core';
import type { FeaturedResultDeck } from '#metagame/core';
import { Time } from '#util';
import { eventRating, featuredNames, isFutureishDate, latestSpoilerSets } from './section-rules';

/**
 * A negative number gives a date to come.
 */
const daysAgo = (days: number) => new Date(Date.now() - days * Time.DAY).toISOString();
/**
 * By default a set is listed if its age allows; `fields` comes last and so overrides any default.
 */
const set = (code: string, age: number, fields?: Partial<CardSet>): CardSet => ({
  code,
  name: code,
  released: daysAgo(age),
  card_count: 10,
  ...fields,
});
const listed = (sets: CardSet[]) => latestSpoilerSets(sets).map(({ code }) => code);

describe('the rules of the sections', () => {
  it('lists recent main sets that have cards, the six newest first', () => {
    const sets = [
      set('recent', 10),
      set('old', 40),
      set('empty', 1, { card_count: 0 }),
      set('child', 1, { parent_set_code: 'recent' }),
      set('own', 2, { parent_set_code: 'own' }),
      set('undated', 1, { released: 'soon' }),
      set('coming', -20),
    ];
    // "old" is past 30 days, "empty" has no cards, "child" belongs to another set, and "soon"
    // can't be parsed and counts as 1970. A set that is its own parent stays.
    expect(listed(sets)).toEqual(['coming', 'own', 'recent']);
    // Seven ages out of order: the newest is 1 day old, and the seventh is cut off.
    expect(listed([7, 1, 6, 2, 5, 3, 4].map((age) => set(`${age}`, age))).join('')).toBe('123456');
  });

  it('counts a preview as ongoing until three days after the release', () => {
    const dates = [daysAgo(-5), daysAgo(2), daysAgo(4), 'soon', undefined];
    expect(dates.map((date) => isFutureishDate(date))).toEqual([true, true, false, false, false]);
  });

  it('rates an event by its size', () => {
    // Case and outer spaces don't matter, and no size counts as medium. "constructor" would find
    // an inherited member in a plain object, but finds nothing in a Map.
    const sizes = [' PREMIER ', 'large', undefined, 'small', 'constructor'];
    expect(sizes.map((size) => eventRating({ size }))).toEqual([3, 2, 1, 0, 0]);
  });

  it('names an untitled deck after its event', () => {
    const namesOf = (name: string) =>
      featuredNames({ deck: { name }, result: { name: 'Open' } } as FeaturedResultDeck);
    expect(namesOf('Burn')).toEqual({ title: 'Burn', deck: 'Burn' });
    expect(namesOf('Untitled')).toEqual({ title: 'Open', deck: undefined });
  });
});
