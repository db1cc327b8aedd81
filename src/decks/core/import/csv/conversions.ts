/*
 * Turns the rows of exports from known applications into rows whose labels and cells suit the
 * import. A conversion looks for the header row that fits its signature, and hands the rows back
 * as they came if there is none. Some conversions rename labels and keep the layout, while others
 * build new rows under a header of their own. Renaming writes into the rows that were passed in,
 * so the caller's array changes too.
 */
import { Numbers } from '#util';
import { comparable } from '../import-texts';
import { IMPORT_NOTE_MARKER, IMPORT_SOURCE_NAMES } from '../import-vocabulary';
import type { CsvRow } from './csv-reader';
import { detectHeaderRow, type HeaderMatch, sanitizeCollectorNumber } from './csv-rows';

type Conversion = (rows: CsvRow[]) => CsvRow[];
type Cell = string | undefined;

export function getConversionNote(source: string): string {
  return `${IMPORT_NOTE_MARKER}: Detected "${source}" export file. Attempting to automatically convert & import.`;
}

/** Rewrites the files that have this signature, with a note in front. Leaves all others alone. */
function conversion(
  source: string,
  signature: readonly (string | null)[],
  rewrite: (rows: CsvRow[], header: HeaderMatch) => CsvRow[],
  minCells?: number,
): Conversion {
  // The header is looked up anew for the rows at hand, because an earlier conversion may have put
  // a note above it.
  return (rows) => {
    const header = detectHeaderRow(rows, signature, minCells);
    return header ? [[getConversionNote(source)], ...rewrite(rows, header)] : rows;
  };
}

/** One row for the regular copies and one for the foil ones, where there are any. */
function rowsByFinish(
  counts: { nonfoil: Cell; foil: Cell },
  toRow: (count: string, finish: string) => Cell[],
): CsvRow[] {
  // Counts of 2 and 1 give a nonfoil row of 2, then a foil row of 1. A count of zero gives no row,
  // and neither does a label such as "Reg Qty", which is how the old header drops out. Missing
  // cells become empty strings.
  return Object.entries(counts).flatMap(([finish, cell]) => {
    const count = Numbers.ensureInteger(cell);
    return count ? [toRow(String(count), finish).map((value) => value ?? '')] : [];
  });
}

/**
 * Both layouts are tried in turn. Once the first has renamed "extras", the second no longer finds
 * that label, so a file that fits both gets one note.
 */
const HELVAULT_LAYOUTS = [
  ['extras', 'language', 'name', 'quantity', 'scryfall_id'],
  ['collector_number', null, 'extras', null, 'name', 'oracle_id', 'quantity'],
].map((signature) =>
  conversion(
    IMPORT_SOURCE_NAMES.HELVAULT,
    signature,
    (rows, header) => {
      // By its label: a file of the second layout may have all the columns of the first too.
      header.set('extras', 'finish');
      return rows;
    },
    signature.length,
  ),
);

export const convertHelvault: Conversion = (rows) => applyAll(HELVAULT_LAYOUTS, rows);

export const convertDeckedBuilder = conversion(
  IMPORT_SOURCE_NAMES.DECKED_BUILDER,
  ['Total Qty', 'Reg Qty', 'Foil Qty', 'Card'],
  (rows, header) => [
    ['QUANTITY', 'NAME', 'SETNAME', 'FINISH', 'MULTIVERSE ID', 'NOTES'],
    ...rows.flatMap((row) => {
      // These columns are read by position, and the total is skipped because the two counts
      // already make it up.
      const [, nonfoil, foil, name, set] = row;
      if (!name || !set) return [];
      // The notes are taken from the last column of the header, wherever that is, but the
      // multiverse ID from a fixed place.
      const [multiverseId, notes] = [row[9], row[header.line.length - 1]];
      return rowsByFinish({ nonfoil, foil }, (count, finish) => [
        count,
        name,
        set,
        finish,
        multiverseId,
        notes,
      ]);
    }),
  ],
);

