import { inject, InjectionToken } from '@angular/core';
import { catchError, type Observable, retry, throwError, timer } from 'rxjs';
import {
  ApiUtil,
  type DocResult,
  httpStatusOf,
  type RequestOptions,
  RestApi,
  uploadContext,
} from '#core';
import { ArenaModule } from './arena-module';

/** No answer, or one that says to come back later. */
const PASSING_STATUSES = [0, 408, 429, 502, 503, 504];
const RETRY_TIME = 30_000;

export function arenaAddress(name: string): InjectionToken<string> {
  return new InjectionToken(name, { factory: () => inject(ArenaModule.address) });
}

/** The path of something that belongs to an Arena account. */
export function accountPath(arenaUserId: string, ...rest: string[]): string[] {
  return ['arena', 'users', arenaUserId, ...rest];
}

/** Requests for Arena data. A failed one is logged under `label`, and answers with its fallback. */
export class ArenaApi {
  private readonly api: RestApi;

  constructor(address: InjectionToken<string>) {
    this.api = new RestApi(address);
  }

  get<T>(label: string, path: string[], fallback: T, options?: RequestOptions): Observable<T> {
    return this.api.get<T>(path, options).pipe(catchError(ApiUtil.handleError(label, fallback)));
  }

  post<T = DocResult<unknown>>(
    label: string,
    path: string[],
    body: unknown,
    fallback = { doc: null } as T,
  ): Observable<T> {
    return this.send<T>(path, body).pipe(catchError(ApiUtil.handleError(label, fallback)));
  }

  /** For what Arena's log tells only once: tries again for as long as the back end is away or busy. */
  postUntilReached<T = DocResult<unknown>>(
    label: string,
    path: string[],
    body: unknown,
    fallback = { doc: null } as T,
  ): Observable<T> {
    const delay = (error: unknown) =>
      PASSING_STATUSES.includes(httpStatusOf(error) ?? -1)
        ? timer(RETRY_TIME)
        : throwError(() => error);
    return this.send<T>(path, body).pipe(
      retry({ delay }),
      catchError(ApiUtil.handleError(label, fallback)),
    );
  }

  private send<T>(path: string[], body: unknown): Observable<T> {
    return this.api.post<T>(path, body, { context: uploadContext() });
  }
}
