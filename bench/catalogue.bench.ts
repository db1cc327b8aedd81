import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { TestBackend } from '#backend/testing';
import type { FullCard } from '../backend/catalogue/full-card';
import { Database } from '../backend/database';
import { type Benchmark, faster, measure, type Row, under } from './harness';
import { printing, writeBulkFile } from './large-catalogue';

/** In a process of its own, whose peak of memory is the load's alone. In megabytes. */
function measureLoad(DATA_DIR: string, CATALOGUE: string): number {
  const script = `
    const { openBackend } = await import('./backend/backend.ts');
    const { readSettings } = await import('./backend/settings.ts');
    await openBackend(readSettings(process.env));
    console.log(process.resourceUsage().maxRSS);`;
  const output = execFileSync(
    process.execPath,
    ['--import', 'tsx', '--input-type=module', '--eval', script],
    {
      env: { ...process.env, DATA_DIR, CATALOGUE },
      encoding: 'utf8',
    },
  );
  return Number(output.trim().split('\n').at(-1)) / 1024;
}

async function measureSearches(backend: TestBackend, database: Database): Promise<Row[]> {
  const ids = new Set(Array.from({ length: 500 }, (_, at) => printing(at * 199).id));
  const price = (card: FullCard) => card.prices.tcgplayer?.prices?.market ?? 0;
  const searches: [string, string, string[], (cards: FullCard[]) => FullCard[]][] = [
    [
      'a name',
      'limit=50',
      ['~name=lightning bolt'],
      (cards) => cards.filter(({ name }) => name.includes('lightning') && name.includes('bolt')),
    ],
    [
      't:creature c:r mv<=3 by price',
      'limit=50&sort=-prices.tcgplayer.prices.market&sort=name',
      ['~card_faces.type_line=creature', 'colors=R', '~:card_faces.cmc=<=3'],
      (cards) =>
        cards
          .filter(
            (card) =>
              card.card_faces[0]?.type_line?.includes('Creature') &&
              card.colors.includes('R') &&
              card.cmc <= 3,
          )
          .sort((a, b) => price(b) - price(a)),
    ],
    [
      '500 ids',
      'limit=500&select=all_parts&select=purchase_uris&select=rulings',
      [`id=${[...ids].join(',')}`],
      (cards) => cards.filter(({ id }) => ids.has(id)),
    ],
  ];
  const parseAll = () =>
    database
      .all<{ record: string }>('SELECT record FROM cards')
      .map(({ record }) => JSON.parse(record) as FullCard);

  const rows: Row[] = [];
  for (const [name, query, q, plain] of searches) {
    const search = () =>
      backend.request<{ totalDocs: number }>(`POST /api/cards/?${query}`, { body: { q } });
    let expected = 0;
    const reference = await measure(() => (expected = plain(parseAll()).length), { runs: 1 });
    const { totalDocs } = (await search()).body;
    if (totalDocs !== expected) throw new Error(`${name}: found ${totalDocs}, not ${expected}`);
    const row = { work: `catalogue: search for ${name}, over HTTP`, ours: await measure(search) };
    rows.push(faster(5, { ...row, reference, against: 'parsing every record' }), under(50, row));
  }
  return rows;
}

const benchmark: Benchmark = async () => {
  const DATA_DIR = mkdtempSync(path.join(tmpdir(), 'quivane-bench-'));
  const CATALOGUE = path.join(DATA_DIR, 'cards.json');
  let backend: TestBackend | undefined;
  try {
    writeBulkFile(CATALOGUE);
    const memory = measureLoad(DATA_DIR, CATALOGUE);
    const start = performance.now();
    backend = await TestBackend.start({ settings: { DATA_DIR, CATALOGUE } });
    const ready = performance.now() - start;
    const database = new Database(path.join(DATA_DIR, 'quivane.sqlite'));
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
    await backend?.stop();
    rmSync(DATA_DIR, { recursive: true, force: true });
  }
};

export default benchmark;
