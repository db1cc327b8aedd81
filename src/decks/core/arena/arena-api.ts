import { inject, InjectionToken } from '@angular/core';
import { catchError, type Observable } from 'rxjs';
import { ApiUtil, type DocResult, type RequestOptions, RestApi, uploadContext } from '#core';
import { ArenaModule } from './arena-module';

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
    return this.api
      .post<T>(path, body, { context: uploadContext() })
      .pipe(catchError(ApiUtil.handleError(label, fallback)));
  }
}
