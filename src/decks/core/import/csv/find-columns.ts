import { Uuids } from '#util';
import type { CardLookup } from '../card-lookup';
import { readCopyDetails } from '../copy-details';
import { CSV_FIELDS, type CsvColumns, type CsvField } from '../import-result';
import {
  comparable,
  readCondition,
  readFinish,
  readLanguage,
  saysFinish,
  saysNo,
  saysYes,
} from '../import-texts';
import { IMPORT_COLUMN_MATCH_RATIO } from '../import-vocabulary';
import { NameIndex } from '../name-index';
import { readSection, type Section } from '../sections';
import type { CsvRow } from './csv-reader';
import { readName } from './csv-rows';
import { findPrintingColumns } from './find-printing-columns';
import { areMarkedCounts, areRising, areSmallCounts, isNumber } from './count-cells';
import { findCopies, findCounts, findSharedCounts } from './find-counts';
import { type Column, findHeader, headedAs, headedBy, readColumns } from './headings';
import { findNotes, findUnreadColumns, type UnreadColumn } from './unread-columns';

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
  // Beside "Foil" may stand "Showcase" and "Borderless".
  [
    'finish',
    (cells) =>
      most((cell) => cell.length > 1 && saysFinish(cell))(cells) ||
      // "F" and "N"
      (new Set(cells).size === 2 && cells.every(readFinish)) ||
      cells.some((cell) => /^\S{2,}$/.test(cell) && readFinish(cell) === 'foil'),
  ],
  // The main deck may have any name, or many.
  ['zone', (cells) => cells.some((cell) => readSection(cell)?.zone)],
];
/** Under a heading these could be anything. */
const VALUES_WITHOUT_HEADINGS: Values = [
  ['quantity', (cells) => most(isNumber)(cells) && !areRising(cells)],
  ['collector_number', most((cell) => /^\D?\d+\D?(\/\d+)?$/.test(cell))],
  ['foil', marksOr('foil', 'nonfoil')],
  ['etched', marksOr('etched', 'nonfoil')],
  ['zone', marksOr('main', 'sb')],
  ...VALUES,
];
const NO_COLUMNS = Object.fromEntries(CSV_FIELDS.map((field) => [field, -1])) as CsvColumns;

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
  /** Those that we don't know, but that may say something of the copies. */
  unread: UnreadColumn[];
  /** Those that say several things of the copies, such as "NM, German". */
  detailed: number[];
  /** Those that we don't know, and whose texts and prices are kept as notes. */
  noted: number[];
  /** The column of a checklist that marks the cards one has. */
  owned?: number;
  /** The column that marks those one lacks. */
  wanted?: number;
}

/** What the rows are read by. */
interface Table {
  header: CsvRow;
  isLabelled: boolean;
  rows: CsvRow[];
  all: Column[];
}

/** Tells the columns by their headings, and by their cells where we don't know these. */
export async function findColumns(written: CsvRow[], lookup: CardLookup): Promise<CsvLayout> {
  const table = readTable(written);
  const { all, rows } = table;
  const headed = takeByHeadings(all, NO_COLUMNS);
  const names = await findNames(all, headed, lookup);
  const name = names[0] ?? -1;
  const { facts, ...printing } =
    name < 0 || headed.id >= 0 ? { facts: [] } : await findPrintingColumns(rows, name, lookup);
  const known = takeByHeadings(all, { ...NO_COLUMNS, ...printing, name });
  const columns = takeByValues(table, known, facts);
  const { header, isLabelled } = table;
  return {
    ...readCounts(table, columns, facts),
    columns,
    header,
    isLabelled,
    otherNames: names.slice(1),
    sections: all.map(({ section }) => section),
  };
}

/** The row that heads the columns, and the columns of those below it. */
function readTable(written: CsvRow[]): Table {
  const headerIndex =
    Math.max(findHeader(written), 0) || written.findIndex((row) => row.filter(Boolean).length >= 2);
  const header = written[headerIndex] ?? [];
  const below = written.slice(headerIndex + 1);
  // A cell that stands alone heads the rows below it.
  const cardsOf = (rows: CsvRow[]) => rows.filter((row) => row.filter(Boolean).length > 1);
  const headed = readColumns(header, cardsOf(below));
  const isKnown = [...IDENTIFYING_FIELDS, 'quantity' as const].some((field) =>
    headedBy(headed, field).some(({ index }) => !readLanguage(header[index])),
  );
  // "qty 3" above "qty 1" is a row like the others.
  const formOf = (cell = '') => cell.replace(/\d+/g, '#');
  const isRow = header.some(
    (cell, at) => /\d/.test(cell) && formOf(cell) === formOf(below[0]?.[at]),
  );
  // Words above numbers are headings in any language.
  const isWordsAboveNumbers = () =>
    headed.every(({ cells, index }) => !cells.length || header[index]) &&
    headed.some(
      ({ cells }) => cells.length > 2 && (cells.every(isNumber) || areMarkedCounts(cells)),
    );
  const isLabelled = !header.some(isNumber) && !isRow && (isKnown || isWordsAboveNumbers());
  if (isLabelled) return { header, isLabelled, rows: below, all: headed };
  const rows = written.slice(headerIndex);
  return { header, isLabelled, rows, all: readColumns([], cardsOf(rows)) };
}

const freeOf = (columns: readonly Column[], taken: CsvColumns) =>
  columns.filter(({ index }) => !Object.values(taken).includes(index));

