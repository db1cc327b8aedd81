/*
 * Keeps the rows of a card picker in step with the term, the sort mode and the preferences. An
 * effect watches these and starts a search, which either shows a local list at once or asks the
 * paginator for a first page. Pages come back through the paginator's events, and both ways end in
 * `show`, which sets the rows and the status together. An instance belongs to one picker and
 * destroys its paginator along with its injector.
 */
import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import {
  type Card,
  CardSearchClient,
  type CardSortMode,
  getSortConfiguration,
  getSupportedFinish,
  PriceContext,
  type SearchOptions,
  sortByMode,
} from '#cards/core';
import { DynamicStore, PreferencesService } from '#core';
import { equal } from '#util';
import { CARD_PICKER_PROPS } from './card-picker-props';
import { cardSource, isVersionSelect, offeredSortModes, sortModeInEffect } from './picker-rules';

const PAGE_SIZE = 100;

export interface ShownCards {
  cards: readonly Card[];
  /** As it was when the list arrived, so that old rows keep their look while new ones load. */
  versionSelectActive: boolean;
}

/** "more" means that a further page can be asked for; "local" that no request was needed. */
type Status = 'loading' | 'more' | 'ended' | 'failed' | 'local';

/** The list of one card picker: it follows the term, the sort mode and the user's preferences. */
@Injectable()
export class CardPickerSearch {
  private readonly props = inject(CARD_PICKER_PROPS);
  private readonly client = inject(CardSearchClient);
  private readonly prices = inject(PriceContext);
  private readonly paginator = this.client.getPaginator();
  /**
   * Persistent, so the chosen mode carries over to pickers opened later.
   */
  private readonly store = DynamicStore.createStore<{ sortByMode: CardSortMode }>({
    name: 'card-picker-modal',
    persistent: true,
    initialState: { sortByMode: 'name' },
  });
  private readonly storedSortMode = this.store.query.signal('sortByMode');
  /**
   * Undefined until the preferences first arrive. Preferences that parse to equal options don't
   * count as a change, so they start no new search.
   */
  private readonly defaultOpts = toSignal(
    inject(PreferencesService)
      .getPreferences()
      .pipe(map((preferences) => this.client.parsePreferences(preferences))),
    { equal },
  );

  readonly term = signal('');
  readonly status = signal<Status>('loading');
  /**
   * Null until the first list arrives. A failed page leaves it alone, so the rows already loaded
   * stay on screen.
   */
  readonly searchState = signal<ShownCards | null>(null);
  /** Counts the searches, so that the list can go back to its top for each. */
  readonly searches = signal(0);

  readonly isVersionSelectActive = computed(() => isVersionSelect(this.props, this.term()));
  readonly sortByModes = computed(() => offeredSortModes(this.props, this.isVersionSelectActive()));
  /**
   * The stored mode may not suit the present list, so the rules have the last word on the mode
   * that applies.
   */
  readonly sortByMode = computed(() =>
    sortModeInEffect(this.props, this.isVersionSelectActive(), this.storedSortMode()),
  );
  /**
   * Compared by content, since `sortKeys` may build a new array with the same keys, which must not
   * restart the search.
   */
  private readonly sort = computed(() => this.sortKeys(), { equal });

  constructor() {
    const { events } = this.paginator.setResultFilter(this.props.filterResults);
    events
      .onPageLoaded()
      .pipe(takeUntilDestroyed())
      .subscribe(({ hasNextPage }) => {
        // The paginator's loaded results replace the shown list rather than being appended to it.
        // The copy keeps the shown array apart from the paginator's own.
        this.show([...this.paginator.getLoadedResults()], hasNextPage ? 'more' : 'ended');
      });
    events
      .onError()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.status.set('failed'));
    inject(DestroyRef).onDestroy(() => this.paginator.destroy());

    effect(() => {
      // These reads, with `sort` below, are what the effect depends on. They stand outside
      // `untracked`, as signals read during the search itself must not start another one.
      const [defaults, term, mode] = [this.defaultOpts(), this.term(), this.sortByMode()];
      const sort = this.sort();
      // The caller's `opts` stand in for the preferences as a whole, yet the search still waits
      // for the preferences. `sort` comes first in the spread, so options that bring their own
      // `sort` win.
      if (defaults)
        untracked(() => this.execSearch(term, mode, { sort, ...(this.props.opts ?? defaults) }));
    });
  }

  /**
   * Needs no search call: the store feeds `sortByMode`, and the effect runs again if the mode in
   * effect changes.
   */
  sortModeChanged(sortByMode: CardSortMode): void {
    this.store.update({ sortByMode });
  }

  /** After a failure, this asks for the same page again. */
  async loadNextPage(): Promise<void> {
    // Since the status turns to `loading` before the wait, a second call in the meantime returns
    // here and no page is asked for twice.
    if (this.status() !== 'more' && this.status() !== 'failed') return;
    this.status.set('loading');
    await this.paginator.loadNextPage();
  }

  private execSearch(term: string, mode: CardSortMode, given: SearchOptions): void {
    this.searches.update((count) => count + 1);
    const source = cardSource(this.props, term);
    if ('local' in source) {
      // A page that is still on its way must not replace this list.
      this.paginator.reset({ search: false, quiet: true });
      return this.show(this.sortLocally(mode, source.local), 'local');
    }
    // The order sets the precedence: `given` may override `unique`, as the version picker does
    // with false, but not the page size or the selected fields. An `id` is added just for a search
    // within the population.
    const options: SearchOptions = {
      unique: true,
      ...given,
      limit: PAGE_SIZE,
      select: ['prices'],
      ...(source.ids && { id: source.ids }),
    };
    const bareTermsProperty = this.props.searchProperty ?? 'name';
    const query = this.client.parseQuery(term, options, { bareTermsProperty });
    this.paginator.find(query, { search: false, quiet: true });
    // Set before the page is requested, so that it can't overwrite the status of a page that
    // arrives at once.
    this.status.set('loading');
    void this.paginator.loadNextPage();
  }

  /**
   * Takes the version look at the moment the list arrives, not when its search began.
   */
  private show(cards: Card[], status: Status): void {
    this.searchState.set({ cards, versionSelectActive: this.isVersionSelectActive() });
    this.status.set(status);
  }

  private sortKeys(): string[] {
    const getPriceSortPropertiesFn = () =>
      this.prices.provider().getSortProperties({ point: this.prices.point() });
    return getSortConfiguration(this.sortByMode(), { prices: { getPriceSortPropertiesFn } });
  }

  private sortLocally(mode: CardSortMode, cards: Card[]): Card[] {
    return sortByMode(mode, cards, {
      prices: {
        getPriceFn: (card, options) => this.prices.priceOf(card, options),
        // A card is priced in a finish that it supports, with nonfoil as the default.
        getVariationFn: (card) => getSupportedFinish(card, { default: 'nonfoil' }),
      },
    });
  }
}
