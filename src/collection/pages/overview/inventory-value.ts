import type { Binder } from '#collection/core';

/** What the haves and the trades are worth together: NaN until each of these binders has a price. */
export function inventoryValue(
  binders: readonly Binder[],
  priceOf: (binder: Binder) => number | undefined,
): number {
  return binders
    .filter(({ inventoryEnabled }) => inventoryEnabled)
    .filter(({ type }) => type === 'haves' || type === 'trades')
    .map((binder) => {
      // An empty binder has no price, and must not hide the value of the others.
      const isEmpty = !Object.keys(binder.cards).length;
      return priceOf(binder) ?? (isEmpty ? 0 : NaN);
    })
    .reduce((sum, price) => sum + price, 0);
}
