import { type CardListCard, type Finish, indexify } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import {
  FINISH_FILTERS,
  type PopulatedBinderEntry,
  QUANTITY_FILTER_CUSTOM,
  QUANTITY_FILTER_NONE,
  QUANTITY_FILTER_OPERATORS,
  QUANTITY_FILTERS,
  type QuantityFilterState,
} from '#collection/core';
import { NIL_UUID } from '#util';
import type { BinderEditState } from './binder-edit-state';
import { binderSearchQuery, heldResultsOptions, heldRows, shownRows } from './binder-search-rules';
import { sortRows } from './sort-rows';
import { withStoredEntry } from './with-stored-entry';

const card = (id: string, name: string, finishes: Finish[] = ['nonfoil']) =>
  buildCard({ id, name, finishes });
const [A, B, C] = [card('a', 'Alder Elf'), card('b', 'Birch Elf'), card('c', 'Cedar Elf')];
const D = card('d', 'Dune Djinn', ['foil', 'nonfoil', 'etched']);
/**
 * The refId joins card id and finish, as in "d-foil", so that two finishes of one printing stay
 * two entries.
 */
const held = (
  of: CardListCard,
  quantity: number,
  finish: Finish = 'nonfoil',
): PopulatedBinderEntry => ({ ...of, quantity, refId: `${of.id}-${finish}`, details: { finish } });
/**
 * C is left out on purpose: a row "c 0" can come only from the catalogue.
 */
const OWN = [held(A, 2), held(B, 5)];

/**
 * An inactive filter, which lets every quantity through. Mode and operator are picked by position,
 * so reordering those lists changes what the tests below filter.
 */
const ANY: QuantityFilterState = {
  mode: QUANTITY_FILTERS[0],
  operator: QUANTITY_FILTER_OPERATORS[0],
  value: 4,
  merged: false,
  results: false,
  active: false,
  inverted: false,
};
/**
 * Passes 2 copies and fails 5. The inverted flag does not turn the test around: it makes an
 * editing search name the failing entries under "!id". B is then excluded, while C, of which the
 * binder holds none, stays.
 */
const BELOW_FOUR = {
  ...ANY,
  mode: QUANTITY_FILTER_CUSTOM,
  active: true,
  results: true,
  inverted: true,
};
const FOIL = FINISH_FILTERS[2].predicate;

/**
 * Unless told otherwise, the cards searched by "Search my cards" are the binder's own.
 */
function queryOf(fields: Partial<BinderEditState>, own = OWN, collected = own) {
  const state: BinderEditState = {
    binderId: 'binder',
    editing: false,
    filterTerm: 'elf',
    filters: {},
    finishFilterInSearchResults: false,
    filterQuantity: ANY,
    collectionSearchMode: 'disabled',
    collectionSearchInMode: 'any',
    searchActive: true,
    ...fields,
  };
  return binderSearchQuery(state, own, collected);
}

/** The rows as "<id> <quantity>", against a back end that knows only the conditions on ids. */
async function show(fields: Partial<BinderEditState>, own = OWN, catalogue = [A, B, C]) {
  const query = queryOf(fields, own);
  const idsAt = (key: string) => (query.opts?.[key] as string | undefined)?.split(',');
  // A missing "id" admits every card and a missing "!id" excludes none. The term is not looked at,
  // so "t:elf" gives a and b because the locked query names those two ids.
  const results = catalogue.filter(
    ({ id }) => (idsAt('id')?.includes(id) ?? true) && !idsAt('!id')?.includes(id),
  );
  const rows = await shownRows(query, own, results);
  // Nonfoil is the unmarked case: two copies of A read "a 2", one foil of D reads "d 1 foil".
  return rows.map(({ id, quantity, details }) =>
    [id, quantity, details?.finish].join(' ').replace(' nonfoil', ''),
  );
}

