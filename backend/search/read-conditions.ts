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

/** The conditions of a request, unless reading them or trying them on one card would take long. */
export function readConditions(texts: readonly string[]): Condition[] {
  if (sumOf(texts, piecesOf) > MAX_PIECES) refuse();
  const conditions = texts.flatMap((text) => parseCondition(text) ?? []);
  const all = conditions.flatMap(withOthers);
  if (all.length > MAX_CONDITIONS || sumOf(all, triedWordsOf) > MAX_TRIED_WORDS) refuse();
  return conditions;
}
