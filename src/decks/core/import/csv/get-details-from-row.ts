import { convertAmount, DEFAULT_CURRENCY, detectCurrency, type Finish } from '#cards/core/pure';
import { Booleans, Dates, Numbers } from '#util';
import type { ImportCurrencyOptions } from '../import-options';
import type { CsvColumns, CsvField, ImportDetails } from '../import-result';
import { comparable, readFinish } from '../import-texts';
import { VALUES_DETAILS } from '../import-vocabulary';

const CONDITIONS = VALUES_DETAILS.VALUES_DETAILS_CONDITION.map(comparable);

/** What a row says about its copies, with prices in US dollars. There is always a finish. */
export function getDetailsFromRow(
  row: readonly string[],
  columns: Partial<CsvColumns>,
  options: ImportCurrencyOptions = {},
): ImportDetails {
  const cell = (field: CsvField) => row[columns[field] ?? -1] || undefined;
  const details = {
    added: Dates.ensureDate(cell('added')),
    alteration: cell('alteration'),
    condition: CONDITIONS.find((condition) => condition === comparable(cell('condition'))),
    language: cell('language'),
    notes: cell('notes'),
    priceAcquired: readDollars(cell('priceAcquired'), options),
    priceSale: readDollars(cell('priceSale'), options),
    signing: cell('signing'),
    tags: cell('tags')?.split(','),
  };
  const flagged = (['etched', 'foil'] as const).find((finish) => isSet(cell(finish), finish));
  return {
    ...Object.fromEntries(Object.entries(details).filter(([, value]) => value !== undefined)),
    finish: readFinish(cell('finish')) ?? flagged ?? 'nonfoil',
  };
}

/** Whether a cell in the column of one finish says yes. */
function isSet(cell: string | undefined, finish: Finish): boolean {
  const text = comparable(cell);
  if (!text) return false;
  const named = text === 'foiled' ? 'foil' : readFinish(text);
  return named === finish || Booleans.isTrueProperty(text) || Numbers.ensureInteger(text) === 1;
}

function readDollars(cell: string | undefined, options: ImportCurrencyOptions): number | undefined {
  const { defaultCurrencyCode = DEFAULT_CURRENCY.code, defaultCurrencyConfig: config } = options;
  const price = cell && detectCurrency(cell, { default: defaultCurrencyCode });
  if (!price) return undefined;
  const conversion = { sourceCurrency: price.code, config };
  return Math.round(convertAmount(price.amount, DEFAULT_CURRENCY.code, conversion) * 100) / 100;
}
