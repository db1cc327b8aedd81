import { convertAmount, formatAmount, getCurrencySymbol } from './amounts';
import { type CurrencyFormats, getCurrencyFormats } from './currency-formats';
import { detectCurrency, getCurrencyMatcher } from './detect-currency';

/** The currency functions under one name. Code of the first load imports them singly. */
export class CurrencyFormatter {
  static readonly format = formatAmount;
  static readonly getSymbol = getCurrencySymbol;
  static readonly convertAmount = convertAmount;
  static readonly detectCurrency = detectCurrency;
  static readonly getMatcher = getCurrencyMatcher;

  static get FORMATS(): CurrencyFormats {
    return getCurrencyFormats();
  }
}
