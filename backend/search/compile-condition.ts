import type { CardIndex } from './card-index';
import type { Column, Entry, RowTest } from './column';
import { readComparison, spellingsOf } from './comparison';
import { FACE_NUMBERS, fieldKind } from './fields';
import { NO_NUMBER } from './index-builder';
import { matchManaCost } from './match-mana-cost';
import { inOrder, matchText, startsWithAny, type ValueTest, wordBeginnings } from './match-text';
import { type Condition, isPlainValue, type Term } from './parse-condition';

type EntryTest = (entry: Entry) => boolean;

/** A term is either a set of whole values, any of which will do, or a test of the entry. */
type Matcher = string[] | EntryTest;

const FLAGS: Record<string, string> = {
  yes: 'true',
  y: 'true',
  1: 'true',
  no: 'false',
  n: 'false',
  0: 'false',
};

const isEmpty: EntryTest = (entry) => entry.length === 0;
const anyValue =
  (test: ValueTest): EntryTest =>
  (entry) =>
    entry.some((value) => test(value));

/** People leave apostrophes out: "urzas" is also found in "Urza's". */
const anyText = (test: ValueTest): EntryTest =>
  anyValue((value) => test(value) || (value.includes("'") && test(value.replaceAll("'", ''))));

/** "modern", "modern@banned", or the status alone where the path names the format. */
function legalitiesOf(text: string, path: string): string[] {
  const [, formatInPath] = path.split('.');
  const [format, statuses = 'legal|restricted'] = formatInPath
    ? [formatInPath, text]
    : text.split('@');
  return statuses.split('|').map((status) => `${format}@${status}`);
}

function matcherOf(term: Term, { kind, path, modifiers }: Condition): Matcher {
  const { text, quoted } = term;
  const { fuzzy, only, phrase, anchored } = modifiers;
  if (!quoted && text === '$ne') return isEmpty;
  if (!quoted && text === '$exists') return (entry) => !isEmpty(entry);
  switch (kind) {
    case 'flag':
      return [FLAGS[text] ?? text];
    case 'colors':
      return text === 'c' ? isEmpty : [text];
    case 'legalities':
      return legalitiesOf(text, path);
    case 'manaCost':
      return anyValue(matchManaCost(text, only || !fuzzy));
    case 'typeLine':
      // "Legendary Creature" must also find a Legendary Artifact Creature.
      if (only && !phrase && !anchored) return anyText(inOrder(text.split(' ')));
      return anyText(matchText(term, modifiers));
    case 'prose':
      return anyText(matchText(term, modifiers));
    case 'name':
      return fuzzy || phrase || anchored ? anyText(matchText(term, modifiers)) : [text];
    case 'word':
    case 'code': {
      const comparison = quoted ? undefined : readComparison(text);
      if (comparison) return anyValue((value) => comparison.holds(value));
      if (anchored) return anyValue((value) => value.startsWith(text));
      const isLoose = kind === 'word' && fuzzy && !only;
      return isLoose ? anyText(wordBeginnings(text.split(' '))) : spellingsOf(text);
    }
  }
}

function passes(matcher: Matcher, entry: Entry): boolean {
  return Array.isArray(matcher) ? matcher.some((value) => entry.includes(value)) : matcher(entry);
}

/** Whether an alternative asks for no more than a name's beginning: `^name="Sol R"`. */
function isNameBeginning([term, ...more]: Term[], { kind, modifiers }: Condition): boolean {
  return kind === 'name' && modifiers.anchored && !!term?.quoted && !more.length;
}

function entryTestOf(condition: Condition): EntryTest {
  const { kind, modifiers } = condition;
  // An import asks for the beginnings of many names at once; these share one test.
  const beginnings = condition.alternatives.filter((terms) => isNameBeginning(terms, condition));
  const alternatives = condition.alternatives
    .filter((terms) => !isNameBeginning(terms, condition))
    .map((terms) => terms.map((term) => matcherOf(term, condition)));
  if (beginnings.length) {
    alternatives.push([anyText(startsWithAny(beginnings.flat().map(({ text }) => text)))]);
  }
  // A request may list thousands of ids: whole values go into one set, not into a test each.
  const isWholeValue = (matchers: Matcher[]) => matchers.length === 1 && Array.isArray(matchers[0]);
  const wholeValues = new Set(alternatives.filter(isWholeValue).flat(2));
  const rest = alternatives.filter((matchers) => !isWholeValue(matchers));
  const matches: EntryTest = (entry) =>
    (wholeValues.size > 0 && entry.some((value) => wholeValues.has(value))) ||
    rest.some((matchers) => matchers.every((matcher) => passes(matcher, entry)));

  if (!modifiers.only || modifiers.fuzzy || (kind !== 'colors' && kind !== 'word')) return matches;
  const named = new Set(alternatives.flat(2));
  return (entry) => matches(entry) && entry.every((value) => named.has(value));
}

