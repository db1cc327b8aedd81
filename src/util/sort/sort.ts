/*
 * Offers sorting as one object, whose `by`, `asc` and `desc` each make a sorter for the list and
 * run it at once. `values` hands out that sorter instead, and `instance` the factory behind it.
 */
import type { SortCriterion } from './sort-criteria';
import { createSorterFactory, type Sorter, type SorterFactory, type SortOptions } from './sorter';

export type {
  DirectedCriterion,
  SortComparer,
  SortCriterion,
  SortKey,
  SortOrder,
} from './sort-criteria';
export type { Sorter, SorterFactory, SortOptions } from './sorter';

interface SortOperation {
  <T>(values: readonly T[], criterion?: SortCriterion<T>): T[];
  <T>(values: readonly T[] | undefined, criterion?: SortCriterion<T>): T[] | undefined;
}

const defaultFactory = createSorterFactory();

/**
 * Without a comparer the other options are dropped: `{ inPlaceSorting: true }` alone still sorts a
 * copy.
 */
function instance(options?: SortOptions): SorterFactory {
  return options?.comparer ? createSorterFactory(options) : defaultFactory;
}

function values<T>(list: readonly T[], options?: SortOptions): Sorter<T>;
function values<T>(list: readonly T[] | undefined, options?: SortOptions): Sorter<T, undefined>;
function values<T>(list: readonly T[] | undefined, options?: SortOptions): Sorter<T, undefined> {
  return instance(options)(list);
}

/**
 * A missing list comes back as undefined; the cast hides this, and the second overload of
 * `SortOperation` tells callers.
 */
function operation(name: keyof Sorter<unknown>): SortOperation {
  return <T>(list: readonly T[] | undefined, criterion?: SortCriterion<T>) =>
    values(list)[name](criterion) as T[];
}

/** Stable sorting of a copy, by one criterion or several, with nil keys last. */
export const Sort = {
  by: operation('by'),
  asc: operation('asc'),
  desc: operation('desc'),
  instance,
  values,
} as const;
