/*
 * Pins down which price wins when several are present or the wanted one is missing. The tables
 * cover the combined source first, then the single vendors, the default price and the summaries.
 * Amounts within a case mostly differ, so that the number tells which field was read.
 */
import type { CardLike, CardPrices } from '../records';
import { buildCard } from '../testing/card-fixtures';
import { CombinedPriceProvider } from './combined-price-provider';
import { lookUpPrice, lookUpPriceSummary, type PriceOptions } from './price-lookups';
import {
  CardhoarderPriceProvider,
  CardKingdomPriceProvider,
  CardmarketPriceProvider,
  TcgplayerPriceProvider,
} from './vendor-price-providers';

const combined = CombinedPriceProvider.instance;
/**
 * The foil entry names its finish in `details`, whereas the etched card just exists in no other
 * finish; both ways must lead to the right price keys.
 */
const foil: CardLike = { details: { finish: 'foil' } };
const etched: CardLike = { finishes: ['etched'] };
const online: CardLike = { games: ['mtgo'] };

/**
 * Number and currency are compared as one string, so a right amount under a wrong currency fails.
 */
function text({ price, currency }: { price: number | null; currency: string | null }): string {
  return `${price} ${currency}`;
}

describe('price lookup', () => {
  // The 4 USD of the second vendor tells two fallback orders apart: `getPriceDetail` tries
  // `cardkingdom` before `scryfall`, while `getDefaultPrice` would give 5. A price that is missing
  // altogether comes out as 0, not null. Naming a point, even as `preferredPoint`, rules tickets
  // out unless `default` allows them.
  it.each<[string, CardLike, CardPrices, PriceOptions, string]>([
    [
      'the held finish',
      foil,
      { tcgplayer: { prices: { market: 1 }, prices_foil: { market: 2.5 } } },
      {},
      '2.5 USD',
    ],
    ['a similar point', foil, { tcgplayer: { prices_foil: { low: 1.2 } } }, {}, '1.2 USD'],
    [
      'a second vendor',
      etched,
      { cardkingdom: { usd_etched: 4 }, scryfall: { usd_etched: 5 } },
      {},
      '4 USD',
    ],
    ['a third vendor', etched, { scryfall: { usd_etched: 5 } }, {}, '5 USD'],
    [
      'euros',
      {},
      { scryfall: { eur: 2 }, tcgplayer: { prices: { market: 3 } } },
      { point: 'eur' },
      '2 EUR',
    ],
    [
      'dollars for want of euros',
      {},
      { tcgplayer: { prices: { market: 3 } } },
      { point: 'eur' },
      '3 USD',
    ],
    ['neither', {}, {}, { point: 'eur' }, '0 EUR'],
    [
      'tickets of any finish',
      foil,
      { scryfall: { tix: 1, tix_foil: 2 } },
      { point: 'tix' },
      '1 TIX',
    ],
    ['average tickets', foil, { summary: { average: { tix_foil: 6 } } }, { point: 'tix' }, '6 TIX'],
    ['tickets when nothing was asked for', online, { scryfall: { tix: 1 } }, {}, '1 TIX'],
    [
      'no tickets for a chosen point',
      online,
      { scryfall: { tix: 1 } },
      { preferredPoint: 'low' },
      '0 USD',
    ],
    [
      'tickets where allowed',
      online,
      { scryfall: { tix: 1 } },
      { point: 'low', default: true },
      '1 TIX',
    ],
  ])('gives %s', (_, fixture, prices, options, expected) => {
    expect(text(lookUpPrice(buildCard({ ...fixture, prices }), options))).toBe(expected);
  });

  // Each row gives the vendor, point and finish, then the path to sort by and the price to expect.
  // The first row shows that tickets have no etched price of their own, and the last that `buy`
  // reads the market price.
  it.each([
    [new CardhoarderPriceProvider(), 'mid', 'etched', 'prices.scryfall.tix', '1 TIX'],
    [new CardKingdomPriceProvider(), 'buy', 'foil', 'prices.cardkingdom.usd_foil_buy', '3 USD'],
    [new CardmarketPriceProvider(), 'eur', 'foil', 'prices.scryfall.eur_foil', '2 EUR'],
    [
      new TcgplayerPriceProvider(),
      'buy',
      'etched',
      'prices.tcgplayer.prices_etched.market',
      '4 USD',
    ],
  ] as const)(
    'reads and sorts on one vendor (%#)',
    (provider, point, variation, path, expected) => {
      // The four amounts are all different, so reading another vendor's field can't pass
      // unnoticed.
      const prices = {
        scryfall: { tix: 1, eur_foil: 2 },
        cardkingdom: { usd_foil_buy: 3 },
        tcgplayer: { prices_etched: { market: 4 } },
      };
      expect(text(lookUpPrice({ prices }, { provider, point, variation }))).toBe(expected);
      // The sort path must name the very field that the lookup read, or a list would be ordered by
      // other numbers than it shows.
      expect(provider.getSortProperties({ point, variation })).toEqual([path]);
    },
  );

  it('labels a dollar amount as dollars in the detail, too', () => {
    // The card has no euro price, so the search ends at a dollar amount, and the currency has to
    // change with it.
    const card = buildCard({ prices: { cardkingdom: { usd: 3 } } });
    expect(text(combined.getPriceDetail(card, { point: 'eur', defaultSimilar: true }))).toBe(
      '3 USD',
    );
  });

  // In the first row a market price of 0 is passed over, and `scryfall` at 2 comes before the mid
  // price of 3. The ticket row gives 5 and not 9, since a card on paper takes its tickets from the
  // summary. A foil card that is only online prefers `tix_foil`, unlike a lookup by the ticket
  // point. An Arena card has neither price nor currency.
  it.each<[CardLike, CardPrices, string | undefined, string]>([
    [
      {},
      { scryfall: { usd: 2 }, tcgplayer: { prices: { market: 0, mid: 3 } } },
      undefined,
      '2 USD',
    ],
    [{}, { summary: { budget: { eur: 4 } } }, 'eur', '4 EUR'],
    [{}, { scryfall: { tix: 9 }, summary: { budget: { tix: 5 } } }, 'tix', '5 TIX'],
    [{ ...online, ...foil }, { scryfall: { tix: 1, tix_foil: 2 } }, undefined, '2 TIX'],
    [{ games: ['arena'] }, { scryfall: { usd: 1 } }, undefined, 'null null'],
  ])('finds the default price of %j with %j', (fixture, prices, point, expected) => {
    const detail = combined.getDefaultPrice(buildCard({ ...fixture, prices }), point);
    // `default` must stay true even where a summary supplied the amount, because the summary's
    // fields are spread over the detail.
    expect([text(detail), detail.default]).toEqual([expected, true]);
  });
});

