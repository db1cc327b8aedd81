/*
 * Receives pushes in the browser by joining two sources: a messaging client, which supplies the
 * token, and the service worker, whose events become received or clicked messages. start() fetches
 * the client and the worker's registration once, after a delay; methods that use them wait for
 * ready() first. activate() turns on the listener and the token, deactivate() turns both off, and
 * the token set here reaches its followers through the base class.
 */
import { inject, Service } from '@angular/core';
import { Environment, PlatformService } from '#core';
import { OFFLINE_WORKER } from '#platform';
import { Timer } from '#util';
import { cleanJSON } from './clean-json';
import { debugNotifications } from './debug-notifications';
import { MESSAGING_LIBRARY, type MessagingClient } from './messaging-client';
import type { PushMessage, RawPushMessage } from './push-message';
import { PushProvider } from './push-provider';
import { unifyPushMessage } from './unify-push-message';

/**
 * handleClick() in the worker posts a click 2000 ms after opening a window, so this delay has to
 * stay well below that for the listener to be in place.
 */
const START_DELAY_MS = 1000;

/** Push notifications in browsers and installed web applications, through the service worker. */
@Service()
export class WebPushProvider extends PushProvider {
  private readonly platform = inject(PlatformService);
  private readonly library = inject(MESSAGING_LIBRARY);
  private readonly worker = inject(OFFLINE_WORKER);
  private started?: Promise<void>;
  private client?: MessagingClient;
  private registration?: ServiceWorkerRegistration;

  name() {
    return 'web' as const;
  }

  ready(): Promise<void> {
    return (this.started ??= Timer.fn(() => this.start(), START_DELAY_MS));
  }

  async isPlatformSupported(): Promise<boolean> {
    // Uses typeof, since naming a missing global outright would throw. isPermissionGranted()
    // relies on this check before it reads Notification.permission.
    if (typeof Notification === 'undefined' || this.platform.isNative()) return false;
    return this.library.isSupported().catch(() => false);
  }

  async isPermissionGranted(): Promise<boolean> {
    return (await this.isPlatformSupported()) && Notification.permission === 'granted';
  }

  async requestPermission(): Promise<boolean> {
    // Needs the Notification global, so isPlatformSupported() has to have returned true before.
    return (await Notification.requestPermission()) === 'granted';
  }

  async isSettingsSupported(): Promise<boolean> {
    return false;
  }

  async openSettings(): Promise<null> {
    return null;
  }

  async activate(): Promise<boolean> {
    await this.ready();
    if (!(await this.isPermissionGranted()) || !this.registration || !this.client) return false;
    // Needed after a deactivate(), which ended the subscription; otherwise listen() finds one and
    // does nothing.
    this.listen();
    const token = await this.client.getToken({
      serviceWorkerRegistration: this.registration,
      vapidKey: Environment.firebase.vapidKey,
    });
    this.setToken(token);
    debugNotifications('WEB PUSH', 'activated');
    return true;
  }

  async deactivate(): Promise<string | null> {
    await this.ready();
    const token = this.getToken();
    // First, so that a deletion that fails offline doesn't leave the provider listening.
    this.unsubscribe();
    if (token) {
      // Cleared before the deletion, so that token$ reports null to its followers even when
      // deleteToken() fails.
      this.setToken(null);
      await this.client?.deleteToken();
    }
    debugNotifications('WEB PUSH', 'deactivated');
    return token;
  }

  unifyMessage(message: RawPushMessage | null | undefined, source: string): PushMessage {
    debugNotifications('WEB PUSH', source, message);
    return unifyPushMessage(message);
  }

  async setAppBadge(count: number): Promise<void> {
    if ('setAppBadge' in navigator) await navigator.setAppBadge(count);
  }

  async clearAppBadge(): Promise<void> {
    if ('clearAppBadge' in navigator) await navigator.clearAppBadge();
  }

  /** Shows a notification from the page itself. `data` may be JSON text. Needs the service worker. */
  async showLocalNotification(title: string, options: NotificationOptions = {}): Promise<void> {
    const shown = { ...options, data: cleanJSON(options.data) };
    await this.ready();
    debugNotifications('LOCAL', title, shown);
    await this.registration?.showNotification(title, shown);
  }

  private async start(): Promise<void> {
    if (await this.isPlatformSupported()) {
      this.client = await this.library.createClient().catch((error: unknown) => {
        debugNotifications('WEB PUSH', 'no messaging client', error);
        return undefined;
      });
    }
    // Fetched even without a client: activate() then returns false, but local notifications and
    // the listener still work.
    this.registration = await this.worker?.getRegistration();
    if (this.registration) this.listen();
  }

  private listen(): void {
    this.subscriptions ??= this.worker?.pushEvents$.subscribe(({ type, data }) => {
      if (!data) return;
      // Whatever isn't PUSH counts as a click.
      if (type === 'PUSH') this.received.next(this.unifyMessage(data as RawPushMessage, 'swmesg'));
      else this.clicked.next(this.unifyMessage(data as RawPushMessage, 'click'));
    });
  }
}
