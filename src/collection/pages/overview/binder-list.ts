/*
 * Builds the list of the overview as a chain of streams that end in signals. The sign-in state
 * picks the population, the stats of the UI records give each binder its price, and `listPipeline`
 * joins both with the search text and the sort mode. The same prices serve for sorting and for the
 * total value, so the two agree. As `inject` and `toSignal` are used while constructing, an
 * instance has to be created where injection is possible.
 */
import { computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  asyncScheduler,
  catchError,
  combineLatest,
  map,
  type Observable,
  of,
  switchMap,
  throttleTime,
} from 'rxjs';
import { type CardStats, CardsService, PriceService } from '#cards/core';
import {
  type Binder,
  BinderQuickSearch,
  type BinderQuickSearchResult,
  BinderSort,
  type BinderSortMode,
  CollectionService,
  statsOf,
} from '#collection/core';
import { AuthService } from '#core';
import { featuredCardsOf, listPipeline } from '#decks/components';
import { equal, shareDistinct } from '#util';
import { inventoryValue } from './inventory-value';

/** Every edit stamps its binder's UI record, and must not sort and add up the list again. */
const STATS_PAUSE_MS = 3500;

/**
 * `matches` is there only for binders that come out of a search.
 */
export type ListedBinder = Binder & Partial<Pick<BinderQuickSearchResult, 'matches'>>;

/** The overview's binders, searched and sorted, with their values. Needs an injection context. */
export class BinderList {
  private readonly catalogue = inject(CardsService);
  private readonly collection = inject(CollectionService);
  private readonly prices = inject(PriceService);
  private readonly quickSearch = inject(BinderQuickSearch);
  private readonly query = this.collection.query;

  /**
   * Switching on the sign-in state drops the samples as soon as a user signs in, and brings them
   * back after signing out.
   */
  private readonly population$ = inject(AuthService).isAuthenticated$.pipe(
    switchMap((signedIn) => (signedIn ? this.query.selectActiveBinders$ : this.forVisitor())),
    shareDistinct(),
  );
  /**
   * The comparison by content comes before the throttle, so a record that was only stamped does
   * not count as a change. The first change passes at once and the latest one follows after the
   * pause: changes at 0, 1000 and 2000 ms come out at 0 and 3500.
   */
  private readonly stats$ = combineLatest([
    this.query.ui.selectAll(),
    this.prices.priceSource$,
  ]).pipe(
    map(([uis, source]): Partial<Record<string, CardStats>> =>
      Object.fromEntries(uis.map((ui) => [ui.id, statsOf(ui, source)])),
    ),
    shareDistinct(equal),
    throttleTime(STATS_PAUSE_MS, asyncScheduler, { leading: true, trailing: true }),
    shareDistinct(),
  );
  /**
   * Emits a new function for each change of stats or price point, which is what makes the list
   * sort again.
   */
  private readonly priceOf$ = combineLatest([this.stats$, this.prices.pricePoint$]).pipe(
    map(
      ([stats, point]) =>
        ({ id }: Binder) =>
          stats[id]?.prices[point],
    ),
  );

  readonly userBinders = toSignal(this.population$);
  readonly featuredCardsById = featuredCardsOf(this.population$);
  readonly totalCards = toSignal(this.query.selectTotalCardCount$);
  readonly sortMode = toSignal(this.query.selectBinderSortMode$);
  readonly term;
  readonly binders;
  /** What the haves and the trades are worth together. */
  readonly value;

  constructor(text$: Observable<string>) {
    const { term$, sorted$ } = listPipeline<
      ListedBinder,
      { mode: BinderSortMode; getPrice(binder: Binder): number | undefined }
    >({
      population$: this.population$,
      text$,
      search: (term, binders$) => this.search(term, binders$),
      sortMode$: combineLatest({ mode: this.query.selectBinderSortMode$, getPrice: this.priceOf$ }),
      sort: (binders, { mode, getPrice }) => BinderSort.sort(binders, mode, { getPrice }),
    });
    this.term = toSignal(term$);
    this.binders = toSignal(sorted$);
    const priceOf = toSignal(this.priceOf$);
    // Adds up the binders as searched, so the value follows the search term. It is recomputed when
    // either the list or the prices change.
    this.value = computed(() =>
      inventoryValue(this.binders() ?? [], (binder) => priceOf()?.(binder)),
    );
  }

  /** A visitor's own binders, such as a copy of a sample, followed by the samples. */
  private forVisitor(): Observable<Binder[]> {
    // Nothing is emitted until both the own binders and the samples are there. An own binder with
    // the id of a sample gives way to it, so no id appears twice.
    return combineLatest([
      this.query.selectActiveBinders$,
      this.collection.loadSampleBinders$(),
    ]).pipe(
      map(([own, samples]) => [
        ...own.filter(({ id }) => !samples.some((sample) => sample.id === id)),
        ...samples,
      ]),
    );
  }

  private search(
    term: string,
    binders$: Observable<readonly Binder[]>,
  ): Observable<ListedBinder[]> {
    // A failed card search counts as no cards found; otherwise the error would end the stream of
    // the list.
    const cards$ = this.catalogue
      .getQuickSearchWorker(of(term), of({ excerpt: false, sort: 'position' }))
      .pipe(catchError(() => of([])));
    // When the binders change during a search, `switchMap` drops the older run, so that late
    // results cannot replace newer ones.
    return combineLatest({ cards: cards$, binders: binders$ }).pipe(
      switchMap((options) => this.quickSearch.getQuickSearchResults(term, options)),
      map((results) => results.map(({ binder, matches }) => ({ ...(binder as Binder), matches }))),
    );
  }
}
