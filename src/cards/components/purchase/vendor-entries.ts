import type { AccessService } from '#core';
import type { PurchaseMenuOptions } from './purchase-options';
import type { PurchaseVendor } from './purchase-vendors';

export const VENDOR_NAMES: Record<PurchaseVendor, string> = {
  cardhoarder: 'Cardhoarder',
  cardkingdom: 'Card Kingdom',
  cardmarket: 'Cardmarket',
  tcgplayer: 'TCGplayer',
};

export function vendorIcon(vendor: PurchaseVendor): string {
  return `assets/img/purchase-icons/${vendor}.svg`;
}

/** Whether the user may buy from the vendor, and the caller wants it in the menu. */
export function isOffered(
  vendor: PurchaseVendor,
  access: AccessService,
  { showVendors }: PurchaseMenuOptions,
): boolean {
  const rule = access.actions.cards.PURCHASE[vendor.toUpperCase() as Uppercase<PurchaseVendor>];
  return access.can(rule) && (!showVendors?.length || showVendors.includes(vendor));
}