describe('summary lookup', () => {
  // The foil is the cheaper one here, so a result of 0.3 for a nonfoil card can only come from the
  // finishes competing.
  const amounts = { usd: 0.5, usd_foil: 0.3 };
  const prices = { summary: { lowest: amounts, average: amounts } };

  it('lets finishes compete only for the cheapest copy', () => {
    // For `lowest` the price is the smaller of 0.5 and 0.3, though the card isn't held in foil.
    expect(lookUpPriceSummary(buildCard({ prices }), { range: 'lowest' })).toEqual({
      currency: 'USD',
      point: 'usd',
      price: 0.3,
      summary: 'lowest',
      variation: 'nonfoil',
    });
    // Without a range the average is read, where each finish keeps its own amount: 0.5 for nonfoil
    // and 0.3 for foil.
    expect(
      [{}, foil].map((fixture) => lookUpPriceSummary(buildCard({ ...fixture, prices })).price),
    ).toEqual([0.5, 0.3]);
  });

  // Both cards have only a ticket average. Being on paper as well is enough to ask for dollars,
  // which gives 0 USD and not the 2 TIX.
  it('turns to tickets only for cards that exist nowhere else', () => {
    const card = buildCard({ prices: { summary: { average: { tix: 2 } } } });
    expect(text(lookUpPriceSummary({ ...card, games: ['mtgo'] }))).toBe('2 TIX');
    expect(text(lookUpPriceSummary({ ...card, games: ['paper', 'mtgo'] }))).toBe('0 USD');
  });
});
