/*
 * Turns a row of cells into an import line, with the help of a layout that says which column holds
 * what. splitCounts comes first and leaves one count per row where it can, then readCsvLine reads
 * each resulting row and keeps any failure on its own line. A column that the table lacks has
 * index -1, so its cell reads as undefined, while a blank cell stays an empty string; the matching
 * of cards relies on that difference.
 */
import { Numbers } from '#util';
import type { ImportCurrencyOptions } from '../import-options';
import type { CsvField, ImportDetails, ImportLine } from '../import-result';
import {
  readCollectorNumber,
  readCondition,
  readFinish,
  readLanguage,
  saysYes,
} from '../import-texts';
import { readCopyDetails } from '../copy-details';
import { DecklistLineMatcher } from '../line-matchers';
import { readSection, type Section } from '../sections';
import type { CsvRow } from './csv-reader';
import { sanitizeName } from './csv-rows';
import type { CsvLayout } from './find-columns';
import { getDetailsFromRow } from './get-details-from-row';
import { isNoteRow } from './source-note';

/** "2+1", "1 NM, 1 HP" */
const SEVERAL = /^\d+(?: ?\+ ?\d+|(?: ?\p{L}+)(?:[,;/] ?\d+ ?\p{L}+)+)$/u;
const COUNTED = new DecklistLineMatcher();

/** Every row becomes a line, so that the user sees what became of each. */
export function readCsvLine(
  row: CsvRow,
  number: number,
  layout: CsvLayout,
  options: ImportCurrencyOptions,
): ImportLine {
  // `text` must be the row itself, not a copy, as parseCSV finds the header by comparing it.
  const line = { number, text: row };
  if (!row.length) return { ...line, ignore: true, warning: 'Ignored empty line.' };
  if (row.length === 1) {
    // Only the first line can be the note about the source. It becomes a warning instead of an
    // error about columns.
    if (number === 1 && isNoteRow(row)) return { number, text: [], warning: row[0] };
    return { ...line, err: new Error('Improper formatting: Not enough columns.') };
  }
  try {
    return { ...line, ...readCells(row, layout, options) };
  } catch (error) {
    return { ...line, err: error instanceof Error ? error : new Error(String(error)) };
  }
}

function readCells(
  row: CsvRow,
  layout: CsvLayout,
  options: ImportCurrencyOptions,
): Pick<ImportLine, 'parsed' | 'detailed' | 'role' | 'isWish'> {
  const { columns, counts, header, detailed, noted } = layout;
  const cell = (field: CsvField) => row[columns[field]];
  const beside = readCopyDetails(detailed.map((index) => row[index]).join(' ')).details;
  // Details from columns of their own are spread last and so win over those found in the mixed
  // columns.
  const details = {
    ...(beside.condition && { condition: readCondition(beside.condition) }),
    ...(beside.language && { language: readLanguage(beside.language) }),
    ...getDetailsFromRow(row, columns, options),
  };
  // "nonfoil" is the weakest answer, so a finish named in a mixed column may replace it.
  if (details.finish === 'nonfoil') details.finish = readFinish(beside.finish) ?? 'nonfoil';
  const notes = noted.flatMap((index) => (row[index] ? `${header[index]}: ${row[index]}` : []));
  if (notes.length) details.notes = [details.notes, ...notes].filter(Boolean).join('\n');
  const multiverseId = Numbers.ensureInteger(cell('multiverse_ids'), -1);
  // Compares with null because 0 is a count too: "0" is read as no copies, not as a missing count.
  const countedAt = counts.find((index) => readCount(row[index]) !== null) ?? -1;
  // "4 Lightning Bolt"
  const counted = columns.quantity < 0 ? COUNTED.parseLine(cell('name') ?? '') : undefined;
  const section = readRowSection(row, layout);
  // Without a count column the quantity comes from the name cell, then from `uncounted`. The
  // heading of the count column wins over other details: a 2 under "Foil" means two foils. A zone
  // of null leaves the choice to a heading row further up, whereas a zone column that names no
  // section means the main deck.
  return {
    ...(section?.role && { role: section.role }),
    ...((lacksCard(row, layout) || (!layout.uncounted && countedAt < 0)) && { isWish: true }),
    detailed: Object.keys(details).length > 1,
    parsed: {
      quantity: readCount(row[countedAt] ?? counted?.quantity) ?? layout.uncounted,
      name: sanitizeName(counted?.name ?? cell('name')),
      set_code: cell('set_code'),
      set_name: cell('set_name'),
      collector_number: readCollectorNumber(cell('collector_number')),
      id: cell('id'),
      mtgo_id: cell('mtgo_id'),
      arena_id: cell('arena_id'),
      multiverse_ids: multiverseId < 0 ? [] : [multiverseId],
      details: { ...details, ...readHeadedDetails(header[countedAt]) },
      zone: section?.zone ?? (columns.zone < 0 ? null : 'main'),
    },
  };
}

