import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Observable } from 'rxjs';

/**
 * A signal of a stream that emits its current value on subscription, as those of a `Query` do.
 * Call it in an injection context; the subscription ends with that context.
 */
export function signalOf<T>(source$: Observable<T>): Signal<T> {
  return toSignal(source$, { requireSync: true });
}
