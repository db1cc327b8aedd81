/*
 * Stores cards and price movers in the shared request cache, under one group so that they can be
 * cleared together. Direct saves go through one private method that waits for the cache and adds
 * the group and lifetime. Reads come as a promise or as a stream that starts on subscription.
 * Movers have a path of their own, which emits the stored ones first and reloads them when they
 * are stale.
 */
import { inject, Service } from '@angular/core';
import {
  defer,
  distinctUntilChanged,
  filter,
  type Observable,
  of,
  startWith,
  switchMap,
  tap,
} from 'rxjs';
import { type CacheOptions, CacheService } from '#core';
import type { Nil } from '#util';
import type { Card } from '../records';
import type { PriceMotionData } from './price-motion';

export interface CardsCacheOptions {
  /** The lifetime in seconds. */
  ttl?: number;
}

/** The catalogue's group in the request cache. */
@Service()
export class CardsCache {
  static readonly GROUP_KEY = 'cards';
  static readonly MOVERS_KEY = 'movers-and-shakers';
  /**
   * In seconds, so one day.
   */
  static readonly TTL = 86_400;

  private readonly cache = inject(CacheService);

  clear(): Promise<void> {
    return this.cache.clearGroup(CardsCache.GROUP_KEY);
  }

  clearMovers(): Promise<void> {
    return this.cache.removeItem(CardsCache.MOVERS_KEY);
  }

  /**
   * The id is the key, so a missing card or one without an id is skipped silently.
   */
  async save(card: Card | Nil, options?: CardsCacheOptions): Promise<void> {
    if (card?.id) await this.write(card.id, card, options);
  }

  saveMovers(data: PriceMotionData, options?: CardsCacheOptions): Promise<void> {
    return this.write(CardsCache.MOVERS_KEY, data, options);
  }

  /** Reads a cached item. Returns null when it is missing, expired or unreadable. */
  retrieve<T>(key: string): Promise<T | null> {
    return this.cache.getItem<T>(key).catch(() => null);
  }

  retrieve$<T>(key: string): Observable<T | null> {
    return defer(() => this.retrieve<T>(key));
  }

  load$<T>(key: string, source: Observable<T>, options?: CardsCacheOptions): Observable<T> {
    return this.cache.loadFromObservable(key, source, inGroup(options));
  }

  /** The stored movers, then new ones if those are older than `ttl`. A failure leaves them stored. */
  loadMovers$(
    source: Observable<PriceMotionData | null>,
    options: CardsCacheOptions = {},
  ): Observable<PriceMotionData> {
    const reloaded$ = source.pipe(
      tap((data) => {
        // Movers that can't be stored are still good to show.
        if (data) this.saveMovers(data, options).catch(() => undefined);
      }),
    );
    // With a `ttl` of 3600, movers queried two hours ago are emitted first, and then the source
    // runs; if it fails, the error follows the old value. Expired movers are shown in the same
    // way. `filter` drops the empty start when nothing is stored, and a reload with the same
    // `queried` stamp is not emitted again.
    return defer(() => this.cache.peekItem<PriceMotionData>(CardsCache.MOVERS_KEY)).pipe(
      switchMap((stored) =>
        stored && !stored.expired && isFresh(stored.value, options)
          ? of(stored.value)
          : reloaded$.pipe(startWith(stored?.value)),
      ),
      filter(Boolean),
      distinctUntilChanged((a, b) => a.queried === b.queried),
    );
  }

  private async write(key: string, value: unknown, options?: CardsCacheOptions): Promise<void> {
    await this.cache.ready();
    await this.cache.saveItem(key, value, inGroup(options));
  }
}

/**
 * Because of `||`, a `ttl` of 0 also gets the default lifetime.
 */
function inGroup(options?: CardsCacheOptions): CacheOptions {
  return { groupKey: CardsCache.GROUP_KEY, ttl: options?.ttl || CardsCache.TTL };
}

/**
 * Age counts from when the data were queried, not from when they were saved. Without a `ttl`, any
 * data with a stamp are fresh. With one, an unreadable stamp gives NaN, the comparison fails and
 * the data count as stale.
 */
function isFresh(data: PriceMotionData | null, { ttl }: CardsCacheOptions): boolean {
  if (!data?.queried) return false;
  return !ttl || Date.now() - Date.parse(data.queried) < ttl * 1000;
}
