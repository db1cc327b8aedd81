import { isArray, isObject } from '../objects/kinds';
import { fieldReader } from '../objects/own-keys';

export type SortOrder = 1 | -1;

/** Compares two keys for an ascending sort; the result is multiplied by the order afterwards. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each criterion has its own kind of key
export type SortComparer = (a: any, b: any, order: SortOrder) => number;

/** What to compare: the item itself (`true`), one of its fields, or a function's result. */
export type SortKey<T> = true | (keyof NonNullable<T> & string) | ((item: T) => unknown);

export interface DirectedCriterion<T> {
  asc?: SortKey<T> | readonly SortKey<T>[];
  desc?: SortKey<T> | readonly SortKey<T>[];
  comparer?: SortComparer;
}

/** In a list, a bare key keeps the direction and comparer of the criterion before it. */
export type SortCriterion<T> =
  SortKey<T> | DirectedCriterion<T> | readonly (SortKey<T> | DirectedCriterion<T>)[];

export interface SortStep<T> {
  keyOf: (item: T) => unknown;
  order: SortOrder;
  comparer: SortComparer;
}

/** Nil keys go last in either direction, and keys of different kinds are kept apart. */
export const defaultComparer: SortComparer = (a, b, order) => {
  if (a == null) return b == null ? 0 : order;
  if (b == null) return -order;
  if (typeof a !== typeof b) return typeof a < typeof b ? -1 : 1;
  if (a < b) return -1;
  if (a > b) return 1;
  // NaN is neither less nor greater than anything, which would leave the other keys unsorted.
  return (Number(Number.isNaN(a)) - Number(Number.isNaN(b))) * order;
};

/** Spells a criterion out as the comparisons to make, one after the other. */
export function toSortSteps<T>(
  criterion: SortCriterion<T> | undefined,
  order: SortOrder,
  comparer: SortComparer,
): SortStep<T>[] {
  const criteria = (isArray(criterion) ? criterion : [criterion]) as SortCriterion<T>[];
  const steps: SortStep<T>[] = [];
  for (const entry of criteria.length ? criteria : [true]) {
    if (isObject(entry)) {
      steps.push(...directedSteps<T>(entry, comparer));
      continue;
    }
    if (criteria.length === 1 && typeof entry === 'string' && entry.includes('.')) {
      throw invalid('String syntax not allowed for nested properties.');
    }
    steps.push({ order, comparer, ...steps.at(-1), keyOf: keyReader(entry) });
  }
  return steps;
}

function directedSteps<T>(criterion: DirectedCriterion<T>, comparer: SortComparer): SortStep<T>[] {
  const { asc, desc } = criterion;
  if (!asc && !desc) throw invalid('Expected `asc` or `desc` property');
  if (asc && desc) throw invalid('Ambiguous object with `asc` and `desc` config properties');
  return toSortSteps(asc || desc, asc ? 1 : -1, criterion.comparer ?? comparer);
}

function keyReader<T>(key: unknown): (item: T) => unknown {
  if (typeof key === 'function') return key as (item: T) => unknown;
  return typeof key === 'string' ? fieldReader(key) : (item) => item;
}

function invalid(reason: string): Error {
  return new Error(`Invalid sort config: ${reason}`);
}
