import type { CurrencyConfig } from '#cards/core/pure';
import type { CardLookup } from '../card-lookup';
import { addWarning } from '../card-matches';
import { type ImportOptions, searchOptionsOf } from '../import-options';
import {
  createImportResult,
  type CsvColumns,
  type ImportResult,
  isParsedLine,
  type ParsedLine,
} from '../import-result';
import { comparable } from '../import-texts';
import { convertKnownFiles } from './conversions';
import { createCsvReader, type CsvReaderFactory, type CsvRow } from './csv-reader';
import { csvFromString, isValidCSV } from './csv-rows';
import { fetchRowCards } from './fetch-row-cards';
import { findColumns, namesCards } from './find-columns';
import { readCsvLine } from './read-csv-line';
import { RowMatcher } from './row-matcher';

/** Reads a table of cards. The exchange rates are asked for only if it has prices. */
export async function parseCSV(
  text: string,
  lookup: CardLookup,
  getRates: () => Promise<Pick<CurrencyConfig, 'rates'>>,
  options: ImportOptions = {},
): Promise<ImportResult> {
  const written = await readRows(text, options.createConverter ?? createCsvReader);
  if (!isValidCSV(written)) return createImportResult();
  const rows = convertKnownFiles(written).map((row) => (row.some(Boolean) ? row : []));
  const layout = await findColumns(rows, lookup);
  const { columns, header, isLabelled } = layout;
  if (!namesCards(columns)) return createImportResult();

  const hasPrices = columns.priceAcquired >= 0 || columns.priceSale >= 0;
  const currency = {
    defaultCurrencyCode: options.defaultCurrencyCode,
    defaultCurrencyConfig:
      options.defaultCurrencyConfig ?? (hasPrices ? await getRates() : undefined),
  };
  const lines = rows.map((row, index) => readCsvLine(row, index + 1, layout, currency));
  // There are cards whose names contain "Card" or "Name".
  const cardLines = lines.filter(isParsedLine).filter(({ text }) => !isLabelled || text !== header);

  const asked = cardLines.map(({ parsed }) => parsed);
  const found = await fetchRowCards(asked, lookup, searchOptionsOf(options));
  const matcher = new RowMatcher(found, columns);
  for (const line of cardLines) {
    matcher.match(line);
    const condition = line.text[columns.condition];
    if (line.card && condition && !line.parsed.details.condition) {
      addWarning(line, `Ignored unknown condition: '${condition}'`);
    }
  }
  readCommandZone(cardLines, columns);

  const cards = cardLines.flatMap(({ card, parsed }) =>
    card ? { ...card, zone: parsed.zone ?? 'main' } : [],
  );
  const type = cards.length ? 'csv' : 'unknown';
  return createImportResult({ type, config: { csv: columns }, lines, cards });
}

async function readRows(text: string, createConverter: CsvReaderFactory): Promise<CsvRow[]> {
  const filled = text
    .trim()
    .split(/\n\r?/)
    .filter((line) => line.trim());
  try {
    return await csvFromString(createConverter, filled.join('\n'));
  } catch (error) {
    console.error('Failed to parse CSV file.', error);
    return [];
  }
}

/** A deck lists a commander or companion twice: in its command zone, and where its copy counts. */
function readCommandZone(lines: ParsedLine[], columns: CsvColumns): void {
  const inCommandZone = (line: ParsedLine) => comparable(line.text[columns.zone]) === 'command';
  const counted = lines.filter((line) => !inCommandZone(line));
  for (const line of lines.filter(inCommandZone)) {
    const { card } = line;
    if (!card) continue;
    const repeated = counted.find((other) => other.card?.oracle_id === card.oracle_id);
    const leader = repeated ?? line;
    leader.role = leader.parsed.zone === 'sb' ? 'companion' : 'commander';
    if (!repeated) continue;
    delete line.card;
    line.ignore = true;
    line.warning = 'Ignored command zone line. The card is also in the main deck or sideboard.';
  }
}
