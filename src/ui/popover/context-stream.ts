import { from, isObservable, type Observable, of } from 'rxjs';

/** A template context, which may be given as a value, a promise or a stream, as a stream. */
export function contextStream(context: unknown): Observable<unknown> {
  if (isObservable(context)) return context;
  return context instanceof Promise ? from(context) : of(context);
}
