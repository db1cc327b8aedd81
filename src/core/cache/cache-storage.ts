import { inject, Service } from '@angular/core';
import { KeyValueStorages } from '#platform';
import type { CacheEntry, KeyedCacheEntry } from './cache-entry';

/** The key-value storage as the request cache sees it: entries under a prefix. */
@Service()
export class CacheStorage {
  static readonly PREFIX = 'qv-cache:';

  private readonly storage = inject(KeyValueStorages).cache;

  /** Opens the storage, which would otherwise happen on first use. */
  ready(): Promise<void> {
    return this.storage.ready();
  }

  set(key: string, entry: CacheEntry): Promise<void> {
    return this.storage.set(this.buildKey(key), entry);
  }

  async get(key: string): Promise<KeyedCacheEntry | null> {
    const entry = await this.storage.get<CacheEntry>(this.buildKey(key));
    return entry && { ...entry, key };
  }

  async exists(key: string): Promise<boolean> {
    return (await this.get(key)) !== null;
  }

  remove(key: string): Promise<void> {
    return this.storage.remove(this.buildKey(key));
  }

  /** Removes every entry without reading any. */
  clear(): Promise<void> {
    return this.storage.clear();
  }

  /** The key of every entry, without reading any. */
  async keys(): Promise<string[]> {
    const keys = await this.storage.keys();
    return keys
      .filter((key) => key.startsWith(CacheStorage.PREFIX))
      .map((key) => this.debuildKey(key));
  }

  async all(): Promise<KeyedCacheEntry[]> {
    const items = await this.storage.entries(CacheStorage.PREFIX);
    return [...items].flatMap(([key, item]) =>
      isEntry(item) ? [{ ...item, key: this.debuildKey(key) }] : [],
    );
  }

  buildKey(key: string): string {
    return key.startsWith(CacheStorage.PREFIX) ? key : CacheStorage.PREFIX + key;
  }

  debuildKey(key: string): string {
    return key.startsWith(CacheStorage.PREFIX) ? key.slice(CacheStorage.PREFIX.length) : key;
  }
}

function isEntry(item: unknown): item is CacheEntry {
  const entry = item as Partial<CacheEntry> | null;
  return !!entry?.expires && !!entry.type;
}
