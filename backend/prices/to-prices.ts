/*
 * Converts the prices of a bulk record into the nested form that cards carry, first by currency
 * and finish, then the dollar amounts again by finish.
 */
import type { CardPrices, CurrencyPrices, FinishSuffix } from '#cards/core/pure';
import type { BulkCard, BulkPriceKey } from '../catalogue/bulk-card';

export const FINISH_SUFFIXES: FinishSuffix[] = ['', '_foil', '_etched'];

const KEYS: BulkPriceKey[] = [
  'usd',
  'usd_foil',
  'usd_etched',
  'eur',
  'eur_foil',
  'eur_etched',
  'tix',
];

/** The dollar amounts of the bulk format are TCGplayer's market prices, so they appear twice. */
export function toPrices({ prices }: BulkCard): CardPrices {
  const scryfall: CurrencyPrices = {};
  for (const key of KEYS) {
    // A missing price becomes NaN and null becomes 0, and both fail the check below, so their keys
    // stay absent.
    const amount = Number(prices?.[key]);
    if (amount > 0 && amount < Infinity) scryfall[key] = amount;
  }
  const tcgplayer: CardPrices['tcgplayer'] = {};
  for (const suffix of FINISH_SUFFIXES) {
    // With usd_foil at 2.5, the suffix "_foil" gives prices_foil: { market: 2.5 }.
    const market = scryfall[`usd${suffix}`];
    if (market) tcgplayer[`prices${suffix}`] = { market };
  }
  return { tcgplayer, scryfall };
}
