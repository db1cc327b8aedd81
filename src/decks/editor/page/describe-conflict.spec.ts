/*
 * Compares small hand-built decks through `describeConflict` and checks the change counts, the
 * stats and the card totals.
 */
import { buildDeck, buildEntry } from '#decks/core/testing';
import { describeConflict } from './describe-conflict';

describe('describeConflict', () => {
  it('counts changed parts, entries and copies', () => {
    const opt = (finish: 'foil' | 'nonfoil') => buildEntry('Opt', 1, { details: { finish } });
    const head = buildDeck({
      main: [buildEntry('Shock', 2), buildEntry('Duress', 4), opt('nonfoil')],
    });
    const current = buildDeck({ name: 'Renamed', main: [buildEntry('Shock', 3), opt('foil')] });

    const { changes, details } = describeConflict(current, head);

    // Three main entries differ: Shock by its count, Duress by its absence and Opt by its finish.
    // `total` counts the changed parts, here name and main, so it is 2.
    expect(changes).toEqual({ name: 1, main: 3, total: 2 });
    // One more Shock is added, four Duress are removed and one Opt changes its finish: 1 + 4 + 1 =
    // 6.
    expect(details.stats.main).toEqual({ added: 1, removed: 4, changed: 1, total: 6 });
    expect(details).toMatchObject({ zones: ['main'], totals: { current: 4, head: 7 } });
  });

  it('names the zones as people know them, and has no changes without an incoming copy', () => {
    const current = buildDeck({ sb: [buildEntry('Opt')], maybe: [buildEntry('Shock')] });
    expect(describeConflict(current, buildDeck()).changes).toEqual({ side: 1, ideas: 1, total: 2 });
    expect(describeConflict(current, null).changes).toEqual({});
  });
});
