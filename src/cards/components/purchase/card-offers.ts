import type { CardLike } from '#cards/core';
import type { PurchaseVendor } from './purchase-vendors';

export interface CardOffer {
  vendor: PurchaseVendor;
  url: string;
  etched: boolean;
  /** The price: in tickets at Cardhoarder, else in US dollars; 0 when unknown. */
  price: number;
}

/** Where a card can be bought, in the order of the menu. */
export function cardOffers({ purchase_uris: links, prices }: CardLike): CardOffer[] {
  const { scryfall, cardkingdom: kingdom, tcgplayer } = prices ?? {};
  const { prices: plain, prices_foil: foil, prices_etched: etched } = tcgplayer ?? {};
  const offer = (vendor: PurchaseVendor, url: string | undefined, known: (number | undefined)[]) =>
    url ? [{ vendor, url, etched: false, price: known.find(Boolean) ?? 0 }] : [];
  const etchedOffer: typeof offer = (...facts) =>
    offer(...facts).map((found) => ({ ...found, etched: true }));
  return [
    ...offer('cardhoarder', links?.cardhoarder, [scryfall?.tix, scryfall?.tix_foil]),
    ...offer('cardkingdom', links?.cardkingdom, [
      kingdom?.usd_low,
      kingdom?.usd,
      kingdom?.usd_foil_low,
      kingdom?.usd_foil,
    ]),
    ...etchedOffer('cardkingdom', links?.cardkingdom_etched, [
      kingdom?.usd_low_etched,
      kingdom?.usd_etched_low,
      kingdom?.usd_etched,
      kingdom?.usd_foil_low_etched,
      kingdom?.usd_foil_etched,
    ]),
    ...offer('cardmarket', links?.cardmarket, []),
    ...offer('tcgplayer', links?.tcgplayer, [plain?.market, plain?.mid, foil?.market, foil?.mid]),
    ...etchedOffer('tcgplayer', links?.tcgplayer_etched, [
      etched?.market,
      etched?.mid,
      foil?.market,
      foil?.mid,
    ]),
  ];
}

/** Card Kingdom's offer, unless it has no price or TCGplayer is known to ask less. */
export function bestOffer(offers: readonly CardOffer[]): CardOffer | undefined {
  const kingdom = offers.findLast(({ vendor }) => vendor === 'cardkingdom');
  const isBetter = ({ vendor, price }: CardOffer) =>
    vendor === 'tcgplayer' && (!kingdom?.price || (price > 0 && price < kingdom.price));
  return offers.findLast(isBetter) ?? kingdom;
}
