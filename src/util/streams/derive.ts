import { map, type Observable } from 'rxjs';
import { shareDistinct } from './share-distinct';

/** Something read from each value of a stream, worked out once for all listeners; see `shareDistinct`. */
export function derive<S, T>(
  source$: Observable<S>,
  read: (value: S) => T,
  same?: NoInfer<(previous: T, current: T) => boolean>,
): Observable<T> {
  return source$.pipe(
    map((value) => read(value)),
    shareDistinct<T>(same),
  );
}
