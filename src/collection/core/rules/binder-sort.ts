/*
 * Sorts binders by name, date or price. Each call first makes a copy ordered by name and id, and
 * the other modes sort that again; since sorting is stable, ties keep the first order.
 */
import type { Nil } from '#util';
import type { BinderLike, BinderSortMode } from '../records';
import { getBinderName } from './binder-names';

export interface BinderSortOptions<B> {
  getPrice?: (binder: B) => number | Nil;
}

export class BinderSort {
  /** A sorted copy. Binders that the mode does not tell apart go by name, then by id. */
  static sort<B extends BinderLike>(
    binders: readonly B[] | Nil,
    mode: BinderSortMode | Nil,
    { getPrice }: BinderSortOptions<B> = {},
  ): B[] {
    // Numeric, so 'Binder 2' comes before 'binder 10'; base sensitivity ignores case and accents.
    const { compare } = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
    const byName = (a: B, b: B) => compare(getBinderName(a), getBinderName(b));
    const sorted = (binders ?? []).toSorted(
      (a, b) => byName(a, b) || compare(a.id ?? '', b.id ?? ''),
    );
    // Keys are read once per binder. A missing or NaN number becomes 0, so among positive ones it
    // comes first ascending and last descending.
    const byNumber = (read: (binder: B) => number | Nil, direction: 1 | -1) =>
      sorted
        .map((binder) => ({ binder, key: direction * (read(binder) || 0) }))
        .sort((a, b) => a.key - b.key)
        .map(({ binder }) => binder);

    const byTime = (direction: 1 | -1) =>
      byNumber(({ updated }) => new Date(updated ?? 0).getTime(), direction);
    const byPrice = (direction: 1 | -1) => byNumber((binder) => getPrice?.(binder), direction);
    const rules: Record<BinderSortMode, () => B[]> = {
      'name: a-z': () => sorted,
      'name: z-a': () => sorted.sort((a, b) => byName(b, a)),
      oldest: () => byTime(1),
      recent: () => byTime(-1),
      'price: low to high': () => byPrice(1),
      'price: high to low': () => byPrice(-1),
    };
    return rules[mode ?? 'name: a-z']();
  }
}
