/** Prices by vendor, point and finish. An amount of 0 means that there is no price. */
export interface CardPrices {
  tcgplayer?: Partial<Record<`prices${FinishSuffix}`, TcgplayerPrices>>;
  scryfall?: CurrencyPrices;
  cardkingdom?: CardKingdomPrices;
  /** Over all printings of the card. */
  summary?: Partial<Record<PriceRange, CurrencyPrices>> & { updated?: string };
}

export type FinishSuffix = '' | '_foil' | '_etched';

/** US dollars, euros, or the event tickets of MTGO. */
export type PriceBase = 'usd' | 'eur' | 'tix';

export type PriceRange = 'lowest' | 'budget' | 'average' | 'highest';

export type CurrencyPrices = Partial<Record<`${PriceBase}${FinishSuffix}`, number>>;

/** TCGplayer's prices in US dollars. */
export type TcgplayerPrices = Partial<
  Record<'low' | 'market' | 'mid' | 'high' | 'directLow', number>
>;

/**
 * Card Kingdom's prices in US dollars: Near Mint without a suffix, else buylist, average and Good.
 */
export type CardKingdomPrices = Partial<
  Record<`usd${FinishSuffix}${'' | '_buy' | '_mid' | '_low'}` | EtchedLast, number>
>;

/** Some records name the etched finish after the point. */
type EtchedLast = `usd${'_low' | '_foil' | '_foil_low'}_etched`;

export type CardPurchaseUris = Partial<
  Record<
    | 'cardhoarder'
    | 'cardkingdom'
    | 'cardkingdom_etched'
    | 'cardmarket'
    | 'tcgplayer'
    | 'tcgplayer_etched',
    string
  >
>;

/** One day of a price history, with an amount under the name of each price point. */
export interface PriceTrendPoint {
  date: string;
  [point: string]: number | string | undefined;
}

/** Price changes by period, then by price point. */
export type PriceMotionTable = Record<string, Record<string, number>>;

export interface PriceMotionTables {
  difference?: PriceMotionTable;
  percent?: PriceMotionTable;
}

/** A printing's recent price movement, with its history under the name of each period. */
export interface CardPriceMotion {
  motion?: PriceMotionTables;
  [period: string]: PriceTrendPoint[] | PriceMotionTables | undefined;
}
