/*
 * Derives made-up vendor prices from a card's dollar market prices, finish by finish. The
 * generator is seeded with the card's id, so the same card with the same prices gets the same
 * result each time.
 */
import type { CardKingdomPrices, CardPrices } from '#cards/core/pure';
import type { FullCard } from '../catalogue/full-card';
import { SeededRandom } from '../random/seeded-random';
import { shareOf } from './cents';
import { FINISH_SUFFIXES } from './to-prices';

/** For the sample only: spreads its market prices into all price points of both dollar vendors. */
export function withMadeUpVendors(card: FullCard): FullCard {
  const random = new SeededRandom(`vendors ${card.id}`);
  const tcgplayer: CardPrices['tcgplayer'] = {};
  const cardkingdom: CardKingdomPrices = {};
  for (const suffix of FINISH_SUFFIXES) {
    const market = card.prices.scryfall?.[`usd${suffix}`];
    // A finish without a market price gets no entries at all.
    if (!market) continue;
    tcgplayer[`prices${suffix}`] = {
      low: shareOf(market, random.between(0.65, 0.9)),
      market,
      mid: shareOf(market, random.between(1.04, 1.2)),
      high: shareOf(market, random.between(1.6, 3)),
      directLow: shareOf(market, random.between(0.95, 1.1)),
    };
    // The other prices of this vendor are shares of this one, not of the market: 12.00 gives
    // 10.20, 7.20 and 5.40.
    const nearMint = shareOf(market, random.between(1.1, 1.4));
    cardkingdom[`usd${suffix}`] = nearMint;
    cardkingdom[`usd${suffix}_mid`] = shareOf(nearMint, 0.85);
    cardkingdom[`usd${suffix}_low`] = shareOf(nearMint, 0.6);
    cardkingdom[`usd${suffix}_buy`] = shareOf(nearMint, 0.45);
  }
  return { ...card, prices: { ...card.prices, tcgplayer, cardkingdom } };
}
