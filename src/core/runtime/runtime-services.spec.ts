/*
 * Covers three small runtime services: currency formatting under odd browser languages, one
 * lasting client id, and script loading in sequence. The browser's own objects are used, with
 * spies or clean-up where a test changes them, and the fake disk stands in for the slower storage.
 */
import { TestBed } from '@angular/core/testing';
import { TestDisk } from '#platform/testing';
import { provideTestCore } from '../testing';
import { ClientIdService } from './client-id-service';
import { LocaleService } from './locale-service';
import { ScriptLoaderService } from './script-loader-service';

// Gives navigator.languages and console.log back after each test, even when one fails.
afterEach(() => vi.restoreAllMocks());

describe('LocaleService', () => {
  // " de_DE " is tidied to "de-DE". "en-US@posix" is no valid tag, so the format falls back to
  // en-US, though cutting at the first hyphen still gives "en". Null stands for a browser that
  // reports no languages.
  it.each<[string[] | null, string, string | undefined]>([
    [[' de_DE '], '1.234,50\u00a0$', 'de'],
    [['en-US@posix'], '$1,234.50', 'en'],
    [null, '$1,234.50', undefined],
  ])('with the languages %j writes %s', (languages, money, language) => {
    vi.spyOn(navigator, 'languages', 'get').mockReturnValue(languages as string[]);
    const locale = TestBed.inject(LocaleService);
    expect(locale.formatCurrency(1234.5, 'USD')).toBe(money);
    expect(locale.getBrowserLocale({ languageCodeOnly: true })).toBe(language);
  });
});

describe('ClientIdService', () => {
  it('makes one id for overlapping calls, which outlasts the local storage', async () => {
    const forget = () => localStorage.removeItem('ClientIdService_CLIENT_ID');
    onTestFinished(forget);
    // Has to come before the injection, because the constructor already starts a look-up and reads
    // the local storage at once.
    forget();
    TestBed.configureTestingModule({ providers: provideTestCore(new TestDisk()) });
    const service = TestBed.inject(ClientIdService);
    const [first, second] = await Promise.all([service.getClientId(), service.getClientId()]);
    // With the local copy gone, the last call can find the same id only in the storage.
    forget();
    expect([second, await service.getClientId()]).toEqual([first, first]);
  });
});

describe('ScriptLoaderService', () => {
  it('adds each script once, in turn, and goes on after one that fails', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    // Queried anew on each call, since the loader adds and removes elements as the test goes on.
    const added = () => Array.from(document.querySelectorAll('script[src^="https://cdn.test"]'));
    onTestFinished(() => added().forEach((script) => script.remove()));
    const loader = TestBed.inject(ScriptLoaderService);

    const both = loader.loadScripts(['https://cdn.test/a.js', 'https://cdn.test/b.js']);
    const again = loader.loadScripts('https://cdn.test/a.js');
    // The second script waits for the first, and the repeated request shares the element that is
    // already there.
    expect(added()).toHaveLength(1);
    added()[0]?.dispatchEvent(new Event('error'));
    expect(await again).toBe(false);
    // The failed script has been taken out of the page, and its failure did not keep the next from
    // being added.
    expect(added().map((script) => script.getAttribute('src'))).toEqual(['https://cdn.test/b.js']);
    added()[0]?.dispatchEvent(new Event('load'));
    // One failure makes the whole pair false, while the script that did load answers true when
    // asked for again.
    expect([await both, await loader.loadScripts('https://cdn.test/b.js')]).toEqual([false, true]);
  });
});
