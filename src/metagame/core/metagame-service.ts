import { inject, Injector, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, combineLatest, defer, map, type Observable, switchMap } from 'rxjs';
import { AuthService } from '#core';
import type { Deck } from '#decks/core';
import { type Nil, Sort, Time } from '#util';
import { FeaturedResults } from './featured-results';
import {
  formatsToSelectOptions,
  type NormalizedMetagameValues,
  normalizeFormats,
  selectFormat,
} from './format-names';
import { MetagameCache } from './metagame-cache';
import { type ArchetypeOptions, MetagameClient, type PreconSearchOptions } from './metagame-client';
import { MetagameQuery } from './metagame-query';
import type {
  FeaturedResultDeck,
  MetagameArchetype,
  MetagameTopCards,
  TournamentResult,
} from './metagame-records';
import { type MetagamePrefs, MetagameStore } from './metagame-store';
import { ResultPager } from './result-pager';

const PRECONS_TTL_SECONDS = 3 * 86_400;

/** Where pages get metagame data. All but the pages of results is cached; a failed load fails. */
@Service()
export class MetagameService {
  readonly query = inject(MetagameQuery);

  private readonly client = inject(MetagameClient);
  private readonly cache = inject(MetagameCache);
  private readonly store = inject(MetagameStore);
  private readonly pager = inject(ResultPager);
  private readonly injector = inject(Injector);

  /** The detail route that the overview opens again when the user comes back from a deck. */
  readonly defaultDetailRoute$ = new BehaviorSubject<string[] | null>(null);

  readonly formatsToSelectOptions = formatsToSelectOptions;
  readonly refresh = this.pager.refresh;
  readonly loadMoreResults = this.pager.loadMoreResults;

  constructor() {
    inject(AuthService)
      .deauthenticated$.pipe(takeUntilDestroyed())
      .subscribe(() => this.pager.reset());
  }

  loadTopArchetypes(
    format?: string | Nil,
    options?: ArchetypeOptions,
  ): Observable<MetagameArchetype[]> {
    const source$ = this.client.getTopArchetypes(format, options).pipe(map(docsOf));
    return this.cache.loadTopArchetypes$(format, source$, options);
  }

  loadArchetype(id: string, options?: ArchetypeOptions): Observable<MetagameArchetype | null> {
    return this.cache.load$(
      `archetype_${options?.populate ? 'populated_' : ''}${id}`,
      this.client.getArchetype(id, options).pipe(map((reply) => reply?.doc ?? null)),
    );
  }

  /** The example deck of each archetype of a format, or of all formats. */
  loadFormatDecks({ format }: { format?: string | Nil } = {}): Observable<Deck[]> {
    return this.loadTopArchetypes(format, { populate: false }).pipe(
      map((archetypes) => archetypes.flatMap(({ example }) => example ?? [])),
    );
  }

  loadMajorEvents(): Observable<TournamentResult[]> {
    const source$ = this.client.getResults(0, { sizes: ['large', 'premier'] }).pipe(map(docsOf));
    return this.cache.loadMajorResults$(source$);
  }

  loadFeaturedResult$(): Observable<FeaturedResultDeck | undefined> {
    const source$ = this.loadRandomResults$({ limit: 1 }).pipe(map(([featured]) => featured));
    return this.cache.loadFeaturedResult$(source$);
  }

  /** Also replaces the stored results with the unfiltered first page. */
  loadRandomResults$(
    options: { limit?: number; cacheKey?: string } = {},
  ): Observable<FeaturedResultDeck[]> {
    const source$ = defer(() => this.refresh()).pipe(
      // Made on demand, since it starts the decks' sync, which most callers don't need.
      switchMap((page) =>
        this.injector.get(FeaturedResults).draw(docsOf(page), options.limit ?? 5),
      ),
    );
    return options.cacheKey ? this.cache.load$(options.cacheKey, source$) : source$;
  }

  loadTopCards(format?: string | Nil): Observable<MetagameTopCards> {
    return this.cache.loadTopCards$(format, this.client.getTopCards(format));
  }

  loadAllowedValues(): Observable<NormalizedMetagameValues> {
    const source$ = this.client.getAllowedValues().pipe(map((reply) => reply?.doc ?? {}));
    return this.cache.load$('metagame_allowed_values', source$).pipe(map(normalizeFormats));
  }

  /** The formats that have archetypes, in lower case. */
  loadAllowedFormats(): Observable<string[]> {
    return this.loadAllowedValues().pipe(
      map((values) => values.formats_archetypes.map((format) => format.trim().toLowerCase())),
    );
  }

  /** The format to show: the user's choice if it has archetypes, else the first that has. */
  loadSelectedFormat(): Observable<string> {
    return combineLatest([this.query.selectedFormat$, this.loadAllowedFormats()]).pipe(
      map(([stored, allowed]) => selectFormat(stored, allowed)),
    );
  }

  /** The first list that came is kept for three days, whatever the page and options. */
  searchPreconDecks(page: number, options?: PreconSearchOptions): Observable<Deck[]> {
    const source$ = this.client.searchPreconDecks(page, options).pipe(map(docsOf));
    return this.cache.load$('precon_decks', source$, { ttl: PRECONS_TTL_SECONDS });
  }

  /** Follows the stored result, fetching it if need be. After a failed request it is absent. */
  loadResult(id: string): Observable<TournamentResult | undefined> {
    const stored$ = this.query.selectEntity(id);
    return defer(() => {
      if (this.query.hasEntity(id)) return stored$;
      return this.client.getResult(id).pipe(
        switchMap((result) => {
          if (result) this.store.add(result);
          return stored$;
        }),
      );
    });
  }

  /** Keeps all recent results, and of the older ones the newest `maxEntries`. */
  async purgeLRU({ maxEntries = 10, maxAgeMillis = 3 * Time.DAY } = {}): Promise<void> {
    const timeOf = ({ date }: TournamentResult) => Date.parse(date ?? '') || 0;
    const old = this.query.getAll({
      filterBy: (result) => Date.now() - timeOf(result) > maxAgeMillis,
    });
    const surplus = Sort.desc(old, timeOf).slice(maxEntries);
    this.store.remove(surplus.map(({ id }) => id));
  }

  updatePrefs(prefs: Partial<MetagamePrefs>): void {
    this.store.updatePrefs(prefs);
  }

  setActive(result: TournamentResult): void {
    this.store.setActive(result.id);
  }
}

function docsOf<T>(reply: { docs?: T[] } | Nil): T[] {
  return reply?.docs ?? [];
}
