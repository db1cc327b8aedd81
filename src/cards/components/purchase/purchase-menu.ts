/*
 * Shows where one card can be bought and opens the chosen link in the system browser. The offers
 * come from the card's own links and prices, are cut down to the vendors on offer, and each
 * becomes an entry with its price. One of them is marked as the best. A choice is tracked before
 * the link opens.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type CardLike, CurrencyService, getName, PriceContext } from '#cards/core';
import { AccessService, TrackingService } from '#core';
import { BrowserService, SYSTEM_BROWSER } from '#shell/services';
import { ActionMenuService } from '#ui';
import { Dates, Time } from '#util';
import { bestOffer, type CardOffer, cardOffers } from './card-offers';
import type { PurchaseMenuOptions } from './purchase-options';
import { isOffered, VENDOR_NAMES, vendorIcon } from './vendor-entries';

const CATEGORY = 'card-actions';

/** The vendors that sell one card, with their prices. */
@Service()
export class PurchaseMenu {
  private readonly access = inject(AccessService);
  private readonly tracking = inject(TrackingService);
  private readonly menus = inject(ActionMenuService);
  private readonly browser = inject(BrowserService);
  private readonly prices = inject(PriceContext);
  /**
   * Kept as a stream; each menu waits for its first value before it writes a price.
   */
  private readonly rates$ = inject(CurrencyService).getConfig$();

  async show(card: CardLike, options: PurchaseMenuOptions = {}): Promise<void> {
    // The texts of a menu are written once, so the exchange rates have to be there first.
    await firstValueFrom(this.rates$);
    // The filter runs before the best offer is chosen, so a vendor that isn't on the menu can't be
    // the recommended one.
    const offers = cardOffers(card).filter(({ vendor }) => isOffered(vendor, this.access, options));
    // The entries below are compared with this very object. A copy of the offers made in between
    // would lose the mark.
    const best = bestOffer(offers);
    await this.menus.show({
      header: getName(card),
      subHeader: offers.length ? ageOfPrices(card) : 'No vendor is known to sell this card.',
      cssClass: 'action-sheet-card-menu',
      track: (event) => this.tracking.track(event, { category: CATEGORY, label: card.name }),
      showEvent: 'purchase-menu-show',
      cancel: { event: 'purchase-menu-cancel' },
      entries: offers.map((offer) => ({
        text: this.describe(offer),
        icon: vendorIcon(offer.vendor),
        cssClass: offer === best ? 'secondary' : undefined,
        // The handler keeps the whole offer, so two offers of one vendor, plain and etched, each
        // open their own link.
        handler: () => this.visit(offer),
      })),
    });
  }

  /**
   * Pieces that are empty are dropped. A price of 0 means unknown and leaves only the vendor's
   * name, while 7 dollars for an etched card read as name, $7.00 and Etched. Ticket prices are
   * printed as they are, without conversion.
   */
  private describe({ vendor, price, etched }: CardOffer): string {
    const amount = vendor === 'cardhoarder' ? `${price} tix` : this.prices.format(price);
    const pieces = [`Buy on ${VENDOR_NAMES[vendor]}`, price && amount, etched && 'Etched'];
    return pieces.filter(Boolean).join(' — ');
  }

  private async visit({ vendor, url }: CardOffer): Promise<void> {
    const details = { category: CATEGORY, label: vendor, segment: 'affiliate' };
    // Not awaited, so a slow tracking call doesn't hold up the opening of the link.
    void this.tracking.track('card-purchase', details);
    await this.browser.open({ url, windowName: SYSTEM_BROWSER });
  }
}

function ageOfPrices(card: CardLike): string {
  // Without a usable date the menu says that prices may differ and names no age.
  const updated = Dates.ensureDate(card.prices?.summary?.updated);
  return updated
    ? `Market prices updated: ${Time.getElapsedTime(new Date(), updated)}.`
    : 'Market prices may differ from vendor listings.';
}
