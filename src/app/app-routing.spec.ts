/*
 * Runs navigations through the application's router, on empty pages and a mocked browser location,
 * and checks the URLs, history entries and outlets that result. `setUp` builds the router; a test
 * then navigates, and waits for `arrival` where a guard leads elsewhere. The preloading tests need
 * no routes and call the strategy directly. Fake timers tell a call that comes too early from one
 * in time.
 */
import { Location } from '@angular/common';
import { provideLocationMocks, type SpyLocation } from '@angular/common/testing';
import { Component, inject, PendingTasks, type Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, Router, type Routes } from '@angular/router';
import { filter, firstValueFrom, of, throwError } from 'rxjs';
import { DesktopBridgeService, Environment } from '#core';
import { provideTestCore } from '#core/testing';
import { AppRouter } from './app-router';
import { inMainOutlet, inOutlet } from './app-routes';
import { AppRoutingModule } from './app-routing-module';
import { LANDING_PAGE_SOURCE } from './default-landing-page-guard';
import { DelayedPreloadingStrategy } from './delayed-preloading-strategy';
import { DesktopOnlyGuard } from './desktop-only-guard';
import { LoaderOutlet } from './loader-outlet';

@Component({ template: '' })
class Page {}

/**
 * The last provider of a token wins, so a test's own `LANDING_PAGE_SOURCE` replaces the one here,
 * whose null means that no start screen was chosen.
 */
function setUp(routes: Routes = [], providers: Provider[] = []) {
  const pages = ['', 'decks', 'decks/:id'].map((path) => ({ path, component: Page }));
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      AppRoutingModule.forRoot([inMainOutlet(pages), ...routes]),
      provideLocationMocks(),
      { provide: LANDING_PAGE_SOURCE, useValue: { getDefaultLandingPageUrl: async () => null } },
      providers,
    ],
  });
  const router = TestBed.inject(Router);
  // Call it before the navigation starts: `router.events` doesn't replay, so a late subscriber
  // would miss the end. A cancelled navigation emits no `NavigationEnd`, so after a redirect this
  // resolves at the target.
  const arrival = () =>
    firstValueFrom(router.events.pipe(filter((e) => e instanceof NavigationEnd)));
  return { router, arrival, location: TestBed.inject(Location) as SpyLocation };
}

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('the start screen', () => {
  // `?pwa=true` still counts as a bare start and is carried over to the chosen page, while
  // `?theme=night` keeps the user where the link led. A source that fails counts as `home`.
  it.each([
    ['/', async () => 'decks', '/decks'],
    ['/?pwa=true', async () => 'decks', '/decks?pwa=true'],
    ['/?theme=night', async () => 'decks', '/?theme=night'],
    ['/', async () => 'home', '/'],
    ['/', () => Promise.reject(new Error('unreadable')), '/'],
  ])('opening %s (case %#)', async (url, getDefaultLandingPageUrl, expected) => {
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    const source = { provide: LANDING_PAGE_SOURCE, useValue: { getDefaultLandingPageUrl } };
    const { router, arrival, location } = setUp([], [source]);
    location.setInitialPath(url);
    const arrived = arrival();
    router.initialNavigation();
    await arrived;
    expect(router.url).toBe(expected);

    // The guard acts once in a run, so `/` can still be reached with `decks` chosen.
    await router.navigateByUrl('/');
    expect(router.url).toBe('/');
  });
});

describe('the router', () => {
  it('replaces history entries while history is off, unless told not to', async () => {
    const { router, location } = setUp();
    // The switch is static and outlives the test's injector, so it is put back even if an
    // expectation fails.
    AppRouter.enableHistory(false);
    onTestFinished(() => AppRouter.enableHistory());
    await router.navigate(['decks']);
    await router.navigate(['decks', 1], { replaceUrl: false });
    expect(location.urlChanges).toEqual(['replace: /decks', '/decks/1']);
  });

  // Percent signs are escaped piece by piece: `50%` becomes `50%25`, while `a%20b` can be decoded
  // and stays. `%E0%A4%A` is cut short, so all three of its signs are escaped.
  it.each([
    ['/decks/50%?q=100%&s=a%20b', '/decks/50%25?q=100%25&s=a%20b'],
    ['/decks?q=%E0%A4%A#9%', '/decks?q=%25E0%25A4%25A#9%25'],
  ])('finds the page of %s, which cannot be decoded', async (url, expected) => {
    const { router } = setUp();
    await router.navigateByUrl(url);
    expect(router.url).toBe(expected);
  });

  // Punctuation goes only from the end of the path: `eld]!` loses two characters, but `a=b.` in
  // the query and `No.` inside the brackets keep their dots. Only the outer pair of encoded
  // brackets is decoded, so `Bio%20%281999%29` remains text.
  it.each([
    ['/decks/burn/4e.', '/decks/burn/4e'],
    ['/cards/sets/eld]!?a=b.', '/cards/sets/eld?a=b.'],
    ['/cards%28detail:cards/7/Bio%20%281999%29%29,', '/cards(detail:cards/7/Bio%20%281999%29)'],
    ['/cards%28detail%3Acards/7%29?a=%28b%29', '/cards(detail:cards/7)?a=(b)'],
    ['/cards(detail:cards/7/Dr.%20No.)?q=%22a%22', '/cards(detail:cards/7/Dr.%20No.)?q=%22a%22'],
  ])('reads %s as a chat passes it on', (url, expected) => {
    const { router } = setUp();
    expect(router.serializeUrl(router.parseUrl(url))).toBe(expected);
  });

  it('never loads a desktop window in a released web application', async () => {
    const loadChildren = vi.fn(() => []);
    const bridge = { ready: async () => undefined, isDesktopShell: () => false };
    const { router, arrival } = setUp(
      [{ path: 'desktop', canMatch: [() => inject(DesktopOnlyGuard).canLoad()], loadChildren }],
      [{ provide: DesktopBridgeService, useValue: bridge }],
    );
    await router.navigateByUrl('/decks');
    Environment.production = true;
    onTestFinished(() => void (Environment.production = false));
    // `arrival` listens first, and hears only of `/`: the guard navigates there and refuses the
    // match, which is decided before `loadChildren` would run. Coming from `/decks`, the final `/`
    // proves the redirect.
    await Promise.all([arrival(), router.navigateByUrl('/desktop')]);
    expect(router.url).toBe('/');
    expect(loadChildren).not.toHaveBeenCalled();
  });
});

