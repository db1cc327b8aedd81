/*
 * Checks the binder rules against a few small entries: the checksum, the lookups, filters and
 * counts of BinderAnalyzer, the matching by refId, and the sort modes. The entries are shared by
 * the tests, so the rules must leave them unchanged, and one test compares the index with a clone
 * taken beforehand.
 */
import { indexify, listify } from '#cards/core';
import { buildEntry } from '#decks/core/testing';
import {
  type BinderLike,
  type BinderSortMode,
  NOT_FOUND_BINDER,
  QUANTITY_FILTER_OPERATORS,
  QUANTITY_FILTERS,
} from '../records';
import { buildBinder } from '../testing';
import { BinderAnalyzer } from './binder-analyzer';
import { binderChecksum } from './binder-checksum';
import { BinderSort } from './binder-sort';
import { getRefQuantity, refMatches } from './index-lookups';

const analyzer = BinderAnalyzer.instance;
/**
 * Three entries of one card in two printings, with 1 + 3 + 2 = 6 copies; the Bear brings the index
 * to 10.
 */
const bolt = buildEntry('Bolt', 1);
const foilBolt = buildEntry('Bolt', 3, { refId: 'foil', details: { finish: 'foil' } });
const oldBolt = buildEntry('Bolt', 2, { id: 'old-bolt' });
const bear = buildEntry('Bear', 4);

describe('the checksum of a binder', () => {
  const binder = buildBinder([bolt, foilBolt, bear], { tags: ['a', 'b'] });

  it('is the one that the back end computes', async () => {
    // A fixed value, so a change to the digest or to the missing binder's content shows up here.
    expect(await binderChecksum(NOT_FOUND_BINDER)).toBe('7f8af6f2');
    expect(await binderChecksum(null)).toBe('00000000');
  });

  it('follows the entries, but not their order, the name or the spelling of the type', async () => {
    const checksum = await binderChecksum(binder);
    // The type is trimmed and put in lower case and the tags are sorted before the digest, so
    // neither changes it.
    const fields = { name: 'Other', tags: ['b', 'a'], type: ' Haves' as 'haves' };
    expect(await binderChecksum(buildBinder([bear, foilBolt, bolt], fields))).toBe(checksum);
    const cards = indexify([bolt, { ...foilBolt, details: { finish: 'etched' as const } }, bear]);
    expect(await binderChecksum({ ...binder, cards })).not.toBe(checksum);
  });
});

describe('BinderAnalyzer', () => {
  const cards = indexify([bolt, foilBolt, oldBolt, bear]);
  const refIds = (entries: { refId?: string }[]) => entries.map(({ refId }) => refId);

  it('finds a card in all printings or in one', () => {
    expect(refIds(analyzer.indexFindAll(cards, bolt))).toEqual([
      'ref-bolt',
      'foil',
      'ref-old-bolt',
    ]);
    expect(analyzer.indexFindAll(cards, oldBolt, { exact: true })).toEqual([oldBolt]);
    // Without an oracle_id there is no lookup, even though the printing exists.
    expect(analyzer.indexFindAll(cards, { id: 'bolt' })).toEqual([]);
    // A name inherited from Object.prototype must not count as a card.
    expect(analyzer.indexFindAll(cards, { oracle_id: 'constructor' })).toEqual([]);
  });

  it('filters and maps without touching its input or leaving empty keys', () => {
    const before = structuredClone(cards);
    expect(analyzer.indexFilterCoord(cards, bolt, () => true)).toBe(cards);
    expect(
      refIds(listify(analyzer.indexFilterCoord(cards, bolt, (one) => one.quantity === 2))),
    ).toEqual(['ref-old-bolt', 'ref-bear']);
    // The Bear fails the predicate, so it stays although keep refuses every entry.
    const predicate = ({ id }: { id: string }) => id !== 'bear';
    expect(Object.keys(analyzer.indexFilterAll(cards, () => false, { predicate }))).toEqual([
      'oracle-bear',
    ]);
    const doubled = analyzer.indexMapCoord(cards, bear, (one) => ({ ...one, quantity: 8 }));
    expect(analyzer.getCardCount(doubled)).toBe(14);
    expect(cards).toEqual(before);
  });

  it('counts the entries of a binder whose stored total is 0', () => {
    // 10 counted for the stored 0, 7 as stored, and nothing for the binder without cards or the
    // null: 17.
    const binders = [{ cards, totalCards: 0 }, { cards, totalCards: 7 }, { totalCards: 9 }, null];
    expect(analyzer.getTotalCardCount(binders)).toBe(17);
  });

  // Merged, the Bolts sum to 1 + 3 = 4 and pass with the Bear. The custom row uses the operator
  // 'Less than' with 3, so the foil's 3 copies fail.
  it.each([
    ['Exactly 4', {}, ['ref-bear']],
    ['Exactly 4', { merged: true }, ['ref-bolt', 'foil', 'ref-bear']],
    ['< 4', { inverted: true }, ['ref-bear']],
    ['custom', { value: 3 }, ['ref-bolt']],
    ['none', { active: false }, ['ref-bolt', 'foil', 'ref-bear']],
  ])('filters by the quantity %s with %j', (name, fields, kept) => {
    const mode = QUANTITY_FILTERS.find((filter) => filter.name === name) ?? QUANTITY_FILTERS[0];
    const off = { merged: false, results: false, inverted: false };
    const state = {
      mode,
      operator: QUANTITY_FILTER_OPERATORS[0],
      value: 6,
      active: true,
      ...off,
      ...fields,
    };
    expect(refIds(analyzer.filterByQuantity([bolt, foilBolt, bear], state))).toEqual(kept);
  });

  it('follows a refId into other printings, but never the lack of one', () => {
    expect(getRefQuantity(cards, { ...bolt, refId: oldBolt.refId })).toBe(2);
    // With no refId on either side, the search stays in the card's own printing and gives 1, not 1
    // + 2.
    const damaged = { 'oracle-bolt': { bolt: [{ quantity: 1 }], 'old-bolt': [{ quantity: 2 }] } };
    expect(getRefQuantity(damaged, { ...bolt, refId: undefined })).toBe(1);

    const foil = { id: 'bolt', details: { finish: 'foil' as const } };
    expect(refMatches({ id: 'bolt' }, foil)).toBe(true);
    expect(refMatches({ id: 'bolt', details: { finish: 'nonfoil' } }, foil)).toBe(false);
  });
});

describe('BinderSort', () => {
  const binders: BinderLike[] = [
    { id: 'd', name: 'binder 10', updated: '2024-03-01', value: 5 },
    { id: 'c', name: 'Binder 2', value: 5 },
    { id: 'b', name: ' ', updated: '2024-01-01', value: 9 },
    { id: 'a', name: 'Binder 2', updated: '2024-02-01' },
  ];

  // By name, 2 comes before 10, and the blank name sorts as 'Un-named Binder'. A missing date or
  // price counts as 0, and ties keep the order by name, as c before d at price 5.
  it.each<[BinderSortMode, string]>([
    ['name: a-z', 'acdb'],
    ['name: z-a', 'bdac'],
    ['oldest', 'cbad'],
    ['recent', 'dabc'],
    ['price: low to high', 'acdb'],
    ['price: high to low', 'bcda'],
  ])('sorts by %s', (mode, order) => {
    const sorted = BinderSort.sort(binders, mode, { getPrice: ({ value }) => value });
    expect(sorted.map(({ id }) => id).join('')).toBe(order);
  });
});
