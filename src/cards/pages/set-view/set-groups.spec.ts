/*
 * Runs grouping, folding, progress and the quantity filter on a few small cards. Groups are
 * compared as strings of title and card ids, so one expectation covers the titles, the order of
 * the groups and the order of the cards within them. Owned copies are built from plain maps of
 * printing id to quantity, one for binders and one for decks.
 */
import { buildCard } from '#cards/core/testing';
import {
  createIndexResult,
  QUANTITY_FILTER_OPERATORS,
  QUANTITY_FILTERS,
  type QuantityFilterState,
} from '#collection/core';
import { OwnedCopies } from '#collection/components';
import {
  countedCards,
  filterGroupsByQuantity,
  groupSetCards,
  progressOf,
  type SetGroup,
  type SetGroupOptions,
} from './set-groups';

const OPTIONS: SetGroupOptions = {
  set: { code: 'tst', name: 'Test Set', released: '2024-06-14' },
  groupBy: 'product',
  sortBy: 'name',
  isSpoiler: false,
  locale: 'en-US',
};

const bolt = buildCard({ name: 'Bolt', mana_cost: '{R}', booster: true });
/**
 * Only the id differs from Bolt, which makes it a second printing of the same card for the tests
 * that merge or tell apart printings.
 */
const showcaseBolt = { ...bolt, id: 'showcase-bolt' };
const angel = buildCard({ name: 'Angel', mana_cost: '{3}{W}', booster: true });
const promo = buildCard({ name: 'Dragon', promo: true });

const outline = (groups: SetGroup[]) =>
  groups.map(({ name, cards }) => `${name}: ${cards.map(({ id }) => id).join(' ')}`);

function owning(inBinders: Record<string, number>, inDecks: Record<string, number> = {}) {
  // All entries carry the same oracle_id, so only their id tells the printings apart.
  const resultOf = (copies: Record<string, number>) => ({
    ...createIndexResult(),
    haves: Object.entries(copies).map(([id, quantity]) => ({ id, oracle_id: 'any', quantity })),
  });
  return new OwnedCopies(resultOf(inBinders), resultOf(inDecks));
}

describe('the groups of a set', () => {
  it('drops empty groups, sorts the others and gives their average mana value', () => {
    const groups = groupSetCards([angel, promo, bolt], { ...OPTIONS, sortBy: 'mv: low to high' });
    expect(outline(groups)).toEqual(['In Boosters: bolt angel', 'Promos: dragon']);
    // Bolt costs 1 and Angel 4, which averages 2.5 and also puts Bolt first.
    expect(groups[0]).toMatchObject({ quantity: 2, cmc: 2.5 });
  });

  it('groups spoilers by preview day, newest first, and the rest under the day of release', () => {
    // The preview at 23:30 UTC still belongs to June 3. Dragon has no preview, and in spoiler mode
    // its own release day is not read, so it lands in the catch-all group.
    const cards = [
      { ...bolt, preview: { previewed_at: '2024-06-02' } },
      { ...angel, preview: { previewed_at: '2024-06-03T23:30:00.000Z' } },
      { ...promo, released_at: '2024-06-14' },
    ];
    // The catch-all is titled with the set's release day and comes last, although that day is the
    // latest of the three.
    expect(outline(groupSetCards(cards, { ...OPTIONS, groupBy: 'date', isSpoiler: true }))).toEqual(
      ['Mon, Jun 03 2024: angel', 'Sun, Jun 02 2024: bolt', 'Fri, Jun 14 2024: dragon'],
    );
  });

  it.each([
    ['nothing is folded', [], 'product', 3],
    ['one group is folded', ['Promos'], 'product', 2],
    ['all are folded', ['Promos', 'In Boosters'], 'product', 3],
    ['the groups are days', ['Promos'], 'date', 3],
  ])('counts the right cards when %s', (_, folded, groupBy, count) => {
    const states = Object.fromEntries(folded.map((name) => [name, { collapsed: true }]));
    // The groups are by product in every row; the mode 'date' reaches only the counting, which
    // then ignores what is folded.
    const groups = groupSetCards([angel, promo, bolt], OPTIONS);
    expect(countedCards(groups, states, groupBy)).toHaveLength(count);
  });

  it('counts a card as collected only by its own printing, in binders or decks', () => {
    // The four showcase copies do not count for Bolt. Angel in a binder and Dragon in a deck make
    // 2 of 3, rounded to 67 percent.
    const owned = owning({ 'showcase-bolt': 4, angel: 1 }, { dragon: 1 });
    expect(progressOf([bolt, angel, promo], owned)).toEqual({ count: 2, percent: 67 });
    // A count of 0 is returned as the percentage itself, so an empty list causes no division by
    // zero.
    expect(progressOf([], owned)).toEqual({ count: 0, percent: 0 });
  });

  // Bolt has 1 copy in binders and 1 in decks, its showcase printing 2. Neither is exactly 4
  // alone, but combined they are. Where both pass, one printing is shown while the quantity still
  // says 2, and the average stays 1 because each shown card is weighted once.
  it.each([
    ['One or more', false, ['In Boosters: bolt'], 2, 1],
    ['Exactly 4', false, [], undefined, undefined],
    ['Exactly 4', true, ['In Boosters: bolt'], 2, 1],
    ['none', false, ['In Boosters: angel', 'Promos: dragon'], 1, 4],
  ])(
    'filters by the owned quantity "%s", combined: %s',
    (mode, merged, expected, quantity, cmc) => {
      // The filter is inverted on purpose: the groups must come out as if it were not, since the
      // function turns that flag off.
      const filter: QuantityFilterState = {
        mode: QUANTITY_FILTERS.find(({ name }) => name === mode) ?? QUANTITY_FILTERS[0],
        operator: QUANTITY_FILTER_OPERATORS[0],
        value: 6,
        merged,
        results: true,
        active: true,
        inverted: true,
      };
      const groups = groupSetCards([angel, promo, bolt, showcaseBolt], OPTIONS);
      const owned = owning({ bolt: 1, 'showcase-bolt': 2 }, { bolt: 1 });
      const filtered = filterGroupsByQuantity(groups, owned, filter);
      expect(outline(filtered)).toEqual(expected);
      // When no group passes, there is no first one and both figures are undefined.
      expect([filtered[0]?.quantity, filtered[0]?.cmc]).toEqual([quantity, cmc]);
    },
  );
});
