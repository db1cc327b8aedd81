/*
 * Renders the results list against mocked HTTP and reads the messages at its end, first without a
 * filter and then with one format chosen.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { of } from 'rxjs';
import { mockHttp, pageOf, provideTestCore } from '#core/testing';
import { MetagameService } from '#metagame/core';
import { render } from '#ui/testing';
import { MetagameResultsListPage } from './metagame-results-list-page';

describe('MetagameResultsListPage', () => {
  it('loads at once, anew for each choice of formats, and says when there is no event', async () => {
    TestBed.configureTestingModule({ providers: [provideTestCore(), provideRouter([])] });
    const metagame = TestBed.inject(MetagameService);
    const allowed = { formats: ['Pauper'], formats_archetypes: [] };
    // Stubbed, so that the requests to answer are those for results.
    vi.spyOn(metagame, 'loadAllowedValues').mockReturnValue(of(allowed));
    const page = render(MetagameResultsListPage);
    // Replies to one expected request with an empty page, waits until the view has settled and
    // returns the texts shown.
    const answer = async (url: `GET /${string}`) => {
      mockHttp.reply(url, pageOf([]));
      await page.fixture.whenStable();
      return page.texts('.end :is(h2, p)');
    };
    expect(await answer('GET /metagame/results?page=0')).toEqual(['No results found.']);
    // Nothing calls refresh here: the changed preference alone must lead to a new request for page
    // 0.
    metagame.updatePrefs({ filterFormats: ['Pauper'] });
    expect(await answer('GET /metagame/results?page=0&format=Pauper')).toEqual([
      'No results found.',
      'Choose other formats to see more.',
    ]);
  });
});
