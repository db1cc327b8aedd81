import { inject, Service } from '@angular/core';
import { type Observable, take } from 'rxjs';
import { type CacheOptions, CacheService } from '#core';
import type { Nil } from '#util';
import type {
  FeaturedResultDeck,
  MetagameArchetype,
  MetagameTopCards,
  TournamentResult,
} from './metagame-records';

const FIVE_HOURS_IN_SECONDS = 18_000;

/** The metagame's group in the request cache. Raising `VERSION` leaves all old entries unread. */
@Service()
export class MetagameCache {
  static readonly VERSION = '0';
  static readonly GROUP_KEY = `metagame_${MetagameCache.VERSION}`;
  static readonly ARCHETYPE_KEY_PREFIX = `${MetagameCache.GROUP_KEY}_archetypes_`;
  static readonly FEATURED_RESULT_KEY = `${MetagameCache.GROUP_KEY}_featured_result_finisher`;
  static readonly MAJOR_RESULTS_KEY = `${MetagameCache.GROUP_KEY}_major_results`;
  static readonly TOP_CARDS_KEY = `${MetagameCache.GROUP_KEY}_top_cards`;

  private readonly cache = inject(CacheService);

  /** The key is relative to the group. */
  load$<T>(key: string, source$: Observable<T>, options?: CacheOptions): Observable<T> {
    return this.loadAt(`${MetagameCache.GROUP_KEY}_${key}`, source$, options);
  }

  /** A populated list has its own key, since a plain one could not stand in for it. */
  loadTopArchetypes$(
    format: string | Nil,
    source$: Observable<MetagameArchetype[]>,
    { populate }: { populate?: boolean } = {},
  ): Observable<MetagameArchetype[]> {
    const name = (populate ? 'populated_' : '') + (format || 'all');
    return this.loadAt(MetagameCache.ARCHETYPE_KEY_PREFIX + name, source$);
  }

  loadMajorResults$(source$: Observable<TournamentResult[]>): Observable<TournamentResult[]> {
    return this.loadAt(MetagameCache.MAJOR_RESULTS_KEY, source$);
  }

  loadTopCards$(
    format: string | Nil,
    source$: Observable<MetagameTopCards>,
  ): Observable<MetagameTopCards> {
    return this.loadAt(`${MetagameCache.TOP_CARDS_KEY}_${format || 'all'}`, source$);
  }

  loadFeaturedResult$(
    source$: Observable<FeaturedResultDeck | undefined>,
  ): Observable<FeaturedResultDeck | undefined> {
    return this.loadAt(MetagameCache.FEATURED_RESULT_KEY, source$);
  }

  private loadAt<T>(key: string, source$: Observable<T>, options?: CacheOptions): Observable<T> {
    // The cache never leaves its source, so a live one would write the entry anew for ever.
    return this.cache.loadFromObservable(key, source$.pipe(take(1)), {
      groupKey: MetagameCache.GROUP_KEY,
      ttl: FIVE_HOURS_IN_SECONDS,
      raw: true,
      ...options,
    });
  }
}
