/*
 * Builds the action sheet for a whole list of cards and hands the list to the chosen vendor. The
 * length of the list decides, on native platforms, which vendors can be offered; where the forms
 * no longer fit, an entry leads to the website instead. Each entry first tracks the choice and
 * then calls the hand-off, which does the sending. The caller's options serve three readers: this
 * menu, the hand-off and the action sheet itself.
 */
import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import { openOutline } from 'ionicons/icons';
import type { CardLike } from '#cards/core';
import { AccessService, AppConstants, PlatformService, TrackingService } from '#core';
import { BrowserService } from '#shell/services';
import { type ActionMenuEntry, ActionMenuService } from '#ui';
import type { BulkPurchaseOptions } from './purchase-options';
import type { PurchaseVendor } from './purchase-vendors';
import { isOffered, VENDOR_NAMES, vendorIcon } from './vendor-entries';
import { VendorHandOff } from './vendor-hand-off';

/** The native shells can only open URLs, which hold this many entries as a form or as plain lines. */
const MAX_FORM_ENTRIES = 200;
/**
 * Both limits are inclusive: 1999 entries still go out as lines, 2000 don't.
 */
const MAX_LINE_ENTRIES = 1999;

/** The vendors that take a whole list of cards. */
@Service()
export class BulkPurchaseMenu {
  private readonly platform = inject(PlatformService);
  private readonly access = inject(AccessService);
  private readonly tracking = inject(TrackingService);
  private readonly menus = inject(ActionMenuService);
  private readonly browser = inject(BrowserService);
  private readonly handOff = inject(VendorHandOff);

  constructor() {
    addIcons({ openOutline });
  }

  async show(cards: readonly CardLike[], options: BulkPurchaseOptions = {}): Promise<void> {
    // The options of this menu are taken out by name so that the rest can be spread into the
    // action sheet. A new option has to be added here too, or it ends up in the sheet's settings.
    const {
      trackingId: id = 'cards',
      trackingReference: reference = 'quivane-referred-purchase',
      trackingCategory = 'card-actions',
      trackingLabel = 'cards',
      trackingVersion: value = 0,
      buttons = [],
      showSellOptions,
      subHeader,
      showVendors,
      strictVersions,
      optimize,
      getZoneFn,
      ...sheet
    } = options;
    const track = (event: string, label = trackingLabel, category = trackingCategory) =>
      void this.tracking.track(event, { category, label, value });
    // The request is counted even for an empty list, which then opens no menu.
    track('bulk-purchase-menu-show');
    if (!cards.length) return;

    const native = this.platform.isNative();
    const fitsForm = !native || cards.length <= MAX_FORM_ENTRIES;
    const fitsLines = !native || cards.length <= MAX_LINE_ENTRIES;
    const site = AppConstants.APP_DOMAIN;
    // An entry appears only if the list fits and the vendor is offered. The vendor check reads the
    // full options, because the caller can limit the vendors there.
    const entry = (verb: string, vendor: PurchaseVendor, fits: unknown, send: () => unknown) => ({
      text: `${verb} on ${VENDOR_NAMES[vendor]}`,
      icon: vendorIcon(vendor),
      when: fits && isOffered(vendor, this.access, options),
      handler: () => {
        // Sales go under a label and category of their own. Buying and renting share the vendor's
        // label, so the events don't tell them apart.
        if (verb === 'Sell') track('bulk-purchase', 'cardkingdom-buylist', 'binder-actions');
        else track('bulk-purchase', vendor);
        return send();
      },
    });
    // Returns the function for the entry, so nothing is sent while the menu is being built.
    const toCardhoarder = (rental: boolean) => () =>
      this.handOff.toCardhoarder(cards, { id, reference, rental }, options);
    // Only native platforms can get this entry, from 201 cards on, since elsewhere the form fits
    // at any length.
    const website: ActionMenuEntry = {
      text: `Continue on ${site}`,
      icon: 'open-outline',
      when: !fitsForm,
      handler: () => {
        track('bulk-purchase-use-website', this.platform.getMode());
        return this.browser.openCurrentInBrowser();
      },
    };

    // The order matters: the caller's settings come after the menu's header and class and so
    // replace them, but before the tracking, the cancel entry and the entries, which they can't
    // replace.
    await this.menus.show({
      header: 'Select vendor',
      subHeader:
        subHeader || (native ? `More buying options available on ${site}` : 'Bulk purchase cards'),
      cssClass: 'action-sheet-deck-purchase-menu',
      ...sheet,
      track,
      cancel: { event: 'bulk-purchase-menu-cancel' },
      entries: [
        website,
        entry('Buy', 'cardhoarder', fitsForm, toCardhoarder(false)),
        entry('Rent', 'cardhoarder', fitsForm, toCardhoarder(true)),
        entry('Sell', 'cardkingdom', fitsForm && showSellOptions, () =>
          this.handOff.toBuylist(cards),
        ),
        entry('Buy', 'cardkingdom', fitsLines, () => this.handOff.toCardKingdom(cards)),
        entry('Buy', 'tcgplayer', fitsLines, () => this.handOff.toTcgplayer(cards, options)),
        ...buttons,
      ],
    });
  }
}