describe('preloading', () => {
  // `true` parses to NaN, which is not above zero, so the route loads at once. With 1100 the page
  // has already been quiet for the required 1000 ms, so the timer decides.
  it.each([
    [true, 1, 1],
    [0, 0, 0],
    [1100, 0, 1],
  ])('with preload %s', async (preload, atOnce, later) => {
    // Faked before the injection, since `FirstPage` starts its wait for a quiet page when it is
    // created.
    vi.useFakeTimers();
    const load = vi.fn(() => of(null));
    TestBed.inject(DelayedPreloadingStrategy).preload({ data: { preload } }, load).subscribe();
    await vi.advanceTimersByTimeAsync(1099);
    expect(load).toHaveBeenCalledTimes(atOnce);
    await vi.advanceTimersByTimeAsync(1);
    expect(load).toHaveBeenCalledTimes(later);
  });

  it('lets the requests of the page go first, which may follow one another', async () => {
    vi.useFakeTimers();
    const load = vi.fn(() => of(null));
    const requests = TestBed.inject(PendingTasks);
    const answerFirst = requests.add();
    TestBed.inject(DelayedPreloadingStrategy)
      .preload({ data: { preload: 1000 } }, load)
      .subscribe();
    await vi.advanceTimersByTimeAsync(5000);
    answerFirst();
    // 500 ms of quiet are too few for the 1000 that `FirstPage` asks for, so the count starts
    // afresh after the second answer.
    await vi.advanceTimersByTimeAsync(500);
    const answerSecond = requests.add();
    await vi.advanceTimersByTimeAsync(5000);
    expect(load).not.toHaveBeenCalled();
    answerSecond();
    await vi.advanceTimersByTimeAsync(1100);
    expect(load).toHaveBeenCalledOnce();
  });

  it('survives a failure', async () => {
    const offline = () => throwError(() => new Error('offline'));
    const loading = TestBed.inject(DelayedPreloadingStrategy).preload(
      { data: { preload: true } },
      offline,
    );
    expect(await firstValueFrom(loading)).toBeNull();
  });
});

describe('the loader outlet', () => {
  async function startAt(url: string, routes: Routes = []) {
    const app = setUp([
      ...routes,
      inOutlet('modal', { path: 'login', component: Page }),
      inOutlet('loader', { path: 'loader', children: [{ path: 'init', component: Page }] }),
    ]);
    await app.router.navigateByUrl(url);
    // Faked once the page has arrived but before the loader starts to wait, so that its 3000 ms
    // count from zero.
    vi.useFakeTimers();
    void TestBed.inject(LoaderOutlet).initializeLazy();
    const outlets = () => app.router.routerState.root.children.map(({ outlet }) => outlet);
    return { ...app, outlets };
  }

  it("opens, closes again, and waits for the user's navigation", async () => {
    const slowPage = Promise.withResolvers<boolean>();
    const { router, outlets } = await startAt('/decks', [
      { path: 'slow', component: Page, canActivate: [() => slowPage.promise] },
    ]);
    // Its guard holds this navigation past 3000 ms, when the loader would otherwise open and
    // cancel it.
    void router.navigateByUrl('/slow?q=elf#top');
    await vi.advanceTimersByTimeAsync(3500);
    slowPage.resolve(true);

    // Open by 5000 ms in all, the loader stays for 2000 and is gone by 7000.
    await vi.advanceTimersByTimeAsync(1500);
    expect(outlets()).toEqual(['primary', 'loader']);
    await vi.advanceTimersByTimeAsync(2000);
    expect(outlets()).toEqual(['primary']);
    expect(router.url).toBe('/slow?q=elf#top');
  });

  it('shows in no URL and no history entry, whatever the user does meanwhile', async () => {
    const { router, location, outlets } = await startAt('/decks');
    await vi.advanceTimersByTimeAsync(3500);
    await router.navigate(['decks', 1]);
    await router.navigate([{ outlets: { modal: 'login' } }], { skipLocationChange: true });
    expect(outlets()).toContain('loader');
    expect(router.url).toBe('/decks/1(modal:login)');

    // Opened at 3000 ms, the loader closes at 5000, and the clock now reaches 5500. The modal
    // skipped the location as well, so the history holds just the two pages.
    await vi.advanceTimersByTimeAsync(2000);
    expect(outlets()).toEqual(['primary', 'modal']);
    expect(location.urlChanges).toEqual(['/decks', '/decks/1']);
  });
});
