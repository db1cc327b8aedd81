import { comparable } from '../import-texts';
import type { CsvRow } from './csv-reader';

const HEADER_ROWS = 10;

/** Puts tables that stand side by side under the same headings below each other, with their titles. */
export function stackTables(rows: CsvRow[]): CsvRow[] {
  const at = rows.slice(0, HEADER_ROWS).findIndex((row) => startsOf(row).length > 1);
  const header = rows[at];
  if (!header) return rows;
  const starts = startsOf(header);
  const cut = (row: CsvRow, table: number) => row.slice(starts[table], starts[table + 1]);
  const isFilled = (row: CsvRow) => row.some((cell) => cell.trim());
  // What stands further up is about the whole sheet.
  const titled = rows.slice(Math.max(at - 1, 0)).filter((row) => row !== header);
  return [
    cut(header, 0),
    ...starts.flatMap((_, table) => titled.map((row) => cut(row, table)).filter(isFilled)),
  ];
}

/** Where the headings begin anew: "Qty,Card,,Qty,Card" does so at 0 and 3. */
function startsOf(header: CsvRow): number[] {
  const labels = header.map(comparable);
  const first = labels.findIndex(Boolean);
  const starts = labels.flatMap((label, at) => (label && label === labels[first] ? at : []));
  const tables = starts.map((start, table) =>
    labels
      .slice(start, starts[table + 1])
      .filter(Boolean)
      .join('\n'),
  );
  const areAlike = tables.every((table) => table.includes('\n') && table === tables[0]);
  return areAlike ? starts : [];
}
