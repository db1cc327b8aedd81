import { defer } from 'rxjs';
import { buildBulkCard, TestBackend } from '#backend/testing';
import { type Card, searchConditions, type SearchOptions } from '#cards/core/pure';
import { CardLookup, parseCSV, parseText } from '#decks/core/pure';
import { type Benchmark, measure, type Row, within } from './harness';

const [FEW, MANY] = [1000, 10_000];
const PAGE_SIZE = 500;

/** Names end at their first digit, so these are spelled in letters. */
const nameOf = (index: number) =>
  `Bear ${[...String(index).padStart(4, '0')].map((digit) => 'aeioulmnrs'[+digit]).join('')}`;

/** The paging of the application's client, which itself needs Angular. */
async function search(backend: TestBackend, options: SearchOptions): Promise<Card[]> {
  const { limit = 1, force, unique, select: _, ...conditions } = options;
  const cards: Card[] = [];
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
const benchmark: Benchmark = async () => {
  const cards = Array.from({ length: MANY }, (_, index) =>
    buildBulkCard({ name: nameOf(index), collector_number: String(index + 1) }),
  );
  const backend = await TestBackend.start({ cards });
  const find = (options: SearchOptions) => defer(() => search(backend, options));
  const lookup = new CardLookup({ find, isRefusal: () => false }, { fields: [], put: () => 0 });

  const formats = {
    text: (some: typeof cards) =>
      parseText(some.map(({ name }) => `2 ${name} (TST)`).join('\n'), lookup),
    CSV: (some: typeof cards) => {
      const rows = some.map((card) => `2,${card.name},tst,${card.collector_number},$1.50`);
      const table = ['qty,name,code,number,purchase price', ...rows].join('\n');
      return parseCSV(table, lookup, async () => ({ rates: {} }));
    },
  };
  try {
    const rows: Row[] = [];
    for (const [format, parse] of Object.entries(formats)) {
      const time = (count: number) =>
        measure(
          async () => {
            const result = await parse(cards.slice(0, count));
            if (result.cards.length !== count) throw new Error(`The ${format} import lost cards.`);
          },
          { runs: 3 },
        );
      const [reference, ours] = [await time(FEW), await time(MANY)];
      const work = `importing 10,000 lines of ${format}`;
      rows.push(within(12, { work, ours, reference, against: '1,000 lines' }));
    }
    return rows;
  } finally {
    await backend.stop();
  }
};

export default benchmark;