/** Adds the columns whose headings say what they are to those that are known. */
function takeByHeadings(all: readonly Column[], known: CsvColumns): CsvColumns {
  const columns = { ...known };
  const take = (field: CsvField, some: readonly Column[]) => {
    if (columns[field] < 0) columns[field] = freeOf(some, columns)[0]?.index ?? -1;
  };
  for (const field of CSV_FIELDS) take(field, headedBy(all, field));
  // The prices of an order are those that were paid.
  if (headedAs(all, 'order number').length) take('priceAcquired', headedAs(all, 'price'));
  return columns;
}

/** The column that holds the most names of cards, and the others that hold little else. */
async function findNames(
  all: readonly Column[],
  headed: CsvColumns,
  lookup: CardLookup,
): Promise<number[]> {
  const named = headedBy(all, 'name');
  const [sure, ...others] = named.filter(({ unknown }) => !unknown);
  if (sure && !others.length) return [sure.index];
  // Packing slips name their cards under "Description".
  const taken = { ...headed, name: -1, ...(!named.length && { notes: -1 }) };
  const columns = [...new Set([...freeOf(named, taken), ...freeOf(all, taken)])];

  const namesOf = ({ cells }: Column) =>
    cells
      .slice(0, SAMPLE)
      .map(readName)
      .filter((name) => /\p{L}{2}/u.test(name));
  const names = [...new Set(columns.flatMap(namesOf))];
  const index = new NameIndex(await lookup.findTexts('~:^name', names, { unique: true }));
  // There is a card named "Foil".
  const isName = (name: string) => !readFinish(name) && index.best(name).length > 0;
  const hits = columns.map((column) => namesOf(column).filter(isName).length);
  const best = columns[hits.indexOf(Math.max(1, ...hits))];
  if (!best) return named.slice(0, 1).map(({ index }) => index);
  const further = columns.filter((column) => column !== best && most(isName)(namesOf(column)));
  return [best, ...further].map(({ index }) => index);
}

/** Adds the columns that are known by their cells alone. */
function takeByValues(
  { all, isLabelled, rows }: Table,
  known: CsvColumns,
  facts: number[],
): CsvColumns {
  const columns = { ...known };
  const take = (field: CsvField, column: Column | undefined) => {
    if (columns[field] < 0) columns[field] = column?.index ?? -1;
  };
  const free = () => freeOf(all, columns).filter(({ index }) => !facts.includes(index));
  if (!isLabelled)
    take('quantity', findCopies(free()) ?? free().find(({ cells }) => areSmallCounts(cells)));
  const hasFinish = FINISH_FIELDS.some((field) => columns[field] >= 0);
  for (const [field, areValues] of isLabelled ? VALUES : VALUES_WITHOUT_HEADINGS) {
    if (hasFinish && FINISH_FIELDS.includes(field)) continue;
    take(
      field,
      free().find(({ cells }) => areValues(cells)),
    );
  }
  // A checklist may have a mark for each finish.
  take('quantity', findMarks(all, 'regular'));
  if (headedAs(all, 'foil own').length) take('quantity', findMarks(all, OWNED));
  if (!findCounts(all, columns).length && !findSharedCounts(all, rows).length)
    take('quantity', findCopies(free()));
  return columns;
}

/** A column under such a heading that marks some of the cards. */
function findMarks(all: readonly Column[], heading: string): Column | undefined {
  return headedAs(all, heading).find(({ cells }) => cells.length > 0 && cells.every(isMark));
}

function readCounts(
  { all, isLabelled, rows, header }: Table,
  columns: CsvColumns,
  facts: number[],
) {
  const shared = columns.quantity < 0 ? findSharedCounts(all, rows) : [];
  const counts = shared.length ? shared : findCounts(all, columns);
  const isOwned = headedAs(all, OWNED).some(({ index }) => index === columns.quantity);
  const isCounted = !isLabelled || counts.length > 0;
  const isLeft = ({ index }: Column) => !facts.includes(index) && !counts.includes(index);
  const left = isLabelled ? freeOf(all, columns).filter(isLeft) : [];
  const detailed = freeOf(all, columns).filter(({ cells }) =>
    most((cell) => readCopyDetails(cell).isWhole)(cells),
  );
  const noted = findNotes(left);
  const unnamed = shared.slice(1).filter((index) => !saysDetail(all[index], header[index]));
  // Where single copies are counted, a card without a count is one that a checklist lacks.
  const countsSingles = all[columns.quantity]?.cells.some(saysYes);
  return {
    counts,
    uncounted: isOwned || counts.length > 1 || countsSingles ? (0 as const) : (1 as const),
    unread: [
      ...findUnreadColumns(
        left.filter((column) => !noted.includes(column)),
        rows,
        isCounted,
      ),
      ...unnamed.map((index) => ({ index, usual: [] })),
    ],
    detailed: detailed.map(({ index }) => index),
    noted: noted.map(({ index }) => index),
    owned: isOwned ? undefined : findMarks(all, OWNED)?.index,
    // Beside a count it may say how many more one needs.
    wanted: isCounted ? undefined : findMarks(all, 'want card?')?.index,
  };
}

/** Whether the heading of a count says which copies it counts. */
function saysDetail(column: Column | undefined, heading: string | undefined): boolean {
  return !!(
    column?.section?.zone ??
    readFinish(heading) ??
    readCondition(heading) ??
    readLanguage(heading)
  );
}

/** Whether the columns say which cards these are, and without headings also how many or of which set. */
export function namesCards({ columns, isLabelled }: CsvLayout): boolean {
  const has = (fields: readonly CsvField[]) => fields.some((field) => columns[field] >= 0);
  return has(IDENTIFYING_FIELDS) && (isLabelled || has(['quantity', 'set_code', 'set_name']));
}
