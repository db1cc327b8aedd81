/*
 * Feeds priceRowsOf with finishes and vendor prices, and writes each row as its label or currency,
 * the normal price and the foil price, with a dash where a price is undefined.
 */
import type { CardPrices, Finish } from '#cards/core';
import { priceRowsOf } from './price-rows';

/**
 * Both buy prices are set, so a dash in the Buy row can only come from a finish that is not made.
 */
const cardkingdom = { usd_buy: 1, usd_foil_buy: 2 };

it.each<[string, Finish[], CardPrices, string[][]]>([
  ['buy prices alone are no table', ['nonfoil'], { cardkingdom }, []],
  [
    'a foil printing has its plain price in the foil column',
    ['foil'],
    { scryfall: { eur: 3 } },
    [['EUR – 3']],
  ],
  [
    'a finish that is not made has no buy price',
    ['nonfoil'],
    { cardkingdom, scryfall: { eur: 3, tix: 0.5 } },
    [['Buy 1 –'], ['TIX 0.5 –', 'EUR 3 –']],
  ],
  [
    'the foil market price falls back to the other source, and 0 is no price',
    ['nonfoil', 'foil'],
    { tcgplayer: { prices: { low: 0, market: 4, high: 9 } }, scryfall: { usd_foil: 7 } },
    [['Low – –', 'Market 4 7', 'High 9 –']],
  ],
])('%s', (_, finishes, prices, expected) => {
  const groups = priceRowsOf({ finishes, prices }).map((rows) =>
    rows.map((row) => `${row.label ?? row.currency} ${row.normal ?? '–'} ${row.foil ?? '–'}`),
  );
  expect(groups).toEqual(expected);
});
