export function toCents(amount: number): number {
  return Math.round(amount * 100) / 100;
}

/** A share of a price, never less than a cent; nothing where there is no price. */
export function shareOf(price: number | undefined, share: number): number | undefined {
  return price ? Math.max(0.01, toCents(price * share)) : undefined;
}
