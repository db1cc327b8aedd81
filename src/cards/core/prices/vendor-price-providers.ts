/*
 * Reads the prices of four single vendors from the card record. A subclass supplies its points,
 * its currency and pathOf, which turns a point's prop and the finish into keys, and the base class
 * does the rest. Both getPrice and getSortProperties go through locate, so the amount shown and
 * the field sorted on can't drift apart. Nothing is stored between calls, so one instance can
 * serve many cards.
 */
import type { Nil } from '#util';
import type { CardLike, PricePoint } from '../records';
import {
  finishSuffix,
  PriceProvider,
  type PriceQuery,
  TICKETS_DESCRIPTION,
} from './price-provider';

/** A vendor keeps each price at one place in the record, which serves for sorting as well. */
abstract class VendorPriceProvider extends PriceProvider {
  protected abstract readonly currency: string;

  /** The keys that lead from a card's `prices` to the amount. */
  protected abstract pathOf(prop: string, variation: PriceQuery['variation']): string[];

  /**
   * The currency is fixed for the vendor, so the query makes no difference here.
   */
  getCurrency(): string {
    return this.currency;
  }

  getPrice(card: CardLike | Nil, query?: PriceQuery): number | undefined {
    let value: unknown = card?.prices;
    // Walks down one key at a time. A missing card, vendor or finish makes the value undefined,
    // and the remaining keys leave it so.
    for (const key of this.locate(query)) value = (value as Record<string, unknown> | Nil)?.[key];
    // An amount that is not a number counts as no price, while 0 is passed on as it is.
    return typeof value === 'number' ? value : undefined;
  }

  getSortProperties(query?: PriceQuery): string[] {
    // For TCGplayer, "low" in foil gives the single path "prices.tcgplayer.prices_foil.low".
    return [['prices', ...this.locate(query)].join('.')];
  }

  private locate(query?: PriceQuery): string[] {
    // A point that the vendor lacks, or none at all, means the default one, so callers needn't
    // resolve it first.
    const point = this.getPoint(query?.point) ?? this.getPoint(this.defaultPoint);
    return this.pathOf(point?.prop ?? '', query?.variation);
  }
}

export class CardhoarderPriceProvider extends VendorPriceProvider {
  protected readonly id = 'cardhoarder';
  protected readonly name = 'CardHoarder';
  protected readonly currency = 'TIX';
  protected readonly defaultPoint = 'mid';
  /**
   * The point is called "mid" but reads the "tix" amount, so its value can't be used as a key.
   */
  protected readonly points: readonly PricePoint[] = [
    { name: 'Tix', value: 'mid', prop: 'tix', desc: TICKETS_DESCRIPTION },
  ];

  /**
   * finishSuffix is not used, as it would lead to "tix_etched". An etched query reads the plain
   * "tix", and a foil one "tix_foil".
   */
  protected pathOf(prop: string, variation: PriceQuery['variation']): string[] {
    // MTGO has no etched cards.
    return ['scryfall', variation === 'foil' ? `${prop}_foil` : prop];
  }
}

export class CardKingdomPriceProvider extends VendorPriceProvider {
  protected readonly id = 'cardkingdom';
  protected readonly name = 'Card Kingdom';
  protected readonly currency = 'USD';
  protected readonly defaultPoint = 'mid';
  /**
   * The props are endings that bring their own underscore. The one for "high" is empty because its
   * key ends with the finish.
   */
  protected readonly points: readonly PricePoint[] = [
    {
      name: 'Buylist Price',
      value: 'buy',
      prop: '_buy',
      desc: 'Only show prices at which CardKingdom will purchase cards from you.',
    },
    {
      name: 'High Price',
      value: 'high',
      prop: '',
      desc: "Only show prices at which CardKingdom will sell cards to you at 'Near Mint' condition.",
    },
    {
      name: 'Average Price',
      value: 'mid',
      prop: '_mid',
      desc: 'Show the average / currently available CardKingdom sales price.',
    },
    {
      name: 'Low Price',
      value: 'low',
      prop: '_low',
      desc: "Only show prices at which CardKingdom will sell cards to you at 'Good' condition.",
    },
  ];

  protected pathOf(prop: string, variation: PriceQuery['variation']): string[] {
    // The finish comes before the point: "buy" in foil gives "usd_foil_buy", and a plain "high"
    // gives "usd".
    return ['cardkingdom', `usd${finishSuffix(variation)}${prop}`];
  }
}

export class CardmarketPriceProvider extends VendorPriceProvider {
  protected readonly id = 'cardmarket';
  protected readonly name = 'CardMarket';
  protected readonly currency = 'EUR';
  protected readonly defaultPoint = 'eur';
  protected readonly points: readonly PricePoint[] = [
    {
      name: 'Euro',
      value: 'eur',
      prop: 'eur',
      desc: 'Only show prices from CardMarket European sources.',
    },
  ];

  protected pathOf(prop: string, variation: PriceQuery['variation']): string[] {
    // As there is one point, other points asked for end up here too: "low" in foil reads
    // "eur_foil".
    return ['scryfall', prop + finishSuffix(variation)];
  }
}

export class TcgplayerPriceProvider extends VendorPriceProvider {
  protected readonly id = 'tcgplayer';
  protected readonly name = 'TCGplayer';
  protected readonly currency = 'USD';
  protected readonly defaultPoint = 'market';
  protected readonly points: readonly PricePoint[] = [
    {
      name: 'Low',
      value: 'low',
      prop: 'low',
      desc: 'Only show TCG low prices - cheapest available.',
    },
    {
      name: 'Market',
      value: 'market',
      prop: 'market',
      desc: 'Only show TCG market prices - often takes several days to show recently updated trends.',
    },
    {
      name: 'Mid',
      value: 'mid',
      prop: 'mid',
      desc: 'Only show TCG mid prices - sometimes inflated by price spikes.',
    },
    {
      name: 'High',
      value: 'high',
      prop: 'high',
      desc: 'Only show TCG high prices - often inflated or unrealistic.',
    },
    {
      name: 'Direct Low',
      value: 'directLow',
      prop: 'directLow',
      desc: 'Only show TCG Direct low prices - for stores.',
    },
  ];

  protected pathOf(prop: string, variation: PriceQuery['variation']): string[] {
    // The finish belongs to the middle key, not the last: "market" in etched gives "tcgplayer",
    // "prices_etched", "market".
    return ['tcgplayer', `prices${finishSuffix(variation)}`, prop];
  }
}
