/*
 * Drives the tracking service against a stubbed script loader and a plain array in place of the
 * global data layer. The environment is patched before the service is injected, fake timers stand
 * in for its waits, and the array then shows which commands went out and in what order. The
 * loader's result decides whether the tag counts as loaded.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { AuthService } from '../auth';
import { Environment } from '../config';
import { ScriptLoaderService } from '../runtime';
import { provideTestCore, signIn, TEST_USER_ID } from '../testing';
import { TrackingService } from './tracking-service';

describe('TrackingService', () => {
  // A copy, because start() writes into the shared Environment object itself; afterEach puts these
  // values back.
  const original = { ...Environment };
  const loadScripts = vi.fn();
  let dataLayer: ArrayLike<unknown>[];
  // The entries are only array-like, so they are turned into real arrays before being compared.
  const commands = () => dataLayer.map((entry) => Array.from(entry));

  // The settings must be in place before the injection, as the service reads them once, while it
  // is constructed.
  function start(settings: Partial<typeof Environment> = {}): TrackingService {
    Object.assign(Environment, { production: true, ANALYTICS_ID: 'G-1' }, settings);
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideRouter([{ path: '**', children: [] }]),
        { provide: ScriptLoaderService, useValue: { loadScripts } },
      ],
    });
    return TestBed.inject(TrackingService);
  }

  beforeEach(() => {
    vi.useFakeTimers();
    vi.stubGlobal('dataLayer', (dataLayer = []));
    // By default the script loads; a test that needs a failure overrides this.
    loadScripts.mockReset().mockResolvedValue(true);
  });

  afterEach(() => {
    Object.assign(Environment, original);
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  // No timer has to be advanced here: with tracking off the tag is never loaded, so track()
  // returns without reaching its delay.
  it.each([{ production: false }, { ANALYTICS_ID: '' }])('is off with %j', async (settings) => {
    await start(settings).track('opened');
    expect([loadScripts.mock.calls, dataLayer]).toEqual([[], []]);
  });

  it('sends events, page views and the user, and resets at a sign-out', async () => {
    const tracking = start();
    await signIn();
    await tracking.init();
    // Not awaited, since it waits on a fake timer that moves only further down. The value 3 is
    // accepted but must be missing from the command.
    void tracking.track('opened', { category: 'decks', value: 3 });
    await TestBed.inject(Router).navigateByUrl('/decks', { skipLocationChange: true });
    // The second visit to the same address must not count as another page view, so one "config"
    // command is expected.
    await TestBed.inject(Router).navigateByUrl('/decks', { onSameUrlNavigation: 'reload' });
    // 1300 is the 1000 ms in which the user settles plus the 300 ms delay before sending, which is
    // why "set" comes last.
    await vi.advanceTimersByTimeAsync(1300);
    expect(commands()).toEqual([
      ['js', expect.any(Date)],
      ['event', 'opened', { event_category: 'decks' }],
      ['config', 'G-1', { page_title: document.title, page_path: '/decks', user_id: TEST_USER_ID }],
      ['set', 'user_id', TEST_USER_ID],
    ]);
    await TestBed.inject(AuthService).logout();
    // Advancing by nothing still lets the pending promises run, which the reset after the sign-out
    // needs.
    await vi.advanceTimersByTimeAsync(0);
    expect(dataLayer.at(-1)).toBeTypeOf('function');
  });

  // Each row fails one condition: the admin has a loaded tag, and the plain user has a tag that
  // did not load.
  it.each([
    ['admin', true],
    ['user', false],
  ])('sends no event for the role %s when the tag loaded: %s', async (role, loaded) => {
    loadScripts.mockResolvedValue(loaded);
    const tracking = start();
    await signIn({ role });
    void tracking.track('opened');
    await vi.advanceTimersByTimeAsync(1300);
    // The "js" command is left out of the comparison because loading the tag sends it whatever the
    // role.
    expect(commands().filter(([name]) => name !== 'js')).toEqual([]);
  });
});
