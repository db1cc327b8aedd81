/*
 * Pins how flat lists of entries turn into an index by card and printing and back, and how entries
 * sort by reference.
 */
import { compareRefIds, indexify, listify } from './card-index';

describe('card index', () => {
  it('files entries by card and printing, and gives each a reference', () => {
    // On a plain object, `constructor` would find an inherited function where `??=` expects an
    // empty slot, so this id needs a dictionary without inherited keys.
    const entry = { id: 'p', oracle_id: 'constructor' };
    const index = indexify([{ ...entry, refId: 'r' }, null, { id: 'q' }, entry]);
    expect(listify(index)).toEqual([
      { ...entry, refId: 'r' },
      { ...entry, refId: expect.stringMatching(/^[\da-f-]{36}$/) },
    ]);
    expect(entry).not.toHaveProperty('refId');
    expect([indexify(null), listify(null)]).toEqual([{}, []]);
  });

  it('trusts the keys over what an entry says', () => {
    expect(listify({ o: { p: [{ id: 'wrong' }] } })).toEqual([{ id: 'p', oracle_id: 'o' }]);
  });

  it('orders entries without a reference last', () => {
    expect([{}, { refId: 'b' }, { refId: 'a' }].sort(compareRefIds)).toEqual([
      { refId: 'a' },
      { refId: 'b' },
      {},
    ]);
  });
});
