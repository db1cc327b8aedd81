/*
 * Checks the daily market value that `binderTrends` gives a binder, using three days of prices
 * loaded into a database in memory. Between the days one printing gets a new id, one disappears
 * for good and one is away for a day.
 */
import { buildBulkCard } from '#backend/testing';
import { indexify } from '#cards/core/pure';
import type { Binder } from '#collection/core/pure';
import { Catalogue } from '../catalogue/catalogue';
import { loadCatalogue } from '../catalogue/load-catalogue';
import { Database } from '../database';
import { binderTrends } from './binder-trends';

it('charts every card by its own finish, also if its printing was renamed or dropped', async () => {
  const database = new Database(':memory:');
  const load = (day: string, ...records: object[]) =>
    loadCatalogue(database, { records, fingerprint: day, isSample: false, day });
  const card = (name: string, usd: string | null, more = {}) =>
    buildBulkCard({ name, set: name, prices: { usd }, ...more });
  const renamed = card('renamed', '3');
  const dropped = card('dropped', '20');
  const away = (usd: string) => card('away', usd);
  const others = [
    card('unpriced foil', '100', { finishes: ['nonfoil', 'foil'] }),
    card('only foil', null, { finishes: ['foil'], prices: { usd_foil: '700' } }),
  ];
  // The renamed printing has a new `id` but the same `oracle_id`, while the binder still refers to
  // the old `id`.
  const present = [{ ...renamed, id: 'new', prices: { usd: '4' } }, ...others];
  await load('2020-03-01', renamed, dropped, away('5000'), ...others);
  await load('2020-03-02', ...present);
  await load('2020-03-03', away('6000'), ...present);

  // Matched to the entries by position: the card without a foil price is held as foil, and the one
  // that exists only in foil as nonfoil.
  const finishes = ['nonfoil', 'nonfoil', 'nonfoil', 'foil', 'nonfoil'] as const;
  const entries = [renamed, dropped, away(''), ...others].map(({ id, oracle_id = '' }, at) => {
    return { id, oracle_id, refId: id, quantity: 1, details: { finish: finishes[at] } };
  });
  const binder = { id: 'binder', cards: indexify(entries) } as Binder;
  const { daily } = binderTrends(binder, new Catalogue(database, 'drawn'));
  // Day one is 3 + 20 + 5000 + 0 + 700 = 5723, with nothing for the unpriced foil. On day two the
  // renamed card costs 4 and the absent ones keep their last prices; on day three `away` returns
  // at 6000.
  expect(daily.map(({ market }) => market)).toEqual([5723, 5724, 6724]);
});
