/*
 * Draws the real preference pages against a fake HTTP back end, fake overlays, a fake device and a
 * fake clock, and checks what they show and send. Each test opens one or more pages, finds rows by
 * their label and acts on them as a user would. Time moves just when a test says so, which makes
 * the delay before a write measurable to the millisecond. The serve helper plays the server's
 * part: it answers pending reads, then takes the write that follows, if there is one.
 */
import type { Type } from '@angular/core';
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import * as fc from 'fast-check';
import { BehaviorSubject } from 'rxjs';
import { CurrencyService } from '#cards/core';
import { defaultPreferences } from '#core';
import {
  mockHttp,
  provideTestCore,
  provideTestPlatform,
  signIn,
  TEST_USER_ID,
} from '#core/testing';
import { NotificationService } from '#notifications';
import { TestDevice } from '#platform/testing';
import { FakeOverlays, render } from '#ui/testing';
import { Objects } from '#util';
import { PreferencesCardsPage } from './cards/preferences-cards-page';
import { PreferencesContentPage } from './content/preferences-content-page';
import { PreferencesNotificationsPage } from './notifications/preferences-notifications-page';
import { PreferencesStoragePage } from './storage/preferences-storage-page';

/**
 * Written as method and path, the form in which the HTTP mock lists its pending requests.
 */
const READ = `GET /v1/users/${TEST_USER_ID}/preferences` as const;
const WRITE = `PUT /v1/users/${TEST_USER_ID}/preferences` as const;
const RATES = 'GET /v1/exchange-rates';
/**
 * The storage page isn't among them; its test opens it on its own.
 */
const ACCOUNT_PAGES = [PreferencesCardsPage, PreferencesContentPage, PreferencesNotificationsPage];

