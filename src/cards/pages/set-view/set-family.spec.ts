/*
 * Checks which sets and which limit a set's search asks for, and which source wins where several
 * name the same field. Both tests look the family up first, so they cover that step too.
 */
import type { CardSet } from '#cards/core';
import { findSetFamily, setSearchOptions } from './set-family';

const SETS: CardSet[] = [
  { code: 'top', name: 'Main', card_count: 2500 },
  { code: 'kid', name: 'Child', card_count: 40, parent_set_code: 'top' },
  { code: 'tok', name: 'Tokens', parent_set_code: 'top' },
  { code: 'low', name: 'Grandchild', card_count: 10, parent_set_code: 'kid' },
];

describe('the search of a set', () => {
  // For 'top' the sum is 2500 + 40 + 0 + 100 = 2640; for 'kid' 40 + 10 + 100 stays below the
  // minimum of 2000.
  it.each([
    ['top', undefined, '"top","kid","tok"', 2640],
    ['kid', 'top', '"kid","low"', 2000],
  ])('asks for %s with its direct children only', (code, parent, set_code, limit) => {
    const family = findSetFamily(SETS, code)!;
    expect(family.parent?.code).toBe(parent);
    const options = setSearchOptions(family, '', { filters: {}, owned: {} });
    expect(options).toMatchObject({ set_code, limit });
  });

  it('lets the filters win over the term, and the set over both', () => {
    // The set_code given here has to lose, since the set's own codes are written after the
    // filters.
    const filters = { '~name': 'elf', set_code: 'other', unique: true };
    const scope = { filters, owned: { '!oracle_id': 'a,b' }, collection: { unique: true } };
    expect(setSearchOptions(findSetFamily(SETS, 'low')!, 'goblin', scope)).toMatchObject({
      '~name': 'elf',
      '!oracle_id': 'a,b',
      set_code: '"low"',
      unique: true,
    });
  });
});
