/*
 * Sets the keys and lifetimes under which collection data is kept, and leaves the reading and
 * writing to one group cache. A caller that saves late takes the number of clearings before it
 * loads and hands it back as `since`, so that cards loaded before a clearing are not stored after
 * it.
 */
import { Service } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import { DAY_SECONDS, GroupCache, type LifetimeOption, type SaveOptions } from '#decks/core';
import type { Nil } from '#util';
import type { Binder, BinderPriceTrends } from '../records';

/** The collection's group in the request cache. No failure of it reaches a caller. */
@Service()
export class CollectionCache {
  static readonly GROUP_KEY = 'collection';
  /**
   * In seconds, like the `ttl` values below.
   */
  static readonly TTL = 10 * 365 * DAY_SECONDS;

  private readonly cache = new GroupCache(CollectionCache.GROUP_KEY, CollectionCache.TTL);

  getPopulationKey(binderId: string): string {
    return `${binderId}_population`;
  }

  getClearings(): number {
    return this.cache.getClearings();
  }

  async save(key: string | Nil, value: unknown, options?: SaveOptions): Promise<void> {
    // An empty key or a null value is skipped without an error, while 0 and false are passed on.
    if (key && value != null) await this.cache.save(key, value, options);
  }

  remove(key: string): Promise<void> {
    return this.cache.remove(key);
  }

  retrieve<T>(key: string): Promise<T | null> {
    return this.cache.retrieve<T>(key);
  }

  retrieve$<T>(key: string): Observable<T | null> {
    // The lookup starts at each subscription and not at the call.
    return defer(() => this.retrieve<T>(key));
  }

  load$<T>(key: string, source$: Observable<T>, options?: LifetimeOption): Observable<T> {
    return this.cache.load$(key, source$, options);
  }

  loadArenaBinder$(accountId: string, source$: Observable<Binder>): Observable<Binder> {
    return this.load$(`${accountId}arena_binder`, source$, { ttl: 30 });
  }

  loadBinderPriceTrends$(binderId: string, source$: Observable<BinderPriceTrends>) {
    return this.load$(`binder-pricetrends-${binderId}`, source$, { ttl: DAY_SECONDS / 2 });
  }
}
