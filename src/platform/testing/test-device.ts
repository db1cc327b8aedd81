/*
 * Stands in for the device plugins in tests. `testPlugin` returns a proxy that makes a spy when an
 * operation is first read and keeps it, so operations need not be listed beforehand. Each plugin
 * has its own set of listeners: code under test joins it through `addListener`, and a test reaches
 * it through `emit`. `TestDevice` holds these plugins next to an in-memory file system, and its
 * `providers` bind the same objects to the injection tokens, so a test can inspect and steer
 * exactly what the code receives.
 */
import type { Provider } from '@angular/core';
import type { Mocked } from 'vitest';
import * as plugins from '../device';
import { TestFilesystem } from './test-filesystem';

type Listener = (event: unknown) => void;

/** Every operation is a spy; `emit` sends an event to those who listen. */
export type TestPlugin<T> = Mocked<T> & { emit(name: string, event?: unknown): void };

/** A plugin whose operations succeed with nothing, except those that `answers` names. */
export function testPlugin<T extends object>(answers: Partial<T> = {}): TestPlugin<T> {
  // Holds a new object per registration, so a function that is added twice is called twice, and
  // removing one registration leaves the other.
  const listeners = new Set<{ name: string; listener: Listener }>();
  // What the spies do unless a test changes them. `answers` is spread last and so wins over the
  // defaults; an `addListener` among the answers would cut the plugin off from `emit`.
  const behaviours: Record<string, unknown> = {
    async addListener(name: string, listener: Listener) {
      const entry = { name, listener };
      listeners.add(entry);
      return { remove: async () => void listeners.delete(entry) };
    },
    removeAllListeners: async () => listeners.clear(),
    ...answers,
  };
  // These keys exist from the start so that the proxy makes no spies for them. With a spy as
  // `then`, awaiting the plugin would treat it as a promise and never finish; with one as
  // `ngOnDestroy`, it would pass for an object that has a destroy hook.
  const made: Record<string | symbol, unknown> = {
    then: undefined,
    ngOnDestroy: undefined,
    emit(name: string, event: unknown) {
      // Goes through a copy, so that listeners may come or go during the round without changing
      // who is called in it.
      for (const entry of [...listeners]) if (entry.name === name) entry.listener(event);
    },
  };
  return new Proxy(made, {
    get(_, key) {
      // Symbols get no spy, and neither do names that every object inherits, such as `toString`.
      if (typeof key === 'string' && !(key in made)) {
        // Stored on first reading, so that the code's call and the test's later expectation meet
        // the same spy.
        made[key] = vi.fn((behaviours[key] ?? (async () => undefined)) as () => unknown);
      }
      return made[key];
    },
  }) as TestPlugin<T>;
}

/** The test versions of all device functions; give `providers` to the test bed. */
export class TestDevice {
  readonly app = testPlugin<plugins.AppPlugin>();
  readonly appLauncher = testPlugin<plugins.AppLauncherPlugin>({
    canOpenUrl: async () => ({ value: true }),
  });
  readonly browser = testPlugin<plugins.BrowserPlugin>();
  readonly clipboard = testPlugin<plugins.ClipboardPlugin>();
  readonly fileOpener = testPlugin<plugins.FileOpenerPlugin>();
  /**
   * Answers as if nothing had been picked.
   */
  readonly filePicker = testPlugin<plugins.FilePickerPlugin>({
    pickFiles: async () => ({ files: [] }),
  });
  readonly filesystem = new TestFilesystem();
  readonly geolocation = testPlugin<plugins.GeolocationPlugin>();
  readonly haptics = testPlugin<plugins.HapticsPlugin>();
  readonly inAppReview = testPlugin<plugins.InAppReviewPlugin>();
  readonly keepAwake = testPlugin<plugins.KeepAwakePlugin>();
  readonly keyboard = testPlugin<plugins.KeyboardPlugin>();
  readonly nativeSettings = testPlugin<plugins.NativeSettingsPlugin>();
  readonly network = testPlugin<plugins.NetworkPlugin>({
    getStatus: async () => ({ connected: true }),
  });
  /**
   * The two answers are independent: checking still gives 'prompt' after a request was granted,
   * unless the test changes the spy.
   */
  readonly pushNotifications = testPlugin<plugins.PushNotificationsPlugin>({
    checkPermissions: async () => ({ receive: 'prompt' }),
    requestPermissions: async () => ({ receive: 'granted' }),
  });
  readonly safeArea = testPlugin<plugins.SafeAreaPlugin>({
    getSafeAreaInsets: async () => ({ insets: { top: 24, bottom: 0, left: 0, right: 0 } }),
  });
  readonly share = testPlugin<plugins.SharePlugin>({ canShare: async () => ({ value: true }) });
  readonly soundPlayer = testPlugin<plugins.SoundPlayer>();
  readonly splashScreen = testPlugin<plugins.SplashScreenPlugin>();
  readonly statusBar = testPlugin<plugins.StatusBarPlugin>({
    getInfo: async () => ({ visible: false }),
  });

  /**
   * Must stay below the plugins: fields are initialized from top to bottom, and these entries read
   * the ones above.
   */
  readonly providers: Provider[] = [
    { provide: plugins.APP_PLUGIN, useValue: this.app },
    { provide: plugins.APP_LAUNCHER_PLUGIN, useValue: this.appLauncher },
    { provide: plugins.BROWSER_PLUGIN, useValue: this.browser },
    { provide: plugins.CLIPBOARD_PLUGIN, useValue: this.clipboard },
    { provide: plugins.FILE_OPENER_PLUGIN, useValue: this.fileOpener },
    { provide: plugins.FILE_PICKER_PLUGIN, useValue: this.filePicker },
    { provide: plugins.FILESYSTEM_PLUGIN, useValue: this.filesystem },
    { provide: plugins.GEOLOCATION_PLUGIN, useValue: this.geolocation },
    { provide: plugins.HAPTICS_PLUGIN, useValue: this.haptics },
    { provide: plugins.IN_APP_REVIEW_PLUGIN, useValue: this.inAppReview },
    { provide: plugins.KEEP_AWAKE_PLUGIN, useValue: this.keepAwake },
    { provide: plugins.KEYBOARD_PLUGIN, useValue: this.keyboard },
    { provide: plugins.NATIVE_SETTINGS_PLUGIN, useValue: this.nativeSettings },
    { provide: plugins.NETWORK_PLUGIN, useValue: this.network },
    { provide: plugins.PUSH_NOTIFICATIONS_PLUGIN, useValue: this.pushNotifications },
    { provide: plugins.SAFE_AREA_PLUGIN, useValue: this.safeArea },
    { provide: plugins.SHARE_PLUGIN, useValue: this.share },
    { provide: plugins.SOUND_PLAYER, useValue: this.soundPlayer },
    { provide: plugins.SPLASH_SCREEN_PLUGIN, useValue: this.splashScreen },
    { provide: plugins.STATUS_BAR_PLUGIN, useValue: this.statusBar },
  ];
}
