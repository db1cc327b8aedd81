/*
 * Checks that the overview page reacts to a query parameter that arrives after the page was
 * created. It is opened without the parameter, then navigated to with it, and the search options
 * must open exactly once.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { SEARCH_OPTIONS_ROUTE } from '#cards/components';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { NamedOutletService } from '#navigation';
import { CardsOverviewPage } from './cards-overview-page';

@Component({ template: '' })
class PageWithoutContent extends CardsOverviewPage {
  /**
   * Resolves at once, since the page awaits it before it opens the options.
   */
  override ready = async () => ({}) as never;
}

it('opens the search options for a link that is followed on the page itself', async () => {
  const routes = [{ path: 'cards', component: PageWithoutContent }];
  TestBed.configureTestingModule({
    providers: [provideTestCore(), provideTestPlatform(), provideRouter(routes)],
  });
  const navigate = vi.spyOn(TestBed.inject(NamedOutletService), 'navigate').mockResolvedValue(true);

  const harness = await RouterTestingHarness.create('/cards');
  await harness.navigateByUrl('/cards?q=&advanced=true');
  // Polled, because the page lets a timer and then ready pass before it navigates.
  await vi.waitFor(() =>
    expect(navigate).toHaveBeenCalledExactlyOnceWith(SEARCH_OPTIONS_ROUTE, expect.anything()),
  );
});