export const convertDragonShieldBinder = conversion(
  IMPORT_SOURCE_NAMES.DRAGON_SHIELD,
  [
    'Folder Name',
    'Quantity',
    'Trade Quantity',
    'Card Name',
    'Set Code',
    'Set Name',
    'Card Number',
    'Condition',
    'Printing',
  ],
  (rows, header) => {
    header.set('Printing', 'Finish');
    header.set('Price Bought', 'Purchase Price');
    header.set('Date Bought', 'Purchase Date');
    // The columns are still found under their old labels after the renaming, so "Card Number" and
    // "Price Bought" are right here. A number such as "#65" becomes "65".
    const numbered = mapColumn(rows, header, 'Card Number', sanitizeCollectorNumber);
    // "0.00" stands for a price that was not entered.
    return mapColumn(numbered, header, 'Price Bought', (cell) => cell.replace(/^[0.,]+$/, ''));
  },
);

export const convertDragonShieldList = conversion(
  IMPORT_SOURCE_NAMES.DRAGON_SHIELD,
  [
    'Quantity',
    'Name',
    'CardNumber',
    'Expansion Code',
    'Expansion Name',
    'PurchasePrice',
    'Foil',
    'Condition',
  ],
  (rows, header) => {
    header.set('CardNumber', 'Collector Number');
    header.set('Expansion Code', 'Set Code');
    header.set('Expansion Name', 'Set Name');
    header.set('PurchasePrice', 'Purchase Price');
    return rows;
  },
);

export const convertEchoMTG = conversion(
  IMPORT_SOURCE_NAMES.ECHO_MTG,
  ['Reg Qty', 'Foil Qty', 'Name', 'Set', 'Set Code'],
  (rows, header) => [
    [
      'QUANTITY',
      'NAME',
      'SETCODE',
      'SETNAME',
      'FINISH',
      'ACQUIRED DATE',
      'ACQUIRED PRICE',
      'LANGUAGE',
    ],
    ...rows.flatMap((row) => {
      // Read by label, so the order of the columns doesn't matter. An absent column, such as "Date
      // Acquired", ends up as an empty cell.
      const cell = (label: string) => header.get(row, label);
      if (!cell('Name') || !cell('Set')) return [];
      return rowsByFinish({ nonfoil: cell('Reg Qty'), foil: cell('Foil Qty') }, (count, finish) => [
        count,
        ...['Name', 'Set Code', 'Set'].map(cell),
        finish,
        ...['Date Acquired', 'Acquired', 'Language'].map(cell),
      ]);
    }),
  ],
);

export const convertTCGplayer = conversion(
  IMPORT_SOURCE_NAMES.TCGPLAYER,
  ['quantity', 'name', 'simple name', 'set', 'card number', 'set code'],
  (rows, header) => {
    // The simple name is the one to import: "Opt (A)" moves to a label of its own, and "Opt"
    // becomes the name.
    header.set('name', 'tcgplayer name');
    header.set('simple name', 'name');
    header.set('printing', 'finish');
    return mapColumn(rows, header, 'printing', (cell) =>
      comparable(cell) === 'normal' ? 'nonfoil' : cell,
    );
  },
);

/** Labels the columns of an MTGO export whose values alone would be taken for something else. */
export const convertMTGO: Conversion = (rows) => {
  // Adds no note, unlike the conversions above: the same array comes back, with at most three
  // labels changed.
  const header = detectHeaderRow(rows, ['Card Name', 'Quantity', 'ID #', 'Premium', 'Sideboarded']);
  header?.set('ID #', 'MTGO ID');
  header?.set('Premium', 'Foil');
  header?.set('Sideboarded', 'Sideboard');
  return rows;
};

/** Rewrites the file of any application that we know into columns that we read. */
export function convertKnownFiles(rows: CsvRow[]): CsvRow[] {
  const conversions = [
    convertHelvault,
    convertDeckedBuilder,
    convertDragonShieldBinder,
    convertDragonShieldList,
    convertEchoMTG,
    convertTCGplayer,
    convertMTGO,
  ];
  // A file that none of them recognises comes out as the same array.
  return applyAll(conversions, rows);
}

function applyAll(conversions: Conversion[], rows: CsvRow[]): CsvRow[] {
  // Each conversion gets the result of the one before, so the order of the list matters: a later
  // one sees labels that are already renamed.
  return conversions.reduce((converted, convert) => convert(converted), rows);
}

function mapColumn(
  rows: CsvRow[],
  { columns }: HeaderMatch,
  label: string,
  change: (cell: string) => string,
): CsvRow[] {
  // The change is applied to the header row and the note as well, so it must leave such texts
  // alone. Without the column no cell is changed.
  const column = columns.get(comparable(label));
  return rows.map((row) => row.map((cell, index) => (index === column ? change(cell) : cell)));
}
