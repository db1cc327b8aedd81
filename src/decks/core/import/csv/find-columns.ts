import { QueryParser, type SearchOptions } from '#cards/core/pure';
import { Numbers, Uuids } from '#util';
import { type CardLookup, joinCodes } from '../card-lookup';
import { CSV_FIELDS, type CsvColumns, type CsvField } from '../import-result';
import { comparable, readCondition, readFinish, readLanguage } from '../import-texts';
import { readSection, type Section } from '../sections';
import { IMPORT_COLUMN_MATCH_RATIO } from '../import-vocabulary';
import type { CsvRow } from './csv-reader';
import { countFilledCells, sanitizeCollectorNumber } from './csv-rows';
import { findCounts, findDoubtfulCounts, labelsName, readHeadings } from './headings';

const SAMPLE_ROWS = 15;
/** Titles may stand above a table's header. */
const HEADER_ROWS = 10;
const FINISH_FIELDS: readonly CsvField[] = ['finish', 'foil', 'etched'];
const IDENTIFYING_FIELDS: readonly CsvField[] = [
  ...(['name', 'id', 'mtgo_id', 'arena_id', 'multiverse_ids'] as const),
];
/** Under a heading that we don't know, anything else could be a column of its own kind. */
const GUESSED_UNDER_HEADINGS: readonly CsvField[] = ['name', 'set_code', 'id'];

const like = (pattern: RegExp) => (cell: string) => pattern.test(cell);
const flagOr = (words: string) => like(new RegExp(`^(?:true|false|yes|no|y|n|0|1|${words})$`, 'i'));

