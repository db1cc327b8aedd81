/*
 * Checks which rows come out when search results meet a binder that holds three nonfoil copies of
 * one printing. The cases of the table share that entry and vary only the results and the options.
 * Rows are compared in order, as quantity, id and finish.
 */
import type { CardListCard, Finish } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { mergeSearchResults, type SearchMergeOptions } from './merge-search-results';

const result = (id: string, finish: Finish, fields: Partial<CardListCard> = {}) =>
  buildCard({ name: 'Bolt', id, details: { finish }, ...fields });
const held = result('new', 'nonfoil', { refId: 'ref', quantity: 3 });
/**
 * The foil comes first, so its empty row is already there when the held nonfoil is added. The card
 * then counts two rows, and with `unique` the closing filter drops the empty one.
 */
const bothFinishes = [result('new', 'foil'), result('new', 'nonfoil')];
/**
 * A result for `old` is followed by the end of this chain, `new`, which finds the held entry.
 * `old` itself matches nothing.
 */
const moved = { ref: [{ current: result('old', 'nonfoil'), next: held }] };

describe('search results merged with the entries of a binder', () => {
  it.each<[string, SearchMergeOptions, string[]]>([
    ['only what is held', { population: bothFinishes }, ['3 new nonfoil']],
    [
      'empty rows for the rest',
      { population: bothFinishes, fallbackToUnpopulated: true },
      ['0 new foil', '3 new nonfoil'],
    ],
    [
      'no empty row beside a held one',
      { population: bothFinishes, fallbackToUnpopulated: true, unique: true },
      ['3 new nonfoil'],
    ],
    [
      'one empty row for a card that is not held',
      {
        population: [result('old', 'foil'), result('old', 'nonfoil')],
        fallbackToUnpopulated: true,
        unique: true,
      },
      ['0 old foil'],
    ],
    [
      'a moved entry beside its former printing',
      { population: [result('old', 'nonfoil')], versionChanges: moved },
      ['3 new nonfoil'],
    ],
    [
      'a moved entry only once',
      { population: [result('old', 'nonfoil'), ...bothFinishes], versionChanges: moved },
      ['3 new nonfoil'],
    ],
  ])('give %s', async (_name, options, expected) => {
    // The null is a gap among the entries, which the merge drops before it groups them.
    const rows = await mergeSearchResults([null, held], options);
    expect(rows.map((row) => `${row.quantity} ${row.id} ${row.details?.finish}`)).toEqual(expected);
  });

  it('find an entry that is held under a former id of its printing', async () => {
    // The entry is found by its present id, yet its row keeps `former`, since the entry's fields
    // are laid over those of the result.
    const former = { ...held, id: 'former', quivane_id: 'new' };
    const rows = await mergeSearchResults([former], { population: bothFinishes });
    expect(rows).toMatchObject([{ id: 'former', refId: 'ref', quantity: 3 }]);
  });
});
