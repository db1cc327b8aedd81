/*
 * Checks which source, point and currency PriceService uses as the user's choice changes. A
 * BehaviorSubject supplies the preferences, so each choose() runs through the service
 * synchronously, and record() collects what a stream emits from its subscription on. The test card
 * has a different amount at each place, so the amount alone tells which source and point were
 * read.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, firstValueFrom, type Observable } from 'rxjs';
import { PreferencesService } from '#core';
import { buildCard } from '../testing/card-fixtures';
import { PriceService } from './price-service';

describe('PriceService', () => {
  const card = buildCard({
    prices: {
      tcgplayer: { prices: { market: 3, low: 2 } },
      cardkingdom: { usd_buy: 1 },
      scryfall: { tix: 9 },
    },
  });

  function setUp() {
    const preferences$ = new BehaviorSubject({});
    TestBed.configureTestingModule({
      providers: [
        { provide: PreferencesService, useValue: { getPreferences: () => preferences$ } },
      ],
    });
    const choose = (preferredSource: string, preferredPoint: string) =>
      preferences$.next({ filters: { prices: { preferredSource, preferredPoint } } });
    return { service: TestBed.inject(PriceService), choose };
  }

  function record<T>(values$: Observable<T>): T[] {
    const values: T[] = [];
    values$.subscribe((value) => values.push(value));
    return values;
  }

  it('follows the choice, and never pairs a source with a point that it lacks', () => {
    const { service, choose } = setUp();
    const sources = record(service.priceSource$);
    const prices = record(service.getPrice$(card));
    choose('cardkingdom', 'buy');
    choose('cardkingdom', 'buy');
    // TCGplayer has no "buy" point, so its default "market" is used, 3. The repeated choice above
    // adds nothing to either stream.
    choose('tcgplayer', 'buy');
    // An unknown source gives the combined one, which has a "low" point and so keeps it: 2.
    choose('closed down', 'low');
    expect(sources).toEqual(['quivane', 'cardkingdom', 'tcgplayer', 'quivane']);
    expect(prices.map(({ point, price }) => `${point} ${price}`)).toEqual([
      'market 3',
      'buy 1',
      'market 3',
      'low 2',
    ]);
  });

  it('gives functions that keep their choice, and streams that yield to the caller', async () => {
    const { service, choose } = setUp();
    const options = { provider: service.getProvider('cardhoarder') };
    const priceOf = await service.getPriceFn();
    choose('quivane', 'low');
    // priceOf was made before "low" was chosen and ignores the provider in the options, so it
    // still gives the market price.
    expect(priceOf(card, options).price).toBe(3);
    // Here the provider in the options wins. CardHoarder lacks "low", so its own "mid" reads the
    // ticket price, 9.
    expect((await firstValueFrom(service.getPrice$(card, options))).price).toBe(9);
    expect((await firstValueFrom(service.getPriceSortPropertiesFn$))()[0]).toBe(
      'prices.tcgplayer.prices.low',
    );
  });

  it('labels dollars that stand in for euros as dollars', () => {
    const { service, choose } = setUp();
    choose('quivane', 'eur');
    expect(record(service.pricePointCurrency$)).toEqual(['EUR']);
    // The stream above sees no card and names the currency of the point. The lookup finds no euro
    // price on this card and reports the dollars it took instead.
    expect(service.getPrice(card, { point: 'eur' })).toMatchObject({ price: 3, currency: 'USD' });
  });
});
