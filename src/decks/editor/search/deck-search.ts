/*
 * Decides what a search on a deck page asks for and turns the answers into cards and rows. The
 * term and filters of the base class flow, together with the collection scope and the open deck,
 * into signals. visibleList chooses between the deck, the catalogue results and the
 * recommendations, and the catalogue and recommendation requests are null while their list is off
 * screen. Answers come back through foundCards, which rows joins with the entries of the zone on
 * screen. The constructor resets the search when the deck changes and keeps the page's
 * registrations alive while the page is current.
 */
import { computed, inject, type Signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  combineLatest,
  debounceTime,
  filter,
  map,
  Observable,
  of,
  skip,
  startWith,
  switchMap,
} from 'rxjs';
import {
  type CardSearch,
  PagedSearch,
  SearchField,
  type SearchFieldOptions,
} from '#cards/components';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  CardsQuery,
  CardsService,
  getSortConfiguration,
  PriceService,
  type SearchOptions,
} from '#cards/core';
import {
  CollectionSearch,
  type CollectionSearchSettings,
  type HolderFilters,
} from '#collection/components';
import { PreferencesService } from '#core';
import { DecksService, zoneOf } from '#decks/core';
import { type BackButtonEvent, BackButtonService } from '#navigation';
import { signalOf } from '#platform';
import { equal } from '#util';
import { DeckView } from '../page/deck-view';
import { OpenDeck } from '../page/open-deck';
import { ALL_MATCH, DeckFilter, type DeckMatches } from './deck-filter';
import { DeckRecommendations, recommendationRequest } from './deck-recommendations';
import { getColorRestriction, getDefaultFilters } from './default-filters';
import { ResultRows } from './result-rows';

const PAGE_SIZE = 100;
/**
 * Term, filters, colours and sort order may change in quick succession; the catalogue search waits
 * until they have been still for this long.
 */
const SETTLING_MS = 50;

/**
 * The search field of a deck page. It filters a locked deck, and searches the catalogue while the
 * deck is edited. Make it in the page's injection context.
 */
export class DeckSearch extends SearchField {
  private readonly client = inject(CardSearchClient);
  private readonly decks = inject(DecksService);
  private readonly open = inject(OpenDeck);
  private readonly view = inject(DeckView);
  private readonly deckFilter = new DeckFilter();

  readonly collectionSettings: CollectionSearchSettings = {
    mode$: this.decks.query.selectCollectionSearchMode$,
    place$: this.decks.query.selectCollectionSearchInMode$,
    setMode: this.decks.updateCollectionSearchMode,
    setPlace: this.decks.updateCollectionSearchInMode,
  };
  /**
   * Field initialisers run from top to bottom, so the settings and the open deck must be declared
   * above this line.
   */
  private readonly collection = new CollectionSearch(this.collectionSettings, this.open.isCurrent$);
  /**
   * Undefined until the first scope arrives, which is why readers use "?." or return early. A
   * change of the shown deck switches to a new scope, since the holders to look at depend on the
   * deck's id.
   */
  private readonly scope = toSignal(
    this.open.shownId$.pipe(
      switchMap((id) => this.collection.scope$(this.filtersEnabled$, holdersBeside(id))),
    ),
  );
  private readonly filters = computed(() => this.scope()?.filters ?? {}, { equal });
  private readonly preferred = toSignal(
    inject(PreferencesService)
      .getPreferences()
      .pipe(map((all) => this.client.parsePreferences(all))),
    { initialValue: {}, equal },
  );
  /**
   * Stays an empty list until both the sort mode and the price function have arrived.
   */
  private readonly sort = toSignal(
    combineLatest([
      this.decks.query.selectSortByMode$,
      inject(PriceService).getPriceSortPropertiesFn$,
    ]).pipe(
      map(([mode, getPriceSortPropertiesFn]) =>
        getSortConfiguration(mode, { prices: { getPriceSortPropertiesFn } }),
      ),
    ),
    { initialValue: [], equal },
  );

  /** Which of the three lists is on screen. */
  readonly visibleList = computed(() => {
    // Comes before the editing check, so a term typed over the recommendations narrows them and
    // doesn't start a catalogue search, even while the deck is edited.
    if (this.view.zone() === 'maybe' && this.view.ideasSegment() === 'recommended') return 'recs';
    return this.view.editing() && this.isSearching() ? 'search' : 'deck';
  });
  /** Whether the results are limited by the user's collection. */
  readonly isMine = computed(() => !!this.scope()?.collection && this.filtersEnabled());
  /**
   * Recommendations stand for a card in all its printings, whatever the filters say.
   */
  readonly unique = computed(() => this.visibleList() === 'recs' || !!this.filters().unique);

