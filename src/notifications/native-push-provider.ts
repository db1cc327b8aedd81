/*
 * Connects the push plugin of the native shells to the interface shared by push providers.
 * Activation first sets up the listeners and then registers; the token arrives later as an event,
 * not as a result. Incoming and tapped notifications are brought into one message form and passed
 * on through `received` and `performed`. Deactivation takes all of this down again, so that a
 * later activation can start afresh.
 */
import { inject, Service } from '@angular/core';
import { PlatformService } from '#core';
import { NATIVE_SETTINGS_PLUGIN, type PushChannel, PUSH_NOTIFICATIONS_PLUGIN } from '#platform';
import { debugNotifications } from './debug-notifications';
import type { PushMessage, RawPushMessage } from './push-message';
import { PushProvider } from './push-provider';
import { unifyPushMessage } from './unify-push-message';

/**
 * Created in `start` on Android only.
 */
const ANDROID_CHANNEL: PushChannel = {
  id: 'PushPluginChannel',
  name: 'Critical Alerts',
  description: 'Important messages and alerts.',
  importance: 5,
  visibility: 1,
  vibration: true,
};

/** Push notifications in the Android and iOS shells. */
@Service()
export class NativePushProvider extends PushProvider {
  private readonly platform = inject(PlatformService);
  private readonly plugin = inject(PUSH_NOTIFICATIONS_PLUGIN);
  private readonly settings = inject(NATIVE_SETTINGS_PLUGIN);
  private started?: Promise<void>;

  name() {
    return 'native' as const;
  }

  /** Sets the listeners up, once until the next `deactivate`. */
  ready(): Promise<void> {
    // The promise is stored before the setup has finished, so calls that overlap share it and no
    // listener is added twice.
    return (this.started ??= this.start());
  }

  async isPlatformSupported(): Promise<boolean> {
    return this.platform.isNative() && (this.platform.is('android') || this.platform.is('ios'));
  }

  async isPermissionGranted(): Promise<boolean> {
    // Any other answer, "denied" for example, counts as not granted.
    return (await this.plugin.checkPermissions()).receive === 'granted';
  }

  async requestPermission(): Promise<boolean> {
    return (await this.plugin.requestPermissions()).receive === 'granted';
  }

  isSettingsSupported(): Promise<boolean> {
    return this.isPlatformSupported();
  }

  openSettings(): Promise<unknown> {
    return this.settings.open({ optionAndroid: 'application_details', optionIOS: 'app' });
  }

  /** The token follows through the "registration" listener. */
  async activate(): Promise<boolean> {
    // The listeners must exist before `register`, or the token's event could pass unheard.
    await this.ready();
    // Gives up without asking for the permission; that is left to `requestPermission`.
    if (!(await this.isPlatformSupported()) || !(await this.isPermissionGranted())) return false;
    await this.plugin.register();
    return true;
  }

  async deactivate(): Promise<string | null> {
    // Read before it is cleared, so that the caller still learns which token was given up.
    const token = this.getToken();
    this.setToken(null);
    await this.plugin.removeAllListeners();
    // Otherwise `ready` would return the old promise, and the removed listeners would not come
    // back.
    this.started = undefined;
    return token;
  }

  unifyMessage(message: RawPushMessage | null | undefined, source: string): PushMessage {
    debugNotifications('NATIVE PUSH', source, message);
    return unifyPushMessage(message, message?.extra, message?.extra?.data);
  }

  private async start(): Promise<void> {
    await this.platform.ready();
    if (!(await this.isPlatformSupported())) return;
    if (this.platform.is('android')) {
      // A failure here is only logged, and the listeners are still added.
      await this.plugin.createChannel(ANDROID_CHANNEL).catch((error: unknown) => {
        console.error('NATIVE PUSH: could not create the notification channel.', error);
      });
    }
    const unify = (message: RawPushMessage) => this.unifyMessage(message, this.platform.getMode());
    await this.plugin.addListener('registration', ({ value }) => this.setToken(value));
    await this.plugin.addListener('registrationError', (error) =>
      debugNotifications('NATIVE PUSH', 'registration failed', error),
    );
    await this.plugin.addListener('pushNotificationReceived', (notification) =>
      this.received.next(unify(notification)),
    );
    // Keeps the other fields of the action and replaces just its notification with the unified
    // one.
    await this.plugin.addListener('pushNotificationActionPerformed', (action) =>
      this.performed.next({ ...action, notification: unify(action.notification) }),
    );
  }
}
