import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
} from 'rxjs';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  CardsQuery,
  getSortConfiguration,
  PriceService,
  type SearchOptions,
  type SearchPage,
} from '#cards/core';
import { PreferencesService } from '#core';
import { equal } from '#util';
import { type SearchScope } from '#collection/components';

const SETTLING_MS = 50;

interface Search {
  term: string;
  options: SearchOptions;
}

export interface CatalogueSearchInputs {
  term$: Observable<string>;
  scope$: Observable<SearchScope>;
  retries$: Observable<unknown>;
}

/** The options of a search of the whole catalogue. A typed term wins over any of them. */
export function catalogueSearchOptions(
  { filters, owned, collection }: SearchScope,
  preferred: SearchOptions,
  sort: readonly string[],
): SearchOptions {
  return {
    ...owned,
    select: CardPopulater.SELECTED_FIELDS,
    unique: false,
    ...(filters.unique && !collection ? preferred : {}),
    ...filters,
    ...collection,
    sort,
  };
}

/** Keeps a page-by-page search of the catalogue in step with its inputs, while its page lives. */
export class CatalogueSearch {
  private readonly client = inject(CardSearchClient);
  private readonly populater = inject(CardPopulater);
  private readonly paginator = this.client.getPaginator();
  private readonly loaded = new BehaviorSubject<readonly Card[]>([]);

  readonly cards$ = this.loaded.asObservable();
  /** "more" while a further page waits to be asked for. */
  readonly state = signal<'loading' | 'more' | 'ended' | 'failed'>('loading');
  /** How many cards the back end found, on all pages. */
  readonly total = signal<number | undefined>(undefined);
  readonly hasEnded = computed(() => this.state() === 'ended' || this.state() === 'failed');

  constructor(inputs: CatalogueSearchInputs) {
    const search$ = this.searchesOf(inputs);
    const retries$ = inputs.retries$.pipe(filter(() => this.state() === 'failed'));

    // After a later page has failed the cards so far stay, and only that page is asked for again.
    retries$
      .pipe(
        filter(() => this.loaded.value.length > 0),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.loadNextPage());
    retries$
      .pipe(
        filter(() => !this.loaded.value.length),
        startWith(null),
        switchMap(() => {
          this.state.set('loading');
          return search$;
        }),
        takeUntilDestroyed(),
      )
      .subscribe((search) => this.start(search));

    // Failures are logged where they happen, and shown through the state.
    this.paginator.events.onError().pipe(takeUntilDestroyed()).subscribe();
    this.paginator.events
      .onPageLoaded()
      .pipe(takeUntilDestroyed())
      .subscribe((page) => this.accept(page));
    inject(DestroyRef).onDestroy(() => this.paginator.destroy());
  }

  async loadNextPage(): Promise<void> {
    this.state.set('loading');
    await this.paginator.loadNextPage();
  }

  private searchesOf({ term$, scope$ }: CatalogueSearchInputs): Observable<Search | null> {
    const preferred$ = inject(PreferencesService)
      .getPreferences()
      .pipe(map((preferences) => this.client.parsePreferences(preferences)));
    const sort$ = combineLatest([
      inject(CardsQuery).selectSortByMode$,
      inject(PriceService).getPriceSortPropertiesFn$,
    ]).pipe(
      map(([mode, getPriceSortPropertiesFn]) =>
        getSortConfiguration(mode, { prices: { getPriceSortPropertiesFn } }),
      ),
    );
    return combineLatest([term$, scope$, preferred$, sort$]).pipe(
      debounceTime(SETTLING_MS),
      map(([term, ...rest]) => ({ term, options: catalogueSearchOptions(...rest) })),
      distinctUntilChanged<Search>(equal),
      catchError((error: unknown) => {
        console.error('The search could not be prepared.', error);
        return of(null);
      }),
    );
  }

  private start(search: Search | null): void {
    this.paginator.search(search?.term, search?.options, { quiet: true });
    this.loaded.next([]);
    this.total.set(undefined);
    if (search) void this.loadNextPage();
    else this.state.set('failed');
  }

  private accept({ docs, failed, hasNextPage, totalDocs }: SearchPage): void {
    this.state.set(failed ? 'failed' : hasNextPage ? 'more' : 'ended');
    if (failed) return;
    this.total.set(totalDocs);
    this.loaded.next([...this.paginator.getLoadedResults()]);
    void this.populater.put(docs);
  }
}
