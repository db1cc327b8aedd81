/** The fields of a notification that are passed on to the page. */
const FIELDS = [
  ...['actions', 'badge', 'body', 'data', 'dir', 'icon', 'image', 'lang', 'renotify'],
  ...['requireInteraction', 'silent', 'tag', 'timestamp', 'title', 'vibrate'],
];

/** How long a new window is given to start and listen. */
const NEW_WINDOW_DELAY_MS = 2000;

/** The same shape as the message by which Angular's worker tells open windows of a click. */
export interface NotificationClickMessage {
  type: 'NOTIFICATION_CLICK';
  data: { action: string; notification: Record<string, unknown> };
}

interface WindowClient {
  url: string;
  focus(): Promise<unknown>;
  postMessage(message: unknown): void;
}

/** What the handlers use of the service worker's global scope. */
export interface WorkerScope {
  location: { href: string };
  registration: Pick<ServiceWorkerRegistration, 'showNotification'>;
  clients: {
    matchAll(options: { type: 'window' }): Promise<readonly WindowClient[]>;
    openWindow(url: string): Promise<WindowClient | null>;
  };
}

export interface PushPayload {
  notification?: { title?: string; data?: object; [field: string]: unknown };
  data?: object;
}

function fieldsOf(notification: object): Record<string, unknown> {
  const present = FIELDS.filter((name) => name in notification);
  return Object.fromEntries(present.map((name) => [name, Reflect.get(notification, name)]));
}

/** Tells the open windows of a push, and shows its notification with the data that a click needs. */
export async function handlePush(scope: WorkerScope, payload: PushPayload): Promise<void> {
  for (const window of await scope.clients.matchAll({ type: 'window' })) {
    window.postMessage({ type: 'PUSH', data: payload });
  }
  const { notification, data } = payload;
  if (!notification) return;
  await scope.registration.showNotification(notification.title ?? '', {
    ...fieldsOf(notification),
    data: { ...data, ...notification.data },
  });
}

/**
 * Brings a window to the front; Angular's worker tells it of the click. With none open, opens one
 * and tells it. The promise lasts until then, since it is what keeps the worker alive.
 */
export async function handleClick(
  scope: WorkerScope,
  { action, notification }: { action: string; notification: object },
): Promise<void> {
  const root = new URL('/', scope.location.href).href;
  const windows = await scope.clients.matchAll({ type: 'window' });
  const open = windows.find(({ url }) => url.startsWith(root));
  if (open) {
    await open.focus();
    return;
  }
  const opened = await scope.clients.openWindow(root);
  if (!opened) return;
  const message: NotificationClickMessage = {
    type: 'NOTIFICATION_CLICK',
    data: { action, notification: fieldsOf(notification) },
  };
  await new Promise((resolve) => setTimeout(resolve, NEW_WINDOW_DELAY_MS));
  opened.postMessage(message);
}
