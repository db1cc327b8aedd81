import { type Binder, BINDER_TYPE_KEYS, type BinderType } from '#collection/core';

/** What the inventory binders of each type are worth. A type is left out until all of them have a price. */
export function totalValuesByType(
  binders: readonly Binder[],
  priceOf: (binder: Binder) => number | undefined,
): Partial<Record<BinderType, number>> {
  const sums = BINDER_TYPE_KEYS.map((type) => {
    const counted = binders.filter((binder) => binder.type === type && binder.inventoryEnabled);
    // An empty binder has no price, and must not hide the value of the others.
    const prices = counted.map(
      (binder) => priceOf(binder) ?? (Object.keys(binder.cards).length ? NaN : 0),
    );
    return [type, prices.reduce((sum, price) => sum + price, 0)] as const;
  });
  return Object.fromEntries(sums.filter(([, sum]) => sum > 0));
}
