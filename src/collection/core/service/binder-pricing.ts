import type { BasisOptions } from '#cards/core';

/**
 * How every screen values a binder's cards: at the price of the finish that is held. A finish
 * without a price counts as nothing, so neither an average nor a ticket price stands in for it.
 */
export function binderPricing(point: string): BasisOptions {
  return { detail: { point, default: false }, useVariation: true };
}
