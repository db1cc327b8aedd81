import { Arrays, Strings } from '#util';

export type CsvRow = string[];

export interface CsvReaderOptions {
  /** The cell delimiter: one character, or "auto". */
  delimiter: string;
  /** Every row is data. */
  noheader: true;
  /** Rows are lists of cells. */
  output: 'csv';
}

export interface CsvReader {
  fromString(text: string): PromiseLike<CsvRow[]>;
}

export type CsvReaderFactory = (options: CsvReaderOptions) => CsvReader;

const SAMPLE_LINES = 50;
const DELIMITERS = [',', '|', '\t', ';', ':'];

/** A reader that fetches the CSV library when it is first used. */
export const createCsvReader: CsvReaderFactory = (options) => ({
  async fromString(text) {
    const { default: papa } = await import('papaparse');
    const delimiter = options.delimiter === 'auto' ? chooseDelimiter(text) : options.delimiter;
    const rows = papa.parse<CsvRow>(withoutBlanksBeforeQuotes(text, delimiter), {
      delimiter,
      newline: '\n',
    }).data;
    // A blank line is no row.
    return rows
      .map((row) => row.map((cell) => cell.trim()))
      .filter((row) => row.length > 1 || row[0]);
  },
});

/** The one that splits the most lines into as many parts as each other, and into the most parts. */
function chooseDelimiter(text: string): string {
  const lines = text.replace(/"[^"]*"/g, '').split('\n', SAMPLE_LINES);
  const scores = DELIMITERS.map((delimiter) => {
    const lengths = lines.map((line) => line.split(delimiter).length);
    const alike = Arrays.toDictionaryTable(
      lengths.filter((length) => length > 1),
      String,
    );
    return Math.max(0, ...Object.values(alike).map((some) => Arrays.sum(some)));
  });
  return DELIMITERS[scores.indexOf(Math.max(...scores))] ?? ',';
}

/** The library takes a cell for quoted only if the quote is its very first character. */
function withoutBlanksBeforeQuotes(text: string, delimiter: string): string {
  const quotedOrBlanks = `("[^"]*")|(?<=^|${Strings.escapeRegExp(delimiter)})(?<! ) +(?=")`;
  return text.replace(new RegExp(quotedOrBlanks, 'gm'), '$1');
}
