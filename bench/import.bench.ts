/*
 * Times the import of long deck lists in three formats against a local back end with the large
 * catalogue. The same cards are written out once per format, and the parsers look them up through
 * `search`, which pages through the back end's replies.
 */
import { defer } from 'rxjs';
import { type BulkCard, TestBackend } from '#backend/testing';
import { type Card, searchConditions, type SearchOptions } from '#cards/core/pure';
import { CardLookup, parseCSV, parseText } from '#decks/core/pure';
import { type Benchmark, measure, type Row, under } from './harness';
import { printing } from './large-catalogue';
import { CATALOGUES, withCatalogue } from './prepared-catalogue';

const LINES = 10_000;
const PAGE_SIZE = 500;

/** The paging of the application's client, which itself needs Angular. */
async function search(backend: TestBackend, options: SearchOptions): Promise<Card[]> {
  // `select` is taken out so that it isn't turned into a condition; the other options left over
  // are.
  const { limit = 1, force, unique, select: _, ...conditions } = options;
  const cards: Card[] = [];
  // Whole pages are kept, so more than `limit` can come back: a limit of 600 asks for pages of 500
  // and may return 1,000. With `force` only the last page ends the loop.
  for (let page: number | null = 1; page && (force || cards.length < limit);) {
    const query: string = `page=${page}&limit=${Math.min(limit, PAGE_SIZE)}&unique=${unique}`;
    const { body } = await backend.request<{ docs: Card[]; nextPage: number | null }>(
      `POST /api/cards?${query}`,
      { body: { q: searchConditions(conditions) } },
    );
    cards.push(...body.docs);
    page = body.nextPage;
  }
  return cards;
}

/** Every line names another card, and the time includes the local back end's searches. */
async function measureImports(backend: TestBackend): Promise<Row[]> {
  const cards = Array.from({ length: LINES }, (_, index) => printing(index * 7));
  const find = (options: SearchOptions) => defer(() => search(backend, options));
  // The lookup's storage is a stub that keeps nothing, so no result is carried over through it.
  const lookup = new CardLookup({ find, isRefusal: () => false }, { fields: [], put: () => 0 });
  const linesOf = (write: (card: BulkCard) => string) => cards.map(write).join('\n');

  const names = linesOf(({ name }) => `2 ${name}`);
  const printings = linesOf(
    (card) => `2 ${card.name} (${card.set.toUpperCase()}) ${card.collector_number}`,
  );
  const table = linesOf((card) => `2,${card.name},${card.set},${card.collector_number},$1.50`);
  const formats = {
    names: () => parseText(names, lookup),
    'names with printings': () => parseText(printings, lookup),
    CSV: () =>
      parseCSV(`qty,name,code,number,purchase price\n${table}`, lookup, async () => ({
        rates: {},
      })),
  };

  const rows: Row[] = [];
  for (const [format, parse] of Object.entries(formats)) {
    const importAll = async () => {
      if ((await parse()).cards.length !== LINES)
        throw new Error(`The import of ${format} lost cards.`);
    };
    // One timed run still has one untimed run before it. The check inside makes an import that
    // loses lines fail instead of looking fast.
    const ours = await measure(importAll, { runs: 1 });
    rows.push(
      under(3000, { work: `importing 10,000 lines of ${format}, of 100,000 printings`, ours }),
    );
  }
  return rows;
}

const benchmark: Benchmark = () =>
  withCatalogue(CATALOGUES.large, async (settings) => {
    const backend = await TestBackend.start({ settings });
    // The back end is stopped even if an import throws.
    return measureImports(backend).finally(() => backend.stop());
  });

export default benchmark;
