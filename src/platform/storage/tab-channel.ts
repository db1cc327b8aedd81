import { DestroyRef, inject, InjectionToken } from '@angular/core';
import { fromEvent, map, NEVER, type Observable } from 'rxjs';

/** Carries structured values to the other tabs and windows that use the same storage. */
export interface TabChannel {
  /** The messages of the other tabs, each tab's in the order posted. */
  readonly messages$: Observable<unknown>;
  post(message: unknown): void;
}

export const TAB_CHANNEL = new InjectionToken<TabChannel>('TabChannel', {
  factory: () => {
    if (typeof BroadcastChannel === 'undefined') return { messages$: NEVER, post: () => undefined };
    const channel = new BroadcastChannel('quivane');
    inject(DestroyRef).onDestroy(() => channel.close());
    return {
      messages$: fromEvent<MessageEvent<unknown>>(channel, 'message').pipe(map(({ data }) => data)),
      post: (message) => channel.postMessage(message),
    };
  },
});
