import { Arrays } from '#util';
import { addWarning } from '../card-matches';
import type { ParsedLine } from '../import-result';
import { saysNo, saysYes } from '../import-texts';
import { withoutPrices } from '../line-matchers';
import { areSmallCounts } from './count-cells';
import type { CsvRow } from './csv-reader';
import { type Column, DATE, PRICE } from './headings';

/** A column that we don't know, but that may say how many copies there are, in which finish or zone. */
export interface UnreadColumn {
  index: number;
  /** What needs no warning, as most rows have it. */
  usual: readonly string[];
}

/** Among the columns that are left over, those of texts or prices under a heading that we don't know. */
export function findNotes(left: readonly Column[]): Column[] {
  const isPrice = (cell: string) => PRICE.test(cell) || !withoutPrices(cell).trim();
  const isText = (cell: string) => /\p{L}{2}/u.test(cell) && / /.test(cell) && !DATE.test(cell);
  return left.filter(({ words, unknown, cells }) => {
    const arePrices = cells.length > 0 && cells.every(isPrice);
    const isKnown = words.some((word) => !arePrices || word.some((meaning) => meaning !== 'price'));
    return unknown > 0 && !isKnown && (arePrices || cells.filter(isText).length > cells.length / 2);
  });
}

/** Among the columns that are left over, those whose cells say something of some of the copies. */
export function findUnreadColumns(
  left: readonly Column[],
  rows: readonly CsvRow[],
  isCounted: boolean,
): UnreadColumn[] {
  return left.flatMap((column) => {
    const usual = usualCounts(column, rows, isCounted) ?? usualMarks(column, rows);
    return usual ? { index: column.index, usual } : [];
  });
}

/** Beside a count, only what some cards have none of counts copies too. */
function usualCounts(
  { cells, words }: Column,
  rows: readonly CsvRow[],
  isCounted: boolean,
): string[] | undefined {
  const isKnown = words.some((word) => !word.includes('want') && !word.includes('trade'));
  if (isKnown || !cells.some((cell) => Number(cell) > 1) || !areSmallCounts(cells))
    return undefined;
  if (!isCounted) return ['0', '1'];
  return cells.length < rows.length || cells.includes('0') ? ['0'] : undefined;
}

/** A mark on some of the rows, or one of two words. */
function usualMarks(
  { cells, words, unknown }: Column,
  rows: readonly CsvRow[],
): string[] | undefined {
  const kinds = Object.entries(Arrays.toDictionaryTable(cells, String)).sort(
    ([, some], [, others]) => others.length - some.length,
  );
  const [usual = ''] = kinds.find(([kind]) => saysNo(kind)) ?? kinds[0] ?? [];
  if (words.length || !unknown || !cells.length || kinds.length > 2) return undefined;
  if (kinds.length === 2) return [usual];
  if (/\d/.test(usual)) return undefined;
  return cells.length < rows.length || saysYes(usual) ? [] : undefined;
}

/** Names what the row says in such a column. */
export function warnOfUnreadCells(
  line: ParsedLine,
  columns: readonly UnreadColumn[],
  header: CsvRow,
): void {
  for (const { index, usual } of columns) {
    const cell = line.text[index];
    if (!cell || saysNo(cell) || usual.includes(cell)) continue;
    line.isUnsure = true;
    addWarning(line, `Please check the copies: '${cell}' under '${header[index]}' was not read.`);
  }
}
