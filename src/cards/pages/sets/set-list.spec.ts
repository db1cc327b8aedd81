/*
 * Checks the listing, display and totals of sets against one small catalogue. Its sets cover a
 * family, a subset with an absent main set, a digital set and an empty one; expectations compare
 * the codes in order.
 */
import type { CardSet } from '#cards/core';
import { displaySets, getSetTotals, listSets, toSetItems } from './set-list';

function set(code: string, name: string, released: string, fields?: Partial<CardSet>): CardSet {
  return { code, name, released, card_count: 10, ...fields };
}

const SETS = [
  set('pold', 'Zeal Promos', '2031-01-01', { parent_set_code: 'old' }),
  set('told', 'Tokens', '2001-01-01', { parent_set_code: 'old' }),
  set('old', 'Old Road', '2001-01-01'),
  set('lost', 'Orphans', '2020-01-01', { parent_set_code: 'none' }),
  set('web', 'Alchemy', '2010-01-01', { digital_only: true }),
  set('none', 'Empty', '2015-01-01', { card_count: 0 }),
];
/**
 * The fixed clock makes "pold" of 2031 a future set whenever the tests run. "none" has no cards
 * and drops out, which leaves "lost" without a main set.
 */
const ITEMS = toSetItems(SETS, Date.parse('2030-01-01'));
const PROGRESS = { old: { count: 5, percent: 50 }, web: { count: 0, percent: 0 } };
const ALL = { term: '', filterMode: 'any', sortByMode: 'date' } as const;

const codesOf = (sets: CardSet[]) => sets.map(({ code }) => code).join(' ');

describe('listSets', () => {
  // By date, "lost" comes last despite its year 2020, because a family without a head has no
  // release date to rank by. "myweb" matches across the border of name and code, in "Alchemyweb".
  it.each<[Partial<Parameters<typeof listSets>[1]>, string]>([
    [{}, 'web old pold told lost'],
    [{ sortByMode: 'a-z' }, 'web old lost told pold'],
    [{ sortByMode: '% collected' }, 'old pold told web lost'],
    [{ filterMode: 'digital' }, 'web'],
    [{ filterMode: 'paper' }, 'old pold told lost'],
    [{ term: 'promos ZEAL' }, 'old pold'],
    [{ term: 'myweb' }, 'web'],
    [{ term: 'empty' }, ''],
  ])('lists for %j the sets "%s"', (view, codes) => {
    expect(codesOf(listSets(ITEMS, { ...ALL, ...view }, PROGRESS))).toBe(codes);
  });

  it('does not call a main set new for the sake of its coming subset', () => {
    expect(listSets(ITEMS, { ...ALL, term: 'zeal' })).toMatchObject([
      { code: 'old', future: false },
      { code: 'pold', future: true },
    ]);
  });
});

it('displays the main sets, or those of which something is owned', () => {
  expect(codesOf(displaySets(ITEMS, 'primary'))).toBe('old web');
  expect(codesOf(displaySets(ITEMS, 'owned', PROGRESS))).toBe('old');
});

describe('getSetTotals', () => {
  it('counts the sets without cards too', () => {
    expect(getSetTotals(SETS, PROGRESS)).toMatchObject({
      totalSets: 6,
      totalSetsCollected: 1,
      totalCards: 50,
      totalCardsCollected: 5,
    });
  });

  // 7 of 100 guards the order of the arithmetic: 7 / 100 * 100 is slightly above 7 in floating
  // point and would round up to 8. 1 of 1000 shows that a small share still counts as 1.
  it.each([
    [29, 100, 29],
    [7, 100, 7],
    [1, 1000, 1],
    [0, 0, 0],
  ])('calls %i of %i cards %i percent', (count, card_count, percent) => {
    const totals = getSetTotals([set('a', 'A', '', { card_count })], { a: { count, percent: 0 } });
    expect(totals.percentCardsCollected).toBe(percent);
  });
});
