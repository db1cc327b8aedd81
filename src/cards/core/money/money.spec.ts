/*
 * Exercises price formatting, lookup through signals and the summing of lists in dollars, with one
 * sample card priced by source and one that has a summary only. `choosePrices` sets the user's
 * choice and is awaited before results are read. The expected amounts imply rates of 0.9 euros, 10
 * kronor and 0.8 pounds to the dollar. Timers are fake, so tests that split by set advance the
 * clock themselves.
 */
import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { InterruptedError } from '#util';
import type { CardLike } from '../records';
import { choosePrices } from '../testing/test-prices';
import { emptyCardStats } from './card-stats';
import { CurrencyService } from '../currencies';
import { CardValuationService } from './card-valuation-service';
import { PriceContext } from './price-context';
import { PriceFormatService } from './price-format-service';
import { PriceMotionService } from './price-motion-service';
import type { BasisOptions } from './valuation';

/**
 * Its amounts all differ, so a result tells which point, finish or source it came from. It has no
 * `summary`, so valuing it by summary gives 0.
 */
const priced: CardLike = {
  rarity: 'rare',
  finishes: ['nonfoil', 'foil'],
  prices: {
    tcgplayer: { prices: { low: 1, market: 2, mid: 3, high: 4 }, prices_foil: { market: 20 } },
    scryfall: { eur: 4.5, tix: 0.5 },
  },
};

const summarized: CardLike = {
  rarity: 'common',
  prices: {
    summary: {
      lowest: { usd: 10, eur: 9 },
      budget: { usd: 20 },
      average: { usd: 30, eur: 18, tix: 7 },
      highest: { usd: 40 },
    },
  },
};

beforeEach(() => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform()] });
});
afterEach(() => vi.useRealTimers());

describe('PriceFormatService', () => {
  it('writes dollars, tickets and missing prices', () => {
    const service = TestBed.inject(PriceFormatService);
    // Zero, negative numbers, `NaN` and null all count as no price and get no `$`.
    const texts = [3, 0, -1, NaN, null].map((price) => service.formatPrice(price));
    expect(texts).toEqual(['$3.00', 'N/A', 'N/A', 'N/A', 'N/A']);
    expect([service.formatTix(1.5), service.formatTix(0)]).toEqual(['1.50tix', 'N/A']);
  });

  // The number ends at the space, so the dots of the third currency sign stay in the suffix. `N/A`
  // has no digit and comes back whole as the price.
  it.each([
    [' CA$12.50 ', 'CA$', '12.50', '', true],
    ['10.00 kr', '', '10.00', ' kr', true],
    ['1.000 .د.ب', '', '1.000', ' .د.ب', true],
    ['N/A', '', 'N/A', '', false],
  ])('splits %j', (text, prefix, price, suffix, exists) => {
    const parts = TestBed.inject(PriceFormatService).parseFormatted(text);
    expect(parts).toEqual({ currency: null, prefix, price, suffix, exists });
  });
});

describe('PriceMotionService', () => {
  it('gives the list of a view, and none where a level is missing', () => {
    const service = TestBed.inject(PriceMotionService);
    const movers = [{ id: 'a', difference: 1, current: 2, percent: 100 }];
    const data = { categories: { all: { daily: { percent: { low: movers } } } } };
    const view = { category: 'all', period: 'daily', metric: 'percent', point: 'low' };
    expect(service.getMotionData(data, view)).toBe(movers);
    expect(service.getMotionData(data, { ...view, period: 'weekly' })).toEqual([]);
  });
});

describe('PriceContext', () => {
  it('lets one computed value follow the source, the point and the currency', async () => {
    const context = TestBed.inject(PriceContext);
    const shown = computed(() => {
      const { price, currency } = context.priceOf(priced);
      return context.format(price, { from: currency });
    });
    // Before the stored choice arrives, the context falls back on the combined provider and its
    // default point, so a price shows while `ready` is still false.
    expect([context.ready(), shown()]).toEqual([false, '$2.00']);

    await choosePrices({ source: 'tcgplayer', point: 'high' });
    expect([context.ready(), shown()]).toEqual([true, '$4.00']);
    await choosePrices({ source: 'cardmarket' });
    // The source quotes 4.5 euros, and 4.5 / 0.9 gives $5.00: the point's currency has changed,
    // the user's hasn't.
    expect([context.pointCurrency(), shown()]).toEqual(['EUR', '$5.00']);
    await choosePrices({ currency: 'SEK' });
    expect(shown()).toBe('50.00 kr');
    expect(context.structure(10, { to: 'GBP' })).toMatchObject({ prefix: '£', price: '8.00' });
  });

  it('leaves an amount that it has no rate for in its own currency', async () => {
    const context = TestBed.inject(PriceContext);
    await TestBed.inject(CurrencyService).ready();
    expect(context.structure(4.5, { from: 'EUR' })).toMatchObject({ currency: 'EUR', prefix: '€' });
    expect(context.format(2, { from: 'TIX' })).toBe('$2.00');

    await choosePrices({ currency: 'NOK' });
    // Without a rate for the target, dollars stay dollars and euros stay euros.
    expect([context.format(2), context.format(9, { from: 'EUR' })]).toEqual(['$2.00', '€9.00']);
  });
});

