import { getOwn, type Nil, Strings } from '#util';
import { getShownSymbol } from './amounts';
import {
  type CurrencyFormat,
  type CurrencyFormats,
  type CurrencySymbol,
  getCurrencyFormat,
  getCurrencyFormats,
} from './currency-formats';

export interface DetectionOptions {
  /** The currencies to look for; all unless given. */
  index?: CurrencyFormats;
  /** The currency of a bare number. */
  default?: string | Nil;
}

export interface DetectedAmount {
  amount: number;
  code: string;
  format: CurrencyFormat;
  /** The grapheme found in the text, or the default currency's symbol for a bare number. */
  symbol: string | CurrencySymbol | null;
}

/** Between the thousands of "1 234,50" and "1'234.50". */
const LOOSE_GROUPING = /(?<=\d)[\s'’](?=\d{3}(?!\d))/g;

const matchers = new WeakMap<CurrencySymbol, RegExp>();

/** Reads a price as people and other programs write it: "$1,234.56", "12,50 zł" or "3". */
export function detectCurrency(
  text: string | Nil,
  { index = getCurrencyFormats(), default: fallback }: DetectionOptions = {},
): DetectedAmount | null {
  const price = String(text ?? '').replace(LOOSE_GROUPING, '');
  const codes = Object.keys(index);
  const found = findSymbol(price, codes, 'uniqSymbol') ?? findSymbol(price, codes, 'symbol');
  if (found?.amount) return found;

  const code = fallback?.toUpperCase() ?? '';
  const format = getOwn(index, code);
  const amount = readAmount(price);
  if (!format || Number.isNaN(amount)) return found;
  return { amount, code, format, symbol: getShownSymbol(format) };
}

/**
 * Reads a price that was typed where the currency is known: "0,45", "1.234,50" or "$ 3". Null when it
 * holds no number.
 */
export function readTypedPrice(text: string): number | null {
  // Asian keyboards also write digits that are as wide as their other signs.
  const plain = text.normalize('NFKC').replace(LOOSE_GROUPING, '');
  const amount = readAmount(plain.replace(/^[^\d.,-]+/, ''));
  return Number.isNaN(amount) ? null : amount;
}

/** The pattern of an amount with this symbol. Its one group is the number. */
export function getCurrencyMatcher(symbol: CurrencySymbol | Nil): RegExp | null {
  if (!symbol?.template) return null;
  let matcher = matchers.get(symbol);
  if (!matcher) {
    const { grapheme, template } = symbol;
    // A symbol made of letters is a word of its own: the "R" of "EUR 5" is no rand.
    const before = /^[a-z]/i.test(grapheme) ? '(?<![a-z])' : '';
    const after = /[a-z]$/i.test(grapheme) ? '(?![a-z])' : '';
    const sign = before + Strings.escapeRegExp(grapheme) + after;
    const number = '([\\d.,]+)';
    const parts = template.startsWith('$') ? [sign, number] : [number, sign];
    matchers.set(symbol, (matcher = new RegExp(parts.join('\\s*'), 'i')));
  }
  return matcher;
}

function findSymbol(
  text: string,
  codes: readonly string[],
  kind: 'symbol' | 'uniqSymbol',
): DetectedAmount | null {
  let found: (DetectedAmount & { symbol: string }) | null = null;
  for (const code of codes) {
    const format = getCurrencyFormat(code);
    const symbol = format?.[kind];
    // A later symbol counts only if it takes in the one found, as "EC$" does "$".
    if (!symbol || (found && !isExtension(symbol.grapheme, found.symbol))) continue;
    const amount = readAmount(getCurrencyMatcher(symbol)?.exec(text)?.[1] ?? '');
    if (!Number.isNaN(amount)) found = { amount, code, format, symbol: symbol.grapheme };
  }
  return found;
}

function isExtension(grapheme: string, shorter: string): boolean {
  return grapheme !== shorter && grapheme.includes(shorter);
}

/** The number with which the text begins, whichever marks it uses; NaN when there is none. */
function readAmount(text: string): number {
  const plain = text.replace(/[\d.,]*\d/, (number) => {
    if (number.includes('.') && number.includes(',')) {
      return number.replace(/[.,](?=.*[.,])/g, '').replace(',', '.');
    }
    if (/\..*\./.test(number)) return number.replaceAll('.', '');
    return number.replace(/(?<!^0?),(?=\d{3}(?!\d))/g, '').replace(',', '.');
  });
  return parseFloat(plain);
}