  private readonly query = computed(
    () => this.client.parseQuery(this.term(), this.filtersActive() ? this.filters() : {}),
    { equal },
  );
  /** Whether the search is one for a name alone, which a locked deck answers without a request. */
  readonly searchDefault = computed(() => this.deckFilter.isNameSearch(this.query()));
  /**
   * Null makes match() let everything through, so a deck that is being edited is not narrowed by
   * the term.
   */
  private readonly deckQuery = computed(() =>
    this.isSearching() && !this.view.editing() ? this.query() : null,
  );
  /** What the search lets through of a locked deck. */
  readonly matches = this.match(
    this.deckQuery,
    computed(() => Object.values(this.view.population() ?? {})),
  );

  private readonly commanders = computed(() => this.view.populatedDeck()?.command);
  /** The commanders' colours, to which the catalogue search keeps. */
  readonly colors = computed(
    () => {
      // These two reads only register dependencies: a change of the command list or the format
      // works the colours out again. The deck itself is read untracked, so its other changes don't
      // do so by themselves.
      this.commanders();
      this.view.format();
      return getColorRestriction(untracked(this.view.populatedDeck));
    },
    { equal },
  );
  private readonly catalogueSearch = computed(() => this.toCatalogueSearch(), { equal });
  readonly results = new PagedSearch(
    toObservable(this.catalogueSearch).pipe(debounceTime(SETTLING_MS)),
    this.retries$,
  );
  private readonly resultCards = signalOf(this.results.cards$);

  readonly recommendations = new DeckRecommendations({
    request: computed(() => this.toRecommendationRequest(), { equal }),
    sort: this.sort,
    retries$: this.retries$,
  });

  /** What a typed term lets through of the recommendations. */
  private readonly recommendationMatches = this.match(
    computed(
      () =>
        this.visibleList() === 'recs' && this.term()
          ? this.client.parseQuery(this.term(), {})
          : null,
      { equal },
    ),
    this.recommendations.cards,
  );
  /**
   * The state is that of the recommendations until they are ready, and that of the term's match
   * afterwards. With 40 cards loaded out of 200, a term that lets 3 through gives a total of 3,
   * and no term gives 200.
   */
  readonly recommended = computed(() => {
    const [cards, { state, oracleIds }] = [
      this.recommendations.cards(),
      this.recommendationMatches(),
    ];
    const shown = oracleIds ? cards.filter((card) => oracleIds.has(card.oracle_id)) : cards;
    const isReady = this.recommendations.state() === 'ready';
    return {
      cards: shown,
      state: isReady ? state : this.recommendations.state(),
      total: oracleIds ? shown.length : this.recommendations.total(),
    };
  });

  /** The results or the recommendations, whichever are on screen. */
  readonly foundCards = computed(() => {
    const list = this.visibleList();
    if (list === 'deck') return [];
    return list === 'recs' ? this.recommended().cards : this.resultCards();
  });
  /** A new query starts with no cards, and so with new rows. */
  private readonly hasFoundCards = computed(() => this.foundCards().length > 0);
  /**
   * Depends only on whether there are cards, not on which. When 100 results grow to 200, the same
   * ResultRows and its refIds stay in use.
   */
  private readonly rowMaker = computed(() => (this.hasFoundCards() ? new ResultRows() : null));
  readonly rows = computed(
    () =>
      this.rowMaker()?.join(this.foundCards(), zoneOf(this.view.deck(), this.view.zone()), {
        unique: this.unique(),
        records: this.view.population(),
      }) ?? [],
  );

  constructor(page: SearchFieldOptions['page']) {
    super({ page, emptyTermDisablesFilters: true, keepsFiltersOnReset: true });
    const route = inject(ActivatedRoute);
    // The first id belongs to the deck that the page opened with, so only later changes reset the
    // search. A "q" in the address keeps the term then.
    this.open.deckId$.pipe(skip(1), takeUntilDestroyed()).subscribe(() => {
      if (!route.snapshot.queryParamMap.get('q')) this.clear();
      this.view.ideasSegment.set('mine');
    });
    // registrations$() calls inject(), so it has to be called here, within the injection context.
    this.open.whileCurrent(this.registrations$()).pipe(takeUntilDestroyed()).subscribe();
  }

  /** The first "back" ends a search, and the second leaves the page. */
  handleBackClicked(event: BackButtonEvent): boolean {
    // Text in the bar counts even when isSearching() is false. Returning false leaves the event
    // uncancelled.
    if (!this.isSearching() && !this.searchbar()?.hasValue()) return false;
    event.detail.cancel();
    this.clear();
    return true;
  }

