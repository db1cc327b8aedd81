/*
 * Checks the due rule on its own with a table of states, then the whole service against a fake
 * device, fake overlays and a fake clock. The start helper stores a state that is due, runs the
 * service up to its question and hands back an answer function. That function presses buttons by
 * label and returns what the storage holds afterwards.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { StorageService } from '#core';
import {
  provideTestCore,
  provideTestPlatform,
  signIn,
  TEST_USER_ID,
  mockHttp,
} from '#core/testing';
import { TestDevice } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { Time } from '#util';
import { type AppRateState, DEFAULT_RATE_OPTIONS, isRatingDue } from './app-rate-rules';
import { AppRateService } from './app-rate-service';
import { SupportChatService } from './support-chat-service';

/**
 * Five starts are just enough under the default options, so each row of the table changes one
 * thing that could tip the result.
 */
const DUE: AppRateState = { openedCount: 5, complete: false };
const inDays = (days: number) => Time.offset(days * Time.DAY).toISOString();

it.each<[string, Partial<AppRateState>, number | null, boolean]>([
  ['the sixth start', {}, 6, true],
  ['the fifth start', { openedCount: 4 }, 6, false],
  ['a young account', {}, 4, false],
  ['a visitor', {}, null, false],
  ['one who has answered', { complete: true }, 6, false],
  ['a running postponement', { snoozeUntil: inDays(1) }, 6, false],
  ['an ended postponement', { snoozeUntil: inDays(-1) }, 6, true],
])('whether a rating is due for %s', (_, state, age, isDue) => {
  // The age is in days: 6 passes the default delay of five days and 4 does not. Null stands for
  // nobody signed in, which the defaults refuse.
  const user = age === null ? null : { id: 'ada', created: inDays(-age) };
  expect(isRatingDue({ ...DUE, ...state }, user, DEFAULT_RATE_OPTIONS)).toBe(isDue);
});

describe('AppRateService', () => {
  async function start(tag: Platforms = 'capacitor') {
    const [device, overlays] = [new TestDevice(), new FakeOverlays()];
    const [chat, handleError] = [{ isEnabled: true, showNewMessage: vi.fn() }, vi.fn()];
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideTestPlatform(tag),
        device.providers,
        overlays.provider,
        { provide: SupportChatService, useValue: chat },
        { provide: ErrorHandler, useValue: { handleError } },
      ],
    });
    await signIn({ created: inDays(-6) });
    const storage = await TestBed.inject(StorageService).instance();
    // The state has to be stored before init, which reads it once.
    await storage.set('AppRateService', DUE);
    // Not awaited, because in a native build the promise settles only after the question has been
    // answered, and the presses come later.
    void TestBed.inject(AppRateService).init();
    // Matches the default promptDelay, so the alert is open when this returns.
    await vi.advanceTimersByTimeAsync(15_000);
    const answer = async (...labels: string[]) => {
      for (const label of labels) {
        // A second label belongs to the alert that follows the first, so pending work is let
        // through after each press.
        await (await overlays.top('alert')).press(label);
        await vi.advanceTimersByTimeAsync(0);
      }
      return storage.get<AppRateState>('AppRateService');
    };
    return { review: device.inAppReview.requestReview, overlays, chat, handleError, answer };
  }

  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('only counts the start in a browser', async () => {
    const { overlays, answer } = await start('desktop');
    // Without labels, answer only reads the storage. The state was due, yet the browser start is
    // counted from 5 to 6 and no overlay appears.
    expect([await answer(), overlays.created]).toEqual([{ ...DUE, openedCount: 6 }, []]);
  });

  it('sends a happy user to the review, and tags the account', async () => {
    const { review, answer } = await start();
    expect(await answer("It's amazing!")).toEqual({ ...DUE, complete: true, outcome: 'positive' });
    expect(review).toHaveBeenCalledOnce();
    // The tag is sent from a timer of its own, so the clock has to move before the request is
    // looked for.
    await vi.advanceTimersByTimeAsync(1);
    const { body } = mockHttp.expect(`POST /users/${TEST_USER_ID}/tags`).request;
    expect(body).toEqual({ names: ['app-rating-positive'] });
  });

  it('does not ask again when the review fails', async () => {
    const { review, handleError, answer } = await start();
    // Early enough, since the review is requested only after the press below.
    review.mockRejectedValue(new Error('No store'));
    expect(await answer("It's amazing!")).toMatchObject({ complete: true, outcome: 'error' });
    expect(handleError).toHaveBeenCalledOnce();
  });

  it.each([
    ['Sure, why not', 1],
    ['No', 0],
  ])('offers an unhappy user the chat: "%s"', async (label, openings) => {
    const { chat, answer } = await start();
    // The outcome is the same for both labels, because it is saved before the chat is offered.
    expect(await answer('It could be better', label)).toMatchObject({ outcome: 'negative' });
    expect(chat.showNewMessage).toHaveBeenCalledTimes(openings);
  });

  it('counts anew after "Ask me later"', async () => {
    const state = await (await start()).answer('Ask me later');
    expect(state).toMatchObject({ openedCount: 0, complete: false, outcome: null });
    // The fake clock stands still between the saving and this line, so the three days match to the
    // millisecond.
    expect(new Date(state!.snoozeUntil!).toISOString()).toBe(inDays(3));
  });
});