describe('the preference pages', { timeout: 60_000 }, () => {
  let overlays: FakeOverlays;
  let device: TestDevice;
  // Stands in for the notification service's state, so a test can push any state to the page.
  let push$: BehaviorSubject<object>;
  // With 0 it moves no time on, but still lets due timers and settled promises run.
  const pass = (milliseconds = 0) => vi.advanceTimersByTimeAsync(milliseconds);

  /** Draws pages side by side, and finds their rows by label. */
  async function open(...types: Type<unknown>[]) {
    const pages = types.map((type) => render(type));
    await pass();
    // Queries anew at each call, so the helpers built on it see the pages as they are now, not as
    // they were when opened.
    const all = (selector: string) => pages.flatMap((page) => page.all(selector));
    // Compares the start of the text, since a row's text can go on with its current value or a
    // description.
    const row = (label: string) =>
      all('ion-item').find((item) => item.textContent.trim().startsWith(label))!;
    const toggle = (label: string) => row(label).querySelector('ion-toggle')!;
    return {
      all,
      row,
      toggle,
      text: () =>
        all('.content')
          .map((content) => content.textContent)
          .join(),
      set(label: string, checked: boolean): void {
        // Raises the toggle's change event directly, with the new state in its detail as Ionic
        // sends it.
        toggle(label).dispatchEvent(new CustomEvent('ionChange', { detail: { checked } }));
      },
      // Goes the user's way: a click on the row opens an action sheet, and pressing an option
      // there makes the choice. Each step needs a pass() for the promises behind it.
      async choose(label: string, option: string): Promise<void> {
        row(label).click();
        await pass();
        await (await overlays.top('actionSheet')).press(option);
        await pass();
      },
    };
  }

  /** Plays a server with this copy, and gives the copy that it has afterwards. */
  async function serve(stored: object): Promise<object> {
    // Takes the pending reads out of the queue, and accepts that there may be none.
    const reads = TestBed.inject(HttpTestingController).match(
      ({ method, url }) => method === 'GET' && url.endsWith('/preferences'),
    );
    for (const read of reads) read.flush(stored);
    await pass();
    // Without a write the server keeps the copy it had, so callers can feed the result into the
    // next call.
    if (!mockHttp.pending().includes(WRITE)) return stored;
    const { body } = mockHttp.reply(WRITE, 'Saved.');
    await pass();
    // The body of the write becomes the server's new copy.
    return body as object;
  }

  beforeEach(async () => {
    // Pins the date as well, so that timestamps made in a test don't depend on the day it runs.
    vi.useFakeTimers({ now: new Date('2030-01-01') });
    // Keeps logged errors out of the test output. The spy goes away with restoreAllMocks after
    // each test.
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    // New for each test, so no overlay, device call or push state leaks into the next.
    [overlays, device, push$] = [new FakeOverlays(), new TestDevice(), new BehaviorSubject({})];
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideTestPlatform('android', 'capacitor'),
        provideRouter([{ path: 'decks', children: [] }]),
        { provide: NotificationService, useValue: { state$: push$ } },
        overlays.provider,
        device.providers,
      ],
    });
    // Made before the sign-in, it has no rates, as for somebody who signs in during a run.
    TestBed.inject(CurrencyService);
    await pass();
    await signIn();
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // The first change comes at 0 ms and the second at 1000 ms, which starts the two seconds again.
  // So nothing is requested by 2999 ms, and the read appears at 3000 ms.
  it('sends two changes in one write, two seconds after the last', async () => {
    const { set } = await open(PreferencesCardsPage);
    set('Full card images', false);
    await pass(1000);
    set('Prefer original printings', true);
    await pass(1999);
    // The read is what to wait for here, since the write goes out after the server's copy has been
    // fetched.
    expect(mockHttp.pending()).not.toContain(READ);
    await pass(1);
    const cards = { showFullCard: false, preferOriginal: true };
    expect(await serve({})).toMatchObject({ filters: { cards } });
    // Ten more seconds show that no second write trails behind the first.
    await pass(10_000);
    expect(mockHttp.pending()).not.toContain(WRITE);
  });

  it('follows a copy from the server, and writes neither that nor on opening', async () => {
    const { toggle, row } = await open(...ACCOUNT_PAGES);
    await pass(6000);
    // Starts from the defaults and changes two values, each shown on a different page, so the test
    // sees both pages follow.
    const copy = { ...defaultPreferences(), updated: new Date().toISOString() };
    copy.filters.content.articlesUseSystemBrowser = true;
    copy.filters.prices.preferredSource = 'cardmarket';
    mockHttp.reply(READ, copy);
    await pass(10_000);
    expect(toggle('Open in system browser').checked).toBe(true);
    expect(row('Market / source').textContent).toContain('CardMarket');
    expect(mockHttp.pending()).not.toContain(WRITE);
  });

  it('leaves the server with the last value of each path, after any changes', async () => {
    const { set, choose, toggle } = await open(...ACCOUNT_PAGES);
    // The third item is the value stored when the toggle is on. For "Keep screen awake" it is
    // false, because that path holds the opposite of its label.
    const switches = [
      ['Prefer original printings', 'filters.cards.preferOriginal', true],
      ['Full card images', 'filters.cards.showFullCard', true],
      ['Open in system browser', 'filters.content.articlesUseSystemBrowser', true],
      ['Keep screen awake', 'filters.general.preventSleepDisabled', false],
      ['Enable notifications', 'notifications.pushEnabled', true],
    ] as const;
    // These have a fourth item, the stored value behind the option's label, and their length of 4
    // tells them from the switches.
    const choices = [
      ['Market / source', 'filters.prices.preferredSource', 'TCGplayer', 'tcgplayer'],
      ['Market / source', 'filters.prices.preferredSource', 'CardMarket', 'cardmarket'],
      ['Home screen', 'filters.general.defaultLandingPage', 'My Decks', 'decks'],
      ['Home screen', 'filters.general.defaultLandingPage', 'Home', 'home'],
    ] as const;
    const step = fc.tuple(fc.constantFrom(...switches, ...choices), fc.nat(3000));
    const expected = new Map<string, unknown>();
    let server = {};

    const property = fc.property(fc.array(step, { maxLength: 6 }), async (steps) => {
      for (const [change, pause] of steps) {
        const [label, path] = change;
        if (change.length === 4) {
          await choose(label, change[2]);
          expected.set(path, change[3]);
        } else {
          const checked = !toggle(label).checked;
          set(label, checked);
          expected.set(path, checked === change[2]);
        }
        await pass(pause);
        server = await serve(server);
      }
      await pass(2000);
      server = await serve(server);
      for (const [path, value] of expected) expect(Objects.get(server, path)).toBe(value);
    });
    await fc.assert(property, { numRuns: 15 });
  });

  // "Low" is chosen under TCGplayer. CardMarket lacks it and shows "Euro", yet "Low" is back on
  // the return, so switching sources doesn't overwrite the chosen point.
  it('keeps the price point over a source that lacks it', async () => {
    const { choose, row } = await open(PreferencesCardsPage);
    const point = () => row('Price point').querySelector('qv-choice')?.textContent.trim();
    await choose('Market / source', 'TCGplayer');
    await choose('Price point', 'Low');
    await choose('Market / source', 'CardMarket');
    expect(point()).toBe('Euro');
    await choose('Market / source', 'TCGplayer');
    expect(point()).toBe('Low');
  });

  it('offers "Retry" once its own request for the rates has failed', async () => {
    const { all, text } = await open(PreferencesCardsPage);
    const isEnabled = () => !all('qv-selectable button')[0]?.hasAttribute('disabled');
    // A pair: whether the notice about missing currencies shows, and whether the currency choice
    // is enabled.
    const state = () => [text().includes('Currencies not loaded'), isEnabled()];
    // The request is still open, so there is no notice yet, but nothing to choose from either.
    expect(state()).toEqual([false, false]);
    mockHttp.fail(RATES, 0);
    await pass();
    expect(state()).toEqual([true, false]);

    all('qv-notification-block ion-button')[0]?.click();
    await pass();
    const currencies = { USD: 'United States Dollar', EUR: 'Euro' };
    // The euro joins the built-in dollar, which lifts the page's count of currencies other than
    // tickets from 1 to 2 and enables the choice.
    mockHttp.reply(RATES, { base: 'USD', currencies, rates: { USD: 1, EUR: 0.9 } });
    await pass();
    expect(state()).toEqual([false, true]);
  });

  it('names the start screens as the menu does', async () => {
    const { row } = await open(PreferencesNotificationsPage);
    row('Home screen').click();
    await pass();
    // The order matters too: it is that of the keys in LANDING_PAGES, with the sheet's own
    // "Cancel" at the end.
    expect((await overlays.top('actionSheet')).labels).toEqual([
      'Home',
      'News',
      'Metagame',
      'Cards & Prices',
      'My Decks',
      'My Cards',
      'Life Counter',
      'Playtest',
      'Tourneys',
      'Cancel',
    ]);
  });

  it('says who has switched the notifications off', async () => {
    const { all } = await open(PreferencesNotificationsPage);
    // Enabled and accepted in the app but not granted by the device. The rows below vary this
    // state; granting it, or taking back the acceptance, removes the notice.
    const blocked = { initialized: true, enabled: true, accepted: true };
    for (const [state, notice] of [
      [{ initialized: false }, []],
      [{ initialized: true }, ['Notifications are disabled']],
      [blocked, ['Enable your Android notifications']],
      [{ ...blocked, settings: true }, ['Enable your Android notifications', 'Go to settings']],
      [{ ...blocked, granted: true }, []],
      [{ ...blocked, accepted: false }, []],
    ] as const) {
      push$.next(state);
      const parts = all('qv-notification-block :is(h3, ion-button)');
      expect(parts.map((part) => part.textContent.trim())).toEqual(notice);
    }
  });

  it("leads to the device's settings when a resume finds the storage forbidden", async () => {
    // Set before the page opens, so the refusal is in place whenever the page asks.
    vi.spyOn(device.filesystem, 'checkPermissions').mockResolvedValue({ publicStorage: 'denied' });
    const { all, text } = await open(PreferencesStoragePage);
    expect(text()).not.toContain('Enable Android storage');
    // Acts as the app's return to the foreground, after which the page checks the permission
    // again.
    TestBed.inject(Platform).resume.next();
    await pass();
    expect(text()).toContain('Enable Android storage');
    all('app-device-notice ion-button')[0]?.click();
    // The call names a settings screen for both platforms, whichever one the app runs on.
    expect(device.nativeSettings.open).toHaveBeenCalledExactlyOnceWith({
      optionAndroid: 'application_details',
      optionIOS: 'app',
    });
  });
});
