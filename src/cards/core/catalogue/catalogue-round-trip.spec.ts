/*
 * Runs the catalogue, money, rules and currency services against a real local back end. One back
 * end serves all the tests, while each test gets a fresh injector and test storage, so services
 * start anew but server data carries over.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, lastValueFrom } from 'rxjs';
import { TestBackend } from '#backend/testing';
import { AuthModule, AuthService, LegacyUsersModule, QvApiModule } from '#core';
import { forgetUserAfterTest } from '#core/testing';
import { provideTestStorage } from '#platform/testing';
import { CurrencyService } from '../currencies';
import { CardValuationService, PriceMotionService } from '../money';
import { RulesDataService } from '../rules';
import { CardsService } from './cards-service';
import { CARDS_INITIAL_STATE } from './cards-state';

describe('the catalogue’s services and the local back end', { timeout: 60_000 }, () => {
  let backend: TestBackend;

  beforeAll(async () => {
    // Starting gets a longer limit than the tests, 120 seconds against 60.
    backend = await TestBackend.start();
  }, 120_000);
  // The backend is undefined if starting failed, and the optional call keeps that first error from
  // being joined by another.
  afterAll(() => backend?.stop());

  beforeEach(() => {
    const legacy = { serviceUrl: backend.legacyApi };
    TestBed.configureTestingModule({
      providers: [
        provideTestStorage(),
        QvApiModule.forRoot({ serviceUrl: backend.api }),
        AuthModule.forRoot(legacy),
        LegacyUsersModule.forRoot(legacy),
      ],
    });
  });

  it('load the reference data, and value cards by it', async () => {
    const cards = TestBed.inject(CardsService);
    const sets = await firstValueFrom(cards.loadCardSets());
    const dictionary = await firstValueFrom(cards.loadCardSetDictionary());
    // Both sides are sorted, as only the codes matter and not their order.
    expect(Object.keys(dictionary).sort()).toEqual(sets.map(({ code }) => code).sort());

    const { mana_cost } = await firstValueFrom(cards.loadAllowedValues());
    // Normalising puts the five colours before other symbols and sorts them by letter, hence BGRUW
    // and not WUBRG.
    expect(mana_cost.slice(0, 5).join('')).toBe('BGRUW');
    // The term is cut short on purpose, to show that an unfinished word matches.
    const hits = await firstValueFrom(cards.getQuickSearchResults('mountai'));
    expect(hits.map(({ name }) => name)).toContain('Mountain');

    const motion = await firstValueFrom(cards.loadPriceMotion());
    // The initial view has to name a list that exists in the data, or the page would open empty.
    const { view } = CARDS_INITIAL_STATE.motion;
    expect(TestBed.inject(PriceMotionService).getMotionData(motion, view)).not.toEqual([]);

    const recent = await firstValueFrom(cards.loadRecentlyAddedCards());
    const valuation = TestBed.inject(CardValuationService);
    const { codes, stats, progress } = await valuation.getSetStats(recent);
    const { total, prices } = valuation.merge(Object.values(stats));
    expect([total, prices.market > 0]).toEqual([recent.length, true]);
    // Collects the codes without progress, so that a failure names the sets concerned.
    expect(codes.filter((code) => !progress[code]?.percent)).toEqual([]);
  });

  it('load the rules and their date', async () => {
    const rules = TestBed.inject(RulesDataService);
    // lastValueFrom() waits for the stream to complete and passes over earlier values.
    const data = await lastValueFrom(rules.rulesData$);
    const { updated } = await lastValueFrom(rules.rulesMetadata$);
    const glossary = await lastValueFrom(rules.rulesGlossary$);

    expect(rules.getAllTopicIds(data)).not.toContain('metadata');
    expect(rules.getSubTopicIdForTerm(data, '702.9')).toMatch(/^702/);
    expect(rules.getKeywordDefinition(glossary, 'first strike')?.[0]).toBeTruthy();
    expect((await firstValueFrom(rules.getRulesDataUpdated())).toISOString()).toBe(updated);
  });

  it('load the exchange rates', async () => {
    forgetUserAfterTest();
    const auth = TestBed.inject(AuthService);
    await auth.ready();
    // An account comes before the rates are asked for, since signed out there may be none.
    await auth.getProvider('local').register('ada@example.org', 'a long password');

    const currencies = TestBed.inject(CurrencyService);
    const { rates } = await currencies.ready();
    // In amounts.ts a currency without a rate counts like dollars and would give 1, so a result
    // above 50 needs a real rate.
    expect(currencies.convertAmount(1, 'JPY')).toBeGreaterThan(50);
    expect(await currencies.getCurrencies()).toHaveLength(Object.keys(rates).length);
  });
});
