import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, type Routes } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { NavigationRecovery } from './navigation-recovery';

@Component({ template: '' })
class Page {}

const offline = () => Promise.reject(new Error('Failed to fetch'));
const routes: Routes = [
  { path: '', component: Page, pathMatch: 'full' },
  { path: 'cards', component: Page },
  { path: 'decks', loadChildren: offline },
  {
    path: 'notes',
    children: [
      { path: ':id', component: Page },
      { path: '', children: [] },
    ],
  },
  { path: 'loader', outlet: 'loader', loadChildren: offline },
];

afterEach(() => vi.useRealTimers());

it.each([
  ['/decks', '/?404=%2Fdecks'],
  ['/notes', '/?404=%2Fnotes'],
  ['/notes/1', '/notes/1'],
  // Start-up work that can't be loaded must not cost the user their page.
  ['/cards(loader:loader)', '/cards'],
])('after %s the user is at %s', async (url, end) => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideRouter(routes)] });
  TestBed.inject(NavigationRecovery).start();
  await RouterTestingHarness.create('/cards');
  await TestBed.inject(Router)
    .navigateByUrl(url)
    .catch(() => undefined);
  await vi.advanceTimersByTimeAsync(3000);
  expect(TestBed.inject(Router).url).toBe(end);
});
