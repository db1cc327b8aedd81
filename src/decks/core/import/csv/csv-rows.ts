import { type Nil, Strings } from '#util';
import { straightenEnclosingQuotes } from '../import-texts';
import type { CsvReaderFactory, CsvRow } from './csv-reader';

const MIN_SHARE_OF_ROWS = 0.75;

/** The rows of a text, which may name its delimiter in a first line such as `"sep=;"`. */
export async function csvFromString(
  createConverter: CsvReaderFactory,
  text: string,
): Promise<CsvRow[]> {
  const plain = straightenEnclosingQuotes(text);
  const [preamble = '', delimiter = 'auto'] = /^\s*"?sep=(.)\s*"?[^\S\n]*\n?/.exec(plain) ?? [];
  const reader = createConverter({ delimiter, noheader: true, output: 'csv' });
  const rows = await reader.fromString(plain.slice(preamble.length));
  return rows.map((row) => row.map((cell) => Strings.sanitizeQuotes(cell)));
}

export function isValidCSV(rows: readonly CsvRow[]): boolean {
  return rows.filter(({ length }) => length >= 2).length > rows.length * MIN_SHARE_OF_ROWS;
}

/** Strips the set or variant that other applications put in brackets after a card name. */
export function sanitizeName(value: string | Nil): string {
  const name = value?.trim() ?? '';
  const bracket = name.search(/[([]/);
  return bracket > 0 ? name.slice(0, bracket).trim() : name;
}

/** The card's name in a cell such as "4x Lightning Bolt (M10)". */
export function readName(cell: string | Nil): string {
  return sanitizeName(cell).replace(/^\d{1,2}x? +(?=\p{L})/iu, '');
}
