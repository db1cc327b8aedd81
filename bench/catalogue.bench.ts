/*
 * Measures the back end on a catalogue of 100,000 printings: the memory of the first load, the
 * time of a later start, and searches over HTTP, both warm and just after a restart. The first
 * load runs in a child process and fills a temporary data directory, which the test back end then
 * opens again. After the timings, the count of each search is checked against the records read
 * straight from the database, so a fast but wrong answer fails the benchmark.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { TestBackend } from '#backend/testing';
import type { FullCard } from '../backend/catalogue/full-card';
import { Database } from '../backend/database';
import { type Benchmark, measure, type Row, under } from './harness';
import { printing } from './large-catalogue';
import { CATALOGUES, prepareCatalogue } from './prepared-catalogue';

/** In a process of its own, whose peak of memory is the load's alone. In megabytes. */
function measureLoad(DATA_DIR: string, CATALOGUE: string): number {
  const script = `
    const { openBackend } = await import('./backend/backend.ts');
    const { readSettings } = await import('./backend/settings.ts');
    await openBackend(readSettings(process.env));
    console.log(process.resourceUsage().maxRSS);`;
  // The script is passed as text and imports by relative path, so the benchmark has to be started
  // from the directory that holds `backend`. A child that exits with an error makes this call
  // throw.
  const output = execFileSync(
    process.execPath,
    ['--import', 'tsx', '--input-type=module', '--eval', script],
    {
      env: { ...process.env, DATA_DIR, CATALOGUE },
      encoding: 'utf8',
    },
  );
  // The figure is the last line printed, whatever the start may log before it. `maxRSS` is in
  // kilobytes, hence the division.
  return Number(output.trim().split('\n').at(-1)) / 1024;
}

interface Search {
  name: string;
  query: string;
  q: string[];
  /** The same conditions on a record, to check the count that the back end reports. */
  matches(card: FullCard): boolean | undefined;
}

/**
 * Every 199th printing, from 0 up to 499 * 199 = 99,301, so the ids are spread over nearly the
 * whole catalogue.
 */
const IDS = new Set(Array.from({ length: 500 }, (_, at) => printing(at * 199).id));

const BY_NAME: Search = {
  name: 'by name',
  query: 'limit=50',
  q: ['~name=lightning bolt'],
  // The words are tested one by one, so they may stand apart or in either order, unlike the quoted
  // phrase in the rules text search.
  matches: ({ name }) => name.includes('lightning') && name.includes('bolt'),
};
const BY_RULES_TEXT: Search = {
  name: 'by rules text',
  query: 'limit=50',
  q: ['~card_faces.oracle_text="storm raven"'],
  matches: ({ card_faces }) => card_faces[0]?.oracle_text?.includes('storm raven'),
};
const BY_PRICE: Search = {
  name: 'for t:creature c:r mv<=3 by price',
  query: 'limit=50&sort=-prices.tcgplayer.prices.market&sort=name',
  q: ['~card_faces.type_line=creature', 'colors=R', '~:card_faces.cmc=<=3'],
  matches: ({ card_faces, colors, cmc }) =>
    card_faces[0]?.type_line?.includes('Creature') && colors.includes('R') && cmc <= 3,
};
const BY_IDS: Search = {
  name: 'for 500 ids',
  query: 'limit=500&select=all_parts&select=purchase_uris&select=rulings',
  q: [`id=${[...IDS].join(',')}`],
  matches: ({ id }) => IDS.has(id),
};

async function countFound(backend: TestBackend, { query, q }: Search): Promise<number> {
  const line = `POST /api/cards/?${query}`;
  // `totalDocs` counts all hits and not just the page that `limit` cuts out, which is why it can
  // be compared with a full count.
  return (await backend.request<{ totalDocs: number }>(line, { body: { q } })).body.totalDocs;
}

/** The first search of a back end that has just started, so that no column is in memory yet. */
async function measureCold(backend: TestBackend, search: Search): Promise<Row> {
  await backend.restart();
  const start = performance.now();
  await countFound(backend, search);
  const ours = performance.now() - start;
  return under(100, { work: `catalogue: first search ${search.name}, cold`, ours });
}

async function measureWarm(backend: TestBackend, search: Search, limit: number): Promise<Row> {
  const ours = await measure(() => countFound(backend, search));
  return under(limit, { work: `catalogue: search ${search.name}, over HTTP`, ours });
}

async function checkCounts(backend: TestBackend, database: Database): Promise<void> {
  const cards = database
    .all<{ record: string }>('SELECT record FROM cards')
    .map(({ record }) => JSON.parse(record) as FullCard);
  // The four conditions are each written twice, as a query and as `matches`; a change to one needs
  // the same change to the other.
  for (const search of [BY_NAME, BY_RULES_TEXT, BY_PRICE, BY_IDS]) {
    const [found, expected] = [
      await countFound(backend, search),
      cards.filter(search.matches).length,
    ];
    if (found !== expected) throw new Error(`${search.name}: found ${found}, not ${expected}`);
  }
}

async function measureSearches(backend: TestBackend, database: Database): Promise<Row[]> {
  // The awaits run in this order. The warm searches share the running back end, while each cold
  // one restarts it and so drops what the search before had brought into memory.
  const rows = [
    await measureWarm(backend, BY_NAME, 50),
    await measureWarm(backend, BY_PRICE, 50),
    await measureWarm(backend, BY_IDS, 100),
    await measureCold(backend, BY_NAME),
    await measureCold(backend, BY_RULES_TEXT),
    await measureCold(backend, BY_PRICE),
  ];
  await checkCounts(backend, database);
  return rows;
}

const benchmark: Benchmark = async () => {
  const CATALOGUE = await prepareCatalogue(CATALOGUES.large);
  const DATA_DIR = mkdtempSync(path.join(tmpdir(), 'quivane-bench-'));
  let backend: TestBackend | undefined;
  try {
    // Has to come before the back end starts: this run finds an empty directory and does the full
    // load, which makes the start below a later one.
    const memory = measureLoad(DATA_DIR, CATALOGUE);
    const start = performance.now();
    backend = await TestBackend.start({ settings: { DATA_DIR, CATALOGUE } });
    const ready = performance.now() - start;
    const database = new Database(path.join(DATA_DIR, 'quivane.sqlite'));
    // Closes the database even when a search or a count fails, before the directory is removed.
    const searches = await measureSearches(backend, database).finally(() => database.close());
    return [
      ...searches,
      under(1024, {
        work: 'catalogue: memory to load 100,000 printings',
        ours: memory,
        unit: 'MB',
      }),
      under(3000, { work: 'catalogue: a later start', ours: ready }),
    ];
  } finally {
    // The back end is still undefined if preparing the load or starting failed. It stops first,
    // since its files lie in the directory that is removed next.
    await backend?.stop();
    rmSync(DATA_DIR, { recursive: true, force: true });
  }
};

export default benchmark;
