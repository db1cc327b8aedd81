import type { CurrencyConfig, SearchOptions } from '#cards/core/pure';
import type { CsvReaderFactory } from './csv/csv-reader';

export interface ImportCurrencyOptions {
  /** The currency of prices without a symbol; US dollars unless given. */
  defaultCurrencyCode?: string;
  /** The exchange rates; the current ones unless given. */
  defaultCurrencyConfig?: Pick<CurrencyConfig, 'rates'>;
}

/** Every entry that is not named here is a condition of the card searches. */
export interface ImportOptions extends ImportCurrencyOptions {
  createConverter?: CsvReaderFactory;
  [condition: string]: SearchOptions[string] | CsvReaderFactory | Pick<CurrencyConfig, 'rates'>;
}

const OWN_OPTIONS = ['createConverter', 'defaultCurrencyCode', 'defaultCurrencyConfig'];

export function searchOptionsOf(options: ImportOptions = {}): SearchOptions {
  const conditions = Object.entries(options).filter(([key]) => !OWN_OPTIONS.includes(key));
  return Object.fromEntries(conditions) as SearchOptions;
}
