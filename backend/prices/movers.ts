import type { FullCard } from '../catalogue/full-card';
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
      .map(({ id, history }) => ({ id, ...history.change(point, days) }))
      .filter(({ current, difference }) => current >= MIN_PRICE && difference !== 0)
      .sort((a, b) => Math.abs(b[metric]) - Math.abs(a[metric]))
      .slice(0, LIST_LENGTH);
  // Only points in dollars, which is how the application reads every mover.
  return { market: listOf('market'), foil: listOf('foil') };
}

/** The printings of the sample whose prices moved most. A category without cards is left out. */
export function moversOf(cards: FullCard[]): MoverLists {
  const all = cards.map((card) => ({ id: card.id, card, history: new PriceHistory(card) }));
  const lists: MoverLists = {};
  for (const [category, includes] of Object.entries(CATEGORIES)) {
    const printings = all.filter(({ card }) => includes(card));
    if (!printings.length) continue;
    lists[category] = perPeriod((days) => ({
      difference: largestMoves(printings, days, 'difference'),
      percent: largestMoves(printings, days, 'percent'),
    }));
  }
  return lists;
}
