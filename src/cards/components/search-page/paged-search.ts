import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  catchError,
  EMPTY,
  filter,
  type Observable,
  startWith,
  switchMap,
} from 'rxjs';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  type PaginatorSearchOptions,
  type SearchOptions,
  type SearchPage,
} from '#cards/core';

export interface CardSearch {
  term: string;
  options: SearchOptions | PaginatorSearchOptions;
}

/** Runs the latest of a stream of card searches page by page, while its page lives. */
export class PagedSearch {
  private readonly populater = inject(CardPopulater);
  private readonly paginator = inject(CardSearchClient).getPaginator();
  private readonly loaded = new BehaviorSubject<readonly Card[]>([]);

  readonly cards$ = this.loaded.asObservable();
  /** "more" while a further page waits to be asked for. */
  readonly state = signal<'loading' | 'more' | 'ended' | 'failed'>('loading');
  /** How many cards the back end found, on all pages. */
  readonly total = signal<number | undefined>(undefined);
  readonly hasEnded = computed(() => this.state() === 'ended' || this.state() === 'failed');

  /** @param search$ `null` while there is nothing to ask the back end. */
  constructor(search$: Observable<CardSearch | null>, retries$: Observable<unknown>) {
    const afterFailure$ = retries$.pipe(filter(() => this.state() === 'failed'));
    // After a later page has failed the cards so far stay, and only that page is asked for again.
    afterFailure$
      .pipe(
        filter(() => this.loaded.value.length > 0),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.loadNextPage());
    afterFailure$
      .pipe(
        filter(() => !this.loaded.value.length),
        startWith(null),
        switchMap(() => {
          this.state.set('loading');
          return search$.pipe(catchError((error: unknown) => this.giveUp(error)));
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

  private start(search: CardSearch | null): void {
    this.paginator.search(search?.term, search?.options, { quiet: true });
    this.loaded.next([]);
    this.total.set(undefined);
    if (search) void this.loadNextPage();
    else this.state.set('ended');
  }

  private giveUp(error: unknown): Observable<never> {
    console.error('The search could not be prepared.', error);
    this.start(null);
    this.state.set('failed');
    return EMPTY;
  }

  private accept({ docs, failed, hasNextPage, totalDocs }: SearchPage): void {
    this.state.set(failed ? 'failed' : hasNextPage ? 'more' : 'ended');
    if (failed) return;
    this.total.set(totalDocs);
    // First, so that the rows find the copies that are held under a former id.
    void this.populater.put(docs);
    this.loaded.next([...this.paginator.getLoadedResults()]);
  }
}
