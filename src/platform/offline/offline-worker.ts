import { inject, InjectionToken } from '@angular/core';
import { SwUpdate, type VersionEvent } from '@angular/service-worker';
import { Observable, ReplaySubject, Subject } from 'rxjs';
import { Timer } from '#util';

export type { VersionEvent };

const REGISTERED_WITHIN_MS = 60_000;

/** A push message, or a click on a notification, that the worker passes on to the page. */
export interface WorkerPushEvent {
  type: 'PUSH' | 'NOTIFICATION_CLICK';
  data: unknown;
}

/**
 * The worker that keeps the application's files for use offline, and fetches new versions. It
 * looks for them by itself at every start, so the streams keep what it said for late listeners.
 */
export interface OfflineWorker {
  readonly versionEvents$: Observable<VersionEvent>;
  /** Files of the running version are gone for good. */
  readonly unrecoverable$: Observable<unknown>;
  /** The first subscriber also gets those that came before it, since the page's start. */
  readonly pushEvents$: Observable<WorkerPushEvent>;
  /** Waits for it on a first visit, where it comes late; undefined if the browser refuses one. */
  getRegistration(): Promise<ServiceWorkerRegistration | undefined>;
  /** Whether the worker controls the page. False on a first visit and after a forced reload. */
  isServing(): boolean;
  /** Tells whether there is a new version, once that has been fetched. */
  checkForUpdate(): Promise<boolean>;
  activateUpdate(): Promise<boolean>;
}

function remembered<T>(events$: Observable<T>): Observable<T> {
  const memory = new ReplaySubject<T>();
  events$.subscribe(memory);
  return memory.asObservable();
}

/** A click that opened the window is posted seconds before the push providers are loaded. */
function pushEventsOf(container: ServiceWorkerContainer): Observable<WorkerPushEvent> {
  const events = new Subject<WorkerPushEvent>();
  let early: WorkerPushEvent[] | undefined = [];
  container.addEventListener('message', ({ data }: MessageEvent<WorkerPushEvent | null>) => {
    if (data?.type !== 'PUSH' && data?.type !== 'NOTIFICATION_CLICK') return;
    early?.push(data);
    events.next(data);
  });
  return new Observable((subscriber) => {
    const waiting = early ?? [];
    early = undefined;
    for (const event of waiting) subscriber.next(event);
    return events.subscribe(subscriber);
  });
}

/** The service worker; null in the builds and browsers that have none. */
export const OFFLINE_WORKER = new InjectionToken<OfflineWorker | null>('OFFLINE_WORKER', {
  factory: () => {
    const updates = inject(SwUpdate, { optional: true });
    if (!updates?.isEnabled) return null;
    // Angular's worker notes a page's version at the first file that it serves to it, and tells only
    // such pages of updates. On a first visit there may be none, as scripts go past it.
    navigator.serviceWorker.addEventListener('controllerchange', () => {
      fetch('manifest.webmanifest').catch(() => undefined);
    });
    return {
      versionEvents$: remembered(updates.versionUpdates),
      unrecoverable$: remembered(updates.unrecoverable),
      pushEvents$: pushEventsOf(navigator.serviceWorker),
      getRegistration: () =>
        Promise.race([
          navigator.serviceWorker.ready,
          Timer.fn(() => undefined, REGISTERED_WITHIN_MS),
        ]),
      isServing: () => !!navigator.serviceWorker.controller,
      checkForUpdate: () => updates.checkForUpdate(),
      activateUpdate: () => updates.activateUpdate(),
    };
  },
});
