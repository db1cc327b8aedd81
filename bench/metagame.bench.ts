/*
 * Measures the metagame on the server and in the overview's calculations. The server part times
 * the making of the sample and a request for populated archetypes from a larger set of events. The
 * overview part builds its own archetypes and binder from catalogue cards, then times filtering,
 * sorting and pricing without a page. Both share one backend, opened on a temporary data directory
 * that is removed at the end.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { type CardListCard, getCardStats, indexify, type ValuationTerms } from '#cards/core/pure';
import { type Binder, calculateMissingWanted } from '#collection/core/pure';
import { getCombinedZones } from '#decks/core/pure';
import type { MetagameArchetype } from '#metagame/core/pure';
import { toArchetypeRows, visibleRows } from '#metagame/pages/pure';
import { equal } from '#util';
import { type Backend, openBackend } from '../backend/backend';
import { Metagame } from '../backend/metagame/metagame';
import { sampleEvents } from '../backend/metagame/sample/sample-events';
import { createServer } from '../backend/server';
import { readSettings } from '../backend/settings';
import { type Benchmark, faster, measure, type Row, under } from './harness';

const TERMS = { config: {}, rates: null } as ValuationTerms;
const ORDER = 'price: high to low';

/** 100 archetypes of 75 different cards, and a binder of 20,000 entries. */
async function measureOverview({ catalogue }: Backend): Promise<Row[]> {
  // Up to 500 real cards lend their details to all entries, in turn; `entryAt` gives each number
  // its own ids and name.
  const records = catalogue.cardsAt(catalogue.index.rows.slice(0, 500));
  const entryAt = (at: number): CardListCard => ({
    ...records[at % records.length]!,
    id: `printing ${at}`,
    oracle_id: `card ${at}`,
    name: `Card ${at}`,
    refId: `${at}`,
    quantity: 1,
  });
  const archetypes = Array.from({ length: 100 }, (_, n): MetagameArchetype => {
    // Steps of 300 keep the 75 cards of one archetype apart from those of the next. They also
    // decide what the binder owns, as it holds numbers 0 to 19,999: archetype 66 uses 19,800 to
    // 19,874 and is covered, while 67 starts at 20,100. So 67 archetypes are owned in full and 33
    // not at all.
    const main = Array.from({ length: 75 }, (_, at) => entryAt(n * 300 + at));
    const cards = main.map(({ oracle_id, name }) => ({
      oracle_id,
      name,
      quantity: 1,
      percent: 90,
    }));
    const example = { id: `${n}`, main } as unknown as MetagameArchetype['example'];
    return {
      id: `${n}`,
      name: `Deck ${n}`,
      format: 'modern',
      percentage: 1,
      instances: 1,
      cards,
      example,
    };
  });
  // `pick` decides which cards of a deck are priced: all of them, or just those the binder lacks.
  const priceAll = (pick: (cards: CardListCard[]) => CardListCard[]) =>
    new Map(
      archetypes.map(({ id, example }) => {
        const cards = pick(getCombinedZones(example) as CardListCard[]);
        return [id, getCardStats(cards, TERMS, { summary: true })];
      }),
    );

  const [rows, prices] = [toArchetypeRows(archetypes), priceAll((cards) => cards)];
  const shown = visibleRows(rows, 'card 1', ORDER, prices);
  // Rows and prices are made beforehand here, while the reference makes both again on each run and
  // compares the result with `shown`.
  const ours = await measure(() => visibleRows(rows, 'card 1', ORDER, prices));
  const reference = await measure(() =>
    equal(
      shown,
      visibleRows(
        toArchetypeRows(archetypes),
        'card 1',
        ORDER,
        priceAll((cards) => cards),
      ),
    ),
  );

  const owned = indexify(Array.from({ length: 20_000 }, (_, at) => entryAt(at)));
  const binder = { id: 'binder', type: 'haves', inventoryEnabled: true, cards: owned } as Binder;
  // The copy gives each run a new binder object, as an edit would, so nothing remembered for the
  // old object can be reused. The index of its cards stays the same.
  const mine = await measure(() =>
    priceAll((cards) => calculateMissingWanted({ haves: [{ ...binder }] }, cards).missing),
  );
  const work = 'filter and sort 100 archetypes';
  return [
    under(5, { work, ours }),
    faster(10, { work, ours, reference, against: 'pricing and comparing anew' }),
    under(50, { work: '"my price" of 100 archetypes after a binder edit', ours: mine }),
  ];
}

async function measureBackend(backend: Backend): Promise<Row[]> {
  const { catalogue } = backend;
  // Timed by hand and once, because only the first call is a first use. It has to come before
  // anything else that asks for the current metagame.
  const start = performance.now();
  backend.metagame.current();
  const made = performance.now() - start;

  const large = new Metagame(sampleEvents(catalogue, Date.now(), 125), catalogue);
  // The server gets the same backend with only the metagame replaced by the larger one.
  const server = await createServer({ ...backend, metagame: { current: () => large } });
  const ours = await measure(() =>
    server.inject('/api/metagame/archetypes/duel commander?populate=true&deckLimit=0').then(String),
  );
  await server.close();
  return [
    under(500, { work: 'making the sample, on first use', ours: made }),
    under(150, { work: `populated archetypes among ${large.decks.length} event decks`, ours }),
  ];
}

const benchmark: Benchmark = async () => {
  const DATA_DIR = mkdtempSync(`${tmpdir()}/quivane-`);
  try {
    const backend = await openBackend(
      readSettings({ DATA_DIR, CATALOGUE: process.env['CATALOGUE'] }),
    );
    return [...(await measureBackend(backend)), ...(await measureOverview(backend))];
  } finally {
    rmSync(DATA_DIR, { recursive: true, force: true });
  }
};

export default benchmark;
