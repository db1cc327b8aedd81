import type { ActionSheetOptions } from '@ionic/core/components';
import type { CardLike } from '#cards/core';
import type { ActionMenuEntry } from '#ui';
import type { Nil } from '#util';
import type { PurchaseVendor } from './purchase-vendors';

export interface PurchaseMenuOptions {
  /** The vendors to offer. Empty or missing means all. */
  showVendors?: readonly PurchaseVendor[];
}

export type ZoneReader = (zone: 'main' | 'sb') => readonly CardLike[] | Nil;

/** Settings of the action sheet, such as `header`, win over the menu's own. */
export interface BulkPurchaseOptions
  extends PurchaseMenuOptions, Omit<ActionSheetOptions, 'buttons'> {
  showSellOptions?: boolean;
  /** Names each card's set in the list for TCGplayer. */
  strictVersions?: boolean;
  /** Lets Cardhoarder choose cheaper printings. */
  optimize?: boolean;
  /** Gives an entry's deck zone, so that Cardhoarder learns which cards are in the sideboard. */
  getZoneFn?: ZoneReader;
  /** The caller's own entries, after those of the vendors. */
  buttons?: readonly ActionMenuEntry[];
  /** The id of the list and its name in URL form; both go into Cardhoarder's reference. */
  trackingId?: string;
  trackingReference?: string;
  trackingCategory?: string;
  trackingLabel?: string;
  trackingVersion?: number;
}
