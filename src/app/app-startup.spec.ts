/*
 * Drives the start of the application on a fake device, and checks what it does at a sign-out and
 * once the first page is on screen. `setUp` has to come before the first injection, as it fixes
 * the platform. The test then prepares plugins or spies, and runs a start-up service.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import type { Platforms } from '@ionic/core/components';
import { AuthService, PlatformService, StorageService } from '#core';
import {
  mockHttp,
  provideTestCore,
  provideTestPlatform,
  signIn,
  TEST_USER_ID,
} from '#core/testing';
import { FEEDBACK_OVERLAY } from '#navigation';
import { TestDevice } from '#platform/testing';
import { ThemeService } from '#ui';
import { AppStartup } from './app-startup';
import { NativeSetup } from './native-setup';

function setUp(...tags: Platforms[]): TestDevice {
  const device = new TestDevice();
  TestBed.configureTestingModule({
    providers: [
      provideTestCore(),
      provideTestPlatform(...tags),
      device.providers,
      { provide: FEEDBACK_OVERLAY, useValue: { visible: () => false } },
    ],
  });
  return device;
}

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('AppStartup', () => {
  it.each([
    ['at a sign-out', undefined],
    ['when the sign-in has expired', TEST_USER_ID],
  ])('clears the storage %s, and goes home half a second later', async (_, expiredId) => {
    setUp('desktop');
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    // These would dress the document, which all tests share.
    vi.spyOn(TestBed.inject(ThemeService), 'setTheme').mockReturnValue();
    vi.spyOn(TestBed.inject(PlatformService), 'initKeyboardStyles').mockResolvedValue();
    TestBed.inject(AppStartup).start({ embedded: false });
    await signIn();
    // Spied on after the sign-in, so that calls made while starting don't count. The timers can
    // stay real until then, since the delay begins only at the sign-out.
    const clear = vi.spyOn(TestBed.inject(StorageService), 'clear').mockResolvedValue();
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);

    vi.useFakeTimers();
    const auth = TestBed.inject(AuthService);
    if (expiredId) {
      // The first turn of the clock lets the request go out, and the second lets the 401 come
      // back. The sign-in then counts as expired, so `clear` gets the user's id.
      void auth.refresh();
      await vi.advanceTimersByTimeAsync(0);
      mockHttp.fail('GET /v1/auth/refresh', 401);
      await vi.advanceTimersByTimeAsync(0);
    } else auth.removeAuthenticated();
    await vi.advanceTimersByTimeAsync(499);
    expect(clear).toHaveBeenCalledExactlyOnceWith(expiredId);
    expect(navigate).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(navigate).toHaveBeenCalledWith('/');
  });

  it('hides the splash screen once, although the status bar fails', async () => {
    const { statusBar, keyboard, splashScreen } = setUp('capacitor', 'ios');
    statusBar.setStyle.mockRejectedValue(new Error('not here'));
    const startup = TestBed.inject(AppStartup);
    // Both calls share one promise, so the setup runs once. It has to survive the rejected
    // `setStyle`, because the splash screen is hidden only after it has finished.
    await Promise.all([startup.qvAppReady(), startup.qvAppReady()]);
    expect(keyboard.setResizeMode).toHaveBeenCalledExactlyOnceWith({ mode: 'none' });
    expect(splashScreen.hide).toHaveBeenCalledOnce();
  });
});

describe('NativeSetup', () => {
  it('hides the status bar of Android again after it came back', async () => {
    const { statusBar } = setUp('capacitor', 'android');
    onTestFinished(() => document.documentElement.removeAttribute('style'));
    vi.useFakeTimers();
    await TestBed.inject(NativeSetup).run();
    // The bar is reported visible for one look only, so the ten seconds below bring one more
    // `hide`, not several.
    statusBar.getInfo.mockResolvedValueOnce({ visible: true });
    await vi.advanceTimersByTimeAsync(5999);
    expect(statusBar.hide).toHaveBeenCalledOnce();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(statusBar.hide).toHaveBeenCalledTimes(2);
  });
});
