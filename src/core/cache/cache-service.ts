import { ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  defer,
  fromEvent,
  map,
  merge,
  ReplaySubject,
  share,
  tap,
  type Observable,
} from 'rxjs';
import { Time } from '#util';
import {
  decodeCacheValue,
  encodeCacheValue,
  type CacheEntry,
  type CacheOptions,
  type KeyedCacheEntry,
} from './cache-entry';
import { CacheStorage } from './cache-storage';
import { blobToDataUrl, dataUrlToBlob } from './data-url';
import { ServedCatalogue } from './served-catalogue';

interface Loader<T> {
  read(): Promise<T>;
  save(value: T, since: number): Promise<void>;
  error?(error: unknown): void;
}

/** Keeps answers of the back ends and derived data on the device, each with a time to expire. */
@Service()
export class CacheService {
  private readonly storage = inject(CacheStorage);
  private readonly errors = inject(ErrorHandler);
  private readonly catalogue = inject(ServedCatalogue);

  private defaultTTL = 3600;
  private enabled = true;
  private invalidateOffline = false;
  private online = navigator.onLine;
  private clearings = 0;

  private readonly networkStatus$ = merge(
    fromEvent(window, 'online').pipe(map(() => true)),
    fromEvent(window, 'offline').pipe(map(() => false)),
  ).pipe(share());

  private readonly started = this.storage.ready().catch((error: unknown) => {
    this.enabled = false;
    console.error('Cache initialization error: ', error);
  });

  constructor() {
    this.networkStatus$.pipe(takeUntilDestroyed()).subscribe((online) => (this.online = online));
  }

  ready(): Promise<void> {
    return this.started;
  }

  enableCache(enabled = true): void {
    this.enabled = enabled;
  }

  setDefaultTTL(seconds: number): number {
    return (this.defaultTTL = seconds);
  }

  /** With true, expired entries are still served while offline; with false they are refused. */
  setOfflineInvalidate(serveExpired: boolean): void {
    this.invalidateOffline = !serveExpired;
  }

  isOnline(): boolean {
    return this.online;
  }

  getNetworkStatusChanges(): Observable<boolean> {
    return this.networkStatus$;
  }

  /** How often the cache has been emptied, as it is at each sign-out. */
  getClearings(): number {
    return this.clearings;
  }

  async saveItem(key: string, value: unknown, options: CacheOptions = {}): Promise<void> {
    this.assertEnabled();
    const { checksum, raw } = options;
    await this.write(key, { checksum, ...encodeCacheValue(value, raw) }, options);
  }

  /** Fails on a miss. The type is the caller's word for what it once saved. */
  async getItem<T>(key: string, { checksum, raw }: CacheOptions = {}): Promise<T> {
    const entry = await this.getRawItem(key);
    if (this.isExpired(entry) && (this.invalidateOffline || this.online)) {
      throw new Error(`Cache entry already expired: ${key}`);
    }
    if (checksum && checksum !== entry.checksum) {
      throw new Error(`Cache entry checksum invalid:${key}`);
    }
    return decodeCacheValue(entry, raw) as T;
  }

  /** Reads a stored value even if it has expired. Never rejects. */
  peekItem<T>(key: string): Promise<{ value: T; expired: boolean } | null> {
    return this.getRawItem(key)
      .then((entry) => ({ value: decodeCacheValue(entry) as T, expired: this.isExpired(entry) }))
      .catch(() => null);
  }

  async getRawItem(key: string): Promise<KeyedCacheEntry> {
    this.assertEnabled();
    const entry = await this.storage.get(key).catch(() => null);
    if (!entry) throw new Error(`No such key: ${key}`);
    return entry;
  }

  getRawItems(): Promise<KeyedCacheEntry[]> {
    return this.storage.all();
  }

  async itemExists(key: string): Promise<boolean> {
    this.assertEnabled();
    return this.storage.exists(key);
  }

  async getOrSetItem<T>(
    key: string,
    factory: () => T | Promise<T>,
    options: CacheOptions = {},
  ): Promise<T> {
    try {
      return await this.getItem<T>(key, options);
    } catch {
      const since = this.clearings;
      const value = await factory();
      await this.saveItem(key, value, { ...options, since }).catch(warnUnsaved(key));
      return value;
    }
  }

  /** The cached value while it is valid, else the source's values, each of which is saved. */
  loadFromObservable<T>(key: string, source: Observable<T>, options?: CacheOptions): Observable<T> {
    return this.load(source, {
      read: () => this.getItem<T>(key, options),
      save: (value, since) =>
        this.saveItem(key, value, { ...options, since }).catch(warnUnsaved(key)),
      error: (error) => this.errors.handleError(error),
    });
  }

