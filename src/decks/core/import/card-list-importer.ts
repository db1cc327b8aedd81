/*
 * Turns pasted or uploaded text into an import result by trying one parser after another and
 * keeping the first result whose type isn't `unknown`. The parsing itself lives in imported
 * functions; the class supplies what they need from Angular's injector: card search, currency
 * rates and the user's preferences. The parsers share one `CardLookup`, which also backs the
 * direct card queries.
 */
import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  CurrencyService,
  type SearchOptions,
} from '#cards/core';
import { httpStatusOf, PreferencesService } from '#core';
import type { Nil } from '#util';
import { CardLookup, type PopulationOptions } from './card-lookup';
import { getMtgoIDMatches, getNameMatches, setResult } from './card-matches';
import { isValidCSV } from './csv/csv-rows';
import { getDetailsFromRow } from './csv/get-details-from-row';
import { isHeaderRow } from './csv/headings';
import { parseCSV } from './csv/parse-csv';
import { type ImportCurrencyOptions, type ImportOptions, searchOptionsOf } from './import-options';
import {
  createImportResult,
  type CsvColumns,
  type ImportDetails,
  type ImportLine,
  type ImportResult,
} from './import-result';
import { isBinary } from './is-binary';
import { IMPORT_NOTE_MARKER } from './import-vocabulary';
import { findMatcher } from './line-matchers';
import { parseDek } from './parse-dek';
import { parseText } from './parse-text';

/**
 * Finds the cards that a pasted list or a file names. No text makes it fail; it rejects with
 * `ImportLookupError` only when the back end can't be asked.
 */
@Service()
export class CardListImporter {
  private readonly search = inject(CardSearchClient);
  private readonly populater = inject(CardPopulater);
  private readonly preferences = inject(PreferencesService);
  private readonly currency = inject(CurrencyService);
  /**
   * Holds undefined until the first currency config arrives, so readers must cope with missing
   * rates.
   */
  private readonly rates = toSignal(this.currency.getConfig$());
  private readonly lookup = new CardLookup(
    {
      find: (options) => this.search.requireAllCards(options),
      // Only HTTP status 400 counts as the back end refusing a query; any other failure, such as a
      // 500, is not a refusal.
      isRefusal: (error) => httpStatusOf(error) === 400,
    },
    {
      fields: CardPopulater.SELECTED_FIELDS,
      // `void` drops whatever `put` returns, so the lookup doesn't wait for it.
      put: (cards) => void this.populater.put(cards),
    },
  );

  readonly findMatcher = findMatcher;
  readonly getMtgoIDMatches = getMtgoIDMatches;
  readonly getNameMatches = getNameMatches;
  readonly setResult = setResult;
  readonly isHeaderRow = isHeaderRow;
  readonly isValidCSV = isValidCSV;

  /** Tries the text as a deck file, then as a table, then as a list of lines. */
  async parse(text: string, options?: ImportOptions): Promise<ImportResult> {
    if (isBinary(text)) return createImportResult();
    // The deck parser gets the text with its entities still in place; they are replaced only for
    // the table and line parsers.
    const deck = await this.parseDek(text, options);
    if (deck.type !== 'unknown') return deck;
    // A page's source has "Urza&#039;s Saga".
    const plain = text.replace(/&(?:#0*39|apos);/g, "'").replaceAll('&amp;', '&');
    // Ampersands were replaced last, so text is decoded one level only: `&amp;#39;` has become
    // `&#39;`, not an apostrophe.
    const table = await this.parseCSV(plain, options);
    return table.type === 'unknown' ? this.parseText(plain, options) : table;
  }

  parseDek(text: string, options?: ImportOptions): Promise<ImportResult> {
    return parseDek(text, this.lookup, searchOptionsOf(options));
  }

  /**
   * The currency update is passed as a callback, so it runs only if and when the parser calls it.
   */
  parseCSV(text: string, options?: ImportOptions): Promise<ImportResult> {
    return parseCSV(text, this.lookup, () => this.currency.update(), options);
  }

  /**
   * Takes the first preferences emitted and waits for them. The caller's options are spread last,
   * so they win over a preference with the same key.
   */
  async parseText(text: string, options?: ImportOptions): Promise<ImportResult> {
    const preferences = await firstValueFrom(this.preferences.getPreferences());
    return parseText(text, this.lookup, {
      ...this.search.parsePreferences(preferences),
      ...searchOptionsOf(options),
    });
  }

  getCard(name: string, options?: SearchOptions): Promise<{ doc: Card | null }> {
    return this.lookup.getCard(name, options);
  }

  getPopulation(
    values: readonly (string | number)[],
    property: string,
    options?: PopulationOptions,
  ): Promise<Card[]> {
    return this.lookup.getPopulation(values, property, options);
  }

  getOpts(options?: SearchOptions): SearchOptions {
    return this.lookup.getOpts(options);
  }

  getDetailsFromRow(
    row: readonly string[],
    columns: Partial<CsvColumns>,
    options?: ImportCurrencyOptions,
  ): ImportDetails {
    // A config given by the caller wins over the loaded rates. It is spread after `options` below,
    // so an explicit undefined there can't erase the fallback.
    const defaultCurrencyConfig = options?.defaultCurrencyConfig ?? this.rates();
    return getDetailsFromRow(row, columns, { ...options, defaultCurrencyConfig });
  }

  /** Whether a line without a card is only a header, a note or empty, and so no problem. */
  isLineIgnored(line: Partial<ImportLine> | Nil): boolean {
    // A nil line or one without text becomes an empty list and is ignored, as is `['', ' ']`. The
    // note marker must equal a whole entry, not just occur inside one. The card isn't checked
    // here, so callers must know that the line has none.
    const texts = line?.text ?? [];
    const isEmpty = !texts.some((text) => text.trim());
    if (isEmpty || texts.includes(IMPORT_NOTE_MARKER)) return true;
    return isHeaderRow(texts);
  }
}
