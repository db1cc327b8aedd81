import { DestroyRef, inject, InjectionToken } from '@angular/core';
import { NEVER, type Observable } from 'rxjs';
import { BrowserTabChannel } from './browser-tab-channel';

/** Carries structured values to the other tabs and windows that use the same storage. */
export interface TabChannel {
  /** The messages of the other tabs, each tab's in the order posted. */
  readonly messages$: Observable<unknown>;
  /** The message may be copied later, and must not be changed. */
  post(message: unknown): void;
}

export const TAB_CHANNEL = new InjectionToken<TabChannel>('TabChannel', {
  factory: () => {
    if (typeof BroadcastChannel === 'undefined') return { messages$: NEVER, post: () => undefined };
    const channel = new BrowserTabChannel(new BroadcastChannel('quivane'), navigator.locks);
    inject(DestroyRef).onDestroy(() => channel.close());
    return channel;
  },
});
