import {
  defaultComparer,
  type SortComparer,
  type SortCriterion,
  type SortOrder,
  type SortStep,
  toSortSteps,
} from './sort-criteria';

export interface SortOptions {
  comparer?: SortComparer;
  /** Sorts the given list instead of a copy. It counts only together with a `comparer`. */
  inPlaceSorting?: boolean;
}

/** A list, ready to be sorted. Sorting is stable, and `Missing` is what a missing list gives. */
export interface Sorter<T, Missing = never> {
  asc(criterion?: SortCriterion<T>): T[] | Missing;
  desc(criterion?: SortCriterion<T>): T[] | Missing;
  by(criterion?: SortCriterion<T>): T[] | Missing;
}

export interface SorterFactory {
  <T>(values: readonly T[]): Sorter<T>;
  <T>(values: readonly T[] | undefined): Sorter<T, undefined>;
}

export function createSorterFactory(options: SortOptions = {}): SorterFactory {
  return <T>(values: readonly T[] | undefined): Sorter<T> => {
    const sortIn = (order: SortOrder) => (criterion?: SortCriterion<T>) => {
      if (!Array.isArray(values)) return values as never;
      const steps = toSortSteps(criterion, order, options.comparer ?? defaultComparer);
      const sorted = sortBySteps<T>(values, steps);
      return options.inPlaceSorting ? Object.assign(values, sorted) : sorted;
    };
    return { asc: sortIn(1), desc: sortIn(-1), by: sortIn(1) };
  };
}

function sortBySteps<T>(values: readonly T[], steps: readonly SortStep<T>[]): T[] {
  const items = values.filter((value) => value !== undefined);
  const compare = steps.reduceRight<ComparePositions>(
    (next, step) => comparePositions(items, step, next),
    () => 0,
  );
  const sorted: T[] = items
    .map((_, position) => position)
    .sort(compare)
    .map((position) => items[position]!);
  // Absent items have no keys to read. They go last, as in the language's own sort.
  while (sorted.length < values.length) sorted.push(undefined as T);
  return sorted;
}

type ComparePositions = (a: number, b: number) => number;

function comparePositions<T>(
  items: readonly T[],
  { keyOf, order, comparer }: SortStep<T>,
  breakTie: ComparePositions,
): ComparePositions {
  // Each key is worked out once, and those of a later step only when there is a tie to break.
  let keys: unknown[] | undefined;
  return (a, b) => {
    keys ??= items.map((item) => keyOf(item));
    const first = keys[a];
    const second = keys[b];
    if (first == null && second == null) return breakTie(a, b);
    return comparer(first, second, order) * order || breakTie(a, b);
  };
}
