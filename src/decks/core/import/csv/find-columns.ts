import { Uuids } from '#util';
import type { CardLookup } from '../card-lookup';
import { CSV_FIELDS, type CsvColumns, type CsvField } from '../import-result';
import {
  comparable,
  readCondition,
  readLanguage,
  saysFinish,
  saysNo,
  saysYes,
} from '../import-texts';
import { IMPORT_COLUMN_MATCH_RATIO } from '../import-vocabulary';
import { NameIndex } from '../name-index';
import { readSection, type Section } from '../sections';
import type { CsvRow } from './csv-reader';
import { sanitizeName } from './csv-rows';
import {
  areRising,
  areSmallCounts,
  type Column,
  findCounts,
  findDoubtfulCounts,
  findHeader,
  headedAs,
  headedBy,
  isNumber,
  readColumns,
} from './headings';

const SAMPLE = 15;
const OWNED = 'own number? copies? card?';
const FINISH_FIELDS: readonly CsvField[] = ['finish', 'foil', 'etched'];
const IDENTIFYING_FIELDS: readonly CsvField[] = [
  ...(['name', 'id', 'mtgo_id', 'arena_id', 'multiverse_ids'] as const),
];

const most = (test: (cell: string) => unknown) => (cells: string[]) =>
  cells.slice(0, SAMPLE).filter(test).length >
  Math.min(cells.length, SAMPLE) * IMPORT_COLUMN_MATCH_RATIO;
const isMark = (cell: string) => saysYes(cell) || saysNo(cell);
const marksOr = (...words: string[]) =>
  most((cell) => isMark(cell) || words.includes(comparable(cell)));

type Values = [field: CsvField, areValues: (cells: string[]) => boolean][];

/** What the filled cells of a field look like, for the fields that can be told by them. */
const VALUES: Values = [
  ['id', most((cell) => Uuids.isUUID(cell))],
  ['condition', most(readCondition)],
  // "ja" may be Japanese, or German for yes.
  ['language', (cells) => most(readLanguage)(cells) && !cells.every(isMark)],
  ['finish', most(saysFinish)],
  // The main deck may have any name, or many.
  ['zone', (cells) => cells.some((cell) => readSection(cell)?.zone)],
];
/** Under a heading these could be anything. */
const VALUES_WITHOUT_HEADINGS: Values = [
  ['quantity', areSmallCounts],
  ['quantity', (cells) => most(isNumber)(cells) && !areRising(cells)],
  ['collector_number', most((cell) => /^\D?\d+\D?(\/\d+)?$/.test(cell))],
  ['foil', marksOr('foil', 'nonfoil')],
  ['etched', marksOr('etched', 'nonfoil')],
  ['zone', marksOr('main', 'sb')],
  ...VALUES,
];

export interface CsvLayout {
  columns: CsvColumns;
  /** The row by which the columns were told. */
  header: CsvRow;
  /** Whether the first row is a header. If not, it is a card like the others. */
  isLabelled: boolean;
  /** Further columns of names, where lists stand next to each other. */
  otherNames: number[];
  /** The sections that columns stand for, such as one headed "Sideboard" that says yes or no. */
  sections: (Section | undefined)[];
  /** The columns that count copies. */
  counts: number[];
  /** The copies of a row that counts none: a blank under "Owned" is a card that one lacks. */
  uncounted: 0 | 1;
  /** One that may do so, for all that its heading says; negative where there is none. */
  doubtfulCounts: number;
  /** The column of a checklist that marks the cards one has. */
  owned?: number;
  /** The column that marks those one lacks. */
  wanted?: number;
}

