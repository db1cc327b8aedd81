/*
 * Translates comparisons of colour sets into entries of a value with modifiers. colorEntries reads
 * operator and operand, settles whether the whole is negated and splits the letters into groups;
 * colorlessEntries or coloredEntries then spells out each group. In a value, a comma stands for
 * any of the codes and a plus for all of them. Several entries made for one group are meant to
 * hold together.
 */
import { MOD_NEGATE, MOD_ONLY } from '#util';
import { COLOR_CODES, COLOR_COMBINATION_CODES, COLOR_DEFINITION_LIST } from '../records';
import { NO_VALUE, readComparison, type TermEntry, toggleModifier } from './query-syntax';

/** Names no colour, so that nothing is found. */
const IMPOSSIBLE_COLOR = 'F';

interface Comparison {
  operator: string;
  orEqual: boolean;
  modifiers: string[];
  negated: boolean;
}

export function isColorPath(path: string): boolean {
  return path === 'colors' || path === 'color_identity';
}

/** The colours of W, U, B, R and G that are not among the given ones. */
export function invertColors(codes: readonly string[]): string[] {
  return COLOR_DEFINITION_LIST.flatMap(({ code }) =>
    code && code !== 'C' && !codes.includes(code) ? [code] : [],
  );
}

/** Says a comparison of colour sets ("c<=rg") in the any-of and all-of that the back end knows. */
export function colorEntries(value: string, typed: string[], exact: boolean): TermEntry[] {
  const { operator, operand } = readComparison(value);
  // Negation can come from the operator as well as from the typed modifiers, so one of each
  // cancels out.
  const negations = operator.split(MOD_NEGATE).length - 1;
  const modifiers = negations % 2 ? toggleModifier(typed, MOD_NEGATE) : typed;
  const comparison = {
    operator,
    orEqual: exact || operator.includes('='),
    modifiers,
    negated: modifiers.includes(MOD_NEGATE),
  };
  // Names are matched in the case they were typed in, before the upper-casing, and each is
  // replaced at its first occurrence only.
  const codes = Object.entries(COLOR_COMBINATION_CODES)
    .reduce((text, [name, letters]) => text.replace(name, letters), operand)
    .toUpperCase();
  const entries = groupsOf(codes).flatMap((group) =>
    /^C+$/.test(group) ? colorlessEntries(comparison) : coloredEntries(group, comparison),
  );
  return entries.length ? entries : [{ value: codes, modifiers }];
}

/** "WU,R,G" is the groups "WU" and "RG". */
function groupsOf(codes: string): string[] {
  const isCode = (part: string) => COLOR_CODES.some((code) => code === part);
  const parts = codes.split(',');
  const singles = parts.filter(isCode).join('');
  // Single letters count as one set even with commas between them. Without any, no group is added,
  // as an empty one would be read as a set.
  return [...parts.filter((part) => !isCode(part)), ...(singles ? [singles] : [])];
}

function colorlessEntries({ operator, orEqual, modifiers, negated }: Comparison): TermEntry[] {
  const colors = invertColors([]);
  const inverted = anyOf(colors, toggleModifier(modifiers, MOD_NEGATE));
  // Nothing has fewer colours than none, so "<" asks for the impossible code, while "<=" means
  // that all five colours are absent.
  if (operator.includes('<')) return [orEqual ? inverted : anyOf([IMPOSSIBLE_COLOR], modifiers)];
  if (operator.includes('>')) return orEqual ? [] : [anyOf(colors, modifiers)];
  return [negated ? inverted : anyOf([NO_VALUE], [])];
}

function coloredEntries(group: string, comparison: Comparison): TermEntry[] {
  const { operator, orEqual, modifiers, negated } = comparison;
  const letters = [...group].map((letter) => (letter === 'C' ? NO_VALUE : letter));
  const others = invertColors(letters);

  if (operator.includes('>')) {
    if (negated) {
      // Not more than RG means that no third colour joins the two: not R+G+W, not R+G+U, not
      // R+G+B. With "=", R+G itself is ruled out as well.
      const withOneMore = others.map((other) => allOf([...letters, other], modifiers));
      return orEqual ? [...withOneMore, allOf(letters, modifiers)] : withOneMore;
    }
    // "c>=rg" becomes the entries "R" and "G". The strict form adds "W,U,B", at least one further
    // colour.
    const each = letters.map((letter) => anyOf([letter], modifiers));
    return orEqual ? each : [...each, anyOf(others, modifiers)];
  }
  if (operator.includes('<')) {
    if (negated) {
      // A card fails "c<=rg" by having W, U or B. It fails "c<rg" also by having both R and G,
      // which gives "W,U,B,R+G". With five letters and "<=" nothing lies outside, hence the
      // impossible code. The wording already contains the negation, so no modifiers are passed on.
      const outside = orEqual ? others : [...others, letters.join('+')];
      return [anyOf(outside.length ? outside : [IMPOSSIBLE_COLOR], [])];
    }
    // "c<=rg" asks for "R,G" and rules out "W,U,B". The strict form also rules out "R+G".
    const within = [anyOf(letters, modifiers), anyOf(others, [MOD_NEGATE])];
    return orEqual ? within : [...within, allOf(letters, [MOD_NEGATE])];
  }
  // The typed modifiers are replaced here, so a negation has to be put back by hand.
  if (orEqual) return [allOf(letters, negated ? [MOD_NEGATE, MOD_ONLY] : [MOD_ONLY])];
  return [anyOf(letters, modifiers)];
}

function anyOf(codes: string[], modifiers: string[]): TermEntry {
  return { value: codes.join(','), modifiers };
}

function allOf(codes: string[], modifiers: string[]): TermEntry {
  return { value: codes.join('+'), modifiers };
}
