/*
 * Drives `NavigationRecovery` through a real router on fake timers, and checks where the user ends
 * up and what is said after a navigation that fails or shows nothing. `setUp` starts the service
 * before the first navigation, and returns a function that visits a URL, lets the recovery run its
 * course and gives the URL reached.
 */
import { Location } from '@angular/common';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, type Routes } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { OutletController } from '#navigation';
import { PromptsService } from '#ui';
import { NavigationRecovery } from './navigation-recovery';

@Component({ template: '' })
class Page {}

/**
 * The message matches the service's pattern for load failures. The "No provider" of `/broken` does
 * not, so that route leads home instead of being reported.
 */
const offline = () => Promise.reject(new Error('Failed to fetch'));
/**
 * The event comes before the failure, so the service has already noted the URL when the navigation
 * error arrives.
 */
const left = () => {
  window.dispatchEvent(new Event('beforeunload'));
  return offline();
};
const routes: Routes = [
  { path: '', component: Page, pathMatch: 'full' },
  { path: 'cards', component: Page },
  { path: 'decks', loadChildren: offline },
  { path: 'news', loadChildren: left },
  { path: 'broken', loadChildren: () => Promise.reject(new Error('No provider')) },
  {
    path: 'notes',
    children: [
      { path: ':id', component: Page },
      { path: '', children: [] },
    ],
  },
  { path: 'loader', outlet: 'loader', loadChildren: offline },
  { path: 'started', outlet: 'loader', component: Page },
];

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Shared by the tests, so `setUp` clears it to let the call count start at zero.
 */
const notifyMessage = vi.fn(() => Promise.resolve());

async function setUp(start?: string) {
  vi.useFakeTimers();
  notifyMessage.mockClear();
  TestBed.configureTestingModule({
    providers: [provideRouter(routes), { provide: PromptsService, useValue: { notifyMessage } }],
  });
  TestBed.inject(NavigationRecovery).start();
  await RouterTestingHarness.create(start);
  const router = TestBed.inject(Router);
  return async (url: string) => {
    await router.navigateByUrl(url).catch(() => undefined);
    // Covers the 1000 ms of quiet before a recovery and the 2000 ms of rest after it, so that the
    // next visit is not ignored.
    await vi.advanceTimersByTimeAsync(3000);
    return router.url;
  };
}

it.each([
  ['/broken', '/?404=%2Fbroken'],
  // The browser gives a page's code up when the user leaves for another site.
  ['/news', '/cards'],
  ['/notes', '/?404=%2Fnotes'],
  ['/notes/1', '/notes/1'],
  // Start-up work that can't be loaded must not cost the user their page.
  ['/cards(loader:loader)', '/cards'],
])('after %s the user is at %s', async (url, end) => {
  // The start is a page other than home, since at home the service would not navigate.
  const visit = await setUp('/cards');
  expect(await visit(url)).toBe(end);
});

it.each([
  ['/', '/decks'],
  ['/cards', '/decks'],
  // While the start-up work is open, the user's navigations keep it in the URL.
  ['/cards(loader:started)', '/decks(loader:started)'],
])('says at %s each time that a page could not be loaded', async (start, url) => {
  const visit = await setUp(start);
  // The second visit shows that one report does not silence the next.
  expect([await visit(url), await visit(url)]).toEqual([start, start]);
  expect(notifyMessage).toHaveBeenCalledTimes(2);
});

it('leaves the URL of a page that was still loading to the back button', async () => {
  const visit = await setUp('/cards');
  // As after a URL was typed, the address bar is ahead of the router.
  const location = TestBed.inject(Location);
  location.replaceState('/news?page=2');
  await visit('/news?page=2');
  expect(location.path()).toBe('/news?page=2');
});

it.each([
  ['/news?page=2', '/news?page=2'],
  ['/broken', ''],
])('opens home where the first page, %s, failed, at the URL "%s"', async (url, end) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const visit = await setUp();
  // The recovery itself navigates in neither row: for `/news` it has noted the leaving, and for
  // `/broken` the router is still at `/`, which counts as home.
  TestBed.inject(OutletController);
  const location = TestBed.inject(Location);
  location.replaceState(url);
  await visit(url);
  expect(TestBed.inject(Router).lastSuccessfulNavigation()?.finalUrl?.toString()).toBe('/');
  expect(location.path()).toBe(end);
});

// At home the recovery returns before it sets `isRecovering`, so the later failure at `/cards` is
// not held back by the first.
it('still leads home after a failure at the home page', async () => {
  const visit = await setUp('/');
  expect(await visit('/broken')).toBe('/');
  await visit('/cards');
  expect(await visit('/broken')).toBe('/?404=%2Fbroken');
});
