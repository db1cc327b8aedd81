import { QueryParser, type SearchOptions } from '#cards/core/pure';
import { Numbers, Uuids } from '#util';
import { type CardLookup, joinCodes } from '../card-lookup';
import { CSV_FIELDS, type CsvColumns, type CsvField } from '../import-result';
import { readFinish } from '../import-texts';
import {
  IMPORT_COLUMN_MATCH_RATIO,
  LABELS_DETAILS,
  LABELS_OPTIONAL,
  LABELS_REQUIRED,
  LABELS_ZONE,
} from '../import-vocabulary';
import type { CsvRow } from './csv-reader';
import { countFilledCells, sanitizeCollectorNumber } from './csv-rows';

const SAMPLE_ROWS = 15;
const FINISH_FIELDS: readonly CsvField[] = ['finish', 'foil', 'etched'];

const LABELS: Record<CsvField, readonly string[]> = {
  quantity: LABELS_REQUIRED.LABELS_QUANTITY,
  name: LABELS_REQUIRED.LABELS_NAME,
  set_code: LABELS_REQUIRED.LABELS_SET_CODE,
  set_name: LABELS_REQUIRED.LABELS_SET_NAME,
  collector_number: LABELS_OPTIONAL.LABELS_OPTIONAL_COLLECTOR_NO,
  id: LABELS_OPTIONAL.LABELS_OPTIONAL_ID,
  mtgo_id: LABELS_OPTIONAL.LABELS_OPTIONAL_MTGO_ID,
  arena_id: LABELS_OPTIONAL.LABELS_OPTIONAL_ARENA_ID,
  multiverse_ids: LABELS_OPTIONAL.LABELS_OPTIONAL_MULTIVERSE_ID,
  tcgplayer_ids: LABELS_OPTIONAL.LABELS_OPTIONAL_TCGPLAYER_ID,
  zone: LABELS_ZONE,
  finish: LABELS_DETAILS.LABELS_DETAILS_FINISH,
  foil: LABELS_DETAILS.LABELS_DETAILS_FOIL,
  etched: LABELS_DETAILS.LABELS_DETAILS_ETCHED,
  added: LABELS_DETAILS.LABELS_DETAILS_ACQUIRED_DATE,
  priceAcquired: LABELS_DETAILS.LABELS_DETAILS_ACQUIRED_PRICE,
  priceSale: LABELS_DETAILS.LABELS_DETAILS_SALE_PRICE,
  language: LABELS_DETAILS.LABELS_DETAILS_LANGUAGE,
  alteration: LABELS_DETAILS.LABELS_DETAILS_ALTERATION,
  condition: LABELS_DETAILS.LABELS_DETAILS_CONDITION,
  notes: LABELS_DETAILS.LABELS_DETAILS_NOTES,
  signing: LABELS_DETAILS.LABELS_DETAILS_SIGNING,
  tags: LABELS_DETAILS.LABELS_DETAILS_TAGS,
};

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

const { sanitizeValue } = new QueryParser();

export interface CsvLayout {
  columns: CsvColumns;
  /** The row by which the columns were told. */
  header: CsvRow;
  /** Whether the first row is a header. If not, it is a card like the others. */
  isLabelled: boolean;
}

/** Tells the columns by their labels, the rest by asking the catalogue, the rest by their values. */
export async function findColumns(rows: CsvRow[], lookup: CardLookup): Promise<CsvLayout> {
  const columns = Object.fromEntries(CSV_FIELDS.map((field) => [field, -1])) as CsvColumns;
  const headerIndex = rows.findIndex((row) => countFilledCells(row) >= 2);
  const header = rows[headerIndex] ?? [];

  const unlabelled: number[] = [];
  for (const [index, cell] of header.entries()) {
    const field = CSV_FIELDS.find((name) => LABELS[name].includes(labelOf(cell)));
    if (!field) unlabelled.push(index);
    else if (columns[field] < 0) columns[field] = index;
  }
  const isLabelled = columns.quantity >= 0 || columns.name >= 0;

  // Beyond these a row is no header but an accident, and not worth a request for each cell.
  for (const index of unlabelled.slice(0, CSV_FIELDS.length)) {
    const field = await recognise(header, index, columns, isLabelled, lookup);
    if (field) columns[field] = index;
  }

  guessByValues(columns, header, rows.slice(headerIndex + 1, headerIndex + 1 + SAMPLE_ROWS));
  return { columns, header, isLabelled };
}

/** Whether the columns say how many of which card. */
export function namesCards(columns: CsvColumns): boolean {
  const identifying = ['name', 'id', 'mtgo_id', 'arena_id', 'multiverse_ids'] as const;
  return columns.quantity >= 0 && identifying.some((field) => columns[field] >= 0);
}

function labelOf(cell: string): string {
  return sanitizeValue(cell).toLowerCase().replace(/[-_]/, ' ');
}

/** The free field that a cell is a value of. */
async function recognise(
  row: CsvRow,
  index: number,
  columns: CsvColumns,
  isLabelled: boolean,
  lookup: CardLookup,
): Promise<CsvField | undefined> {
  const cell = row[index] ?? '';
  const label = labelOf(cell);
  const isFree = (field: CsvField) => columns[field] < 0;
  const exists = async (key: string, text: string, conditions?: SearchOptions) =>
    (await lookup.findTexts(key, [text], { ...conditions, limit: 1 })).length > 0;

  if (isFree('quantity') && index === 0 && /^\D?\s*\d/.test(label) && !Uuids.isUUID(cell)) {
    return 'quantity';
  }
  if (Uuids.isUUID(cell)) return isFree('id') ? 'id' : undefined;
  if (isFree('name') && (await exists('^name', cell))) return 'name';

  const name = isLabelled ? undefined : row[columns.name];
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

function guessByValues(columns: CsvColumns, header: CsvRow, sample: CsvRow[]): void {
  const hasFinish = FINISH_FIELDS.some((field) => columns[field] >= 0);
  const indexes = [...header.keys()].slice(0, CSV_FIELDS.length);
  for (const field of CSV_FIELDS) {
    const accepts = SAMPLERS[field];
    if (!accepts || columns[field] >= 0 || (hasFinish && FINISH_FIELDS.includes(field))) continue;
    const taken = Object.values(columns);
    const fits = (index: number) =>
      sample.filter((row) => accepts(row[index] ?? '')).length / sample.length >
      IMPORT_COLUMN_MATCH_RATIO;
    columns[field] = indexes.find((index) => !taken.includes(index) && fits(index)) ?? -1;
  }
}
