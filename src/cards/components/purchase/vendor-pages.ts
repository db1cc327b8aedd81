/*
 * Builds the links to the vendors' pages from the configured base URLs and adds the partner's
 * referral keys. The two mass entry pages can take a card list in the query, while the links for
 * upload and sell cart carry none. It opens nothing itself, and its only state is the settings,
 * which a caller may replace through the constructor.
 */
import { AppConstants, Environment, requestUrl } from '#core';

/** The URLs that take card lists. Without a partner id, the keys that would hold it stay out. */
export class VendorPages {
  constructor(private readonly settings = Environment.vendors) {}

  get cardKingdomSite(): string {
    return new URL(this.settings.CARDKINGDOM_URL).host.replace(/^www\./, '');
  }

  cardhoarderUpload({ reference, id, rental }: CardhoarderReferral): string {
    const { CARDHOARDER_URL, CARDHOARDER_AFFILIATE: affiliate } = this.settings;
    return requestUrl(CARDHOARDER_URL, ['decks', 'upload'], {
      is_rental: rental ? 1 : null,
      ref: `${rental ? 'rent,' : ''}deck,${reference},${id}`,
      utm_campaign: 'affiliate',
      utm_source: affiliate,
      utm_medium: 'deck',
      affiliate_id: affiliate,
    });
  }

  cardKingdomBuilder(list?: string): string {
    // Without a list, c is undefined, which suits a caller that posts the list as a form field.
    const query = { bulk: true, ...this.cardKingdomReferral(), c: list };
    return requestUrl(this.settings.CARDKINGDOM_URL, ['builder'], query);
  }

  cardKingdomSellCart(): string {
    const path = ['sellcart', 'load_json'];
    return requestUrl(this.settings.CARDKINGDOM_URL, path, this.cardKingdomReferral());
  }

  tcgplayerMassEntry(list: string): string {
    const { TCGPLAYER_URL, TCGPLAYER_PARTNER: partner } = this.settings;
    const url = requestUrl(TCGPLAYER_URL, ['massentry'], {
      productline: 'Magic',
      partner,
      utm_campaign: 'affiliate',
      utm_medium: partner,
      utm_source: partner,
      c: list,
    });
    // The tracking function gets the finished link, with partner keys and list already in it.
    return AppConstants.AFFILIATE.tcgplayer_tracking_url(url);
  }

  private cardKingdomReferral() {
    const partner = this.settings.CARDKINGDOM_PARTNER;
    return { partner, utm_source: partner, utm_medium: 'affiliate', utm_campaign: partner };
  }
}

export interface CardhoarderReferral {
  reference: string;
  id: string;
  rental?: boolean;
}
