/*
 * Turns the text of a table into an import result with one line per row or per count of copies.
 * Rows are repaired first (names rejoined, tables stacked), then the columns are found, the rows
 * become lines, and one lookup fetches the cards for all lines before a matcher picks a printing
 * for each. Later steps change the line objects in place, and the card list is gathered from them
 * at the end. The header row is known by identity, not by content, so the steps after the columns
 * are found must hand on that very array.
 */
import { type CurrencyConfig, DEFAULT_CURRENCY } from '#cards/core/pure';
import { isOwnHeader } from '../../export/card-list-formats';
import type { CardLookup } from '../card-lookup';
import { addWarning } from '../card-matches';
import { type ImportOptions, searchOptionsOf } from '../import-options';
import {
  createImportResult,
  type CsvColumns,
  type ImportLine,
  type ImportResult,
  isParsedLine,
  type ParsedLine,
} from '../import-result';
import { readLanguage, saysFinish, saysNo, saysYes } from '../import-texts';
import { markSideboard, placeLeaders } from '../leaders';
import { letterKey } from '../name-index';
import { readSection, type Section } from '../sections';
import { createCsvReader, type CsvReaderFactory, type CsvRow } from './csv-reader';
import { csvFromString, isValidCSV, sanitizeName } from './csv-rows';
import { fetchRowCards } from './fetch-row-cards';
import { findColumns, namesCards } from './find-columns';
import { readHeadedCurrency, withPlainDates } from './get-details-from-row';
import { joinNames } from './join-names';
import { withPlainMarks } from './plain-marks';
import { readCsvLine, splitCounts } from './read-csv-line';
import { RowMatcher } from './row-matcher';
import { withSourceNote } from './source-note';
import { stackTables } from './stack-tables';
import { warnOfUnreadCells } from './unread-columns';

/** Reads a table of cards. The exchange rates are asked for only if it has prices. */
export async function parseCSV(
  text: string,
  lookup: CardLookup,
  getRates: () => Promise<Pick<CurrencyConfig, 'rates'>>,
  options: ImportOptions = {},
): Promise<ImportResult> {
  const split = await readRows(text, options.createConverter ?? createCsvReader);
  // Joining names queries the card lookup, so a table that is already invalid skips it.
  const written = isValidCSV(split) ? await joinNames(split, lookup) : [];
  if (!isValidCSV(written)) return createImportResult();
  // A row such as ",,," becomes an empty row instead of being dropped. It still gets a line and a
  // number, and is reported there as empty.
  const rows = withSourceNote(stackTables(written)).map((row) =>
    /[\p{L}\d]/u.test(row.join('')) ? row : [],
  );
  const layout = await findColumns(rows, lookup);
  const { columns, header, isLabelled } = layout;
  if (!namesCards(layout)) return createImportResult();

  const prices = [columns.priceAcquired, columns.priceSale].filter((index) => index >= 0);
  const hasPrices = prices.length > 0;
  // One '$' in any price cell is enough to rule out an older file. Without it, prices under our
  // own header are taken to be in the default currency.
  const isOlderFile =
    isOwnHeader(header) && !rows.some((row) => prices.some((index) => row[index]?.includes('$')));
  const currency = {
    defaultCurrencyCode: isOlderFile
      ? DEFAULT_CURRENCY.code
      : readHeadedCurrency(prices.map((index) => header[index]).join(' '), options),
    defaultCurrencyConfig:
      options.defaultCurrencyConfig ?? (hasPrices ? await getRates() : undefined),
  };
  // Marks and dates are made plain while the columns are whole, before rows are split. The header
  // bypasses splitCounts, which would copy it where there are several count columns, and the
  // search by identity below would then miss it. Numbers are given after the split, so they count
  // lines, not rows of the text.
  const lines = withPlainMarks(withPlainDates(rows, columns.added), header, columns)
    .flatMap((row) => (row === header ? [row] : splitCounts(row, layout)))
    .map((row, index) => readCsvLine(row, index + 1, layout, currency));
  // There are cards whose names contain "Card" or "Name".
  const labelsAt = isLabelled ? lines.findIndex(({ text }) => text === header) : -1;
  // Ignores the header and whatever stands above it. With labelsAt at -1 the slice is empty, and
  // no line is ignored.
  for (const line of lines.slice(0, labelsAt + 1)) line.ignore = true;
  // Must run before the parsed lines are filtered, as it sets `parsed` to null on heading rows,
  // which would otherwise be looked up as cards.
  readHeadingRows(lines.slice(labelsAt + 1));
  const cardLines = lines.slice(labelsAt + 1).filter(isParsedLine);

  const asked = cardLines.map(({ parsed }) => parsed);
  const found = await fetchRowCards(asked, lookup, searchOptionsOf(options));
  const matcher = new RowMatcher(found, columns);
  for (const line of cardLines) {
    matcher.match(line);
    if (!line.card) continue;
    warnOfUnread(line, columns);
    const { name } = line.card;
    const unread = layout.otherNames
      .map((index) => sanitizeName(line.text[index]))
      .find((other) => !letterKey(name).includes(letterKey(other)));
    // A second name that is contained in the matched one, such as one half of it, raises no doubt.
    if (unread) {
      line.isUnsure = true;
      addWarning(line, `Ignored the card beside it: '${unread}'`);
    }
    warnOfUnreadCells(line, layout.unread, header);
    const copies = line.text[columns.quantity] ?? '';
    // "4.0" loses its ".0" and passes. "1.5" has two numbers and "+1" starts with a plus, so both
    // are to be checked. Of "2+1", split earlier into "2" and "+1", only the second line is
    // marked.
    if (/\d\D+\d|^\+/.test(copies.replace(/\.0+$/, ''))) {
      line.isUnsure = true;
      addWarning(line, `Please check the copies: '${copies}'.`);
    }
  }
  // The lines returned here are duplicates of cards kept elsewhere. Deleting `card` keeps them out
  // of the list gathered below, so they aren't counted twice.
  for (const line of placeLeaders(cardLines.filter(({ card }) => card))) {
    delete line.card;
    delete line.role;
    line.ignore = true;
    line.warning = 'Ignored command zone line. The card is also in the main deck or sideboard.';
  }

  markSideboard(lines.slice(labelsAt + 1));

  const cards = cardLines.flatMap(({ card, parsed }) =>
    card ? { ...card, zone: parsed.zone ?? 'main' } : [],
  );
  const type = cards.length ? 'csv' : 'unknown';
  return createImportResult({ type, config: { csv: columns }, lines, cards });
}

