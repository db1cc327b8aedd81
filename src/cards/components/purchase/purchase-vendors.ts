/*
 * Keeps the vendors in one tuple, from which their type is derived, and tells whether a card has a
 * link to any of them.
 */
import type { CardLike } from '#cards/core';
import type { Nil } from '#util';

export const PURCHASE_VENDORS = ['cardhoarder', 'cardmarket', 'cardkingdom', 'tcgplayer'] as const;

export type PurchaseVendor = (typeof PURCHASE_VENDORS)[number];

/** Links to etched printings don't count. */
export function hasPurchaseLinks(card: CardLike | Nil): boolean {
  return PURCHASE_VENDORS.some((vendor) => card?.purchase_uris?.[vendor]);
}
