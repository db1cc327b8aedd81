import { type Observable, of, switchMap } from 'rxjs';

type Streams<T> = Observable<Observable<T> | null | undefined> | null | undefined;

/** Follows the latest stream that the source emits, or the fallback while there is none. */
export function switchToFallback<T>(source: Streams<T>): Observable<T | null>;
export function switchToFallback<T, F>(
  source: Streams<T>,
  fallback: Observable<F>,
): Observable<T | F>;
export function switchToFallback(
  source: Streams<unknown>,
  fallback: Observable<unknown> = of(null),
): Observable<unknown> {
  return source ? source.pipe(switchMap((stream) => stream ?? fallback)) : fallback;
}
