import { execFileSync } from 'node:child_process';
import { closeSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { buildBulkCard, type BulkCard, TestBackend } from '#backend/testing';
import type { FullCard } from '../backend/catalogue/full-card';
import { Database } from '../backend/database';
import { SeededRandom } from '../backend/random/seeded-random';
import { type Benchmark, faster, measure, type Row, under } from './harness';

const PRINTINGS = 100_000;
const NAMES = 30_000;

const WORDS =
  `ancient angel blade bolt cinder dragon dream ember fang forge frost ghost goblin grove
  herald hollow iron knight lantern lightning marsh mirror moon oath oracle raven relic river rune
  sage serpent shadow spire storm thorn tide titan warden wild wisp`.split(/\s+/);
const TYPES = [
  'Creature — Elf',
  'Creature — Goblin',
  'Legendary Creature — Angel',
  'Instant',
  'Sorcery',
  'Artifact',
  'Land',
];
const FORMATS =
  'standard future historic pioneer modern legacy pauper vintage commander brawl'.split(' ');
const SIZES = ['small', 'normal', 'large', 'png', 'art_crop', 'border_crop'];

function printing(number: number): BulkCard {
  const game = number % NAMES;
  const random = new SeededRandom(`card ${game}`);
  const price = new SeededRandom(`printing ${number}`).between(0, 1);
  const colors = [random.pick([...'WUBRG'])];
  const generic = random.whole(0, 5);
  const usd = (0.05 + price ** 6 * 80).toFixed(2);
  return buildBulkCard({
    name: [1, 40, 1600].map((place) => WORDS[Math.floor(game / place) % 40]).join(' '),
    set: `s${Math.floor(number / 250)}`,
    collector_number: String((number % 250) + 1),
    released_at: `${1995 + (number % 30)}-06-01`,
    type_line: random.pick(TYPES),
    mana_cost: `{${generic}}{${colors[0]}}`,
    cmc: generic + 1,
    colors,
    color_identity: colors,
    oracle_text: Array.from({ length: 40 }, () => random.pick(WORDS)).join(' '),
    flavor_text: `Printing ${number}: ${WORDS.slice(0, 12).join(' ')}`,
    artist: `Artist ${number % 2000}`,
    tcgplayer_id: number,
    multiverse_ids: [number],
    legalities: Object.fromEntries(
      FORMATS.map((format, at) => [format, game % 11 > at ? 'not_legal' : 'legal']),
    ),
    prices: { usd, usd_foil: String(Number(usd) * 2), eur: usd, tix: '0.03' },
    image_uris: Object.fromEntries(
      SIZES.map((size) => [
        size,
        `https://pictures.example/${size}/front/${number}.jpg?${'0'.repeat(50)}`,
      ]),
    ),
    purchase_uris: { tcgplayer: `https://shop.example/${number}?${'x'.repeat(400)}` },
  });
}

function writeBulkFile(file: string): void {
  const descriptor = openSync(file, 'w');
  for (let number = 0; number < PRINTINGS; number++) {
    writeSync(descriptor, `${number ? ',' : '['}\n${JSON.stringify(printing(number))}`);
  }
  writeSync(descriptor, '\n]');
  closeSync(descriptor);
}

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
