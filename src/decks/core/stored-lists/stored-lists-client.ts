import type { InjectionToken } from '@angular/core';
import type { Observable } from 'rxjs';
import {
  type DocResult,
  findUndeleted,
  type PagedResult,
  paging,
  type PagingOptions,
  readAllPages,
  RestApi,
} from '#core';
import type { Nil } from '#util';

/** The requests that decks and binders have in common. They differ in one word of the path. */
export class StoredListsClient<E extends { id: string }> {
  protected readonly api: RestApi;

  constructor(
    address: InjectionToken<string>,
    private readonly resource: 'decks' | 'binders',
  ) {
    this.api = new RestApi(address);
  }

  get(id: string): Observable<DocResult<E>> {
    return this.api.get([this.resource, id]);
  }

  getAll(ids?: readonly string[] | Nil): Observable<Pick<PagedResult<E>, 'docs' | 'nextPage'>> {
    return this.api.post([this.resource, 'bulk'], { ids: ids ?? [] });
  }

  save(userId: string, item: E): Observable<DocResult<E>> {
    return this.api.put(['users', userId, this.resource, item.id], item);
  }

  delete(userId: string, { id }: Pick<E, 'id'>): Observable<unknown> {
    return this.api.delete(['users', userId, this.resource, id]);
  }

  findUndeleted(userId: string, ids: readonly string[]): Observable<string[]> {
    return findUndeleted(this.api, userId, ids);
  }

  getOwned(userId: string, options?: PagingOptions): Observable<PagedResult<E>> {
    return this.api.get(['users', userId, this.resource], { query: paging(options) });
  }

  /** Fails rather than give a part of the list, since the sync takes whatever is not on it for deleted or lost. */
  getAllOwned(userId: string, options?: PagingOptions): Observable<E[]> {
    return readAllPages((page) => this.getOwned(userId, { ...options, page }), { strict: true });
  }
}
