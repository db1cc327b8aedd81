import { distinctUntilChanged, type MonoTypeOperatorFunction, pipe, shareReplay } from 'rxjs';

/**
 * Makes a stream fit for many listeners: repeats are dropped, one subscription serves all, a late
 * listener gets the latest value, and the source is let go when the last one leaves.
 *
 * @param same Identity by default; pass `equal` for values that are built anew each time.
 */
export function shareDistinct<T>(
  same: NoInfer<(previous: T, current: T) => boolean> = Object.is,
): MonoTypeOperatorFunction<T> {
  return pipe(distinctUntilChanged(same), shareReplay({ bufferSize: 1, refCount: true }));
}