/** The column that has a value for each face, if the path is that of a face's number. */
function columnByFace(path: string, index: CardIndex): Column | undefined {
  const field = FACE_NUMBERS.find((name) => path === `card_faces.${name}`);
  return field && index.column(`by_face.${field}`);
}

/**
 * The test of an alternative such as ">card_faces.toughness", or without an operator of the same
 * face's equal number; nothing for any other.
 */
function fieldComparisonOf(
  [term, ...more]: Term[],
  path: string,
  index: CardIndex,
): RowTest | undefined {
  if (!term || more.length || term.quoted) return undefined;
  const comparison = readComparison(columnByFace(term.text, index) ? `=${term.text}` : term.text);
  if (!comparison || !fieldKind(comparison.operand)) return undefined;
  const [byFace, othersByFace] = [path, comparison.operand].map((one) => columnByFace(one, index));
  if (byFace && othersByFace) {
    return (row) => {
      const others = othersByFace.entryAt(row);
      return byFace.entryAt(row).some((value, face) => {
        const other = others[face] ?? NO_NUMBER;
        return value !== NO_NUMBER && other !== NO_NUMBER && comparison.holds(value, other);
      });
    };
  }
  const [left, right] = [index.column(path), index.column(comparison.operand)];
  return (row) =>
    left
      .entryAt(row)
      .some((value) => right.entryAt(row).some((other) => comparison.holds(value, other)));
}

function anyOf([first, ...rest]: RowTest[]): RowTest {
  if (!first) return () => false;
  return rest.length ? (row) => first(row) || rest.some((holds) => holds(row)) : first;
}

/** The printing ids that a condition lists; nothing for any other condition. */
export function listedIds({ path, modifiers, alternatives }: Condition): string[] | undefined {
  if (path !== 'id' || modifiers.anchored || !alternatives.every(isPlainValue)) return undefined;
  return alternatives.flat().map(({ text }) => text);
}

/** Every row has an id of its own, so looking a few up is far less work than trying them all. */
function idListTestOf(condition: Condition, index: CardIndex): RowTest | undefined {
  const ids = listedIds(condition);
  const listed = ids && new Set(index.rowsOfIds(ids));
  return listed && ((row) => listed.has(row));
}

/** Lists may name cards by oracle ids that the source no longer has. */
function withPresentIds({ path, alternatives }: Condition, index: CardIndex): Term[][] {
  if (path !== 'oracle_id') return alternatives;
  return alternatives.map((terms) =>
    terms.map((term) => ({ ...term, text: index.currentOracleId(term.text) })),
  );
}

function columnTestOf(condition: Condition, index: CardIndex): RowTest {
  const test = entryTestOf(condition);
  const columns = index.columnsUnder(
    condition.kind === 'legalities' ? 'legalities' : condition.path,
  );
  // A card's own `mana_cost` is that of its front only.
  const faces = condition.path === 'mana_cost' ? index.columnsUnder('card_faces.mana_cost') : [];
  const tests = [...columns, ...faces].map((column) =>
    column.where((entry) => !isEmpty(entry) && test(entry)),
  );
  // A record has no value when none of its members has one.
  if (test([])) tests.push((row) => columns.every((column) => column.codeAt(row) === 0));
  return anyOf(tests);
}

/** Turns a condition into a test of rows. Nothing of it becomes SQL or a regular expression. */
export function compileCondition(condition: Condition, index: CardIndex): RowTest {
  const tests = condition.others.map((other) => compileCondition(other, index));
  const alternatives = withPresentIds(condition, index).filter((terms) => {
    const test = fieldComparisonOf(terms, condition.path, index);
    if (test) tests.push(test);
    return !test;
  });
  const ofValues = { ...condition, alternatives };
  const holds = anyOf([idListTestOf(ofValues, index) ?? columnTestOf(ofValues, index), ...tests]);
  return condition.negated ? (row) => !holds(row) : holds;
}
