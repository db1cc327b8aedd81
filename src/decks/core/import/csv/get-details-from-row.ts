import {
  canConvert,
  convertAmount,
  DEFAULT_CURRENCY,
  detectCurrency,
  type Finish,
  getCurrencyFormat,
  getCurrencySymbol,
} from '#cards/core/pure';
import { Dates } from '#util';
import type { ImportCurrencyOptions } from '../import-options';
import type { CsvColumns, CsvField, ImportDetails } from '../import-result';
import type { CsvRow } from './csv-reader';
import {
  comparable,
  MONEY,
  readCondition,
  readFinish,
  readLanguage,
  saysNo,
  saysYes,
  unmaskFormula,
} from '../import-texts';

const HEADED_MONEY = new RegExp(String.raw`(?<!\p{L})${MONEY}(?!\p{L})`, 'u');
const WRITTEN_DATE = /^(\d\d?)([-/.])(\d\d?)\2((?:19|20)\d\d)\b/;

interface RowPrice {
  dollars?: number;
  /** Keeps an amount that there is no rate for, which would be wrong as dollars. */
  note?: string;
}

/** What a row says about its copies, with prices in US dollars. There is always a finish. */
export function getDetailsFromRow(
  row: readonly string[],
  columns: Partial<CsvColumns>,
  options: ImportCurrencyOptions = {},
): ImportDetails {
  const cell = (field: CsvField) => unmaskFormula(row[columns[field] ?? -1] ?? '') || undefined;
  const currency = {
    ...options,
    defaultCurrencyCode: cell('currency') ?? options.defaultCurrencyCode,
  };
  const paid = readPrice('Price acquired', cell('priceAcquired'), currency);
  const asked = readPrice('Sale price', cell('priceSale'), currency);
  const details = {
    added: readDate(cell('added')),
    alteration: readMark(cell('alteration'), 'altered'),
    condition:
      readCondition(cell('condition')) ?? readCondition(cell('quantity')?.replace(/^\d+ ?/, '')),
    language: readLanguage(cell('language')) ?? cell('language'),
    notes: [cell('notes'), paid.note, asked.note].filter(Boolean).join('\n') || undefined,
    priceAcquired: paid.dollars,
    priceSale: asked.dollars,
    signing: readMark(cell('signing'), 'signed'),
    tags: cell('tags')?.split(/ *, */),
  };
  const flagged =
    readFinish(cell('foil')) === 'etched'
      ? 'etched'
      : (['etched', 'foil'] as const).find((finish) => isSet(cell(finish), finish));
  // "Near Mint Foil", "Opt (Foil)", "3 foil", but not "3 (1 foil)"
  const beside = [
    cell('condition'),
    cell('name')?.replace(/^.+?(?= - | [([]|$)/, ''),
    cell('quantity')?.replace(/.*\d.*\D\d.*/, ''),
  ];
  return {
    ...Object.fromEntries(Object.entries(details).filter(([, value]) => value !== undefined)),
    finish:
      readFinish(cell('finish')) ?? flagged ?? beside.map(readFinish).find(Boolean) ?? 'nonfoil',
  };
}

/**
 * Writes "28/04/2025" and "4/28/2025" as "2025-04-28". Which of the two a column means shows where a
 * number is too large for a month; if none is, its dates stay as they are.
 */
export function withPlainDates(rows: CsvRow[], column: number): CsvRow[] {
  const dates = rows.map((row) => WRITTEN_DATE.exec(row[column] ?? '')?.slice(1) ?? []);
  const isDay = (part: string | undefined) => Number(part) > 12;
  const isDayFirst = dates.some(([first, sign]) => isDay(first) || sign === '.');
  if (isDayFirst === dates.some(([, , second]) => isDay(second))) return rows;
  return rows.map((row, index) => {
    const [first = '', , second = '', year] = dates[index] ?? [];
    const parts = isDayFirst ? [second, first] : [first, second];
    const date = [year, ...parts.map((part) => part.padStart(2, '0'))].join('-');
    return year ? row.with(column, date) : row;
  });
}

/** The currency that the heading of the prices names, "Price (€)" or "Paid in EUR", else the usual one. */
export function readHeadedCurrency(
  heading: string,
  { defaultCurrencyCode: usual }: ImportCurrencyOptions,
): string | undefined {
  const sign = HEADED_MONEY.exec(heading)?.[0];
  // Several countries share "kr".
  if (!sign || comparable(getCurrencySymbol(usual)) === comparable(sign)) return usual;
  const code = sign.toUpperCase();
  if (getCurrencyFormat(code)) return code;
  return (detectCurrency(`${sign}1`) ?? detectCurrency(`1 ${sign}`))?.code ?? usual;
}

/** "2024-03-02", "2024/03/02" or "Mar 2, 2024" */
function readDate(cell: string | undefined): Date | undefined {
  const isNamed = /\p{L}{3}.*\d{4}$/u.test(cell ?? '');
  return Dates.ensureDate(
    isNamed ? Date.parse(`${cell} UTC`) : cell?.replace(/^(\d{4})\/(\d\d)\/(\d\d)$/, '$1-$2-$3'),
  );
}

/** Whether a cell in the column of one finish says yes. */
function isSet(cell: string | undefined, finish: Finish): boolean {
  return readFinish(cell) === finish || saysYes(cell);
}

/** A column such as "Altered" says yes or no in some files, and describes the mark in others. */
function readMark(cell: string | undefined, word: string): string | undefined {
  if (!cell || saysNo(cell)) return undefined;
  return saysYes(cell) ? word : cell;
}

function readPrice(
  label: string,
  cell: string | undefined,
  options: ImportCurrencyOptions,
): RowPrice {
  const { defaultCurrencyCode = DEFAULT_CURRENCY.code, defaultCurrencyConfig: config } = options;
  // Some programs write it for a price that was not entered.
  if (/^0[.,]00$/.test(cell ?? '')) return {};
  // Much of Europe writes "3,20 €", which would pass for a bare number.
  const text = cell?.replace(/^([\d.,]+)\s*([€£])$/, '$2$1');
  const price = text && detectCurrency(text, { default: defaultCurrencyCode });
  if (!price) return {};
  const { amount, code } = price;
  const conversion = { sourceCurrency: code, config };
  if (amount && !canConvert(DEFAULT_CURRENCY.code, conversion)) {
    return { note: `${label}: ${amount} ${code}` };
  }
  // Rounded to cents, ¥1000 would come back as ¥1000.50.
  return { dollars: convertAmount(amount, DEFAULT_CURRENCY.code, conversion) };
}