  /**
   * What the cache holds, valid or not, and then the source's answer unless the cached value was
   * valid and `delayType` is not "all". The work starts with the call.
   */
  loadFromDelayedObservable<T>(
    key: string,
    source: Observable<T>,
    options: CacheOptions = {},
  ): Observable<T> {
    if (!this.enabled) return source;
    const result = new ReplaySubject<T>();
    const deliverCached = (value: T) => result.next(markedAsCached(value, options.metaKey));
    const fetch = () => {
      const since = this.clearings;
      source.subscribe({
        next: (value) => {
          this.saveItem(key, value, { ...options, since }).catch(warnUnsaved(key));
          result.next(value);
          result.complete();
        },
        error: (error: unknown) => result.error(error),
        complete: () => result.complete(),
      });
    };

    this.getItem<T>(key, options).then(
      (value) => {
        deliverCached(value);
        if (options.delayType === 'all') fetch();
        else result.complete();
      },
      () =>
        this.getRawItem(key)
          .then((entry) => deliverCached(decodeCacheValue(entry, options.raw) as T))
          .then(fetch, fetch),
    );
    return result.asObservable();
  }

  async saveBlobItem(key: string, blob: Blob, options: CacheOptions = {}): Promise<void> {
    this.assertEnabled();
    const value = JSON.stringify(await blobToDataUrl(blob));
    // An entry without a type would never be listed, and so never be cleared.
    await this.write(key, { value, type: blob.type || 'application/octet-stream' }, options);
  }

  async getBlobItem(key: string): Promise<Blob> {
    return dataUrlToBlob(await this.getItem<string>(key));
  }

  loadFromBlobObservable(
    key: string,
    source: Observable<Blob>,
    options?: CacheOptions,
  ): Observable<Blob> {
    return this.load(source, {
      read: () => this.getBlobItem(key),
      save: (blob, since) =>
        this.saveBlobItem(key, blob, { ...options, since }).catch(warnUnsaved(key)),
    });
  }

  async removeItem(key: string): Promise<void> {
    this.assertEnabled();
    await this.storage.remove(key);
  }

  /** The pattern is a regular expression for the whole key, in which "*" stands for any text. */
  async removeItems(pattern: string): Promise<void> {
    const keys = new RegExp(`^(?:${pattern.replaceAll('*', '.*')})$`);
    await this.removeWhere(({ key }) => keys.test(key));
  }

  async clearAll(): Promise<void> {
    this.assertEnabled();
    this.clearings++;
    await this.ready();
    await this.storage.clear();
  }

  async clearExpired(ignoreOnlineStatus = false): Promise<void> {
    this.assertEnabled();
    if (!this.online && !ignoreOnlineStatus) {
      throw new Error('No entries were deleted, because browser is offline.');
    }
    await this.removeWhere((entry) => this.isExpired(entry));
  }

  clearGroup(groupKey: string): Promise<void> {
    return this.removeWhere((entry) => entry.groupKey === groupKey);
  }

  private load<T>(source: Observable<T>, { read, save, error }: Loader<T>): Observable<T> {
    if (!this.enabled) return source;
    const fetched$ = defer(() => {
      const since = this.clearings;
      return source.pipe(tap({ next: (value) => void save(value, since), error }));
    });
    // The request goes on when its callers leave, so that its answer still fills the cache.
    const shared$ = fetched$.pipe(share({ resetOnRefCountZero: false }));
    return defer(read).pipe(catchError(() => shared$));
  }

  private async write(
    key: string,
    content: Omit<CacheEntry, 'saved' | 'expires' | 'groupKey'>,
    { ttl = this.defaultTTL, groupKey, since = this.clearings }: CacheOptions,
  ): Promise<void> {
    if (since !== this.clearings) return;
    const saved = Date.now();
    const expires = Math.round(saved + ttl * 1000);
    await this.storage.set(key, { ...content, saved, expires, groupKey: groupKey || 'none' });
  }

  /** Reads one entry after another: hundreds of decks at once would hold up the page for seconds. */
  private async removeWhere(test: (entry: KeyedCacheEntry) => boolean): Promise<void> {
    this.assertEnabled();
    for (const key of await this.storage.keys()) {
      const entry = await this.storage.get(key);
      if (entry && test(entry)) await this.storage.remove(key);
    }
  }

  private isExpired({ saved, expires }: CacheEntry): boolean {
    if (expires < Date.now()) return true;
    // What never expires, such as a dismissed hint, could not be fetched anew.
    const isCopy = saved !== undefined && Number.isSafeInteger(expires);
    const age = Time.ageOf(saved);
    return isCopy && (age === Infinity || age > this.catalogue.age());
  }

  private assertEnabled(): void {
    if (!this.enabled) throw new Error('Cache is not enabled.');
  }
}

/** A value that cannot be cached is still good for its caller. */
function warnUnsaved(key: string): (error: unknown) => void {
  return (error) => console.warn(`Could not cache ${key}`, error);
}

function markedAsCached<T>(value: T, metaKey?: string): T {
  if (!metaKey || typeof value !== 'object' || value === null) return value;
  const meta = (value as Record<string, object | undefined>)[metaKey];
  return Object.assign(value, { [metaKey]: { ...meta, fromCache: true } });
}
