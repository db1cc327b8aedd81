import type { Card, CardDetails, CardListCard, Finish } from '#cards/core/pure';

export type ImportType = 'unknown' | 'dek' | 'text' | 'csv';
export type ImportZone = 'main' | 'sb' | 'maybe';
export type ImportDetails = CardDetails & { finish: Finish };

/** What a line asks for. */
export interface ImportLineParsed {
  quantity: number;
  name: string;
  set_code?: string;
  set_name?: string;
  collector_number?: string;
  id?: string;
  mtgo_id?: number | string;
  arena_id?: string;
  multiverse_ids?: number[];
  details: ImportDetails;
  /** The deck zone; null in a table without a zone column. */
  zone: ImportZone | null;
}

export interface ImportLine {
  /** The rows of a table count from 1, all other lines from 0. */
  number: number;
  /** The cells of a row, or the line as it was written. */
  text: string[];
  parsed?: ImportLineParsed | null;
  card?: Card & { quantity: number };
  zone?: ImportZone;
  /** Set where the list names the card as such. The line's zone is where its copy counts. */
  role?: 'commander' | 'companion';
  /** The card is one that its owner looks for. */
  isWish?: boolean;
  /** No card bears the line's name. This one's name only contains it. */
  isGuess?: boolean;
  /** The catalogue lacks the printing or the finish that the line asks for, so it got another. */
  isSubstitute?: boolean;
  /** The finish that the line asks for, where its printing lacks it. */
  lacksFinish?: Finish;
  /** The line says more of its copies than was read. */
  isUnsure?: boolean;
  warning?: string;
  err?: Error;
  /** The row is no mistake, but there is nothing to add for it. */
  ignore?: boolean;
  /** The row has details besides its finish. */
  detailed?: boolean;
}

export type ParsedLine = ImportLine & { parsed: ImportLineParsed };

/** The CSV fields, in the order in which their columns are guessed. */
export const CSV_FIELDS = [
  'quantity',
  'name',
  'set_code',
  'collector_number',
  'finish',
  'foil',
  'etched',
  'set_name',
  'id',
  'mtgo_id',
  'arena_id',
  'zone',
  'multiverse_ids',
  'tcgplayer_ids',
  'added',
  'priceAcquired',
  'language',
  'alteration',
  'condition',
  'notes',
  'priceSale',
  'signing',
  'tags',
  'currency',
] as const;

export type CsvField = (typeof CSV_FIELDS)[number];

/** The index of each field's column; negative where the file has none. */
export type CsvColumns = Record<CsvField, number>;

export interface ImportResult {
  /** "unknown" also for a text or table in which no card was found. */
  type: ImportType;
  config: { csv?: CsvColumns };
  lines: ImportLine[];
  cards: CardListCard[];
  /** The names on the card lines of a text that found no card. */
  failures: string[];
  /** Those that found only a card whose name contains them. */
  warnings: string[];
}

export function isParsedLine(line: ImportLine): line is ParsedLine {
  return !!line.parsed;
}

export function createImportResult(fields?: Partial<ImportResult>): ImportResult {
  return {
    type: 'unknown',
    config: {},
    lines: [],
    cards: [],
    failures: [],
    warnings: [],
    ...fields,
  };
}
