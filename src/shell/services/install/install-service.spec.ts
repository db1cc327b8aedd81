/*
 * Drives the install service through its offers, snoozes and tags on different platforms. Time is
 * faked and moved on by wait, while a bare EventTarget stands in for the page, so that a test can
 * send the browser's install events itself. setUp configures TestBed and so has to come before
 * signIn or any other use of the injector.
 */
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { PlatformService, UserQuery, UserService } from '#core';
import {
  provideTestCore,
  provideTestPlatform,
  signIn,
  TEST_USER_ID,
  mockHttp,
} from '#core/testing';
import { INSTALL_EVENTS, InstallEvents } from '#platform';
import { TestDevice } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { Time } from '#util';
import { InstallService } from './install-service';

const TAGS = `POST /users/${TEST_USER_ID}/tags` as const;
/**
 * The async form also lets promise callbacks run, so wait(0) is enough for an answer to take
 * effect.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

function setUp(...tags: Platforms[]) {
  const [page, device, overlays] = [new EventTarget(), new TestDevice(), new FakeOverlays()];
  const events = new InstallEvents(page);
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(...tags),
      device.providers,
      overlays.provider,
      { provide: INSTALL_EVENTS, useValue: events },
    ],
  });
  // Sends a beforeinstallprompt event whose user choice is already settled, and returns the mock
  // so that a test can count how often the prompt was shown.
  const offer = (outcome = 'accepted') => {
    const details = { prompt: vi.fn(), userChoice: Promise.resolve({ outcome }) };
    page.dispatchEvent(Object.assign(new Event('beforeinstallprompt'), details));
    return details.prompt;
  };
  // Comes out as a whole number because the faked clock stands still between setting the date and
  // reading it.
  const snoozedDays = () =>
    (TestBed.inject(UserQuery).getValue().settings.pwa.installSnoozed - Date.now()) / Time.DAY;
  const service = TestBed.inject(InstallService);
  return { page, device, overlays, events, offer, snoozedDays, service };
}

describe('InstallService', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // Here "Yes" confirms declining the offer, which keeps it quiet for longer if the user is signed
  // in.
  it.each([
    ['Yes', false, 21],
    ['Yes', true, 90],
    ['Ask me later', false, 5],
  ])('after "%s" (signed in: %s) is quiet for %i days', async (answer, signedIn, days) => {
    const { service, overlays, offer, snoozedDays } = setUp('desktop');
    if (signedIn) await signIn();
    offer();
    await service.init();
    // Together with the wait of 1 ms below, this pins the offer to 6000 ms after init.
    await wait(5999);
    expect(overlays.created).toEqual([]);
    await wait(1);
    await (await overlays.top('toast')).press('close');
    await (await overlays.top('alert')).press(answer);
    await wait(0);
    expect(snoozedDays()).toBe(days);
  });

  it('counts as installed only once the user has accepted', async () => {
    const { service, events, offer } = setUp('desktop');
    offer('dismissed');
    await service.install();
    expect(events.installed.value).toBe(false);
    const prompt = offer();
    await service.install();
    // Must not prompt again: the accepted offer is used up, so one call is expected for two
    // requests.
    await service.install();
    expect([events.installed.value, prompt.mock.calls.length]).toEqual([true, 1]);
  });

  it('waits out a long snooze, and never asks one who has declined', async () => {
    const { service } = setUp();
    const [user, action] = [TestBed.inject(UserService), vi.fn()];
    // 40 days exceed the longest delay a timer can hold, 2147483647 ms or about 24.8 days. A
    // longer one would fire almost at once, which the check after 24 days would catch.
    user.setPwaInstallSnoozed(Time.offset(40 * Time.DAY));
    void service.performSnoozableAction(action);
    await wait(24 * Time.DAY);
    expect(action).not.toHaveBeenCalled();
    await wait(Time.DAY);
    user.setPwaInstallDeclined();
    void service.performSnoozableAction(action);
    await wait(Time.DAY);
    expect(action).toHaveBeenCalledOnce();
  });

  it('makes no offer after an installation by the browser, and tags the next user', async () => {
    const { service, page, overlays, offer } = setUp('desktop');
    await service.init();
    offer();
    page.dispatchEvent(new Event('appinstalled'));
    await wait(10_000);
    // Nobody is signed in when the app is installed, so the tag has to wait for the next user.
    await signIn();
    expect(overlays.created).toEqual([]);
    expect(mockHttp.expect(TAGS).request.body).toEqual({ names: ['installed-pwa'] });
  });

  it('tags the user of a phone build, and offers nothing there', async () => {
    const { service, overlays, offer } = setUp('capacitor', 'ios');
    // The user already has this tag, and the expected request names only the other two.
    await signIn({ tags: ['accessed-unified'] });
    offer();
    await service.init();
    await wait(10_000);
    const { names } = mockHttp.expect(TAGS).request.body as { names: string[] };
    expect([names, overlays.created]).toEqual([['installed-native', 'platform-ios'], []]);
  });

  it('gives instructions in Safari, which has no prompt', async () => {
    const { service, overlays, events, snoozedDays } = setUp('mobileweb');
    vi.spyOn(TestBed.inject(PlatformService), 'isSafari').mockReturnValue(true);
    await service.init();
    await wait(9000);
    await (await overlays.top('toast')).press('Install');
    await (await overlays.top('alert')).press('Done');
    await wait(0);
    // "Done" does not prove an installation, so the offer goes quiet for 21 days but nothing
    // counts as installed.
    expect([snoozedDays(), events.installed.value]).toEqual([21, false]);
  });

  it('points from a phone build on a computer to the web app', async () => {
    const { service, overlays, device } = setUp('capacitor', 'desktop');
    // Not awaited, so that the test can go on to answer the alert.
    void service.init();
    await wait(100);
    await (await overlays.top('alert')).press("Let's Go!");
    await wait(0);
    expect(device.browser.open.mock.lastCall![0].url).toMatch(/\/about$/);
  });
});
