import { Numbers } from '../numbers';
import { isPlainRecord } from '../objects/own-keys';
import { ensureUniqueName } from './ensure-unique-name';
import {
  escapeAttribute,
  escapeJavaScript,
  escapeRegExp,
  unescapeAttribute,
  unescapeJavaScript,
} from './escaping';
import { generateFuzzyRegex } from './fuzzy-regex';
import { ensureRegexFlags, execRegex, getRegexExerpts, replaceAll } from './matching';
import { type Edited, editText, type MaybeText } from './maybe-text';
import { parseParenthesis } from './parse-parenthesis';
import { splitQuoted, unquote } from './quoting';
import { splitCustom } from './split-custom';

const CODE_CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

export const Strings = {
  /** Whether a value is missing or shows as nothing but white space. */
  isNilOrEmpty(value: unknown): boolean {
    // A lookup table, or a record with the key "toString", has no text to look at.
    if (isPlainRecord(value)) return false;
    return value == null || String(value).trim() === '';
  },

  capitalize<T extends MaybeText>(text: T): Edited<T> {
    return editText(text, (words) => words.trim().split(/\s/).map(upperFirst).join(' '));
  },

  capitalizeFirst<T extends MaybeText>(text: T): Edited<T> {
    return editText(text, upperFirst);
  },

  /** Straightens the typographic quotes that phone keyboards write. */
  sanitizeQuotes<T extends MaybeText>(text: T): Edited<T> {
    return editText(text, (typed) => typed.replace(/[‘’]/g, "'").replace(/[“”]/g, '"'));
  },

  /** Removes combining marks. Only the form "NFD" also takes them off composed letters. */
  sanitizeDiacritics<T extends MaybeText>(
    text: T,
    { form = 'NFC' }: { form?: 'NFC' | 'NFD' | 'NFKC' | 'NFKD' } = {},
  ): Edited<T> {
    return editText(text, (marked) => marked.normalize(form).replace(/[\u0300-\u036f]/g, ''));
  },

  /** Cuts a text in two at a position, whose character only `inclusive` keeps. */
  split(text: MaybeText, position: number, { inclusive = false } = {}): string[] {
    if (!text) return [];
    if (!(position >= 0 && position < text.length - (inclusive ? 1 : 0))) return [text];
    return [text.slice(0, position), text.slice(inclusive ? position : position + 1)];
  },

  generateRandomCode({ length = 0, domain = CODE_CHARACTERS } = {}): string {
    const draw = () => domain.charAt(Numbers.getRandomIntInclusive(0, domain.length - 1));
    return Array.from({ length: length || 6 }, draw).join('');
  },

  ensureRegexFlags,
  ensureUniqueName,
  escapeAttribute,
  escapeJavaScript,
  escapeRegExp,
  execRegex,
  generateFuzzyRegex,
  getRegexExerpts,
  parseParenthesis,
  replaceAll,
  splitCustom,
  splitQuoted,
  unescapeAttribute,
  unescapeJavaScript,
  unquote,
};

function upperFirst(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}
