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
/** They may also stand in a name or between two, so they must part every line alike. */
const LONG_DELIMITERS = [' - ', ' / '];
const MOST_BY_CHANCE = 2;
const WHOLE = String.raw`(?<![\d.,])\d{1,3}(?:\.\d{3})*`;
/** The comma of "0,45 EUR", "€ 1.250,00", "Opt - 4,50" or "100,000 Arrows", which is no delimiter. */
const COMMA_IN_NUMBER = new RegExp(
  [
    String.raw`,(?<=(?:${WHOLE}|\b0),)(?=\d\d ?(?:\p{Sc}|(?:eur|usd|gbp|chf|zł|kr)(?!\p{L})))`,
    String.raw`,(?<=(?:€|R\$) ?${WHOLE},)(?=\d\d(?!\d))`,
    String.raw`,(?<= [-–—] \d+,)(?=\d\d *(?:\n|$))`,
    String.raw`,(?<= \d+,)(?=000\b)`,
  ].join('|'),
  'giu',
);
/** Stands in for such a comma while the text is split. */
const PLACEHOLDER = '\ue000';

/** A reader that fetches the CSV library when it is first used. */
export const createCsvReader: CsvReaderFactory = (options) => ({
  async fromString(text) {
    const { default: papa } = await import('papaparse');
    const masked = text.replace(COMMA_IN_NUMBER, PLACEHOLDER);
    const delimiter = options.delimiter === 'auto' ? chooseDelimiter(masked) : options.delimiter;
    const rows = papa.parse<CsvRow>(withoutBlanksBeforeQuotes(masked, delimiter), {
      delimiter,
      newline: '\n',
    }).data;
    // A blank line is no row.
    return rows
      .filter((row) => row.length > 1 || row[0]?.trim())
      .map((row) => row.map((cell) => cell.replaceAll(PLACEHOLDER, ',')));
  },
});

/** The one that splits the most lines into as many parts as each other, and into the most parts. */
function chooseDelimiter(text: string): string {
  const lines = text.replace(/"[^"]*"/g, '').split('\n', SAMPLE_LINES);
  const partsAll = (delimiter: string) => {
    const [length = 0, ...others] = new Set(lines.map((line) => line.split(delimiter).length));
    return length > MOST_BY_CHANCE && !others.length;
  };
  const long = lines.length > 1 && LONG_DELIMITERS.find(partsAll);
  if (long) return long;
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
