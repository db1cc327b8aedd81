import { Service } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import type { Nil } from '#util';
import type { DeckLike, PopulatedDeck } from '../records';
import { DAY_SECONDS, GroupCache, type LifetimeOption, type SaveOptions } from '../stored-lists';

/** Populated decks, kept so that a deck shows at once and offline. No failure of it reaches a caller. */
@Service()
export class DecksCache {
  static readonly GROUP_KEY = 'decks';
  static readonly TTL = 10 * 365 * DAY_SECONDS;
  /** The cache lifetime for decks of tournament results, whose number is unbounded. */
  static readonly TTL_TRANSIENT = 14 * DAY_SECONDS;

  private readonly cache = new GroupCache(DecksCache.GROUP_KEY, DecksCache.TTL);

  getClearings(): number {
    return this.cache.getClearings();
  }

  async savePopulated(deck: DeckLike | Nil, options?: SaveOptions): Promise<void> {
    if (!deck?.id) return;
    const ttl = deck.source === 'paper_tournament' ? DecksCache.TTL_TRANSIENT : options?.ttl;
    await this.cache.save(keyOf(deck.id), deck, { ...options, ttl });
  }

  async retrieve(id: string | Nil): Promise<PopulatedDeck | null> {
    return id ? this.cache.retrieve(keyOf(id)) : null;
  }

  retrieve$(id: string | Nil): Observable<PopulatedDeck | null> {
    return defer(() => this.retrieve(id));
  }

  removePopulated(id: string): Promise<void> {
    return this.cache.remove(keyOf(id));
  }

  load$<T>(id: string, source$: Observable<T>, options?: LifetimeOption): Observable<T> {
    return this.cache.load$(keyOf(id), source$, options);
  }

  /** Under any key, and for a day by default. */
  loadAny$<T>(key: string, source$: Observable<T>, options?: LifetimeOption): Observable<T> {
    return this.cache.load$(key, source$, { ttl: options?.ttl ?? DAY_SECONDS });
  }

  clear(): Promise<void> {
    return this.cache.clear();
  }
}

function keyOf(id: string): string {
  return `decks_${id}`;
}