/** Whether a checklist says that one lacks the card. */
function lacksCard(row: CsvRow, { owned, wanted }: CsvLayout): boolean {
  // Under `owned` anything but a yes means that the card is lacking. Column 0 is valid, hence the
  // comparison with undefined.
  return saysYes(row[wanted ?? -1]) || (owned !== undefined && !saysYes(row[owned]));
}

/** "4", "4x", "x4" or a mark */
function readCount(cell: string | undefined): number | null {
  return saysYes(cell) ? 1 : Numbers.ensureInteger(cell?.replace(/^\D+/, ''), null);
}

/** A column names the section, or is headed "Sideboard" or "Commander" and says yes or how many. */
function readRowSection(row: CsvRow, { columns, sections }: CsvLayout): Section | undefined {
  // `sections` runs parallel to the columns, with gaps where a heading names no section. A count
  // of 0 doesn't mark the row.
  const marked = sections.filter((section, index) => section && readCount(row[index]));
  const cell = row[columns.zone];
  // "S" beside "M"
  const named = readSection(/^s$/i.test(cell ?? '') ? 'side' : cell);
  // A marked role such as commander beats the zone column, which in turn beats a marked zone.
  return (
    marked.find((section) => section?.role) ?? named ?? marked.find((section) => section?.zone)
  );
}

/** What a column that counts some of the copies says of them: "Foil", "NM" or "DE". */
function readHeadedDetails(heading: string | undefined): Partial<ImportDetails> {
  const finish = readFinish(heading);
  const condition = readCondition(heading);
  const language = readLanguage(heading);
  // Leaves out what wasn't found, since an undefined value would overwrite a detail of the row
  // when spread.
  return {
    ...(finish && { finish }),
    ...(condition && { condition }),
    ...(language && { language }),
  };
}

/** One row for each count of copies: in columns such as "Main" and "Side", or in one cell, "1 NM, 1 HP". */
export function splitCounts(row: CsvRow, { counts, columns }: CsvLayout): CsvRow[] {
  // With counts in columns 1 and 2, "Opt,3,1" becomes "Opt,3," and "Opt,,1". If no column has
  // copies, the row is kept once with its first count, so that it doesn't vanish.
  const filled = counts.filter((index) => readCount(row[index]));
  const rows =
    counts.length < 2
      ? [row]
      : (filled.length ? filled : counts.slice(0, 1)).map((counted) =>
          row.map((cell, index) => (index !== counted && counts.includes(index) ? '' : cell)),
        );
  return rows.flatMap((counted) => {
    const parts = SEVERAL.test(counted[columns.quantity] ?? '')
      ? (counted[columns.quantity]?.split(/(?=\+)|[,;/] ?/) ?? [])
      : [];
    // "1 NM, 0 HP" keeps only "1 NM". Where every part is zero, the row stays whole.
    const some = parts.filter((part) => !/^\+? ?0/.test(part));
    return some.length
      ? some.map((part) => counted.with(columns.quantity, part.trim()))
      : [counted];
  });
}
