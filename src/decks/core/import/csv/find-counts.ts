import type { CsvColumns } from '../import-result';
import { areMarkedCounts, areSmallCounts, areSorted, MOST_USUAL_COPIES } from './count-cells';
import type { CsvRow } from './csv-reader';
import { type Column, headedAs, readColumns, type Word } from './headings';

const USUAL_COPIES = 1 / 4;
/** What a column of some of the copies may be headed. */
const SHARES: readonly Word[] = ['copies', 'regular', 'foil', 'etched', 'zone'];

/**
 * The columns that count copies: of all, of each finish or of each zone. One that is headed "Foil"
 * or "Sideboard" may also only say yes or no.
 */
export function findCounts(columns: readonly Column[], { quantity }: CsvColumns): number[] {
  const areCounts = (some: Column[]) =>
    some.some(({ cells }) => cells.some((cell) => Number(cell) > 1));
  // Beside them, the quantity is their total.
  const zones = columns.filter(({ section }) => section?.zone);
  if ((zones.length > 1 || quantity < 0) && areCounts(zones)) {
    return zones.map(({ index }) => index);
  }
  const counted = headedAs(columns, 'foil copies etched?', 'foil own', 'etched copies');
  const finishes = [...counted, ...headedAs(columns, 'foil', 'etched')];
  const isRegular = headedAs(columns, 'regular copies?').some(({ index }) => index === quantity);
  const areCounted = isRegular || counted.length > 0 || areCounts(finishes);
  return [quantity, ...(areCounted ? finishes.map(({ index }) => index) : [])].filter(
    (index) => index >= 0,
  );
}

/**
 * Among columns that we don't know, the one of copies: its numbers have units, or most cards are there
 * once or as a playset, or no other column holds such numbers. Where they only rise, they may be
 * those of pages.
 */
export function findCopies(columns: readonly Column[]): Column | undefined {
  // "qty 3"
  const isLabelled = (cell: string) =>
    /\d$/.test(cell) && headedAs(readColumns([cell.replace(/\d+$/, '')], []), 'copies').length > 0;
  const marked = columns.find(
    ({ words, cells }) =>
      !words.length && (areMarkedCounts(cells) || (cells.length > 1 && cells.every(isLabelled))),
  );
  if (marked) return marked;
  const shareOf = ({ cells }: Column) =>
    Math.max(...['1', '4'].map((usual) => cells.filter((cell) => cell === usual).length)) /
    cells.length;
  const counts = columns
    .filter(({ words, cells }) => !words.length && cells.length > 3 && areSmallCounts(cells))
    .filter(({ cells }) => !areSorted(cells))
    .sort((one, other) => shareOf(other) - shareOf(one));
  const isPlayset = (cell: string) => Number(cell) <= MOST_USUAL_COPIES;
  return counts.find(
    (column) =>
      shareOf(column) > USUAL_COPIES || (counts.length === 1 && column.cells.every(isPlayset)),
  );
}

/**
 * The columns that share out each card's copies, whatever they stand for: one for each condition,
 * language, finish or zone. Each row has copies in one of them, and some have none in others.
 */
export function findSharedCounts(columns: readonly Column[], rows: readonly CsvRow[]): number[] {
  const mayCount = ({ words, cells }: Column) =>
    words.every((word) => word.some((meaning) => SHARES.includes(meaning))) &&
    cells.length > 0 &&
    cells.every((cell) => /^\d{1,2}$/.test(cell));
  const shares = columns.filter(mayCount).map(({ index }) => index);
  const cards = rows.filter((row) => row.filter(Boolean).length > 1);
  const hasCopies = (row: CsvRow, index: number) => Number(row[index]) > 0;
  const isShared =
    cards.every((row) => shares.some((index) => hasCopies(row, index))) &&
    shares.slice(1).every((index) => cards.some((row) => !hasCopies(row, index)));
  return shares.length > 1 && isShared ? shares : [];
}
