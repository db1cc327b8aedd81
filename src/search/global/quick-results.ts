import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  catchError,
  combineLatest,
  concat,
  debounceTime,
  map,
  type Observable,
  share,
  skipWhile,
  startWith,
  Subject,
  switchMap,
  withLatestFrom,
} from 'rxjs';
import {
  CardCacheQuery,
  CardSearchClient,
  CardsService,
  matchNames,
  type QuickSearchValue,
} from '#cards/core';
import { BinderQuickSearch } from '#collection/core';
import { DeckQuickSearch } from '#decks/core';
import { debounceSearchTerm, shareDistinct } from '#util';
import { type GlobalSearchResults, QUICK_SEARCH_LIMIT } from './global-search-state';
import { binderEntry, deckEntry } from './item-entries';
import { SearchState } from './search-state';

const SETTLE_MS = 25;
const SYNTAX_CHECK_MS = 200;
const STORE_MS = 500;

/** The quick search: card names in a worker that lives as long as the page, then decks and binders. */
@Injectable()
export class QuickResults {
  private readonly store = inject(SearchState).store;
  private readonly cards = inject(CardsService);
  private readonly database = inject(CardCacheQuery);
  private readonly parser = inject(CardSearchClient).getQueryParser();
  private readonly decks = inject(DeckQuickSearch);
  private readonly binders = inject(BinderQuickSearch);
  private readonly retries = new Subject<void>();

  /** The catalogue's names could not be loaded, so only the cards on the device are found. */
  readonly hasFailed = signal(false);

  private readonly term$ = this.store.query
    .select('filterTerm')
    .pipe(debounceSearchTerm(), shareDistinct());

  private readonly options$ = this.retries.pipe(
    startWith(null),
    switchMap(() => this.loadNames()),
    map((population) => ({ population, excerpt: false, sort: 'position' })),
  );

  private readonly live$ = concat(
    this.cards.getQuickSearchWorker(this.term$, this.options$).pipe(withLatestFrom(this.term$)),
    // The worker's stream ends only when it has failed.
    this.term$.pipe(map((term) => [[], term] as const)),
  ).pipe(
    // The last result of an earlier visit stays until something is typed.
    skipWhile(([, term]) => !term),
    switchMap(([hits, term]) => this.resultsFor(term, hits)),
    debounceTime(SETTLE_MS),
    share(),
  );

  private readonly live = toSignal(this.live$);
  private readonly stored = this.store.query.signal('lastResult');
  readonly current = computed(() => this.live() ?? this.stored());
  /** The line in place of the card rows while there are none. */
  readonly noCardsText = computed(() =>
    this.current().term ? 'No cards matched.' : 'Searching...',
  );

  /** The term uses the query language, which only the pages with search filters understand. */
  readonly isAdvanced = toSignal(
    this.term$.pipe(
      debounceTime(SYNTAX_CHECK_MS),
      map((term) => !this.parser.isDefaultNameSearch(this.parser.parseQuery(term))),
    ),
    { initialValue: false },
  );

  constructor() {
    this.live$
      .pipe(debounceTime(STORE_MS), takeUntilDestroyed())
      .subscribe((lastResult) => this.store.update({ lastResult }));
  }

  retry(): void {
    this.retries.next();
  }

  private loadNames(): Observable<QuickSearchValue[]> {
    this.hasFailed.set(false);
    return this.cards.quickSearchValues$.pipe(
      catchError(() => {
        this.hasFailed.set(true);
        return this.database.findNames().catch(() => []);
      }),
    );
  }

  private resultsFor(
    term: string,
    hits: readonly QuickSearchValue[],
  ): Observable<GlobalSearchResults> {
    const options = { cards: hits, limit: QUICK_SEARCH_LIMIT };
    const cards = matchNames(term, { population: hits.slice(0, QUICK_SEARCH_LIMIT) }).map(
      ({ id, oracle_id, name, matches: [match] }) => ({ id, oracle_id, name, match }),
    );
    return combineLatest([
      this.decks.getQuickSearchResults(term, options).pipe(startWith([])),
      this.binders.getQuickSearchResults(term, options),
    ]).pipe(
      map(([decks, binders]) => ({
        term,
        matchCount: hits.length,
        cards,
        decks: decks.map(({ deck, matches }) => deckEntry(deck, matches[0])),
        binders: binders.map(({ binder, matches }) => binderEntry(binder, matches[0])),
      })),
    );
  }
}
