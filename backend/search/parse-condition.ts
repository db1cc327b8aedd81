import { type FieldKind, fieldKind } from './fields';
import { fold } from './fold';

export interface Term {
  /** Folded. */
  text: string;
  quoted: boolean;
}

export interface Modifiers {
  /** "~": the words in any order. */
  fuzzy: boolean;
  /** ":": after "~" the words together, alone nothing but these values. */
  only: boolean;
  /** "#": as a phrase. */
  phrase: boolean;
  /** "^": at the start of the field. */
  anchored: boolean;
}

export interface Condition {
  path: string;
  kind: FieldKind;
  negated: boolean;
  modifiers: Modifiers;
  /** One alternative must hold, and it does when all of its terms do. */
  alternatives: Term[][];
  /** Whole conditions that stood among the alternatives. Negation covers them too. */
  others: Condition[];
}

// A quote only closes where a term may end, so that names with quotes in them stay whole.
const TERM = /\s*(?:(["'`])(.{0,500}?)\1\s*|(.*?))(\s\|\|\s|[,+]|$)/sy;
// "Nicol Bolas, the Ravager" is one name: no blank follows the comma between two alternatives.
const NAME_TERM = new RegExp(TERM.source.replace('(.*?)', '(.*?)(?!, )'), TERM.flags);
const KEY = /^([^\p{L}\w]*)([^=]+)=/u;
const NO_VALUE: Term = { text: '$ne', quoted: false };

/** Whether an alternative is one value, rather than a comparison, "$ne" or several terms. */
export function isPlainValue(terms: Term[]): boolean {
  return terms.length === 1 && /^\w/.test(terms[0]?.text ?? '');
}

/** The terms of a value, each with the separator that follows it and the place where it starts. */
function* termsOf(
  value: string,
  term = TERM,
): Generator<Term & { separator: string; start: number }> {
  const pattern = new RegExp(term);
  for (let match; pattern.lastIndex < value.length && (match = pattern.exec(value));) {
    const [, quote, phrase, plain = '', separator = ''] = match;
    const text = fold(phrase ?? plain.trim()).replaceAll('%2b', '+');
    yield { text, quoted: !!quote, separator: separator.trim(), start: match.index };
  }
}

/** Cuts a value at each " || " outside quotes. */
function branchesOf(value: string): string[] {
  if (!value.includes('||')) return [value];
  const starts = [0];
  let follows = false;
  for (const { separator, start } of termsOf(value)) {
    if (follows) starts.push(start);
    follows = separator === '||';
  }
  return starts.map((start, at) =>
    value
      .slice(start, starts[at + 1])
      .replace(/\|\|\s$/, '')
      .trim(),
  );
}

function alternativesOf(branch: string, kind: FieldKind): Term[][] {
  const alternatives: Term[][] = [[]];
  for (const { text, quoted, separator } of termsOf(branch, kind === 'name' ? NAME_TERM : TERM)) {
    if (text) alternatives.at(-1)?.push({ text, quoted });
    else if (quoted) alternatives.at(-1)?.push(NO_VALUE);
    if (separator !== '+') alternatives.push([]);
  }
  return alternatives.filter((terms) => terms.length);
}

/**
 * The condition of a typed field that cards don't have: "usd<1" finds nothing, and neither does
 * "-usd<1". Only a name may hold such a text, as "Ach:to" does, or "Summon: Titan" with a blank.
 */
function unknownField(path: string, value: string, negated: boolean): Condition {
  const modifiers = { fuzzy: false, only: false, phrase: true, anchored: false };
  const texts = negated ? [] : [`${path}:${value}`, `${path}: ${value}`];
  const alternatives = texts.map((text) => [{ text: fold(text), quoted: true }]);
  return { path: 'name', kind: 'name', negated: false, modifiers, alternatives, others: [] };
}

/**
 * Reads one text of a search request. An empty value is no condition, nor is an unknown field
 * without modifiers, which nobody can have typed.
 */
export function parseCondition(text: string): Condition | undefined {
  const [key = '', prefix = '', field = ''] = KEY.exec(text) ?? [];
  const path = field.toLowerCase();
  const kind = fieldKind(path);
  const value = text.slice(key.length).trim().replace(/\s+/g, ' ');
  if (!kind) {
    return /[~#]/.test(prefix) ? unknownField(path, value, prefix.includes('!')) : undefined;
  }

  const others: Condition[] = [];
  const alternatives = branchesOf(value).flatMap((branch, _, branches) => {
    const other = branches.length > 1 ? parseCondition(branch) : undefined;
    if (other) others.push(other);
    return other ? [] : alternativesOf(branch, kind);
  });
  if (!value && path === 'mana_cost') alternatives.push([NO_VALUE]);
  if (!alternatives.length && !others.length) return undefined;

  const modifiers = {
    fuzzy: prefix.includes('~'),
    only: prefix.includes(':'),
    phrase: prefix.includes('#'),
    anchored: prefix.includes('^'),
  };
  return { path, kind, negated: prefix.includes('!'), modifiers, alternatives, others };
}
