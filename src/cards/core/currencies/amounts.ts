import { type Nil, Numbers } from '#util';
import type { CurrencyConfig } from './currency-config';
import { type CurrencyFormat, type CurrencySymbol, getCurrencyFormat } from './currency-formats';

export interface ConversionOptions {
  /** The currency of the amount; US dollars unless given. */
  sourceCurrency?: string | Nil;
  config?: Pick<CurrencyConfig, 'rates'> | Nil;
}

/** Converts by way of the dollar. A currency without a rate counts like dollars. */
export function convertAmount(
  amount: number | string | Nil,
  target: string | Nil,
  { sourceCurrency, config }: ConversionOptions = {},
): number {
  const value = Numbers.ensureFloat(amount);
  const source = sourceCurrency || 'USD';
  if (!value || !target || target === source) return value;
  const rateOf = (code: string) => (code !== 'USD' && Number(config?.rates?.[code])) || 1;
  return (value / rateOf(source)) * rateOf(target);
}

/** Whether there are the rates to convert an amount truly. Signed out there may be none. */
export function canConvert(
  target: string | Nil,
  { sourceCurrency, config }: ConversionOptions = {},
): boolean {
  const codes = [sourceCurrency || 'USD', target || 'USD'];
  const hasRate = (code: string) => /^(USD|TIX)$/i.test(code) || !!Number(config?.rates?.[code]);
  return codes[0] === codes[1] || codes.every(hasRate);
}

/** The currency asked for, or the amount's own where it can't be converted into that. */
export function getShownCurrency(target: string | Nil, options?: ConversionOptions): string {
  return (canConvert(target, options) ? target : options?.sourceCurrency) || 'USD';
}

/** Writes an amount that is already in the currency, without grouping its thousands. */
export function formatAmount(code: string | Nil, amount?: number | Nil): string {
  const format = getCurrencyFormat(code || 'USD');
  const symbol = getShownSymbol(format);
  // Cheap cards cost fractions of a unit, so even currencies without a minor unit get decimals.
  const digits = (amount ?? 0).toFixed((symbol && format?.fractionSize) || 2);
  const unsigned = digits.replace('-', '');
  const text = symbol?.template.replace('1', unsigned).replace('$', () => symbol.grapheme);
  // The sign goes before the symbol: "-$0.04".
  return (Number(digits) < 0 ? '-' : '') + (text ?? unsigned);
}

/**
 * Converts an amount into the currency and writes it; without the rates, it is written in its own.
 * What is no number is given as its text.
 */
export function formatConverted(
  code: string | Nil,
  amount: number | string | Nil,
  options?: ConversionOptions,
): string {
  if (!Numbers.isNumeric(amount)) return String(amount);
  const shown = getShownCurrency(code, options);
  return formatAmount(shown.toUpperCase(), convertAmount(amount, shown, options));
}

/** The empty text for a currency that has none. */
export function getCurrencySymbol(code?: string | Nil): string {
  return getShownSymbol(getCurrencyFormat(code || 'USD'))?.grapheme ?? '';
}

export function getShownSymbol(format: CurrencyFormat | Nil): CurrencySymbol | null {
  return format?.uniqSymbol ?? format?.symbol ?? null;
}