/** Rows such as "Sideboard,,," give their section to those below. */
function readHeadingRows(lines: readonly ImportLine[]): void {
  // A heading holds until the next one. Clearing `err` matters for a row of a single cell, which
  // readCsvLine has refused for its lack of columns. What a row says of itself wins through `??=`,
  // and in a table with a zone column the zone is already filled, so that a heading can't change
  // it.
  let heading: Section | undefined;
  for (const line of lines) {
    const [text, ...others] = line.text.filter(Boolean);
    const section = others.length ? undefined : readSection(text);
    if (section) {
      heading = section;
      Object.assign(line, { parsed: null, err: undefined, ignore: true });
    } else if (line.parsed && heading) {
      line.parsed.zone ??= heading.zone ?? null;
      line.role ??= heading.role;
    }
  }
}

async function readRows(text: string, createConverter: CsvReaderFactory): Promise<CsvRow[]> {
  try {
    // The `await` is needed here: without it a rejected promise would pass by the catch.
    return await csvFromString(createConverter, text.trim());
  } catch (error) {
    console.error('Failed to parse CSV file.', error);
    return [];
  }
}

function warnOfUnread(line: ParsedLine, columns: CsvColumns): void {
  for (const [field, name] of [
    ['condition', 'condition'],
    ['added', 'date'],
  ] as const) {
    // A cell with text but no detail read from it is what counts as unknown. A missing column has
    // index -1, which gives undefined and no warning.
    const cell = line.text[columns[field]];
    if (cell && !line.parsed.details[field]) addWarning(line, `Ignored unknown ${name}: '${cell}'`);
  }
  const foil = line.text[columns.foil];
  const isRead = saysFinish(foil) || saysYes(foil) || saysNo(foil);
  if (foil && /\p{L}/u.test(foil) && !isRead) addWarning(line, `Ignored unknown finish: '${foil}'`);
  const language = line.text[columns.language];
  if (language && !readLanguage(language)) addWarning(line, `Unknown language: '${language}'.`);
}
