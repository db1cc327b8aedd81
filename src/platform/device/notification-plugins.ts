import { devicePlugin, type PluginEvents } from './device-plugin';

/** What the user did with a notification. */
export interface PushAction<Notification = Record<string, unknown>> {
  actionId: string;
  /** The text typed into the notification, if it has a field. */
  inputValue?: string;
  notification: Notification;
}

/** A notification channel of Android. */
export interface PushChannel {
  id: string;
  name: string;
  description: string;
  importance: number;
  visibility: number;
  vibration: boolean;
}

export interface PushNotificationsPlugin extends PluginEvents<{
  registration: { value: string };
  registrationError: { error: string };
  pushNotificationReceived: Record<string, unknown>;
  pushNotificationActionPerformed: PushAction;
}> {
  checkPermissions(): Promise<{ receive: string }>;
  requestPermissions(): Promise<{ receive: string }>;
  createChannel(channel: PushChannel): Promise<void>;
  register(): Promise<void>;
}

export const PUSH_NOTIFICATIONS_PLUGIN = devicePlugin<PushNotificationsPlugin>(
  'PushNotifications',
  () => import('@capacitor/push-notifications'),
);
