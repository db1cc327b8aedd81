/*
 * Checks the quantities that updates of card lists, decks and card indexes produce, and that they
 * share what they leave alone. In flat lists entries match by card unless a comparator narrows
 * this; in an index, the coordinate picks the printing and `refId` the entry. Fixtures are shared
 * between tests, so an update that altered its input could disturb later ones.
 */
import { type CardIndex, isSamePrintingRef } from '#cards/core/pure';
import { createEmptyDeck } from '../records';
import { buildDeck, buildEntry } from '../testing';
import { CardIndexOperations } from './card-index-operations';
import { CardListUpdates } from './card-list-updates';

describe('createEmptyDeck', () => {
  it('replaces a default whole, gives no id, and shares nothing between decks', () => {
    const [one, other] = [createEmptyDeck({ details: { tier: 2 } }), createEmptyDeck()];
    expect(one).toMatchObject({ details: { tier: 2 }, version: 0, tokens: [], tags: [] });
    expect(one).not.toHaveProperty('id');
    expect(one.main).not.toBe(other.main);
  });
});

describe('CardListUpdates', () => {
  // Two printings of one card: the default comparison matches both, `isSamePrintingRef` only the
  // one with the same id.
  const [two, three] = [buildEntry('Shock', 2), buildEntry('Shock', 3, { id: 'reprint' })];
  const exactly = { comparator: isSamePrintingRef };

  // The lists start as 2 and 3. Adding 1 makes the first 2 + 1 = 3, which is written to both;
  // taking 2 makes it 0, so both go, although the second held 3. With the comparator, 2 - 1 = 1
  // and 2 - 5 = -3 affect the first alone.
  it.each([
    ['gives all entries of the card the first one’s new quantity', 1, undefined, [3, 3]],
    ['removes them all when the first runs out', -2, undefined, []],
    ['changes one entry by a comparator', -1, exactly, [1, 3]],
    ['removes one entry by a comparator', -5, exactly, [3]],
  ])('%s', (_, difference, options, quantities) => {
    const list = CardListUpdates.updateListCardQuantityDifference(
      [two, three],
      two,
      difference,
      options,
    );
    expect(list.map(({ quantity }) => quantity)).toEqual(quantities);
  });

  it('appends a bare entry for more of a missing card, and nothing for less', () => {
    const change = (by: number) => CardListUpdates.updateListCardQuantityDifference([], two, by);
    // The strict match also fails on keys that are present but undefined, so nothing else of the
    // card may be carried over.
    expect(change(1)).toStrictEqual([{ id: 'shock', oracle_id: 'oracle-shock', quantity: 1 }]);
    expect(change(-1)).toEqual([]);
  });

  it('changes the printing in one zone, and shares the rest of the deck', () => {
    const deck = buildDeck({ main: [two, buildEntry('Opt')], sb: [two] });
    const changed = CardListUpdates.updateDeckCardVersion(deck, 'main', three);
    expect([changed.main[0]?.id, deck.main[0]?.id]).toEqual(['reprint', 'shock']);
    expect(changed.main[1]).toBe(deck.main[1]);
    expect(changed.sb).toBe(deck.sb);
  });
});

describe('CardIndexOperations', () => {
  const operations = CardIndexOperations.instance;
  const [r1, r2, r3] = [
    { refId: 'r1', quantity: 2 },
    { refId: 'r2', quantity: 1 },
    { refId: 'r3', quantity: 1 },
  ];
  const index: CardIndex = { x: { p1: [r1, r3], p2: [r2] }, y: { p3: [r2] } };
  const p1 = { oracle_id: 'x', id: 'p1' };

  it.each([
    ['r1', 1, [{ refId: 'r1', quantity: 3 }, r3]],
    ['r1', -2, [r3]],
    ['new', 2, [r1, r3, { refId: 'new', quantity: 2 }]],
  ])('changes %s by %i and leaves the rest alone', (refId, difference, entries) => {
    // The extra `zone` must not reach the index: `reduce` drops it, and the comparison below would
    // fail if it stayed.
    const changed = operations.updateCardQuantityDifference(
      index,
      p1,
      { refId, zone: 'main' },
      difference,
    );
    expect(changed['x']).toEqual({ p1: entries, p2: [r2] });
    expect(changed['y']).toBe(index['y']);
    expect(index['x']?.['p1']).toEqual([r1, r3]);
  });

  it('leaves no empty printing or card behind', () => {
    expect(operations.indexRemoveFrom(index, { oracle_id: 'y', id: 'p3' })).toEqual({
      x: index['x'],
    });
    expect(
      operations.indexCleanup({ x: { p1: [], p2: [r2] }, y: { p3: [] }, z: undefined! }),
    ).toEqual({ x: { p2: [r2] } });
  });

  it('maps the chosen entries, which know where they stand', () => {
    const mapped = operations.indexMapAll(index, (entry) => ({ ...entry, quantity: 9 }), {
      predicate: ({ id }) => id === 'p3',
    });
    expect(mapped['y']).toEqual({ p3: [{ id: 'p3', oracle_id: 'y', refId: 'r2', quantity: 9 }] });
    // Card x keeps 2 + 1 + 1 = 4 and the one entry of y becomes 9, which makes 13.
    expect(operations.getTotalQuantity(mapped)).toBe(13);
  });
});
