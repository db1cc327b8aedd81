/*
 * Restarts one back end on catalogue files of two dates, to show that the prices of the earlier
 * file outlive it and give a history.
 */
import { writeFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { buildBulkCard, TestBackend } from '#backend/testing';

it('serves history, movers and rulings of real cards from their files alone', async () => {
  const bear = buildBulkCard({ name: 'Bear' });
  const newcomer = buildBulkCard({ name: 'Newcomer', prices: { usd: '9' } });
  const backend = await TestBackend.start({ cards: [bear] });
  onTestFinished(() => backend.stop());
  const RULINGS = `${backend.dataDir}/rulings.json.gz`;
  const ruling = { oracle_id: bear.oracle_id, published_at: '2019-01-01', comment: 'It bites.' };
  // The second ruling is malformed, and must neither stop the loading nor show up.
  writeFileSync(RULINGS, gzipSync(JSON.stringify([ruling, { comment: 7 }])));
  const load = (day: string, usd: string, ...more: object[]) => {
    // The cards carry no price date, so the day stands only in the file's name.
    const CATALOGUE = `${backend.dataDir}/cards-${day}100412.json`;
    writeFileSync(CATALOGUE, JSON.stringify([...more, { ...bear, prices: { usd } }]));
    return backend.restart({ CATALOGUE, RULINGS });
  };
  const get = async (path: string) => (await backend.request(`GET /api/cards/${path}`)).body;

  // A single kept day gives no trend, hence no `price_motion`.
  await load('20200301', '2');
  expect(await get(bear.id)).not.toHaveProperty('doc.price_motion');
  expect(await get(bear.id)).toHaveProperty('doc.rulings', [
    { date: '2019-01-01', text: 'It bites.' },
  ]);

  await load('20200308', '3', newcomer);
  expect(await get(bear.id)).toHaveProperty('doc.price_motion.daily', [
    { date: '2020-03-01T12:00:00.000Z', market: 2 },
    { date: '2020-03-08T12:00:00.000Z', market: 3 },
  ]);
  const movers = await get('movers');
  // The days are a week apart, so the rise from 2 to 3, which is 50 percent, counts as weekly
  // only. The newcomer has no earlier price and is no mover.
  expect(movers).toHaveProperty('doc.categories.interests.daily.percent.market', []);
  expect(movers).toHaveProperty('doc.categories.interests.weekly.percent.market', [
    { id: bear.id, current: 3, difference: 1, percent: 50 },
  ]);
}, 120_000);
