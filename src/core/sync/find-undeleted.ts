import { catchError, map, type Observable, of, throwError } from 'rxjs';
import { httpStatusOf, type RestApi } from '../api';

/** How a back end answers that has no such path. */
const UNKNOWN_PATH = [404, 405, 501];

/**
 * The ids among these which their owner has not deleted. What is missing from the back end's lists
 * without having been deleted was lost with a restored backup, and has to be sent again.
 *
 * A back end that doesn't note deletions gives none. Any other failure is passed on: nothing is known
 * then, and nothing may be removed.
 */
export function findUndeleted(
  api: RestApi,
  userId: string,
  ids: readonly string[],
): Observable<string[]> {
  return api
    .post<{ docs?: { id: string; deleted?: boolean }[] } | null>(['users', userId, 'deletions'], {
      ids,
    })
    .pipe(
      map((reply) =>
        (reply?.docs ?? []).filter(({ deleted }) => deleted === false).map(({ id }) => id),
      ),
      catchError((error: unknown) =>
        UNKNOWN_PATH.includes(httpStatusOf(error) ?? 0) ? of([]) : throwError(() => error),
      ),
    );
}
