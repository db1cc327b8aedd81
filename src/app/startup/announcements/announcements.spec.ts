/*
 * Follows announcements from the HTTP reply to the page or address they open, through the real
 * prompt and announcement services, with fakes for overlays, device, navigation and error handler.
 * The `check` that `setUp` returns prompts, moves the clock past the delay, answers the request if
 * given a reply, and returns the first alert on show. `opened` joins in-app routes and browser
 * addresses in one list, so a test sees that exactly one target was opened.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { OverlaysService } from '#navigation';
import { provideTestCore, provideTestPlatform, mockHttp } from '#core/testing';
import { ModalFactory } from '#platform';
import { TestDevice } from '#platform/testing';
import { FakeOverlay, FakeOverlays } from '#ui/testing';
import type { Announcement } from './announcement';
import { AnnouncementPromptService } from './announcement-prompt-service';
import { AnnouncementService } from './announcement-service';

const REQUEST = 'GET /v1/content/announcements?version=DEV&platform=unified';
const NEWS: Announcement = { id: 'news', unified: true, style: 'alert', message: 'Hello' };
const url = 'https://news.test/1';
/**
 * The asynchronous variant also lets promises settle between timers, which the chain of awaits in
 * the services needs.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function setUp() {
  const [device, overlays] = [new TestDevice(), new FakeOverlays()];
  const modals = { create: vi.fn(async () => new FakeOverlay('alert', {})) };
  const isOverlayActive = vi.fn(async () => false);
  const [navigateForward, handleError] = [vi.fn(), vi.fn()];
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform('android'),
      device.providers,
      overlays.provider,
      { provide: OverlaysService, useValue: { isOverlayActive } },
      { provide: ModalFactory, useValue: modals },
      { provide: NavController, useValue: { navigateForward } },
      { provide: ErrorHandler, useValue: { handleError } },
    ],
  });
  /** Without a reply, the check must be served by the cache. */
  const check = async (reply?: Announcement | null) => {
    TestBed.inject(AnnouncementPromptService).prompt();
    // One millisecond more than the delay of 5000, so the check has begun before the reply is
    // given.
    await wait(5001);
    // `null` is a reply of its own, meaning no announcement, so the test is for `undefined`.
    if (reply !== undefined) mockHttp.reply(REQUEST, reply);
    // Moves no time, but lets the steps after the reply run as far as the alert.
    await wait(0);
    return overlays.showing('alert')[0];
  };
  const opened = () => [
    ...navigateForward.mock.calls.map(([page]) => page as string),
    ...device.browser.open.mock.calls.map(([options]) => options.url),
  ];
  const service = TestBed.inject(AnnouncementService);
  return { service, overlays, modals, isOverlayActive, handleError, check, opened };
}

describe('announcements', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it.each([null, { ...NEWS, unified: false }])('shows nothing for %j', async (reply) => {
    const { check, handleError } = setUp();
    expect(await check(reply)).toBeUndefined();
    expect(handleError).not.toHaveBeenCalled();
  });

  it('comes back after "Remind me later", but not after "Ignore"', async () => {
    const { check } = setUp();
    await (await check(NEWS))!.press('Remind me later');
    // The checks are about 5 s apart, well within the 60 s of the cache, so one reply serves all
    // three and no request is left pending.
    await (await check())!.press('Ignore');
    expect(await check()).toBeUndefined();
    expect(mockHttp.pending()).toEqual([]);
  });

  it('waits until the screen is free', async () => {
    const { check, overlays, isOverlayActive } = setUp();
    // The looks come at 5001, 7001 and 9001 ms. The first two find an overlay, and the wait of
    // 4000 below ends just at the third.
    isOverlayActive.mockResolvedValueOnce(true).mockResolvedValueOnce(true);
    expect(await check(NEWS)).toBeUndefined();
    await wait(4000);
    expect(overlays.showing('alert')).toHaveLength(1);
  });

  it('shows one viewer at a time', async () => {
    const { modals } = setUp();
    const show = () => TestBed.inject(AnnouncementPromptService).showAnnouncement(NEWS);
    // Not awaited, so that the second call arrives while the first is still loading its viewer.
    const first = show();
    await expect(show()).rejects.toThrow('Announcement picker modal already active.');
    await first;
    // The dismissal releases the flag; without it the last `show` would be refused as well. The
    // refused call never reached `create`, hence two calls in the end.
    await ((await modals.create.mock.results[0]!.value) as FakeOverlay).dismiss();
    await show();
    expect(modals.create).toHaveBeenCalledTimes(2);
  });

  it('offers no way on for a URL too short to be one', async () => {
    // The address has six characters, one too few, and the page does not make up for it.
    const alert = await setUp().check({ ...NEWS, url: 'http:/', page: '/cards' });
    expect(alert!.labels).toEqual(['Remind me later', 'Ignore']);
  });

  // In turn: a link, a page that wins over the link, a page that is turned down in favour of the
  // link, and an update, which opens the Android store and stays unread.
  it.each<[Announcement, string, string, boolean]>([
    [{ url }, 'See more', url, true],
    [{ url, page: '/cards', continueButtonLabel: 'Go' }, 'Go', '/cards', true],
    [{ url, page: '//evil.test' }, 'See more', url, true],
    [{ type: 'update' }, 'Update now', '/store/apps/details?id=', false],
  ])('opens %j', async (fields, label, target, isRead) => {
    const { service, check, opened } = setUp();
    await (await check({ ...NEWS, ...fields }))!.press(label);
    // The button does not wait for its action, so the opening and the read mark need this turn to
    // finish.
    await wait(0);
    expect(opened()).toEqual([expect.stringContaining(target)]);
    expect(await service.isRead(NEWS)).toBe(isRead);
  });
});
