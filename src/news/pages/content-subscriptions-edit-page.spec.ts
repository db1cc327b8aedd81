/*
 * Renders the channels page against a mocked back end, lets the first request fail, and answers
 * the one that the retry button sends.
 */
import { TestBed } from '@angular/core/testing';
import { mockHttp, provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { ContentSubscriptionsEditPage } from './content-subscriptions-edit-page';

it('says that the channels could not be loaded, and loads them again', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  TestBed.configureTestingModule({ providers: provideTestCore() });
  const { all, texts, draw } = render(ContentSubscriptionsEditPage);
  // One millisecond on the fake clock lets pending promises and timers run before the page is
  // drawn again.
  const settle = async () => (await vi.advanceTimersByTimeAsync(1), draw());
  const FEEDS = 'GET /v1/content/articles/feeds';
  await settle();
  mockHttp.fail(FEEDS);
  await settle();
  expect(texts('qv-request-failed')[0]).toContain('The request failed.');

  all('qv-request-failed ion-button')[0]!.click();
  await settle();
  mockHttp.reply(FEEDS, [{ id: '1', name: 'Quivane', type: 'internal' }]);
  await settle();
  // Compared together: the error must be gone and the channel's toggle present.
  expect([texts('qv-request-failed'), texts('ion-toggle')]).toEqual([[], ['Quivane']]);
});
