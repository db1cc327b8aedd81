/*
 * Groups rows by finish to set the order of ties, then sorts them by mode with prices for each
 * row's finish.
 */
import {
  type CardLike,
  type CardPriceSortOptions,
  getSupportedFinish,
  sortByMode,
} from '#cards/core';

/** A sorted copy. Rows that the mode doesn't tell apart go etched, foil, nonfoil. */
export function sortRows<Row extends CardLike>(
  rows: readonly Row[],
  mode: string,
  getPriceFn: CardPriceSortOptions['getPriceFn'],
): Row[] {
  // Rows without a set_code are dropped, so the result can be shorter than the input. Within a
  // group the rows keep their order.
  const {
    etched = [],
    foil = [],
    nonfoil = [],
    other = [],
  } = Object.groupBy(
    rows.filter((row) => row.set_code),
    ({ details }) => rankOf(details?.finish),
  );
  const getVariationFn = (card: CardLike) =>
    getSupportedFinish(card, { finish: card.details?.finish });
  return sortByMode(mode, etched.concat(foil, nonfoil, other), {
    prices: { getPriceFn, getVariationFn },
  });
}

function rankOf(finish: string | undefined) {
  // A missing or unknown finish ends up in the last group.
  return finish === 'etched' || finish === 'foil' || finish === 'nonfoil' ? finish : 'other';
}
