/*
 * Runs the steps of the precon list on small decks: filtering, grouping by a mode and flattening
 * into rows. Titles are mostly read from the rows rather than the groups, so groups without decks
 * don't show up in the expectations.
 */
import * as fc from 'fast-check';
import { createEmptyDeck, type Deck } from '#decks/core';
import { filterPrecons, groupPrecons, toPreconRows } from './precon-list';

/**
 * The name equals the id, and `fields` come last so that a test can override the date or any other
 * default.
 */
const deck = (id: string, fields: Partial<Deck> = {}) =>
  createEmptyDeck({ id, name: id, created: '2024-03-05T01:00:00Z', ...fields });

async function titles(decks: Deck[], mode: string) {
  const rows = toPreconRows(await groupPrecons(decks, mode));
  return rows.flatMap((row) => (row.type === 'group' ? row.data.title : []));
}

describe('the list of precons', () => {
  it('splits a day by product, with the decks that name none at the end', async () => {
    const decks = [
      deck('a', { description: 'Beta' }),
      deck('b'),
      deck('c', { description: 'Alpha' }),
      deck('d', { description: 'Lost', created: 'soon' }),
    ];
    // The first three decks share a day with two products, so that day splits in three. "soon" is
    // no date, so the last deck falls into the catch-all day, which stands after the listed ones.
    const groups = await groupPrecons(decks, 'product');
    expect(groups.map(({ title, description }) => `${title}, ${description}`)).toEqual([
      'Alpha, Tue Mar 05 2024',
      'Beta, Tue Mar 05 2024',
      'Preconstructed Product, Tue Mar 05 2024',
      'Lost, Unknown',
    ]);
  });

  it('groups by colour tag and by colours, and by product tag', async () => {
    const tagged = deck('a', {
      tags: ['precon', 'main-set', 'azorius', 'Starter'],
      details: { colors: ['B', 'W'] },
    });
    // The tag puts the deck under azorius, while its colours, sorted to "BW", put it under the two
    // names for that pair. Its colour tag keeps it out of "Other".
    expect(await titles([tagged], 'colors')).toEqual(['azorius', 'orzhov', 'silverquill']);
    // A deck without colours counts as "C", and having no colour tag it stands under "Other" as
    // well.
    expect(await titles([deck('b')], 'colors')).toEqual(['colorless', 'Other']);
    expect(await titles([deck('b'), tagged], 'format')).toEqual(['starter', 'Other']);
    // The words may differ in case, be cut short and stand in another order than in the deck.
    expect(filterPrecons([deck('b'), tagged], 'starter AZO')).toEqual([tagged]);
  });

  it('shows each deck exactly once by product and by date', async () => {
    const fields = fc.record({
      description: fc.constantFrom(undefined, '', 'Alpha', 'Beta'),
      created: fc.constantFrom(
        undefined,
        'x',
        '1970-01-01',
        '2024-03-05',
        '2024-03-05T23:30:00-08:00',
      ),
    });
    const property = fc.property(
      fc.array(fields),
      fc.constantFrom('product', 'date'),
      async (all, mode) => {
        const decks = all.map((one, index) => deck(`${index}`, one));
        const rows = toPreconRows(await groupPrecons(decks, mode));
        const shown = rows.flatMap((row) => (row.type === 'deck' ? row.data.id : []));
        expect(shown.sort()).toEqual(decks.map(({ id }) => id).sort());
        expect(new Set(rows.map(({ key }) => key)).size).toBe(rows.length);
      },
    );
    await fc.assert(property);
  });
});