  override resetSearch(focus: boolean): void {
    this.clear();
    if (focus) this.focusSearch();
  }

  focusSearch(): void {
    void this.searchbar()?.setFocus();
  }

  /** Gives the focus back to the field, if a tap on a button has just taken it. */
  restoreFocus(): void {
    void this.searchbar()?.restoreFocus();
  }

  /**
   * A newer query, card list or retry drops the run in progress. A null query gives ALL_MATCH
   * without asking the deck filter.
   */
  private match(
    query: Signal<SearchOptions | null>,
    cards: Signal<readonly Card[]>,
  ): Signal<DeckMatches> {
    // A retry reruns this match only if it has failed itself. combineLatest needs a first value
    // from each source, hence the null. The filter names matches before its declaration, which
    // works as long as no retry arrives during the toSignal call.
    const retries$ = this.retries$.pipe(
      filter((): boolean => matches().state === 'failed'),
      startWith(null),
    );
    const matches: Signal<DeckMatches> = toSignal(
      combineLatest([toObservable(query), toObservable(cards), retries$]).pipe(
        switchMap(([query, cards]) =>
          query ? this.deckFilter.matches$(query, cards) : of(ALL_MATCH),
        ),
      ),
      { initialValue: ALL_MATCH },
    );
    return matches;
  }

  private clear(): void {
    void this.searchbar()?.clear();
    this.updateFilterTerm('');
    this.enableFilters(false);
  }

  private toCatalogueSearch(): CardSearch | null {
    const scope = this.scope();
    if (!scope || this.visibleList() !== 'search') return null;
    const { filters, owned } = scope;
    // Later spreads win: the deck's defaults give way to preferences, those to the user's filters,
    // and those to the limits of the collection. Page size, fields and sort come last, so no
    // filter can replace them. Preferences join in only for a unique search outside the user's
    // collection.
    const options = {
      queryParserOpts: { defaultGames: true },
      ...getDefaultFilters(filters, { colors: this.colors() }),
      ...(filters.unique && !this.isMine() ? this.preferred() : {}),
      ...filters,
      ...owned,
      limit: PAGE_SIZE,
      select: CardPopulater.SELECTED_FIELDS,
      sort: this.sort(),
    };
    return { term: this.term(), options };
  }

  private toRecommendationRequest() {
    if (this.visibleList() !== 'recs') return null;
    const [deck, scope] = [this.view.populatedDeck(), this.scope()];
    if (!deck || !scope) return null;
    // The limit to owned cards applies only while editing; "false" or undefined spreads to
    // nothing.
    const filters = { ...scope.filters, ...(this.view.editing() && scope.owned) };
    const counts = this.filtersEnabled() && this.filtersActive();
    return recommendationRequest(deck, counts ? filters : null, this.preferred());
  }

  /** What the page registers elsewhere, for as long as the stream is subscribed. */
  private registrations$(): Observable<never> {
    // Injected up front, because the callbacks below run later, outside the injection context.
    const [back, catalogue, cards] = [
      inject(BackButtonService),
      inject(CardsService),
      inject(CardsQuery),
    ];
    const { decks } = this;
    // Another deck id unsubscribes the inner stream, which undoes the registrations of the former
    // deck before those of the new one are made.
    return this.open.shownId$.pipe(
      switchMap(
        (id) =>
          new Observable<never>((subscriber) => {
            subscriber.add(
              back.registerBackHandler({ handle: (event) => this.handleBackClicked(event) }),
            );
            subscriber.add(catalogue.registerFilterVisibility('sort', false));
            // The returned function becomes the teardown, beside the two added above. The
            // callbacks hold on to this id, so filters are stored with the deck they were
            // registered for.
            return cards.registerFilterStorageProvider({
              label: 'This Deck',
              get: () => decks.query.getSearchFilters(id),
              select: () => decks.query.selectSearchFilters$(id),
              set: (filters) => decks.updateSearchFilters(id, filters),
            });
          }),
      ),
    );
  }
}

/** "current" looks at this deck alone, and every other place at everything but this deck. */
function holdersBeside(deckId: string): HolderFilters {
  // For "current", only this deck gives true === true. For another place, this deck gives true ===
  // false and drops out, while other decks give false === false and stay.
  return (place) => ({
    filterDecks: ({ id }) => (id === deckId) === (place === 'current'),
    filterBinders: () => place !== 'current',
  });
}