describe('the rows of the binder view', () => {
  // Each case gives a name, the fields that differ from the default state, and the expected rows.
  // A quantity of 0 marks a catalogue card that the binder lacks, which appears only while
  // editing. With "collected and fewer than four", the ids are narrowed to A before the back end
  // is asked, so neither B nor C comes back.
  it.each<[string, Partial<BinderEditState>, string[]]>([
    ['locked, by name', { filterTerm: 'elf bir' }, ['b 5']],
    ['locked, by type', { filterTerm: 't:elf' }, ['a 2', 'b 5']],
    ['locked, fewer than four', { filterQuantity: BELOW_FOUR }, ['a 2']],
    [
      'locked, fewer than four, by type',
      { filterQuantity: BELOW_FOUR, filterTerm: 't:elf' },
      ['a 2'],
    ],
    [
      'locked, ignoring the collection search',
      { collectionSearchMode: 'none', filterTerm: 't:elf' },
      ['a 2', 'b 5'],
    ],
    ['editing', { editing: true }, ['a 2', 'b 5', 'c 0']],
    ['editing, fewer than four', { editing: true, filterQuantity: BELOW_FOUR }, ['a 2', 'c 0']],
    [
      'editing, a filter not meant for results',
      { editing: true, filterQuantity: { ...BELOW_FOUR, results: false, inverted: false } },
      ['a 2', 'b 5', 'c 0'],
    ],
    [
      'editing, no copies',
      { editing: true, filterQuantity: { ...BELOW_FOUR, mode: QUANTITY_FILTER_NONE } },
      ['c 0'],
    ],
    ['editing, not collected', { editing: true, collectionSearchMode: 'none' }, ['c 0']],
    [
      'editing, collected and fewer than four',
      { editing: true, collectionSearchMode: 'any', filterQuantity: BELOW_FOUR },
      ['a 2'],
    ],
  ])('%s', async (_name, fields, rows) => {
    expect(await show(fields)).toEqual(rows);
  });

  it('asks the back end nothing for a name while locked, and never for all cards when the binder is empty', () => {
    // The unique filter does not count against a name search, so the device still answers it.
    expect(queryOf({ filters: { unique: true } }).opts).toBeNull();
    // With no entries the id list is the nil UUID alone. An empty condition could be taken for no
    // condition and bring the whole catalogue.
    expect(queryOf({ filterTerm: 't:elf' }, []).opts?.['id']).toBe(NIL_UUID);
  });

  it('offers every finish while editing, and among collected cards only those collected', async () => {
    const own = [held(D, 1, 'foil')];
    // One catalogue card becomes three rows, one for each finish. The held foil takes the place of
    // its empty row and brings its quantity of 1.
    expect(await show({ editing: true }, own, [D])).toEqual(['d 0', 'd 0 etched', 'd 1 foil']);
    // The same printing comes back, but the set of collected finishes holds just "d/foil", which
    // drops the other two rows.
    expect(await show({ editing: true, collectionSearchMode: 'haves' }, own, [D])).toEqual([
      'd 1 foil',
    ]);
    // The catalogue knows no foil of this one.
    expect(await show({ editing: true }, [held(A, 1, 'foil')], [A])).toEqual(['a 0', 'a 1 foil']);
  });

  it('counts as in view only the held entries that pass the finish filter and the name', () => {
    // Three entries that fail in different ways: the second has the wrong finish for the filter,
    // the third the wrong name.
    const own = [held(D, 1, 'foil'), held(D, 3), held(A, 1, 'foil')];
    const inView = (fields: Partial<BinderEditState>) =>
      heldRows(queryOf({ filterTerm: 'djinn', finishFilter: FOIL, ...fields }, own), own, [D]).map(
        ({ refId }) => refId,
      );
    expect(inView({})).toEqual(['d-foil']);
    // While editing, the finish filter is skipped unless it is meant for results, so the nonfoil
    // comes back. The elf stays out because its id is not among the results.
    expect(inView({ editing: true })).toEqual(['d-foil', 'd-nonfoil']);
    expect(inView({ editing: true, finishFilterInSearchResults: true })).toEqual(['d-foil']);
    // The query sets no ids of its own here, so the binder's are used, closed by the nil UUID.
    expect(heldResultsOptions(queryOf({ editing: true }), OWN)['id']).toBe(`a,b,${NIL_UUID}`);
  });

  it('orders equal rows etched, foil, nonfoil', () => {
    // The three entries of D tie on the name, so their finish alone decides the order.
    const rows = [held(D, 1), held(D, 1, 'foil'), held(A, 1), held(D, 1, 'etched')];
    expect(sortRows(rows, 'name', undefined).map(({ refId }) => refId)).toEqual([
      'a-nonfoil',
      'd-etched',
      'd-foil',
      'd-nonfoil',
    ]);
  });

  it('reads quantity, details and printing of a row from the stored entry', () => {
    const row = held(A, 2);
    const reprint = { ...A, id: 'a2', set_code: 'new' };
    const details = { finish: 'foil' as const, priceAcquired: 3 };
    // The stored entry has the row's refId but another printing and quantity. The row of 2 copies
    // of "a" must therefore come out as 7 copies of "a2", with the fields of the reprint.
    const cards = indexify([
      { id: 'a2', oracle_id: A.oracle_id, refId: row.refId, quantity: 7, details },
    ]);
    expect(withStoredEntry(row, cards, () => reprint)).toMatchObject({
      id: 'a2',
      set_code: 'new',
      quantity: 7,
      details,
    });
    // A row whose entry is gone from the store counts as 0 copies.
    expect(withStoredEntry(row, {}, () => undefined).quantity).toBe(0);
  });
});
