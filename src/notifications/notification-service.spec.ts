import { HttpTestingController } from '@angular/common/http/testing';
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { SwUpdate } from '@angular/service-worker';
import { Platform } from '@ionic/angular/platform';
import type { Platforms } from '@ionic/core/components';
import { NEVER } from 'rxjs';
import { AuthService, PreferencesService } from '#core';
import { provideTestCore, provideTestPlatform, testUser } from '#core/testing';
import { OFFLINE_WORKER } from '#platform';
import { TestDevice } from '#platform/testing';
import { ActionCancelledError, PromptsService } from '#ui';
import { MESSAGING_LIBRARY } from './messaging-client';
import { NotificationService } from './notification-service';
import type { NotificationState } from './notification-state';
import type { PushMessage } from './push-message';

/**
 * Builds the service for one test. The default is a desktop browser that has not been asked for
 * permission yet; the tags "android" and "capacitor" select a phone's shell instead.
 */
function setUp({ permission = 'default', tags = ['desktop'] as Platforms[] } = {}) {
  const notification = {
    permission,
    requestPermission: vi.fn(async () => (notification.permission = 'granted')),
  };
  vi.stubGlobal('Notification', notification);
  // A real event target, so that `post` can deliver messages to whatever listens on it. Its
  // `ready` is resolved from the start.
  const container = Object.assign(new EventTarget(), { ready: Promise.resolve({}) });
  // Defined on `navigator` itself and configurable, because `afterEach` has to delete it again.
  Object.defineProperty(navigator, 'serviceWorker', { value: container, configurable: true });
  const client = { getToken: vi.fn(async () => 'T1'), deleteToken: vi.fn(async () => true) };
  const prompts = {
    verifyProceed: vi.fn(async () => {}),
    notifyMessageAlert: vi.fn(async () => {}),
  };
  const router = { navigate: vi.fn(), navigateByUrl: vi.fn(), events: NEVER };
  const [device, handleError] = [new TestDevice(), vi.fn()];
  const library = { isSupported: async () => true, createClient: async () => client };
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(...tags),
      device.providers,
      {
        provide: SwUpdate,
        useValue: { isEnabled: true, versionUpdates: NEVER, unrecoverable: NEVER },
      },
      { provide: MESSAGING_LIBRARY, useValue: library },
      { provide: PromptsService, useValue: prompts },
      { provide: Router, useValue: router },
      { provide: ErrorHandler, useValue: { handleError } },
    ],
  });
  TestBed.inject(OFFLINE_WORKER);
  const service = TestBed.inject(NotificationService);
  // A holder object, since tests destructure the result: a bare value would stay as it was at
  // setup, while `seen.state` follows each emission.
  const seen = { state: undefined as NotificationState | undefined };
  service.state$.subscribe((state) => (seen.state = state));
  // Imitates a message from the service worker, with the kind and the content wrapped in `data`.
  const post = (type: string, data: object) =>
    container.dispatchEvent(new MessageEvent('message', { data: { type, data } }));
  const preferences = TestBed.inject(PreferencesService);
  return {
    service,
    seen,
    client,
    prompts,
    router,
    device,
    handleError,
    post,
    preferences,
    notification,
  };
}

/** Lets time pass, answers the token requests, and lists them: "POST tokens (signed in)". */
async function tokenRequests(): Promise<string[]> {
  const lines: string[] = [];
  // An answer can lead to a further request, so the clock moves on after each round: four rounds
  // of 1100 ms, 4400 ms in all.
  for (let round = 0; round < 4; round++) {
    await vi.advanceTimersByTimeAsync(1100);
    // `match` also takes the requests off the controller's open list, so none is listed twice.
    for (const open of TestBed.inject(HttpTestingController).match(({ url }) =>
      url.includes('/push/'),
    )) {
      const { method, url, headers } = open.request;
      const who = headers.has('Authorization') ? ' (signed in)' : '';
      // An address that ends in "/push/tokens/T1/userId" is listed as "tokens/T1/userId".
      lines.push(`${method} ${url.split('/push/')[1]}${who}`);
      open.flush({});
    }
  }
  return lines;
}

