// Runs in the service worker. `scripts/push-worker.mjs` bundles it and puts it in front of
// `offline-worker.js`, so these listeners come before those of Firebase and of Angular's worker.
import { type FirebaseOptions, initializeApp } from 'firebase/app';
import { getMessaging } from 'firebase/messaging/sw';
import { handleClick, handlePush, type PushPayload, type WorkerScope } from './push-events';

declare const PUSH_SETTINGS: FirebaseOptions;

type WorkerEvent<Fields> = Event & Fields & { waitUntil(work: Promise<unknown>): void };

const scope = self as unknown as WorkerScope;

function listen<Fields>(type: string, handle: (event: WorkerEvent<Fields>) => Promise<void>): void {
  self.addEventListener(type, (plain) => {
    const event = plain as WorkerEvent<Fields>;
    event.waitUntil(handle(event).catch(console.error));
  });
}

// A failure here must not take the offline copy down with it.
try {
  listen<{ action: string; notification: Notification }>('notificationclick', (event) =>
    handleClick(scope, event),
  );
  listen<{ data: { json(): PushPayload } | null }>('push', async (event) => {
    // Firebase and Angular's worker would each show a notification of their own. Angular's lacks
    // the payload's data, and Firebase keeps the click on its own from the page.
    event.stopImmediatePropagation();
    if (event.data) await handlePush(scope, event.data.json());
  });
  // The client renews the token when the browser changes the push subscription.
  getMessaging(initializeApp(PUSH_SETTINGS));
} catch (error) {
  console.error(error);
}
