/*
 * Checks the texts that the price components draw and the numbers that the currency pipe gives.
 * The expected values rest on test rates at which 1 dollar is 0.9 euros or 0.8 pounds. Each test
 * starts with fake timers and a fresh choice of prices, and real timers come back after it. The
 * deck summary is tested here too, since it draws prices of its own.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import type { CardLike } from '#cards/core';
import { choosePrices } from '#cards/core/testing';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { render } from '#ui/testing';
import { DeckSummaryComponent } from '../deck-summary';
import { CardBlockPricesComponent } from './card-block-prices-component';
import { CardPriceComponent } from './card-price-component';
import { ConvertCurrencyPipe } from './convert-currency-pipe';
import { PriceComponent } from './price-component';

/**
 * Foil has a market price but no low one, and the summary has a lowest price but no highest, so
 * the tables below can reach missing prices.
 */
const card: CardLike = {
  finishes: ['foil', 'nonfoil'],
  prices: {
    tcgplayer: { prices: { market: 0.5, low: 0.25 }, prices_foil: { market: 2 } },
    summary: { lowest: { usd: 10, eur: 4.5 } },
  },
};
/**
 * A card that exists only online and has only a ticket price.
 */
const digital: CardLike = {
  games: ['mtgo'],
  finishes: ['nonfoil'],
  prices: { scryfall: { tix: 0.1 } },
};

beforeEach(async () => {
  // The timers are replaced before anything is set up, so that the debounce of the pipe runs only
  // when a test advances the clock.
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform()] });
  await choosePrices();
});
afterEach(() => vi.useRealTimers());

describe('CardPriceComponent', () => {
  // Each row gives the inputs and the texts of the spans. Etched falls back to the nonfoil 0.50
  // because this card has no etched finish. The override of 4.5 euros makes 9 for two copies,
  // which is 10 dollars. The summary ignores the quantity of 3.
  it.each([
    [{ quantity: 3 }, ['$', '1.50']],
    [{ quantity: 'x', point: 'low', format: false }, ['0.25']],
    [{ variation: 'foil', percentAdjust: 10 }, ['$', '2.20']],
    [{ variation: 'etched' }, ['$', '0.50']],
    [{ override: 4.5, overrideSourceCurrency: 'EUR', quantity: 2 }, ['$', '10.00']],
    [{ override: 'x' }, ['$', '0.00']],
    [{ summary: 'lowest', quantity: 3 }, ['$', '10.00']],
    [{ summary: 'highest' }, ['N/A']],
    [{ card: { id: 'unpriced' }, displayNA: false }, []],
  ])('shows %j as %j', (inputs, parts) => {
    expect(render(CardPriceComponent, { card, ...inputs }).texts('span')).toEqual(parts);
  });

  it("follows the user's currency and source, but leaves tickets as they are", async () => {
    // Both are drawn before the currency changes, so the test shows that prices already on screen
    // follow it.
    const prices = [
      render(CardPriceComponent, { card, quantity: 3 }),
      render(CardPriceComponent, { card: digital, quantity: 3, percentAdjust: 50 }),
    ];
    await choosePrices({ currency: 'GBP' });
    // Runs change detection, without which the spans would still hold the old texts.
    TestBed.tick();
    // Three times 0.50 is 1.50 dollars, or 1.20 pounds. The tickets stay at 0.30 in spite of the
    // 50 percent.
    expect(prices.map(({ texts }) => texts('span'))).toEqual([
      ['£', '1.20'],
      ['0.30', 'tix'],
    ]);

    await choosePrices({ source: 'cardmarket' });
    // The euro source turns the point 'usd' into the summary's 4.5 euros, which are 5 dollars or 4
    // pounds.
    prices[0]!.set({ summary: 'lowest', point: 'usd' });
    expect(prices[0]!.texts('span')).toEqual(['£', '4.00']);
  });
});

// The first row lists foil first but reads nonfoil first, since the strip has its own order. In
// the last row no price takes the badges of the whole card, and etched is now a finish of the
// card, so it reads N/A and doesn't borrow another price.
it.each([
  [
    ['foil', 'nonfoil'],
    ['RLP$0.50', 'F$2.00'],
  ],
  [['foil'], ['RLFP$2.00']],
  [
    ['etched', 'foil'],
    ['F$2.00', 'EN/A'],
  ],
])('the strip of a reserved promo in %j reads %j', (finishes, badges) => {
  const inputs = { card: { ...card, finishes, promo: true, reserved: true } };
  expect(render(CardBlockPricesComponent, inputs).texts('qv-card-price')).toEqual(badges);
});

// The third row shows that 0 still counts as a price: sign and code appear although the amount is
// hidden.
it.each([
  [{ price: '10', code: 'GBP' }, ['£', '8.00']],
  [{ price: 9, sourceCode: 'EUR', format: false }, ['10.00']],
  [{ price: 0, showAmount: false, showCode: true }, ['$', 'USD']],
  [{ price: 'x', default: 'N/A' }, ['N/A']],
])('an amount of %j reads %j', (inputs, parts) => {
  expect(render(PriceComponent, inputs).texts('span')).toEqual(parts);
});

// Ten euros are 11.11 dollars. The unknown target falls back to the user's dollars, and a
// precision of 0 rounds that to 11.
it.each([
  [10, { to: 'EUR' }, 9],
  [10, { from: 'EUR' }, 11.11],
  ['10', { from: 'EUR', to: 'unknown', precision: 0 }, 11],
  ['x', {}, 0],
  ['x', { ignoreInvalid: true }, 'x'],
])('convertCurrency of %j with %j gives %j', async (amount, options, expected) => {
  // The pipe injects its service in a field, so it can only be built inside an injection context.
  const pipe = TestBed.runInInjectionContext(() => new ConvertCurrencyPipe());
  const result = firstValueFrom(pipe.transform(amount, options));
  // Lets the debounce of 0 fire; on a stopped clock the result would never arrive.
  await vi.advanceTimersByTimeAsync(0);
  expect(await result).toBe(expected);
});

it('a deck summary has only the lines that say something, and keeps its paper point', () => {
  const { set, texts } = render(DeckSummaryComponent, {
    format: 'standard',
    record: { wins: 3, losses: 1, draws: 0 },
    rarities: { rare: 2, mythic: 1 },
    value: 0,
    prices: { tix: 3, market: 20, low: 10 },
    pricePoint: 'low',
  });
  // Tickets have a place of their own on the line, so the paper price keeps the last paper point:
  // low at 10, not market at 20.
  set({ pricePoint: 'tix' });
  expect(texts('.line')).toEqual(['(3-1-0)\u00a0standard', '21', 'Tix: 3.00|Low: $10.00']);
  // Now the rarities without cards show their zeros as well, and the break splits the counts into
  // two groups.
  set({ showZeroValues: true, break: true });
  expect(texts('.rarities')).toEqual(['00', '210']);
});
