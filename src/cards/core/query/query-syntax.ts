import { MOD_NEGATE, Strings } from '#util';
import { QUERY_OPERATORS } from './query-operators';

/** Marks a term as exact while it is read; it never reaches a key. */
export const MOD_EXACT = '=';

/** A search value that matches cards whose field is empty. */
export const NO_VALUE = '$ne';
/** A search value that matches cards whose field is filled. */
export const ANY_VALUE = '$exists';

const OPERATOR = `[${QUERY_OPERATORS.join('')}]`;
const FIRST_OPERATOR = new RegExp(OPERATOR);
const UP_TO_LAST_OPERATOR = new RegExp(`^[^]*${OPERATOR}`);

/** One condition that a term stands for. */
export interface TermEntry {
  /** A keyword or path, where the condition is on another field than the term names. */
  property?: string;
  value: string | number;
  modifiers: string[];
}

/** The punctuation in front of a term, with "-" read as negation. */
export function getModifiers(term: string): string[] {
  // Without a match the position is -1, which leaves the last character to be the term.
  const punctuation = term.slice(0, term.search(/[\w."'`()]/));
  return punctuation.replaceAll('-', MOD_NEGATE).split('');
}

export function trimModifiers(term: string, modifiers = getModifiers(term)): string {
  return term.slice(modifiers.length);
}

/** "pow>=3" is "pow" and ">=3"; a plain ":" or "=" between the two is dropped. */
export function splitPropertyValue(text: string): [string] | [property: string, value: string] {
  const at = text.search(FIRST_OPERATOR);
  // "Kapow!" is a name.
  return at < 0 || text.slice(at) === MOD_NEGATE
    ? [text]
    : [text.slice(0, at), text.slice(at).replace(/^[:=]/, '')];
}

/** ">=3" is ">=" and "3". A text without an operator comes first, with nothing behind it. */
export function splitValueOperator(text: string): [string, string] {
  const head = UP_TO_LAST_OPERATOR.exec(text)?.[0];
  return head ? [head.replace(/^:/, ''), text.slice(head.length)] : [text, ''];
}

/** A value in lower case, apart from its comparison if it has one. */
export function readComparison(value: string): { operator: string; operand: string } {
  const lowered = value.toLowerCase();
  const [operator, operand] = splitValueOperator(lowered);
  return operator && operand ? { operator, operand } : { operator: '', operand: lowered };
}

export function sanitizeValue(value: string): string {
  return Strings.sanitizeQuotes(Strings.unquote(value.replace(/\s+/g, ' ').trim()));
}

export function toggleModifier(modifiers: readonly string[], modifier: string): string[] {
  return modifiers.includes(modifier)
    ? modifiers.filter((other) => other !== modifier)
    : [...modifiers, modifier];
}

export function withModifiers(modifiers: readonly string[], ...added: string[]): string[] {
  return [...modifiers, ...added.filter((modifier) => !modifiers.includes(modifier))];
}