/** What the values of a field look like, for the fields that can be told by them. */
const SAMPLERS: Partial<Record<CsvField, (cell: string) => boolean>> = {
  quantity: like(/^\d+$/),
  name: like(/^[a-z'" ]{4,}$/i),
  set_code: like(/^(?=.{3}$)[a-z]+\d*$/i),
  set_name: like(/^[a-z\d' -]{6,}$/i),
  finish: (cell) => !!readFinish(cell),
  foil: flagOr('foil|nonfoil'),
  etched: flagOr('etched|nonfoil'),
  zone: flagOr('main|sb'),
  id: (cell) => Uuids.isUUID(cell),
  language: like(/^(?:en|jp|sp|ko|zh|de|ph)$/i),
};

/** Fields whose words say what they are under any heading, such as "Grade" or "状態". */
const TELLING_WORDS: Partial<Record<CsvField, (cells: string[]) => boolean>> = {
  condition: (cells) => cells.every(readCondition),
  language: (cells) => cells.every(readLanguage),
  finish: (cells) =>
    cells.every((cell) => readFinish(cell) ?? /^(non?[ -]?foil|normal|regular)$/i.test(cell)),
  // The main deck may have any name, or many.
  zone: (cells) => cells.some((cell) => readSection(cell)?.zone),
};

const { sanitizeValue } = new QueryParser();

export interface CsvLayout {
  columns: CsvColumns;
  /** The row by which the columns were told. */
  header: CsvRow;
  /** Whether the first row is a header. If not, it is a card like the others. */
  isLabelled: boolean;
  /** The sections that columns stand for, such as one headed "Sideboard" that says yes or no. */
  sections: (Section | undefined)[];
  /** The columns that count copies. */
  counts: number[];
  /** One that may do so, for all that its heading says; negative where there is none. */
  doubtfulCounts: number;
}

/** Tells the columns by their headings; without any, by asking the catalogue and by their values. */
export async function findColumns(rows: CsvRow[], lookup: CardLookup): Promise<CsvLayout> {
  const labelled = rows.slice(0, HEADER_ROWS).findIndex(labelsName);
  const headerIndex = Math.max(labelled, 0) || rows.findIndex((row) => countFilledCells(row) >= 2);
  const header = rows[headerIndex] ?? [];
  const below = rows.slice(headerIndex + 1);
  const columns = readHeadings(header, below);
  const isLabelled = [...IDENTIFYING_FIELDS, 'quantity' as const].some(
    (field) => columns[field] >= 0,
  );

  // Beyond these a row is no header but an accident, and not worth a request for each cell.
  const unlabelled = isLabelled ? [] : [...header.keys()].slice(0, CSV_FIELDS.length);
  for (const index of unlabelled) {
    const field = await recognise(header, index, columns, lookup);
    if (field) columns[field] = index;
  }

  const fields = isLabelled ? GUESSED_UNDER_HEADINGS : CSV_FIELDS;
  guessByValues(fields, columns, header, below.slice(0, SAMPLE_ROWS));
  if (isLabelled) findTellingWords(columns, header, below);
  const sections = isLabelled ? header.map(readSection) : [];
  const counts = findCounts(header, below, columns);
  const isCounted = !isLabelled || counts.length > 0;
  const doubtfulCounts = isCounted ? -1 : findDoubtfulCounts(header, below, columns);
  return { columns, header, isLabelled, sections, counts, doubtfulCounts };
}

/** Whether the columns say which cards these are, and a table without headings also how many. */
export function namesCards({ columns, isLabelled }: CsvLayout): boolean {
  const isNamed = IDENTIFYING_FIELDS.some((field) => columns[field] >= 0);
  return isNamed && (isLabelled || columns.quantity >= 0);
}

/** The free field that a cell is a value of. */
async function recognise(
  row: CsvRow,
  index: number,
  columns: CsvColumns,
  lookup: CardLookup,
): Promise<CsvField | undefined> {
  const cell = row[index] ?? '';
  const label = comparable(sanitizeValue(cell));
  const isFree = (field: CsvField) => columns[field] < 0;
  const exists = async (key: string, text: string, conditions?: SearchOptions) =>
    (await lookup.findTexts(key, [text], { ...conditions, limit: 1 })).length > 0;

  if (isFree('quantity') && index === 0 && /^\D?\s*\d/.test(label) && !Uuids.isUUID(cell)) {
    return 'quantity';
  }
  if (Uuids.isUUID(cell)) return isFree('id') ? 'id' : undefined;
  if (isFree('name') && (await exists('^name', cell))) return 'name';

  const name = row[columns.name];
  const collector_number = joinCodes([sanitizeCollectorNumber(cell)]);
  const isNumber = /\d/.test(collector_number) && Numbers.ensureInteger(collector_number, 1) !== 0;
  if (isFree('collector_number') && name && isNumber) {
    if (await exists('name', name, { collector_number })) return 'collector_number';
  }
  if (isFree('set_code') && /^.{3,5}$/.test(label) && (await exists('set_code', label))) {
    return 'set_code';
  }
  if (isFree('set_name') && label.length >= 4 && (await exists('set_name', cell))) {
    return 'set_name';
  }
  return undefined;
}

function findTellingWords(columns: CsvColumns, header: CsvRow, rows: readonly CsvRow[]): void {
  const hasFinish = FINISH_FIELDS.some((field) => columns[field] >= 0);
  for (const field of CSV_FIELDS) {
    const accepts = TELLING_WORDS[field];
    if (!accepts || columns[field] >= 0 || (hasFinish && field === 'finish')) continue;
    const taken = Object.values(columns);
    columns[field] = header.findIndex((_, index) => {
      const cells = rows.flatMap((row) => row[index] || []);
      return !taken.includes(index) && cells.length > 0 && accepts(cells);
    });
  }
}

function guessByValues(
  fields: readonly CsvField[],
  columns: CsvColumns,
  header: CsvRow,
  sample: CsvRow[],
): void {
  const hasFinish = FINISH_FIELDS.some((field) => columns[field] >= 0);
  const indexes = [...header.keys()].slice(0, CSV_FIELDS.length);
  for (const field of fields) {
    const accepts = SAMPLERS[field];
    if (!accepts || columns[field] >= 0 || (hasFinish && FINISH_FIELDS.includes(field))) continue;
    const taken = Object.values(columns);
    const fits = (index: number) =>
      sample.filter((row) => accepts(row[index] ?? '')).length / sample.length >
      IMPORT_COLUMN_MATCH_RATIO;
    columns[field] = indexes.find((index) => !taken.includes(index) && fits(index)) ?? -1;
  }
}
