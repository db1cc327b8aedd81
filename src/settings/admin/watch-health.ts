import { defer, interval, type Observable, startWith, switchMap, tap } from 'rxjs';

const TICK_MS = 5000;

/**
 * True at first, then the answer to a check at every tick. A check that is still unanswered at the
 * next tick counts as failed, so that a server that hangs doesn't pass for healthy.
 */
export function watchHealth(check: () => Observable<boolean>): Observable<boolean> {
  return defer(() => {
    let isPending = false;
    return interval(TICK_MS).pipe(
      switchMap(() => {
        const wentUnanswered = isPending;
        isPending = true;
        const answer$ = check().pipe(tap(() => (isPending = false)));
        return wentUnanswered ? answer$.pipe(startWith(false)) : answer$;
      }),
      startWith(true),
    );
  });
}
