import { HttpError } from '../http/http-error';
import { type Condition, isPlainValue, parseCondition } from './parse-condition';

/** More than the ids that fit into a request. */
const MAX_PIECES = 120_000;
/**
 * The limit on search words. Each is tried on every distinct value of its field, unlike an id or
 * code.
 */
const MAX_TRIED_WORDS = 5000;
const MAX_CONDITIONS = 250;

/** "~name=bolt" or "cmc=>=1", but not the query language's "name:bolt" or "mv>=1". */
const KEY_AND_VALUE = /^\W*(?:\w[^=<>:!]*)?=/;

const piecesOf = (text: string) => text.split(/[\s,+|]/, MAX_PIECES + 1).length;
const sumOf = <T>(items: readonly T[], count: (item: T) => number) =>
  items.reduce((sum, item) => sum + count(item), 0);

function triedWordsOf({ kind, alternatives }: Condition): number {
  const tried = alternatives.filter((terms) => kind !== 'code' || !isPlainValue(terms)).flat();
  return sumOf(tried, ({ text, quoted }) => (quoted ? 1 : piecesOf(text)));
}

function withOthers(condition: Condition): Condition[] {
  return [condition, ...condition.others.flatMap(withOthers)];
}

function refuse(): never {
  throw new HttpError(400, 'The search has too many terms.');
}

/**
 * The conditions of a request. Refuses texts that are not "key=value", which would otherwise find
 * every card, and conditions that would take long to read or to try on one card.
 */
export function readConditions(texts: readonly string[]): Condition[] {
  if (sumOf(texts, piecesOf) > MAX_PIECES) refuse();
  if (!texts.every((text) => KEY_AND_VALUE.test(text))) {
    throw new HttpError(400, 'A condition must have the form "key=value", such as "cmc=>=1".');
  }
  const conditions = texts.flatMap((text) => parseCondition(text) ?? []);
  const all = conditions.flatMap(withOthers);
  if (all.length > MAX_CONDITIONS || sumOf(all, triedWordsOf) > MAX_TRIED_WORDS) refuse();
  return conditions;
}
