import {
  BehaviorSubject,
  combineLatest,
  defer,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  Subject,
  switchMap,
  take,
  takeUntil,
  timer,
} from 'rxjs';
import { emptyPageResult } from '#core';
import type { Nil } from '#util';
import { QueryParser, type QueryParserOptions, type SearchOptions } from '../query';
import type { Card } from '../records';
import type { SearchPage } from './card-replies';
import {
  type PaginatedContent,
  type PaginatedInfiniteScroll,
  type PaginatedVirtualScroll,
  PaginatorControls,
} from './paginator-controls';

const SETTLING_TIME = 100;

export type PageLoader = (page: number, options: SearchOptions) => Observable<SearchPage>;

/** Search options that also say how the text is to be read. */
export interface PaginatorSearchOptions {
  queryParserOpts?: QueryParserOptions;
  [key: string]: SearchOptions[string] | QueryParserOptions;
}

export interface PaginatorResetOptions {
  /** Announces the emptied list on `onResults`; true by default. */
  search?: boolean;
  /** Announces no empty page on `onPageLoaded`. */
  quiet?: boolean;
}

/** Loads the pages of one query after another into one list. A new query abandons the old one. */
export class Paginator {
  private readonly queryParser = new QueryParser();
  private readonly controls = new PaginatorControls();
  private opts: SearchOptions = {};
  private nextPage: number | null = null;
  private managedResult: Card[] = [];
  private resultFilter?: ((card: Card) => unknown) | Nil;

  private readonly page$ = new BehaviorSubject<SearchPage>(emptyPageResult());
  private readonly hasSearched = new BehaviorSubject(false);
  private readonly isLoading = new BehaviorSubject(false);
  private readonly results = new BehaviorSubject<Card[]>([]);
  private readonly errors = new Subject<unknown>();
  private readonly queries = new Subject<void>();
  private readonly resets = new Subject<void>();
  private readonly requests = new Subject<void>();
  private readonly pages = new Subject<SearchPage>();
  private readonly lastPages = new Subject<void>();
  private readonly abandon = new Subject<void>();

  readonly currentPage$ = this.page$.asObservable();

  readonly events = {
    isLoading: () => this.isLoading.asObservable(),
    onError: () => this.errors.asObservable(),
    onQuery: () => this.queries.asObservable(),
    onPageRequested: () => this.requests.asObservable(),
    onPageLoaded: () => this.pages.asObservable(),
    onLastPage: () => this.lastPages.asObservable(),
    onReset: () => this.resets.asObservable(),
    /** Always the same list, changed in place: copy it before putting it into a signal. */
    onResults: () => this.results.asObservable(),
    /** True once a page has loaded and no further one has been asked for in a moment. */
    onStable: (): Observable<boolean> =>
      combineLatest([this.hasSearched, this.isLoading]).pipe(
        switchMap(([searched, loading]) =>
          loading ? of(false) : timer(SETTLING_TIME).pipe(map(() => searched)),
        ),
        distinctUntilChanged(),
      ),
  };

  constructor(private readonly loadPageFn: PageLoader) {}

  /** Starts a query from a typed text, with the options as its defaults. It loads nothing yet. */
  search(
    text: string | Nil,
    options?: SearchOptions | PaginatorSearchOptions | Nil,
    resetOptions?: PaginatorResetOptions,
  ): void {
    const { queryParserOpts, ...defaults } = (options ?? {}) as PaginatorSearchOptions;
    const query = this.queryParser.parseQuery(text, defaults as SearchOptions, queryParserOpts);
    this.find(query, resetOptions);
  }

  find(
    options?: SearchOptions | Nil,
    resetOptions: PaginatorResetOptions = { search: false },
  ): void {
    this.opts = structuredClone(options ?? {});
    this.reset(resetOptions);
  }

  /** Goes back to before the first page of the current query. */
  reset({ search = true, quiet = false }: PaginatorResetOptions = {}): void {
    const page = emptyPageResult<Card>();
    this.nextPage = 1;
    this.managedResult.length = 0;
    this.abandon.next();
    this.page$.next(page);
    this.isLoading.next(false);
    this.hasSearched.next(false);
    this.resets.next();
    this.controls.queryStarted();
    this.queries.next();
    if (search) this.results.next(this.managedResult);
    if (!quiet) this.announce(page);
  }

  /** Loads the next page. It never rejects: a failure goes to `onError` and gives an empty page. */
  loadNextPage(): Promise<SearchPage> {
    const number = this.nextPage;
    if (number === null) this.errors.next(new Error('No pages remain to fetch.'));
    if (number === null || this.isLoading.value) return Promise.resolve(emptyPageResult());

    return new Promise((resolve) => {
      let loaded: SearchPage = emptyPageResult();
      // Inside the stream, so that a listener who starts a new query abandons this request too.
      defer(() => {
        this.hasSearched.next(true);
        this.isLoading.next(true);
        this.requests.next();
        return this.loadPageFn(number, { ...this.opts });
      })
        .pipe(takeUntil(this.abandon), take(1))
        .subscribe({
          next: (page) => this.accept((loaded = page ?? loaded)),
          error: (error: unknown) => this.report(error),
        })
        .add(() => resolve(loaded));
    });
  }

  isStable(): boolean {
    return this.hasSearched.value && !this.isLoading.value;
  }

  isLoadingPage(): boolean {
    return this.isLoading.value;
  }

  getCurrentPage(): SearchPage {
    return this.page$.value;
  }

  getLoadedResults(): Card[] {
    return this.managedResult;
  }

  getOpts(): SearchOptions {
    return this.opts;
  }

  setResultFilter(filter: ((card: Card) => unknown) | Nil): this {
    this.resultFilter = filter;
    return this;
  }

  /** The list to fill from now on, which is emptied and added to in place. */
  setManagedResult(list: Card[]): this {
    this.managedResult = list;
    return this;
  }

  setContent(content: PaginatedContent | Nil): this {
    this.controls.content = content;
    return this;
  }

  setInfiniteScroll(control: PaginatedInfiniteScroll | Nil): this {
    this.controls.infiniteScroll = control;
    return this;
  }

  setVirtualScroll(list: PaginatedVirtualScroll | Nil): this {
    this.controls.virtualScroll = list;
    return this;
  }

  destroy(): void {
    this.abandon.next();
    this.controls.detach();
  }

  private accept(page: SearchPage): void {
    this.managedResult.push(...this.newCardsOf(page));
    // A failed page is not the end of the list: the next call asks for it again.
    if (!page.failed) this.nextPage = page.hasNextPage ? page.nextPage : null;
    this.page$.next(page);
    if (this.nextPage === null) {
      this.controls.lastPageReached();
      this.lastPages.next();
    }
    this.isLoading.next(false);
    this.announce(page);
    this.results.next(this.managedResult);
    if (page.failed) this.report(page.error);
  }

  private newCardsOf({ docs = [] }: SearchPage): Card[] {
    let cards = docs;
    if (this.opts.unique) {
      const seen = new Set<string>();
      cards = docs.filter((card) => card && !seen.has(card.oracle_id) && seen.add(card.oracle_id));
      // The printings of one card can straddle two pages.
      const last = this.managedResult.at(-1);
      if (last && last.oracle_id === cards[0]?.oracle_id) cards.shift();
    }
    const { resultFilter } = this;
    return resultFilter ? cards.filter((card) => resultFilter(card)) : cards;
  }

  private announce(page: SearchPage): void {
    this.controls.pageLoaded(page);
    this.pages.next(page);
  }

  private report(error: unknown): void {
    if (this.errors.observed) this.errors.next(error);
    else console.error('Pagination error:', error);
  }
}
