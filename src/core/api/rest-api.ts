import { HttpClient, type HttpContext, HttpErrorResponse } from '@angular/common/http';
import { inject, type InjectionToken } from '@angular/core';
import { defer, type Observable, tap } from 'rxjs';
import { type RequestPath, type RequestQuery, requestUrl } from './request-url';

export type RequestMethod = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface RequestOptions {
  query?: RequestQuery;
  headers?: Record<string, string>;
  context?: HttpContext;
}

type RequestWithBody = RequestOptions & { body?: unknown };

/**
 * The way every client talks to its back end. Paths and queries are given raw and encoded here.
 *
 *     private readonly api = new RestApi(DecksServiceAddress);
 *     this.api.get<PagedResult<Change>>(['decks', id, 'changes'], { query: paging(options) });
 *
 * Create it in an injection context. Nothing is sent before a reply is subscribed to.
 */
export class RestApi {
  private readonly http = inject(HttpClient);
  readonly address: string;

  constructor(address: InjectionToken<string>) {
    this.address = inject(address);
  }

  get<T>(path: RequestPath, options?: RequestOptions): Observable<T> {
    return this.json('GET', path, options);
  }

  post<T>(path: RequestPath, body: unknown = null, options?: RequestOptions): Observable<T> {
    return this.json('POST', path, { ...options, body });
  }

  put<T>(path: RequestPath, body: unknown, options?: RequestOptions): Observable<T> {
    return this.json('PUT', path, { ...options, body });
  }

  patch<T>(path: RequestPath, body: unknown, options?: RequestOptions): Observable<T> {
    return this.json('PATCH', path, { ...options, body });
  }

  delete<T>(path: RequestPath, options?: RequestWithBody): Observable<T> {
    return this.json('DELETE', path, options);
  }

  /**
   * For the few endpoints that answer with plain text. A page in its place comes from a filter, and
   * the back end has heard of nothing.
   */
  text(
    method: RequestMethod,
    path: RequestPath,
    options: RequestWithBody = {},
  ): Observable<string> {
    const { query, ...request } = options;
    return defer(() => {
      const url = this.url(path, query);
      return this.http.request(method, url, { ...request, responseType: 'text' }).pipe(
        tap((reply) => {
          if (/^\s*</.test(reply)) throw new HttpErrorResponse({ statusText: 'A page', url });
        }),
      );
    });
  }

  url(path: RequestPath, query?: RequestQuery): string {
    return requestUrl(this.address, path, query);
  }

  // Deferred, so that a refused path fails the reply and meets the caller's fallback.
  private json<T>(method: RequestMethod, path: RequestPath, options: RequestWithBody = {}) {
    const { query, ...request } = options;
    return defer(() => this.http.request<T>(method, this.url(path, query), request));
  }
}