/** Tells the columns by their headings, and by their cells where we don't know these. */
export async function findColumns(rows: CsvRow[], lookup: CardLookup): Promise<CsvLayout> {
  const headerIndex =
    Math.max(findHeader(rows), 0) || rows.findIndex((row) => row.filter(Boolean).length >= 2);
  const header = rows[headerIndex] ?? [];
  const below = rows.slice(headerIndex + 1);
  const headed = readColumns(header, below);
  const isLabelled =
    !header.some(isNumber) &&
    [...IDENTIFYING_FIELDS, 'quantity' as const].some((field) =>
      headedBy(headed, field).some(({ index }) => !readLanguage(header[index])),
    );

  const all = isLabelled ? headed : readColumns([], rows.slice(headerIndex));
  const columns = Object.fromEntries(CSV_FIELDS.map((field) => [field, -1])) as CsvColumns;
  const free = (some: Column[] = all) =>
    some.filter(({ index }) => !Object.values(columns).includes(index));
  const take = (field: CsvField, column: Column | undefined) => {
    if (columns[field] < 0) columns[field] = column?.index ?? -1;
  };
  for (const field of CSV_FIELDS) take(field, free(headedBy(all, field))[0]);

  const named = headedBy(all, 'name');
  // Packing slips name their cards under "Description".
  if (!named.length) columns.notes = -1;
  let names: Column[] = [];
  if (named.filter(({ unknown }) => !unknown).length !== 1) {
    columns.name = -1;
    names = await findNames([...new Set([...free(named), ...free()])], lookup);
    take('name', names[0] ?? named[0]);
  }
  take('notes', free(headedBy(all, 'notes'))[0]);
  // The prices of an order are those that were paid.
  if (headedAs(all, 'order number').length) take('priceAcquired', free(headedAs(all, 'price'))[0]);
  if (columns.id < 0 && columns.set_code < 0 && columns.set_name < 0) {
    const unknown = free().filter(({ words }) => !words.length);
    for (const field of ['set_code', 'set_name'] as const) {
      take(field, await findSets(field, unknown, lookup));
    }
  }
  const hasFinish = FINISH_FIELDS.some((field) => columns[field] >= 0);
  for (const [field, areValues] of isLabelled ? VALUES : VALUES_WITHOUT_HEADINGS) {
    if (hasFinish && FINISH_FIELDS.includes(field)) continue;
    take(
      field,
      free().find(({ cells }) => areValues(cells)),
    );
  }

  const marked = (heading: string) =>
    headedAs(all, heading).find(({ cells }) => cells.length > 0 && cells.every(isMark));
  // A checklist may have a mark for each finish.
  take('quantity', marked('regular'));
  if (headedAs(all, 'foil own').length) take('quantity', marked(OWNED));
  const counts = findCounts(all, columns);
  const isOwned = headedAs(all, OWNED).some(({ index }) => index === columns.quantity);
  const isCounted = !isLabelled || counts.length > 0;
  return {
    columns,
    header,
    isLabelled,
    otherNames: names.slice(1).map(({ index }) => index),
    sections: all.map(({ section }) => section),
    counts,
    uncounted: isOwned || counts.length > 1 ? 0 : 1,
    doubtfulCounts: isCounted ? -1 : findDoubtfulCounts(all, columns),
    owned: isOwned ? undefined : marked(OWNED)?.index,
    // Beside a count it may say how many more one needs.
    wanted: isCounted ? undefined : marked('want card?')?.index,
  };
}

/** Whether the columns say which cards these are, and without headings also how many or of which set. */
export function namesCards({ columns, isLabelled }: CsvLayout): boolean {
  const has = (fields: readonly CsvField[]) => fields.some((field) => columns[field] >= 0);
  return has(IDENTIFYING_FIELDS) && (isLabelled || has(['quantity', 'set_code', 'set_name']));
}

/** The column that holds the most names of cards, and the others that hold little else. */
async function findNames(columns: readonly Column[], lookup: CardLookup): Promise<Column[]> {
  const namesOf = ({ cells }: Column) =>
    cells
      .slice(0, SAMPLE)
      .map(sanitizeName)
      .filter((name) => /\p{L}{2}/u.test(name));
  const names = [...new Set(columns.flatMap(namesOf))];
  const index = new NameIndex(await lookup.findTexts('~:^name', names, { unique: true }));
  const isName = (name: string) => index.best(name).length > 0;
  const hits = columns.map((column) => namesOf(column).filter(isName).length);
  const best = columns[hits.indexOf(Math.max(1, ...hits))];
  const others = columns.filter((column) => column !== best && most(isName)(namesOf(column)));
  return best ? [best, ...others] : [];
}

/** A column whose first cell is the code or the name of a set. */
async function findSets(
  field: 'set_code' | 'set_name',
  columns: Column[],
  lookup: CardLookup,
): Promise<Column | undefined> {
  for (const column of columns) {
    const text = comparable(column.cells[0]);
    if (!/\p{L}/u.test(text) || text.length < 3) continue;
    const [card] = await lookup.findTexts(field, [text], { limit: 1 });
    if (comparable(card?.[field]) === text) return column;
  }
  return undefined;
}
