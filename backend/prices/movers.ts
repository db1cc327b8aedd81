import { Arrays } from '#util';
import type { Catalogue } from '../catalogue/catalogue';
import type { FullCard } from '../catalogue/full-card';
import type { Database } from '../database';
import { perPeriod, type PriceChange, PriceHistory } from './price-history';

export type Mover = PriceChange & { id: string };

/** By category, period, metric and price point. */
export type MoverLists = Record<string, Record<string, Record<string, Record<string, Mover[]>>>>;

const LIST_LENGTH = 40;

/** Below this price a few cents would pass for a great move. */
const MIN_PRICE = 0.5;

const legalIn = (format: string) => (card: FullCard) => card.legalities[format] === 'legal';

const CATEGORIES: Record<string, (card: FullCard) => boolean> = {
  interests: () => true,
  standard: legalIn('standard'),
  modern: legalIn('modern'),
  legacy: legalIn('legacy'),
  commander: legalIn('commander'),
  reserved_list: (card) => !!card.reserved,
};

function largestMoves(
  printings: { id: string; history: PriceHistory }[],
  days: number,
  metric: 'difference' | 'percent',
): Record<string, Mover[]> {
  const listOf = (point: string) =>
    printings
      .flatMap(({ id, history }) => {
        const change = history.change(point, days);
        return change ? { id, ...change } : [];
      })
      .filter(({ current, difference }) => current >= MIN_PRICE && difference !== 0)
      .sort((a, b) => Math.abs(b[metric]) - Math.abs(a[metric]))
      .slice(0, LIST_LENGTH);
  // Only points in dollars, which is how the application reads every mover.
  return { market: listOf('market'), foil: listOf('foil') };
}

/** The printings whose prices moved most. A category without cards is left out. */
function findMovers(catalogue: Catalogue): MoverLists {
  const { priceDays, index } = catalogue;
  if (!priceDays) return {};
  // In batches, since all the records of a full catalogue at once would take gigabytes.
  const all = Arrays.chunk(index.rows, 1000).flatMap((rows) =>
    catalogue.cardsAt(rows).map((card) => ({
      id: card.id,
      history: new PriceHistory(card, priceDays),
      categories: Object.keys(CATEGORIES).filter((category) => CATEGORIES[category]?.(card)),
    })),
  );
  const lists: MoverLists = {};
  for (const category of Object.keys(CATEGORIES)) {
    const printings = all.filter(({ categories }) => categories.includes(category));
    if (!printings.length) continue;
    lists[category] = perPeriod((days) => ({
      difference: largestMoves(printings, days, 'difference'),
      percent: largestMoves(printings, days, 'percent'),
    }));
  }
  return lists;
}

/** The movers of the loaded catalogue. They are worked out once, and stored beside its cards. */
export function moversOf(catalogue: Catalogue, database: Database): MoverLists {
  database.exec('CREATE TABLE IF NOT EXISTS card_movers (lists TEXT NOT NULL)');
  const stored = database.get<{ lists: string }>('SELECT lists FROM card_movers');
  if (stored) return JSON.parse(stored.lists) as MoverLists;
  const lists = findMovers(catalogue);
  database.run('INSERT INTO card_movers VALUES (?)', JSON.stringify(lists));
  return lists;
}
