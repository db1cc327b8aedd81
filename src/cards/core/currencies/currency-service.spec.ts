/*
 * Runs the currency service on a fake clock, an in-memory disk and mocked HTTP replies. The tests
 * put rates of a chosen age on the disk, start the service, answer its download and look at the
 * prices it then writes. The euro rates differ on purpose: stored rates hold 2 and a download in
 * the same test holds 3, so a formatted price tells which of them is in use.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { defaultPreferences } from '#core';
import { provideTestCore, provideTestPlatform, signIn, mockHttp } from '#core/testing';
import { TestDisk } from '#platform/testing';
import { Time } from '#util';
import { choosePrices } from '../testing/test-prices';
import { CurrencyService } from './currency-service';

const RATES = 'GET /v1/exchange-rates';

/**
 * QQQ has a rate but no name, so it must be missing from the list of currencies.
 */
const configWith = (EUR: number) => ({
  base: 'USD',
  currencies: { USD: 'United States Dollar', EUR: 'Euro', CHF: 'Swiss Franc' },
  rates: { USD: 1, EUR, CHF: 0.9, QQQ: 3 },
});

describe('CurrencyService', () => {
  let disk: TestDisk;

  // The disk and the sign-in come before the injection, because the service begins to load in its
  // constructor. With hoursOld at 0 nothing is stored.
  async function start({ hoursOld = 0, signedIn = true } = {}): Promise<CurrencyService> {
    const updated = new Date(Date.now() - hoursOld * Time.HOUR).toISOString();
    if (hoursOld) disk.main.values.set(CurrencyService.STORAGE_KEY, { ...configWith(2), updated });
    if (signedIn) await signIn();
    const service = TestBed.inject(CurrencyService);
    // Lets the pending promises and zero-delay timers run, so that a download that is due has been
    // requested when the test goes on.
    await vi.advanceTimersByTimeAsync(0);
    return service;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    disk = new TestDisk();
    TestBed.configureTestingModule({ providers: [provideTestCore(disk), provideTestPlatform()] });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it.each([
    { hoursOld: 23, signedIn: true },
    { hoursOld: 25, signedIn: false },
  ])('keeps the stored rates: %j', async (situation) => {
    // 23 hours is within the interval of a day. At 25 hours an update is due, but without a
    // sign-in it ends before any request is sent.
    const service = await start(situation);
    expect(mockHttp.pending()).toEqual([]);
    expect((await service.ready()).rates).toMatchObject({ EUR: 2, TIX: 1 });
  });

  it('serves old rates while it downloads new ones, and stores those', async () => {
    const service = await start({ hoursOld: 25 });
    // The reply is still outstanding here, so 10 dollars are written at the stored rate of 2.
    expect(service.formatPrice('EUR', 10)).toBe('€20.00');
    mockHttp.reply(RATES, configWith(3));
    await service.ready();

    expect(service.formatPrice('EUR', 10)).toBe('€30.00');
    // The fake clock has not moved since the download, so the new time stamp can be compared
    // exactly.
    expect(disk.main.values.get(CurrencyService.STORAGE_KEY)).toMatchObject({
      rates: { EUR: 3 },
      updated: new Date(),
    });
    expect((await firstValueFrom(service.getCurrencies$())).map(({ display }) => display)).toEqual([
      'USD - $ - United States Dollar',
      'EUR - € - Euro',
      'CHF - Swiss Franc',
      'TIX - tix - MTGO Tix',
    ]);
  });

  it.each([
    ['fails', () => mockHttp.fail(RATES, 0)],
    ['holds no rates', () => mockHttp.reply(RATES, {})],
  ])('keeps the old rates when the download %s', async (_, answer) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const service = await start({ hoursOld: 25 });
    answer();
    expect((await service.ready()).rates['EUR']).toBe(2);
  });

  it('fetches rates when an account brings a currency that has none', async () => {
    const service = await start({ signedIn: false });
    const preferences = { ...defaultPreferences(), updated: new Date().toISOString() };
    preferences.filters.general.defaultCurrencyCode = { code: 'EUR' };
    await signIn({ preferences });
    await vi.advanceTimersByTimeAsync(0);
    mockHttp.reply(RATES, configWith(2));
    await vi.advanceTimersByTimeAsync(0);

    // At a rate of 2, 5 dollars become 10 euros, and 10 euros go back to 5 dollars.
    expect(service.formatByPreference(preferences, 5)).toBe('€10.00');
    expect(service.convertAmountFromPreference(preferences, 10)).toBe(5);
  });

  it('writes an amount anew when the currency changes', async () => {
    const service = await start({ signedIn: false });
    const texts: string[] = [];
    service.formatByPreference$(9, { sourceCurrency: 'EUR' }).subscribe((text) => texts.push(text));
    for (const currency of ['USD', 'SEK']) {
      await choosePrices({ currency });
      // The stream waits for a timer before it writes. Without this step for each currency, the
      // two changes would merge into one text.
      await vi.advanceTimersByTimeAsync(1);
    }
    expect(texts).toEqual(['$10.00', '100.00 kr']);
  });
});
