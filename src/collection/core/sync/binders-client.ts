/*
 * Talks to the back end about binders, adding price trends and patch saves to what the stored
 * lists have in common. The reads of a user's binders only pass on to the inherited calls.
 */
import { Service } from '@angular/core';
import { catchError, type Observable } from 'rxjs';
import {
  ApiUtil,
  type DocResult,
  emptyDocResult,
  type PagedResult,
  type PagingOptions,
} from '#core';
import { StoredListsClient } from '#decks/core';
import type { Binder, BinderPatchRequest, BinderPriceTrends } from '../records';
import { CollectionServiceAddress } from './collection-module';

@Service()
export class BindersClient extends StoredListsClient<Binder> {
  /** The types in the order in which a chooser offers them. */
  static readonly BINDER_TYPES = [
    { name: 'Haves', value: 'haves' },
    { name: 'Wants', value: 'wants' },
    { name: 'Trades', value: 'trades' },
    { name: 'Custom', value: 'custom' },
  ] as const;
  static readonly BINDER_TYPE_VALUES = BindersClient.BINDER_TYPES.map(({ value }) => value);
  /**
   * The first type in the list, so reordering the chooser's options also changes the default, now
   * `haves`.
   */
  static readonly BINDER_TYPE_DEFAULT = BindersClient.BINDER_TYPES[0];

  constructor() {
    super(CollectionServiceAddress, 'binders');
  }

  /**
   * A failure goes to the shared handler together with an empty result, so that a screen can do
   * without trends.
   */
  getPriceTrends(id: string): Observable<DocResult<BinderPriceTrends>> {
    return this.api
      .get<DocResult<BinderPriceTrends>>(['binders', id, 'trends-v1'])
      .pipe(catchError(ApiUtil.handleError('getPriceTrends', emptyDocResult<BinderPriceTrends>())));
  }

  /**
   * Errors are left to the caller: `BinderSync` needs the status to choose between reporting,
   * falling back to a whole save and giving up.
   */
  savePatch(
    userId: string,
    { id }: Pick<Binder, 'id'>,
    patch: Omit<BinderPatchRequest, 'id'>,
  ): Observable<DocResult<Binder>> {
    return this.api.put(['users', userId, 'binders', id, 'patch'], { id, ...patch });
  }

  getUserBinders(userId: string, options?: PagingOptions): Observable<PagedResult<Binder>> {
    return this.getOwned(userId, options);
  }

  getAllUserBinders(userId: string, options?: PagingOptions): Observable<Binder[]> {
    return this.getAllOwned(userId, options);
  }
}
