import { inject, InjectionToken } from '@angular/core';
import { SwUpdate, type VersionEvent } from '@angular/service-worker';
import { type Observable, ReplaySubject } from 'rxjs';

export type { VersionEvent };

/**
 * The worker that keeps the application's files for use offline, and fetches new versions. It
 * looks for them by itself at every start, so the streams keep what it said for late listeners.
 */
export interface OfflineWorker {
  readonly versionEvents$: Observable<VersionEvent>;
  /** Files of the running version are gone for good. */
  readonly unrecoverable$: Observable<unknown>;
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

/** The service worker; null in the builds and browsers that have none. */
export const OFFLINE_WORKER = new InjectionToken<OfflineWorker | null>('OFFLINE_WORKER', {
  factory: () => {
    const updates = inject(SwUpdate, { optional: true });
    if (!updates?.isEnabled) return null;
    // Angular's worker notes a page's version at the first file that it serves to it, and tells only
    // such pages of updates. On a first visit there may be none, as scripts go past it.
    navigator.serviceWorker?.addEventListener('controllerchange', () => {
      fetch('manifest.webmanifest').catch(() => undefined);
    });
    return {
      versionEvents$: remembered(updates.versionUpdates),
      unrecoverable$: remembered(updates.unrecoverable),
      isServing: () => !!navigator.serviceWorker.controller,
      checkForUpdate: () => updates.checkForUpdate(),
      activateUpdate: () => updates.activateUpdate(),
    };
  },
});
