/*
 * Builds a request from the deck and its filters, and keeps an answer to it while the
 * recommendations are on screen. Requests are throttled and compared, so only a real change
 * reaches the back end, and a newer one replaces the one under way. The answer is kept as it came.
 * Sorting happens afterwards in a computed signal, which lets sort mode and prices change without
 * asking again.
 */
import { computed, inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import {
  asyncScheduler,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
  throttleTime,
} from 'rxjs';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  getAllColorsProduced,
  getDefaultColorsProducedOpts,
  getSupportedFinish,
  PriceService,
  QueryParser,
  type SearchOptions,
  sortByMode,
} from '#cards/core';
import { DecksQuery, isConstructedDeck, type PopulatedDeck } from '#decks/core';
import { signalOf } from '#platform';
import { equal } from '#util';
import { getColorRestriction, getDefaultFilters } from './default-filters';

const THROTTLE_MS = 2000;
const LIMIT = 500;

export interface RecommendationRequest {
  oracleIds: string[];
  formats: string[];
  options: SearchOptions;
}

interface Answer {
  state: 'loading' | 'ready' | 'failed';
  cards: readonly Card[];
  total: number;
}

const LOADING: Answer = { state: 'loading', cards: [], total: 0 };

/** @param filters The user's, while they count. They take the place of the `preferred` options. */
export function recommendationRequest(
  deck: PopulatedDeck,
  filters: SearchOptions | null,
  preferred: SearchOptions,
): RecommendationRequest {
  // A filter on legalities by the user takes the place of the deck's format, which then goes
  // neither into the default filters nor into `formats`.
  const usesFormat = isConstructedDeck(deck) && !new QueryParser().hasFilter(filters, 'legalities');
  const format = usesFormat ? deck.format : undefined;
  const allowed = getColorRestriction(deck);
  const colors = allowed.length
    ? allowed
    : getAllColorsProduced(deck.main, getDefaultColorsProducedOpts(deck.main));
  // Ids are made unique and sorted, so more copies of a card or another order give an equal
  // request and no new call. In the options later spreads win: the user's filters override the
  // defaults, and limit, unique and select override both.
  return {
    oracleIds: [...new Set(deck.main.map(({ oracle_id }) => oracle_id))].sort(),
    formats: format ? [format] : [],
    options: {
      ...getDefaultFilters(filters ?? {}, { colors, format }),
      ...(filters ?? { games: 'paper', ...preferred }),
      limit: LIMIT,
      unique: true,
      select: CardPopulater.SELECTED_FIELDS,
    },
  };
}

export interface RecommendationInputs {
  /** Null while the recommendations are not on screen. */
  request: Signal<RecommendationRequest | null>;
  /** Sent along with a request, but no reason for a new one: the answer is sorted here. */
  sort: () => readonly string[];
  /**
   * Any emission asks again, but only after a failure. At other times it is ignored.
   */
  retries$: Observable<unknown>;
}

/** The cards that the back end recommends for a deck, in the order of the search's sort mode. */
export class DeckRecommendations {
  private readonly client = inject(CardSearchClient);
  private readonly sortMode = signalOf(inject(DecksQuery).selectSortByMode$);
  private readonly priceOf = toSignal(inject(PriceService).getPriceFn$);
  /**
   * Assigned at the end of the constructor. The signals below may refer to it earlier because they
   * read it only when they are first used.
   */
  private readonly answer: Signal<Answer>;

  readonly state = computed(() => this.answer().state);
  readonly total = computed(() => this.answer().total);
  /**
   * Sorts a copy, so the stored answer stays as it was received and can be sorted anew. Runs again
   * when the answer, the sort mode or the price function changes.
   */
  readonly cards = computed(() =>
    sortByMode(this.sortMode(), [...this.answer().cards], {
      prices: {
        getPriceFn: this.priceOf(),
        getVariationFn: (card) => getSupportedFinish(card, { finish: 'nonfoil' }),
      },
    }),
  );

  constructor({ request, sort, retries$ }: RecommendationInputs) {
    const request$ = toObservable(request);
    // Changes at 0, 500 and 1500 ms lead to calls at 0 and at 2000 ms, the second with the latest
    // request. The comparison comes after the throttle, so a change undone in the meantime costs
    // nothing. LOADING is emitted on subscription only, hence a later request leaves the old cards
    // up until its answer is in.
    const answers$ = request$.pipe(
      filter(Boolean),
      throttleTime(THROTTLE_MS, asyncScheduler, { leading: true, trailing: true }),
      distinctUntilChanged<RecommendationRequest>(equal),
      switchMap((one) => this.ask(one, sort())),
      startWith(LOADING),
    );
    // A retry subscribes to `answers$` afresh. That forgets the last request, which the comparison
    // would otherwise hold back as unchanged, and goes through LOADING again.
    const withRetries$ = retries$.pipe(
      filter(() => this.state() === 'failed'),
      startWith(null),
      switchMap(() => answers$),
    );
    // Reduced to shown or not shown, so that a changed request doesn't restart the inner stream
    // and bypass its throttle. Hiding cancels what is under way and drops the answer, and showing
    // again asks anew.
    this.answer = toSignal(
      request$.pipe(
        map(Boolean),
        distinctUntilChanged(),
        switchMap((isShown) => (isShown ? withRetries$ : of(LOADING))),
      ),
      { initialValue: LOADING },
    );
  }

  /**
   * The client reports a failure as a flag in its answer, which becomes a state here. Missing
   * cards or totals become an empty list and 0.
   */
  private ask({ oracleIds, formats, options }: RecommendationRequest, sort: readonly string[]) {
    return this.client.getRecommendedCards(oracleIds, formats, 1, { ...options, sort }).pipe(
      map(({ docs, totalDocs, failed }): Answer => ({
        state: failed ? 'failed' : 'ready',
        cards: docs ?? [],
        total: totalDocs ?? 0,
      })),
    );
  }
}
