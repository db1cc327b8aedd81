/*
 * Pins down the arithmetic and the search terms behind the set statistics. Small literal sets,
 * prices and histories go through the real functions, so each expected number can be worked out by
 * hand. The cases share only the constant list of sets and do not depend on their order.
 */
import { gainOf, searchTermOf, totalsOf } from '#cards/components';
import { type CardStats, emptyCardStats, QueryParser, type SetStats } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { familyOf, printingsOf, sumTrends } from './set-statistics';

/**
 * The third set hangs below 'kid' and has no card_count, so it shows both that a family ends one
 * level down and that a missing count is taken as 0.
 */
const SETS = [
  { code: 'kid', name: 'Kid', parent_set_code: 'top', card_count: 50 },
  { code: 'top', name: 'Top', card_count: 2500 },
  { code: 'tot', name: 'Grandchild', parent_set_code: 'kid' },
];

it('asks for the printings of a set and of its own subsets, with room to spare', () => {
  // The counts 2500 + 50 and the 100 to spare make 2650, which is above the minimum of 2000.
  expect(printingsOf(familyOf('top', SETS))).toMatchObject({
    set_code: '"top","kid"',
    limit: 2650,
  });
  // Here 50 + 0 + 100 is only 150, so the minimum applies.
  expect(printingsOf(familyOf('kid', SETS))).toMatchObject({
    set_code: '"kid","tot"',
    limit: 2000,
  });
  expect(familyOf('nope', SETS)).toEqual([]);
});

it('adds the sets up, and sees no gain in a rounding error', () => {
  const worth = (total: number, market: number): CardStats => {
    const empty = emptyCardStats();
    return { ...empty, total, prices: { ...empty.prices, market, high: 1 } };
  };
  // In floating point 0.1 + 0.2 is slightly more than the basis of 0.3, and that remainder has to
  // come out as a gain of 0. The high prices give 1 + 1 - 0.3 = 1.7.
  const bySet: SetStats = {
    codes: ['top', 'kid'],
    stats: { top: worth(2, 0.1), kid: worth(1, 0.2) },
    basis: { top: 0.3, kid: 0 },
    sets: {},
    names: {},
    progress: {},
  };
  const shock = buildCard({ name: 'Shock', mana_cost: '{R}' });
  // The mana values 1, 1 and 4 average 2. The promo differs from Shock only by its id, so three
  // printings make two unique cards.
  const cards = [shock, { ...shock, id: 'promo' }, buildCard({ name: 'Orb', mana_cost: '{4}' })];

  const totals = totalsOf(cards, bySet);
  expect(totals).toMatchObject({
    averageCMC: 2,
    colors: ['C', 'R'],
    cards: { total: 3, unique: 2 },
  });
  expect(['market', 'high', 'unknown'].map((point) => gainOf(totals, point))).toEqual([0, 1.7, 0]);
});

it('sums prices by day, counting a foil-only card at its foil price', () => {
  const cards = [buildCard({ id: 'shiny', finishes: ['foil'] }), buildCard({ id: 'plain' })];
  // Both times on 2024-01-02 fall into one day. Its market is 0 + 0.5 plus the foil price 4 of the
  // foil-only card, while foil stays a plain sum of 4 + 2. Days keep the order in which the
  // histories first name them, so the later one leads here.
  const shiny = [{ date: '2024-01-02T05:00:00Z', market: 0, foil: 4 }];
  const plain = [
    { date: '2024-01-01', market: 1 },
    { date: '2024-01-02T09:00:00Z', market: 0.5, foil: 2 },
  ];
  const histories = [
    { id: 'shiny', trends: { daily: shiny } },
    { id: 'plain', trends: { daily: plain, monthly: plain.slice(0, 1) } },
  ];
  expect(sumTrends(histories, cards)).toEqual({
    daily: [
      { date: '2024-01-02', market: 4.5, foil: 6 },
      { date: '2024-01-01', market: 1 },
    ],
    weekly: [],
    monthly: [{ date: '2024-01-01', market: 1 }],
  });
});

it('counts a foil-only card also at the price points that its history lacks', () => {
  const histories = [
    { id: 'shiny', trends: { daily: [{ date: '2024-01-01', foil: 4 }] } },
    { id: 'plain', trends: { daily: [{ date: '2024-01-01', market: 1, low: 0.5 }] } },
  ];
  // The foil price 4 is added to the market of 1 and the low of 0.5. The plain card is not in the
  // list, and its history then counts at its own prices.
  const { daily } = sumTrends(histories, [buildCard({ id: 'shiny', finishes: ['foil'] })]);
  expect(daily).toEqual([{ date: '2024-01-01', market: 5, low: 4.5, foil: 4 }]);
});

it('makes one condition of a value with a blank', () => {
  expect(searchTermOf('keywords', 'Flying')).toBe('keywords=Flying');
  // The quotes keep both words in one condition when the term is parsed back.
  const conditions = new QueryParser().parseQuery(searchTermOf('keywords', 'First strike'));
  expect(conditions).toEqual({ '#keywords': ['"First strike"'] });
});
