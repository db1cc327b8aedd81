import { computed, effect, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  asyncScheduler,
  catchError,
  combineLatest,
  connect,
  distinctUntilChanged,
  map,
  merge,
  type Observable,
  of,
  Subject,
  switchMap,
  takeUntil,
  tap,
  throttleTime,
  timer,
} from 'rxjs';
import { CardsService } from '#cards/core';
import { AuthService, StorageService, SyncState } from '#core';
import { featuredCardsOf, listPipeline } from '#decks/components';
import {
  type Deck,
  DeckQuickSearch,
  DeckSort,
  DeckStatsQueue,
  DecksService,
  DeckTagsService,
  type ListMatch,
} from '#decks/core';
import { MetagameService } from '#metagame/core';
import { signalOf } from '#platform';
import { Arrays, shareDistinct } from '#util';

/** A deck with the excerpts that say why a search found it. Never to be stored. */
export type ListedDeck = Deck & { matches?: ListMatch[] };

const EXAMPLE_COUNT = 10;
const DECKS_THROTTLE_MILLIS = 2000;
const ROWS_THROTTLE_MILLIS = 250;
/** How long a search waits for the card names before it shows the decks that match by themselves. */
const CARD_SEARCH_PATIENCE_MILLIS = 600;

const throttled = <T>(millis: number) =>
  throttleTime<T>(millis, asyncScheduler, { leading: true, trailing: true });

/** What the overview lists: the user's decks or examples, searched, filtered by tags and sorted. */
@Injectable()
export class DeckList {
  private readonly auth = inject(AuthService);
  private readonly catalogue = inject(CardsService);
  private readonly service = inject(DecksService);
  private readonly metagame = inject(MetagameService);
  private readonly quickSearch = inject(DeckQuickSearch);
  private readonly tags = inject(DeckTagsService);
  private readonly storage = inject(StorageService);
  private readonly query = this.service.query;

  /** The texts of the search bar. */
  readonly text$ = new Subject<string>();

  private readonly userDecks$ = this.query.selectActiveDecks$.pipe(
    throttled(DECKS_THROTTLE_MILLIS),
    shareDistinct(),
  );
  private readonly showsExamples$ = this.auth.ready$.pipe(
    switchMap(() => combineLatest([this.userDecks$, this.auth.isAuthenticated$])),
    map(
      ([decks, isSignedIn]) =>
        !decks.length && !isSignedIn && this.storage.databaseState() === 'usual',
    ),
    shareDistinct<boolean>(),
  );
  private readonly pipeline = listPipeline<ListedDeck, string>({
    population$: this.showsExamples$.pipe(
      switchMap((showsExamples) => (showsExamples ? this.drawExamples() : this.userDecks$)),
    ),
    text$: this.text$,
    search: (term, decks$) => this.search(term, decks$),
    sortMode$: this.query.selectDeckSortMode$,
    sort: (decks, mode) => DeckSort.sort(decks, mode),
  });
  private readonly activeTags$ = this.tags.getActiveTags$();

  readonly userDecks = signalOf(this.userDecks$);
  readonly population = toSignal(this.pipeline.population$);
  readonly term = signalOf(this.pipeline.term$);
  readonly featuredCards = featuredCardsOf(this.pipeline.population$);
  readonly pricePoint = toSignal(this.service.getPriceStatsPoint$());
  readonly uis = signalOf(this.query.ui.select('entities').pipe(throttled(ROWS_THROTTLE_MILLIS)));

  private readonly searched = toSignal(this.pipeline.searched$, { initialValue: [] });
  private readonly shown = toSignal(
    combineLatest([this.pipeline.sorted$, this.activeTags$, this.showsExamples$]).pipe(
      throttled(ROWS_THROTTLE_MILLIS),
    ),
  );

  /** The rows. Nothing until the population is known. */
  readonly decks = computed(() => {
    const [decks, population, areExamples] = this.shown() ?? [];
    return decks?.filter(
      (deck) =>
        areExamples ||
        deck.source === 'paper_tournament' ||
        this.tags.isVisible(deck, { population }),
    );
  });

  /** "Not tagged" starts off, and hides a deck without format or tags although no filter is set. */
  readonly hidesUntagged = computed(() => {
    const [decks = []] = this.shown() ?? [];
    const listed = new Set(this.decks());
    return decks.some((deck) => !listed.has(deck) && !this.tags.getAllTags(deck).length);
  });

  /** What the decks that count as inventory are worth. Nothing while any of them has no price. */
  readonly totalValue = computed(() => {
    const listed = new Set(this.decks()?.map(({ id }) => id));
    const priceOf = ({ id }: Deck) =>
      (listed.has(id) ? this.uis()[id]?.stats?.prices[this.pricePoint() ?? ''] : undefined) ?? NaN;
    const owned = this.searched().filter((deck) => deck.inventoryEnabled);
    return owned.reduce((sum, deck) => sum + priceOf(deck), 0) || undefined;
  });

  constructor() {
    const stats = inject(DeckStatsQueue);
    // Their total needs also those whose rows are never scrolled into view.
    effect(() => {
      for (const deck of this.userDecks()) if (deck.inventoryEnabled) stats.add(deck);
    });
    this.tags
      .getPopulation$()
      .pipe(takeUntilDestroyed())
      .subscribe((decks) => this.tags.updateTagsPrefs(decks));
  }

  private drawExamples(): Observable<Deck[]> {
    return this.metagame.loadFormatDecks().pipe(
      distinctUntilChanged(),
      map((decks) =>
        Arrays.random(decks, EXAMPLE_COUNT).map((deck) => ({ ...deck, tags: ['example'] })),
      ),
      tap((decks) => this.service.storeDecks(decks, { syncState: SyncState.Disabled })),
      // Offline, a visitor just sees no examples.
      catchError(() => of([])),
    );
  }

  private search(term: string, decks$: Observable<readonly Deck[]>): Observable<ListedDeck[]> {
    const cards$ = this.catalogue
      .getQuickSearchWorker(of(term), of({ excerpt: false, sort: 'position' }))
      .pipe(
        connect((found$) => {
          const none$ = timer(CARD_SEARCH_PATIENCE_MILLIS).pipe(map(() => []));
          return merge(found$, none$.pipe(takeUntil(found$)));
        }),
      );
    return combineLatest({ cards: cards$, decks: decks$ }).pipe(
      switchMap((options) => this.quickSearch.getQuickSearchResults(term, options)),
      map((hits) => hits.map(({ deck, matches }) => ({ ...deck, matches }))),
    );
  }
}
