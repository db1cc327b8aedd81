import { escapeRegExp } from './escaping';
import { type Edited, editText, type MaybeText } from './maybe-text';

export const QUOTES = '\'"`';

export interface SplitQuotedOptions {
  /** The characters that take the meaning from a quote behind them. */
  escapes?: string;
  quotes?: string;
  /** An apostrophe after a letter or digit, as in "can't", opens no quote. It still closes one. */
  inWordApostrophes?: boolean;
}

/** Whether an odd number of escape characters stand directly before the position. */
export function isEscaped(text: string, index: number, escapes: string): boolean {
  let first = index;
  while (first > 0 && escapes.includes(text.charAt(first - 1))) first--;
  return (index - first) % 2 === 1;
}

/** Splits a text into words, keeping each quoted phrase together and without its quotes. */
export function splitQuoted(
  text: MaybeText,
  { escapes = '\\', quotes = QUOTES, inWordApostrophes = false }: SplitQuotedOptions = {},
): string[] {
  if (!text) return [];
  const pieces = [...quotes].some((quote) => text.includes(quote))
    ? splitOutsideQuotes(text, { escapes, quotes, inWordApostrophes }).map((piece) =>
        removeEscapes(piece, escapes),
      )
    : text.split(/\s+/);
  return pieces.map((piece) => unquote(piece.trim(), { strict: true })).filter(Boolean);
}

function splitOutsideQuotes(
  text: string,
  { escapes, quotes, inWordApostrophes }: Required<SplitQuotedOptions>,
): string[] {
  const pieces: string[] = [];
  let start = 0;
  for (let index = 0; index < text.length; index++) {
    const character = text.charAt(index);
    if (/\s/.test(character)) {
      pieces.push(text.slice(start, index));
      start = index + 1;
    } else if (quotes.includes(character) && !isEscaped(text, index, escapes)) {
      const followsWord = /[\p{L}\d]/u.test(text.charAt(index - 1));
      if (inWordApostrophes && character === "'" && followsWord) continue;
      index = closingQuote(text, index, escapes) ?? index;
    }
  }
  return [...pieces, text.slice(start)];
}

function closingQuote(text: string, opening: number, escapes: string): number | undefined {
  const quote = text.charAt(opening);
  for (let at = text.indexOf(quote, opening + 1); at >= 0; at = text.indexOf(quote, at + 1)) {
    if (!isEscaped(text, at, escapes)) return at;
  }
  return undefined;
}

function removeEscapes(piece: string, escapes: string): string {
  for (const escape of new Set(escapes)) {
    if (!piece.includes(escape)) continue;
    const other = `[^${escapeRegExp(escapes)}]`;
    const lone = new RegExp(`(^|${other})${escapeRegExp(escape)}(${other}|$)`, 'g');
    piece = piece
      .replace(lone, '$1$2')
      .split(escape + escape)
      .join(escape);
  }
  return piece;
}

/** Removes all quotes at both ends or, with `strict`, only one pair that encloses the whole text. */
export function unquote<T extends MaybeText>(text: T, { strict = false } = {}): Edited<T> {
  return editText(text, strict ? removeOuterPair : (all) => all.replace(/^['"`]+|['"`]+$/g, ''));
}

function removeOuterPair(text: string): string {
  if (!QUOTES.includes(text.charAt(0)) || /[\n\r\u2028\u2029]/.test(text)) return text;
  for (let length = /^['"`]*/.exec(text)?.[0].length ?? 0; length > 0; length--) {
    const closing = text.length - length;
    if (text.indexOf(text.slice(0, length), length) === closing) return text.slice(length, closing);
  }
  return text;
}