describe('NotificationService', () => {
  // What is expected when the token is held with nobody signed in: the user is detached from it,
  // and it is posted without an Authorization header.
  const ANONYMOUS = ['DELETE tokens/T1/userId', 'POST tokens'];

  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    Reflect.deleteProperty(navigator, 'serviceWorker');
  });

  it('asks once, and keeps the token with whoever is signed in until it is switched off', async () => {
    const { service, seen, prompts, preferences, client } = setUp();
    void service.requestPermission();
    // Called again while the first call is still running; both must share one prompt and one
    // registration.
    void service.requestPermission();
    expect(await tokenRequests()).toEqual(ANONYMOUS);
    expect(prompts.verifyProceed).toHaveBeenCalledOnce();
    expect(seen.state).toMatchObject({ accepted: true, granted: true, active: true });
    expect(preferences.preferences().notifications.pushAccepted).toBe(true);

    // Signing in posts the same token once more, now with the user's header and without a deletion
    // before it.
    TestBed.inject(AuthService).setAuthenticated(testUser());
    expect(await tokenRequests()).toEqual(['POST tokens (signed in)']);
    TestBed.inject(AuthService).removeAuthenticated();
    expect(await tokenRequests()).toEqual(ANONYMOUS);

    // Switching off must remove the token in both places, at the back end and in the messaging
    // client.
    void preferences.updatePreference('notifications.pushEnabled', false);
    expect(await tokenRequests()).toEqual(['DELETE tokens/T1']);
    expect(client.deleteToken).toHaveBeenCalledOnce();
    expect(seen.state).toMatchObject({ enabled: false, active: false });
  });

  it('takes "No" for an answer, and listens again once switched on', async () => {
    const { service, prompts, preferences, notification, post } = setUp();
    // The prompt reports a "No" by rejecting with this error.
    prompts.verifyProceed.mockRejectedValueOnce(new ActionCancelledError());
    void service.requestPermission();
    expect(await tokenRequests()).toEqual([]);
    // The refusal is remembered as a preference, so this call must neither show the prompt again
    // nor reach the browser's own question.
    await service.requestPermission();
    expect(prompts.verifyProceed).toHaveBeenCalledOnce();
    expect(notification.requestPermission).not.toHaveBeenCalled();
    expect(preferences.preferences().notifications).toMatchObject({ pushEnabled: false });

    // The preference alone brings the registration back, with no further call to
    // `requestPermission`.
    void preferences.updatePreference('notifications.pushEnabled', true);
    expect(await tokenRequests()).toEqual(ANONYMOUS);
    post('PUSH', { notification: { body: 'Hello' } });
    // Advancing by nothing still lets pending promises finish.
    await vi.advanceTimersByTimeAsync(0);
    expect(prompts.notifyMessageAlert).toHaveBeenCalledExactlyOnceWith({
      header: 'Alert',
      message: 'Hello',
      proceedLabel: 'Ok',
    });
  });

  it('starts without a token when offline, and handles an early click exactly once', async () => {
    const { service, seen, client, router, handleError, post, preferences } = setUp({
      permission: 'granted',
    });
    // Only the first attempt fails; later ones get "T1" again.
    client.getToken.mockRejectedValueOnce(new Error('offline'));
    // The click comes before `init` is called and must not be lost.
    post('NOTIFICATION_CLICK', { action: '', notification: { data: { target: '/decks' } } });
    void service.init();
    expect(await tokenRequests()).toEqual([]);
    // The failure is reported once, yet the service still counts as initialized.
    expect(handleError).toHaveBeenCalledOnce();
    expect(seen.state).toMatchObject({ initialized: true, active: false });

    void service.requestPermission();
    expect(await tokenRequests()).toEqual(ANONYMOUS);
    // Switching off and on again must not replay the click that was already handled.
    for (const isOn of [false, true]) {
      void preferences.updatePreference('notifications.pushEnabled', isOn);
      await tokenRequests();
    }
    expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith('/decks', { target: '/decks' });
  });

  // Each row pairs a message with its expected outcome: how often the user is asked, and whether
  // the target goes to the router as commands, to the router as an address, or to the outside
  // browser. A target that is a JSON list becomes commands. The last row expects no question and
  // no navigation.
  it.each<[PushMessage, { asks?: number; commands?: unknown[]; url?: string; outside?: string }]>([
    [
      { title: 'T', data: { target: '/news' } },
      { asks: 1, url: '/news' },
    ],
    [
      { title: 'T', data: { target: '/news', target_force: 'false' } },
      { asks: 1, url: '/news' },
    ],
    [
      { title: 'T', data: { target: '["/decks","7"]', target_force: '' } },
      { commands: ['/decks', '7'] },
    ],
    [{ data: { target: 'https://a.example/x' } }, { outside: 'https://a.example/x' }],
    [{ data: { target: 'javascript:alert(1)' } }, {}],
  ])('leads %j to %j', async (message, { asks = 0, ...expected }) => {
    const { service, prompts, router, device } = setUp();
    void service.processMessage(message);
    await vi.advanceTimersByTimeAsync(2000);
    expect(prompts.verifyProceed).toHaveBeenCalledTimes(asks);
    // `toEqual` ignores keys that are undefined, so a row names just the one way it expects, and a
    // call on another way makes the test fail.
    expect({
      commands: router.navigate.mock.lastCall?.[0],
      url: router.navigateByUrl.mock.lastCall?.[0],
      outside: device.browser.open.mock.lastCall?.[0].url,
    }).toEqual(expected);
  });

  it('on a phone offers the settings after a refusal, and follows what is changed there', async () => {
    const { service, device, prompts, router } = setUp({ tags: ['android', 'capacitor'] });
    const plugin = device.pushNotifications;
    // The system refuses. The app's prompts are accepted by default here, so the second one, which
    // offers the settings, leads to opening them.
    plugin.requestPermissions.mockResolvedValue({ receive: 'denied' });
    // As on a device, the token arrives through the listener and not as the result of `register`.
    plugin.register.mockImplementation(async () => plugin.emit('registration', { value: 'T1' }));
    void service.requestPermission();
    expect(await tokenRequests()).toEqual([]);
    expect(prompts.verifyProceed).toHaveBeenLastCalledWith(
      expect.objectContaining({ header: 'Enable Android notifications?' }),
    );
    expect(device.nativeSettings.open).toHaveBeenCalledOnce();

    // Plays a return from the settings: the permission has changed, and the resume event gives the
    // service its chance to notice.
    const returnWith = (receive: string) => {
      plugin.checkPermissions.mockResolvedValue({ receive });
      TestBed.inject(Platform).resume.next();
      return tokenRequests();
    };
    expect(await returnWith('granted')).toEqual(ANONYMOUS);
    expect(await returnWith('denied')).toEqual(['DELETE tokens/T1']);
    expect(await returnWith('granted')).toEqual(ANONYMOUS);

    // The listeners have been removed and added again by now, so a single navigation also shows
    // that none was left doubled.
    plugin.emit('pushNotificationActionPerformed', {
      notification: { extra: { target: '/news' } },
    });
    await vi.advanceTimersByTimeAsync(0);
    expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith('/news', { target: '/news' });
  });
});
