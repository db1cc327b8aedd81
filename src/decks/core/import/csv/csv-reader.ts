import { Strings } from '#util';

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
    return rows.map((row) => row.map((cell) => cell.trim()));
  },
});

function chooseDelimiter(text: string): string {
  const [firstLine = ''] = text.split('\n', 1);
  const partsBy = (delimiter: string) => firstLine.split(delimiter).length;
  return DELIMITERS.reduce((best, other) => (partsBy(other) > partsBy(best) ? other : best));
}

/** The library takes a cell for quoted only if the quote is its very first character. */
function withoutBlanksBeforeQuotes(text: string, delimiter: string): string {
  const quotedOrBlanks = `("[^"]*")|(?<=^|${Strings.escapeRegExp(delimiter)})(?<! ) +(?=")`;
  return text.replace(new RegExp(quotedOrBlanks, 'gm'), '$1');
}
