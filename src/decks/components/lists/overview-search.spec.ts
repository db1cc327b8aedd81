/*
 * Runs the overview search in a routed page, to check that typing removes the link's term from the
 * URL and that the same link then works again.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { OverviewSearch } from './overview-search';

@Component({ template: '' })
class Overview {
  /**
   * The tested steps don't need a search bar, so the signal holds none.
   */
  readonly search = new OverviewSearch(signal(undefined));
}

it('follows a link again after the user has typed something else', async () => {
  TestBed.configureTestingModule({
    providers: [provideRouter([{ path: 'decks', component: Overview }])],
  });
  const harness = await RouterTestingHarness.create();
  const { search } = await harness.navigateByUrl('/decks?q=bolt', Overview);
  expect(search.text()).toBe('bolt');

  search.updateText('opt');
  // The URL changes asynchronously. Without this wait, the second navigation could meet an
  // unchanged URL, which the router ignores by default.
  await vi.waitFor(() => expect(TestBed.inject(Router).url).toBe('/decks'));
  expect(search.text()).toBe('opt');

  await harness.navigateByUrl('/decks?q=bolt');
  expect(search.text()).toBe('bolt');
});