describe('CardValuationService', () => {
  const service = () => TestBed.inject(CardValuationService);
  // Sums stay in dollars although the user reads kronor, and the basis goes by the market price
  // although the point is `mid`: 3 copies at 2 give 6, not 9.
  beforeEach(() => choosePrices({ source: 'tcgplayer', point: 'mid', currency: 'SEK' }));

  // A paid price of 0 is a known price, so the gift doesn't fall back on its average of 30. In the
  // euro row, 18 / 0.9 gives 20.
  it.each<[string, CardLike, BasisOptions, number]>([
    ['what was paid', { ...priced, quantity: 2, details: { priceAcquired: 1.5 } }, {}, 3],
    ['nothing for a gift', { ...summarized, details: { priceAcquired: 0 } }, {}, 0],
    ['the market price', { ...priced, quantity: 3 }, {}, 6],
    ['the held finish', { ...priced, details: { finish: 'foil' } }, { useVariation: true }, 20],
    ['the average for want of a price', summarized, {}, 30],
    ['no average unless asked', summarized, { detail: { point: 'low' } }, 0],
    ['the euro summary in dollars', summarized, { summary: true, detail: { point: 'eur' } }, 20],
    ['nothing without a summary', priced, { summary: true }, 0],
  ])('takes as the basis %s', async (_, card, options, basis) => {
    expect(await service().getBasis([card, null], options)).toBe(basis);
  });

  it('sums own prices, with summaries for what the source or the card lacks', async () => {
    const cards = [{ ...priced, quantity: 3 }, summarized, { rarity: 'bonus' }, undefined];
    // The summarized card adds its average of 30 to low, market, mid and high alike, so `mid` is 3
    // * 3 + 30 = 39. Its lowest euro price gives `eur`, 9 / 0.9 = 10. The card of rarity `bonus`
    // counts in the total but under no rarity.
    expect(await service().getStats(cards, { detail: { point: 'mid', default: true } })).toEqual({
      total: 5,
      prices: { low: 33, market: 36, mid: 39, high: 42, budget: 0, eur: 10, tix: 7 },
      rarities: { common: 1, uncommon: 0, rare: 3, mythic: 0, special: 0 },
    });

    await choosePrices({ source: 'quivane' });
    const { prices } = await service().getStats([priced], { detail: { point: 'market' } });
    expect(prices).toMatchObject({ eur: 5, tix: 0.5, market: 2 });
  });

  it('sums summaries, but not of cards that the filter rejects', async () => {
    const cards = [summarized, priced, { ...summarized, name: 'Island' }];
    const stats = await service().getStats(cards, {
      summary: true,
      priceFilter: ({ name }) => name !== 'Island',
    });
    // The filter holds back prices, not copies: `Island` is among the 3, while the sums come from
    // the first card alone.
    expect(stats.total).toBe(3);
    expect(stats.prices).toEqual({ low: 10, budget: 20, market: 30, high: 40, eur: 20, tix: 7 });
  });

  it('merges points that only some records have', () => {
    // A fresh record has no `mid`, so the merge must start that sum from 0; adding to undefined
    // would give `NaN`.
    const [one, other] = [emptyCardStats(), emptyCardStats()];
    one.prices.market = 1;
    Object.assign(other.prices, { market: 2, mid: 5 });
    expect(service().merge([one, other]).prices).toMatchObject({ market: 3, mid: 5 });
  });

  it('splits by set, the newest first, unless it is interrupted', async () => {
    const sets = [
      { code: 'old', name: 'Old', released: '2001-01-01', card_count: 8 },
      { code: 'new', name: 'New', released: '2020-01-01' },
    ];
    const printings = [...'aab'].map((id) => ({ ...priced, id, set_code: 'old' }));
    const cards = [...printings, { id: 'c', set_code: 'new' }, { id: 'd' }];
    const task = service().getSetStats(cards, { sets });
    const left = service().getSetStats(cards, { sets });
    // The handler is attached before the interruption, so the rejection doesn't go unhandled while
    // the clock advances.
    const failure = left.catch((error: unknown) => error);
    left.interrupt();
    await vi.advanceTimersByTimeAsync(100);

    expect(await failure).toBeInstanceOf(InterruptedError);
    // Two distinct ids out of 8 make 25 percent, though three entries count in the total. `new`
    // has no known size and gets 0, and `d`, without a set code, is in no group.
    expect(await task).toMatchObject({
      codes: ['new', 'old'],
      names: { new: 'New', old: 'Old' },
      progress: { old: { count: 2, percent: 25 }, new: { count: 1, percent: 0 } },
      stats: { old: { total: 3, prices: { mid: 9 } } },
      basis: { old: 6, new: 0 },
    });
  });

  it('counts a printing without a price alike in the value and the basis of its set', async () => {
    const cards = [{ id: 'a', set_code: 'old', prices: { summary: { average: { usd: 2 } } } }];
    // The card has only an average, so value and basis must both fall back on it; if just one did,
    // the set would seem to gain or lose 2.
    const task = service().getSetStats(cards as never, { sets: [], point: 'market' });
    await vi.advanceTimersByTimeAsync(100);
    expect(await task).toMatchObject({
      stats: { old: { prices: { market: 2 } } },
      basis: { old: 2 },
    });
  });
});
