import { Arrays } from '#util';
import type { CardLookup } from '../card-lookup';
import { IMPORT_LOOKUP_CHUNK } from '../import-vocabulary';
import { letterKey } from '../name-index';
import { searchSideBySide } from '../search-side-by-side';
import type { CsvRow } from './csv-reader';
import { readName } from './csv-rows';
import { findHeader } from './headings';

/** Trims the cells, and joins those into which a name without quotes was split at its commas. */
export async function joinNames(rows: CsvRow[], lookup: CardLookup): Promise<CsvRow[]> {
  const header = rows[findHeader(rows)] ?? [];
  const width = header.findLastIndex((cell) => cell.trim()) + 1;
  const long = rows.filter(({ length }) => length > width);
  const texts = long.flatMap((row) => row.flatMap((_, at) => namesFrom(row, at)));
  const cards = await searchSideBySide(
    Arrays.chunk([...new Set(texts)], IMPORT_LOOKUP_CHUNK),
    (group) => lookup.findTexts('~:^name', group, { unique: true }),
  );
  const names = new Set(cards.flatMap(({ name }) => [name, ...name.split(' // ')].map(letterKey)));
  return rows.map((row) => {
    if (!names.size) return row.map((cell) => cell.trim());
    const joined: CsvRow = [];
    for (let at = 0; at < row.length;) {
      const split = namesFrom(row, at).findLastIndex((name) => names.has(letterKey(name)));
      const end = at + split + 2;
      joined.push(row.slice(at, end).join(',').trim());
      at = end;
    }
    return joined;
  });
}

/** What a cell may be with the next one, and with the next two: a name has a blank behind its comma. */
function namesFrom(row: CsvRow, at: number): string[] {
  const [, second = '', third = ''] = row.slice(at, at + 3);
  const isPart = (cell: string) => /^ +["\p{L}]/u.test(cell);
  if (!isPart(second) || /[([]/.test(row[at] ?? '')) return [];
  return [2, ...(isPart(third) ? [3] : [])].map((length) =>
    readName(row.slice(at, at + length).join(',')),
  );
}
