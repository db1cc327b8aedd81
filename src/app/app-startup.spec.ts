import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import type { Platforms } from '@ionic/core/components';
import { AuthService, PlatformService, StorageService } from '#core';
import { provideTestCore, provideTestPlatform, signIn } from '#core/testing';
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
  it('clears the storage at a sign-out, and goes home half a second later', async () => {
    setUp('desktop');
    // These would dress the document, which all tests share.
    vi.spyOn(TestBed.inject(ThemeService), 'setTheme').mockReturnValue();
    vi.spyOn(TestBed.inject(PlatformService), 'initKeyboardStyles').mockResolvedValue();
    TestBed.inject(AppStartup).start({ embedded: false });
    await signIn();
    const clear = vi.spyOn(TestBed.inject(StorageService), 'clear').mockResolvedValue();
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);

    vi.useFakeTimers();
    TestBed.inject(AuthService).removeAuthenticated();
    await vi.advanceTimersByTimeAsync(499);
    expect(clear).toHaveBeenCalledOnce();
    expect(navigate).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(navigate).toHaveBeenCalledWith('/');
  });

  it('hides the splash screen once, although the status bar fails', async () => {
    const { statusBar, keyboard, splashScreen } = setUp('capacitor', 'ios');
    statusBar.setStyle.mockRejectedValue(new Error('not here'));
    const startup = TestBed.inject(AppStartup);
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
    statusBar.getInfo.mockResolvedValueOnce({ visible: true });
    await vi.advanceTimersByTimeAsync(5999);
    expect(statusBar.hide).toHaveBeenCalledOnce();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(statusBar.hide).toHaveBeenCalledTimes(2);
  });
});
