/*
 * Checks how rows keep their refId and identity across joins, and how entries find their result by
 * printing or by card. The cards are two originals, a reprint with the same oracle id, and a
 * former version with ids of its own.
 */
import { noteOracleIds } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import type { DeckCard } from '#decks/core';
import { buildEntry } from '#decks/core/testing';
import { ResultRows } from './result-rows';

const shock = buildCard({ name: 'Shock' });
const reprint = { ...shock, id: 'reprint', set_code: 'new' };
const opt = buildCard({ name: 'Opt' });
/**
 * Shares no id with opt directly; its quivane_id is what points to it.
 */
const former = { ...opt, id: 'former', oracle_id: 'former', quivane_id: opt.id };

/**
 * One ResultRows serves all calls of the returned function, so each join sees what the former ones
 * remembered.
 */
function joinerOf(cards = [shock, opt], unique = false) {
  const rows = new ResultRows();
  return (...entries: DeckCard[]) =>
    rows.join(cards, entries, { unique, records: { reprint, former } });
}

describe('ResultRows', () => {
  it("keeps a row's refId while its card is added and removed, and leaves other rows alone", () => {
    const join = joinerOf();
    const [{ refId }, other] = join() as [ReturnType<typeof join>[0], unknown];
    const added = join(buildEntry('Shock', 1, { refId }));
    expect(added[0]).toMatchObject({ refId, quantity: 1 });
    // The very same object, not just an equal one.
    expect(added[1]).toBe(other);
    expect(join()[0]).toMatchObject({ refId, quantity: 0 });
  });

  it('gives a row another refId once an entry of another printing has its own', () => {
    const join = joinerOf([shock, reprint]);
    const refId = join()[0]?.refId;
    // The entry has taken the refId that the first row used, so that row must get a new one to
    // keep refIds unique.
    const rows = join(buildEntry('Shock', 2, { id: 'reprint', refId }));
    expect(rows.map((row) => [row.id, row.quantity, row.refId === refId])).toEqual([
      ['shock', 0, false],
      ['reprint', 2, true],
    ]);
  });

  it.each([true, false])('finds an entry held under former ids, unique: %s', (unique) => {
    // Links the two oracle ids, which the unique case needs to group the entry with opt.
    noteOracleIds({ ...opt, all_oracle_ids: [opt.oracle_id, former.oracle_id] });
    const entry = buildEntry('Opt', 1, { id: former.id, oracle_id: former.oracle_id });
    const rows = joinerOf([shock, opt], unique)(entry);
    expect(rows.map(({ id, quantity }) => [id, quantity])).toEqual([
      ['shock', 0],
      ['former', 1],
    ]);
  });

  it('has a row for each entry, and in a unique search for those of all printings', () => {
    const entries = [
      buildEntry('Shock', 1),
      buildEntry('Shock', 2, { refId: 'foil' }),
      buildEntry('Shock', 3, { id: 'reprint' }),
    ];
    const shown = (unique: boolean) =>
      joinerOf([shock], unique)(...entries).map((row) => `${row.quantity} ${row.set_code}`);
    // By printing, the reprint's 3 copies match no result and get no row; by card, they get one
    // with the reprint's own set code.
    expect(shown(false)).toEqual(['1 tst', '2 tst']);
    expect(shown(true)).toEqual(['1 tst', '2 tst', '3 new']);
  });
});
