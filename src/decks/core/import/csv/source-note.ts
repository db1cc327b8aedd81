/*
 * Recognises the application behind a table by its headings and puts a note row in front, which
 * readCsvLine later finds by its marker and shows as a warning. The header then stands second, so
 * code after this can't take the first row for it.
 */
import type { Nil } from '#util';
import { comparable } from '../import-texts';
import { IMPORT_NOTE_MARKER, IMPORT_SOURCE_NAMES } from '../import-vocabulary';
import type { CsvRow } from './csv-reader';

/** The headings by which the files of other applications are known. */
const SIGNATURES: readonly (readonly [source: string, labels: string])[] = [
  [IMPORT_SOURCE_NAMES.HELVAULT, 'extras,language,name,quantity,scryfall_id'],
  [IMPORT_SOURCE_NAMES.HELVAULT, 'collector_number,extras,name,oracle_id,quantity'],
  [IMPORT_SOURCE_NAMES.DECKED_BUILDER, 'total qty,reg qty,foil qty,card'],
  [IMPORT_SOURCE_NAMES.DRAGON_SHIELD, 'folder name,trade quantity,card name,card number,printing'],
  [IMPORT_SOURCE_NAMES.DRAGON_SHIELD, 'cardnumber,expansion code,expansion name,purchaseprice'],
  [IMPORT_SOURCE_NAMES.ECHO_MTG, 'reg qty,foil qty,name,set,set code'],
  [IMPORT_SOURCE_NAMES.TCGPLAYER, 'quantity,name,simple name,set,card number,set code'],
];

/** The rows, after a note where they are from an application that we know. */
export function withSourceNote(rows: CsvRow[]): CsvRow[] {
  const [header = []] = rows;
  const labels = new Set(header.map(comparable));
  // Each label must be there, in whatever order and beside whatever others. The first signature
  // that fits wins. Labels are compared whole, so they need the form that `comparable` gives.
  const known = SIGNATURES.find(([, signature]) =>
    signature.split(',').every((label) => labels.has(label)),
  );
  return known ? [[getConversionNote(known[0])], ...rows] : rows;
}

export function getConversionNote(source: string): string {
  // The marker must stay in this text, or isNoteRow won't know the row.
  return `${IMPORT_NOTE_MARKER}: Detected "${source}" export file. Attempting to automatically convert & import.`;
}

export function isNoteRow(row: readonly string[] | Nil): boolean {
  return !!row?.[0]?.includes(IMPORT_NOTE_MARKER);
}
