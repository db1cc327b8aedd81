/*
 * Turns a plain value, promise or stream into one signal. A computed holds what the source gives
 * now, an effect subscribes to it if it is deferred, and a second computed picks between the
 * direct value and the last arrival.
 */
import { computed, effect, type Signal, signal, untracked } from '@angular/core';
import { from, isObservable, type Observable } from 'rxjs';
import type { Eventual } from './menu-item';

function isDeferred<T>(value: Eventual<T>): value is Promise<T> | Observable<T> {
  return value instanceof Promise || isObservable(value);
}

/** The value itself, or the latest that a promise or stream gave. Needs an injection context. */
export function latestOf<T>(source: () => Eventual<T>): Signal<T | undefined> {
  const given = computed(source);
  const arrived = signal<T | undefined>(undefined);
  effect((onCleanup) => {
    const value = given();
    if (!isDeferred(value)) return;
    untracked(() => {
      // The last value of a former source must not pass for the new one's.
      arrived.set(undefined);
      const following = from(value).subscribe((latest) => arrived.set(latest));
      onCleanup(() => following.unsubscribe());
    });
  });
  return computed(() => {
    const value = given();
    return isDeferred(value) ? arrived() : value;
  });
}
