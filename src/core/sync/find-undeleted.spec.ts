/*
 * Feeds `findUndeleted` one stubbed reply per row and checks whether ids, an empty list or an
 * error comes out.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { catchError, firstValueFrom, type Observable, of, throwError } from 'rxjs';
import type { RestApi } from '../api';
import { findUndeleted } from './find-undeleted';

const failure = (status: number) => throwError(() => new HttpErrorResponse({ status }));

// An expected `failed` means that the error was passed on, which must stay distinct from an empty
// list: 404 gives no ids, while 500 and 0 fail.
it.each<[string, Observable<unknown>, unknown]>([
  [
    'a clear answer',
    of({
      docs: [
        { id: 'a', deleted: false },
        { id: 'b', deleted: true },
      ],
    }),
    ['a'],
  ],
  ['an answer to something else', of({ doc: null }), []],
  ['no answer', of(null), []],
  ['no such path', failure(404), []],
  ['a failure', failure(500), 'failed'],
  ['no connection', failure(0), 'failed'],
])('finds with %s what was not deleted', async (_reply, reply$, expected) => {
  const api = { post: () => reply$ } as unknown as RestApi;
  // Turns a passed-on error into a value, so one assertion serves all rows.
  const found$ = findUndeleted(api, 'ada', ['a', 'b']).pipe(catchError(() => of('failed')));
  expect(await firstValueFrom<unknown>(found$)).toEqual(expected);
});
