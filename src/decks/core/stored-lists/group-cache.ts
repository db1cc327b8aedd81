import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { CacheService } from '#core';

export interface LifetimeOption {
  /** The lifetime in seconds. */
  ttl?: number;
}

export interface SaveOptions extends LifetimeOption {
  /** `getClearings` before the value was requested. After a later clearing it isn't stored. */
  since?: number;
}

export const DAY_SECONDS = 86_400;

/** One group of the request cache. Whatever it holds can be fetched again, so it never fails. */
export class GroupCache {
  private readonly cache = inject(CacheService);

  constructor(
    private readonly groupKey: string,
    private readonly defaultTTL: number,
  ) {}

  /** How often the whole cache has been emptied, as it is at each sign-out. */
  getClearings(): number {
    return this.cache.getClearings();
  }

  async save(key: string, value: unknown, options?: SaveOptions): Promise<void> {
    await this.attempt(key, () => this.cache.saveItem(key, value, this.optionsOf(options)));
  }

  /** Reads an entry. Returns null if it is missing, expired or unreadable. */
  async retrieve<T>(key: string): Promise<T | null> {
    await this.cache.ready();
    return this.cache.getItem<T>(key).catch(() => null);
  }

  async remove(key: string): Promise<void> {
    await this.attempt(key, () => this.cache.removeItem(key));
  }

  /** The cached value while it lives, else the source's values, each of which is saved. */
  load$<T>(key: string, source$: Observable<T>, options?: LifetimeOption): Observable<T> {
    return this.cache.loadFromObservable(key, source$, this.optionsOf(options));
  }

  async clear(): Promise<void> {
    await this.attempt(this.groupKey, () => this.cache.clearGroup(this.groupKey));
  }

  private optionsOf(options?: SaveOptions) {
    return { ...options, groupKey: this.groupKey, ttl: options?.ttl ?? this.defaultTTL };
  }

  private attempt(key: string, write: () => Promise<void>): Promise<void> {
    return this.cache
      .ready()
      .then(write)
      .catch((error: unknown) => console.warn(`Could not update the cache for ${key}`, error));
  }
}
