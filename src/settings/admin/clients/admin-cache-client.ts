import { Service } from '@angular/core';
import { catchError, map, type Observable } from 'rxjs';
import { ApiUtil, RestApi } from '#core';
import { AdminCacheServiceAddress } from './admin-cache-module';

/** The main back end's health and its API caches. */
@Service()
export class AdminCacheClient {
  private readonly api = new RestApi(AdminCacheServiceAddress);

  /** Never fails: a failed request gives false. */
  healthy(): Observable<boolean> {
    return this.api.text('GET', []).pipe(
      map(() => true),
      catchError(ApiUtil.handleError('Health check', false)),
    );
  }

  /** Clears one group or, without a key, every cache. */
  clearCache(key?: string): Observable<unknown> {
    return this.api.get(['cache', 'clear'], { query: { key } });
  }

  getGroups(): Observable<string[] | null> {
    return this.api.get(['cache', 'groups']);
  }

  getIndex(): Observable<unknown> {
    return this.api.get(['cache', 'index']);
  }
}
