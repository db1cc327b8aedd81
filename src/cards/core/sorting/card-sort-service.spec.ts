/*
 * Checks the list orders on small hand-made cards, and the predicates that tell whether two cards
 * or entries are the same. Expected orders are the card names joined into one string, so "aBcd" is
 * a whole list. Random lists then hold `sortByMode` against the comparator of the same order,
 * which ties the two ways of sorting together.
 */
import * as fc from 'fast-check';
import type { CardLike } from '../records';
import { areDetailsEqual, isSameCard, isSamePrinting, isSameRef } from './card-predicates';
import { getSortConfiguration } from './card-sort-mode';
import { CardSortService } from './card-sort-service';

/**
 * A card without a price counts as 0, so "c" and "d" tie in the price orders and fall back to the
 * name.
 */
const prices = { getPriceFn: (card: CardLike) => ({ price: card.prices?.scryfall?.usd ?? 0 }) };

describe('CardSortService', () => {
  const cards: CardLike[] = [
    {
      name: 'd',
      cmc: 1,
      set_code: 'b',
      collector_number: '9',
      released_at: '2020-01-01',
      colors: ['W'],
    },
    {
      name: 'B',
      cmc: 2,
      set_code: 'b',
      collector_number: '10a',
      released_at: '2020-01-01',
      prices: { scryfall: { usd: 2 } },
    },
    { name: 'c', cmc: 2, set_code: 'a', colors: ['G', 'W'], details: { added: '2024-01-01' } },
    {
      name: 'a',
      cmc: 3,
      set_code: 'c',
      released_at: '2021-01-01',
      prices: { scryfall: { usd: 10 } },
    },
  ];

  // Ties tell the most here. Cards without a date added keep their list order, "dBa", while equal
  // release dates go by name. Descending orders turn the tie-break round too: price 0 gives "cd"
  // rising and "dc" falling. In the last row number 9 comes before "10a", which a comparison as
  // text would put first.
  it.each([
    ['name', 'aBcd'],
    ['type: a-z', 'aBcd'],
    ['color: a-z', 'aBcd'],
    ['date: added', 'cdBa'],
    ['date: oldest first', 'cBda'],
    ['date: recent first', 'adBc'],
    ['mv: low to high', 'dBca'],
    ['mv: high to low', 'acBd'],
    ['price: low to high', 'cdBa'],
    ['price: high to low', 'aBdc'],
    ['set: a-z', 'cBda'],
    ['set: collector number', 'cdBa'],
  ])('sorts by "%s" in place', (mode, expected) => {
    const list = [...cards];
    expect(CardSortService.sortByMode(mode, list, { prices })).toBe(list);
    expect(list.map((card) => card.name).join('')).toBe(expected);
  });

  it('puts non-foil before foil, and absent entries last', () => {
    const [plain, foil] = [{ id: 'x' }, { id: 'x', foil: true }];
    expect(CardSortService.sortByMode('price: low to high', [null, foil, plain])).toEqual([
      plain,
      foil,
      null,
    ]);
  });

  it('prices each entry once, and sorts exactly as the comparators do', async () => {
    // Few names and prices make ties frequent, and the random `refId` reveals tied entries that
    // change places.
    const entry = fc.record({
      name: fc.constantFrom('a', 'B', 'é'),
      foil: fc.boolean(),
      refId: fc.uuid(),
      prices: fc.constantFrom(0, 0.5, 2, 10).map((usd) => ({ scryfall: { usd } })),
    });
    await fc.assert(
      fc.property(fc.array(entry, { maxLength: 30 }), (list) => {
        const getPriceFn = vi.fn(prices.getPriceFn);
        expect(
          CardSortService.sortByMode('price: high to low', [...list], { prices: { getPriceFn } }),
        ).toEqual([...list].sort(CardSortService.SORT_PRICE_HIGH_LOW({ prices })));
        expect(getPriceFn).toHaveBeenCalledTimes(list.length);
      }),
    );
  });

  it("sends the keys of the user's prices to the back end", () => {
    const chosen = { prices: { getPriceSortPropertiesFn: () => ['x', 'y'] } };
    expect(getSortConfiguration('price: high to low', chosen)).toEqual(['-x', '-y', 'name']);
    // Index 1 is the second default price property, as the prices come first and `name` closes the
    // list.
    expect(getSortConfiguration('price: low to high')[1]).toBe(
      'prices.tcgplayer.prices_foil.market',
    );
    expect(getSortConfiguration()).toEqual([]);
  });
});

describe('card predicates', () => {
  it('does not take missing keys for equal ones, except in printings', () => {
    expect([
      isSameCard({}, {}),
      isSameRef({ id: 'a' }, { id: 'a' }),
      isSamePrinting({}, {}),
    ]).toEqual([false, false, true]);
    // The same name is enough here, even when the ids differ.
    expect(isSameCard({ id: 'a', name: 'X' }, { id: 'b', name: 'X' })).toBe(true);
    expect([
      isSameRef({ refId: 'r' }, { id: 'r' }),
      isSameRef({ id: 'r' }, { refId: 'r' }),
    ]).toEqual([true, true]);
    // Once both sides have a `refId`, these two decide, and a `refId` that equals the other's `id`
    // no longer counts.
    expect(isSameRef({ refId: 'r' }, { id: 'r', refId: 's' })).toBe(false);
  });

  it('ignores only the date added in details', () => {
    expect(areDetailsEqual({ added: '2024-01-01' }, undefined)).toBe(true);
    expect(areDetailsEqual({ finish: 'foil' }, {})).toBe(false);
  });
});
