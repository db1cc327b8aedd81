import { computed, DestroyRef, inject, signal } from '@angular/core';
import { outputToObservable, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  BehaviorSubject,
  distinctUntilChanged,
  filter,
  map,
  merge,
  type Observable,
  skip,
  Subject,
  switchMap,
} from 'rxjs';
import type { MasterDetailPage } from '#shell/frame';
import { NamedOutletService } from '#navigation';
import { type CardLike, CardsService } from '#cards/core';
import { type Shortcut, signalOf } from '#platform';
import {
  FocusHelper,
  ignoreCancel,
  PromptsService,
  ScopedTimer,
  type SearchBarComponent,
} from '#ui';
import { DomEvents, equal, type Nil } from '#util';
import { CardListCursorService } from '../cursor';
import { oncePerPress } from '../shared';
import { detailsRoute } from '../viewer/viewed-card';

export const SEARCH_OPTIONS_ROUTE = ['cards', 'search-options'];

const SCROLL_TO_TOP_MS = 100;
const SCROLL_TO_CARD_MS = 500;
/** Keeps the selected card clear of the search bar. */
const ROOM_ABOVE_CARD = 100;

export interface SearchPageOptions {
  page: Pick<MasterDetailPage, 'masterDetail' | 'ready$'>;
  /** Names the page's list to the card detail page, in the query parameter `s`. */
  listId: string;
  /** The storage of the search term, if it is to outlive the page. */
  term?: { value$: Observable<string>; set(term: string): void };
  /** Emptying the term switches the filters off, as typing one switches them on. */
  emptyTermDisablesFilters?: boolean;
  /** The page's own filters. Once the user changes any filter, the toggle follows whether one is set. */
  customFilters?: readonly Observable<unknown>[];
  /** "Clear search" empties the term and leaves the filters as they are. */
  keepsFiltersOnReset?: boolean;
  /** For a list of entries, told apart by `refId`: the heading of its keys, and how one opens. */
  entries?: { label: string; open(entry: CardLike): void };
  /** The scroll offset of the card at this index of the list. */
  offsetOf(index: number): number | undefined;
}

/**
 * What all pages that search a list of cards share: the term and its query parameter, the toggle
 * of the filters, the resets, and the selected card with its keys. Make it in a page's injection
 * context; it ends with that page.
 */
export class SearchPageController {
  private readonly catalogue = inject(CardsService);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);

  private readonly resetTimer = new ScopedTimer();
  private readonly enabled = new BehaviorSubject(false);
  private readonly retries = new Subject<void>();
  private readonly storeTerm: (term: string) => void;

  /** The text as it was typed, which the search bar shows. */
  readonly text;
  /** The text without surplus white space. */
  readonly term$;
  readonly term = computed((): string => normalize(this.text()));

  readonly filtersEnabled$ = this.enabled.pipe(distinctUntilChanged());
  readonly filtersEnabled = signalOf(this.filtersEnabled$);
  readonly filtersActive$ = this.catalogue.areFiltersActive$();
  readonly filtersActive = toSignal(this.filtersActive$, { initialValue: false });
  readonly isSearching = computed(
    () => !!this.term() || (this.filtersActive() && this.filtersEnabled()),
  );

  /** The user has asked for the same search again, which matters if it failed. */
  readonly retries$ = this.retries.asObservable();
  readonly searchbar = signal<SearchBarComponent | undefined>(undefined);

  readonly list;
  readonly selected;
  readonly detailQuery;
  /** The card that was selected last, also after its details have been closed. */
  readonly lastSelected;
  readonly shortcuts: readonly Shortcut[];

  private readonly flipFilters = oncePerPress(() =>
    this.enabled.next(!this.enabled.value && this.filtersActive()),
  );

  constructor(private readonly options: SearchPageOptions) {
    const { value$, set } = options.term ?? pageLocalTerm();
    this.storeTerm = set;
    this.text = signalOf(value$);
    this.term$ = value$.pipe(map(normalize), distinctUntilChanged());

    this.detailQuery = { s: options.listId };
    this.list = inject(CardListCursorService)
      .createListManager(options.listId, { scrollOnIndexChanged: false })
      .subscribe();
    this.selected = toSignal(this.list.list$.pipe(map((list) => list?.cursor.item?.id)));
    this.lastSelected = toSignal(this.list.latest$.pipe(map(({ item }) => item)));
    inject(DestroyRef).onDestroy(() => this.list.unsubscribe());
    this.shortcuts = [
      this.shortcut('enter', 'View selected card details', () => this.openSelected()),
      this.shortcut('up', 'Select previous card', () => this.step(-1)),
      this.shortcut('down', 'Select next card', () => this.step(1)),
    ];

    this.followUrl();
    this.clearSelectionOnClose();
    this.followFilters();
  }

  updateFilterTerm(text: string): void {
    this.scrollToTop();
    const term = normalize(text);
    if (term === this.term()) return;
    if (term || this.options.emptyTermDisablesFilters) this.enabled.next(!!term);
    this.storeTerm(text);
  }

  /** Call it whenever the page is entered: another page may have taken the keys and the cursor. */
  enter(): void {
    this.list.activate(true);
    this.retry();
  }

  retry(): void {
    this.retries.next();
  }

  enableFilters(enabled: boolean): void {
    this.enabled.next(enabled);
  }

  filtersTapped(event: Event): void {
    DomEvents.stopPropagation(event);
    const isOpen = this.outlets.isRouteActive(SEARCH_OPTIONS_ROUTE);
    this.enabled.next(!isOpen || !this.enabled.value);
    void this.outlets.navigate(SEARCH_OPTIONS_ROUTE);
  }

  filtersPressed(event: Event): void {
    DomEvents.stopPropagation(event);
    this.flipFilters();
  }

  resetSearchFilters(): Promise<void> {
    return this.prompts
      .verifyProceed({ message: 'Your search filters will be reset.' })
      .then(() => this.catalogue.resetSearchFilters(), ignoreCancel);
  }

  /** Clears the search. With `focus` the filters stay; without it they are cleared too. */
  resetSearch(focus: boolean): void {
    if (focus) void this.searchbar()?.setFocus();
    this.scrollToTop();
    this.resetTimer.start(SCROLL_TO_TOP_MS, () => {
      void this.searchbar()?.clear();
      this.updateFilterTerm('');
      if (!focus && !this.options.keepsFiltersOnReset) this.catalogue.resetSearchFilters();
    });
  }

  scrollToTop(): void {
    void this.content()?.scrollToTop(SCROLL_TO_TOP_MS);
  }

  /** Makes these the cards that the keys and the card detail page step through. */
  showCards(cards: readonly CardLike[]): void {
    // Not activated here: a page that was left still follows the order and the filters.
    const full = this.options.entries && true;
    this.list.update({ prop: full ? 'refId' : 'id', cards }, { full });
  }

  /** A link's term is searched as it stands, without the filters of whoever follows the link. */
  private followUrl(): void {
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map((query) => query.get('q') ?? ''),
        filter((text) => !!text.trim()),
        takeUntilDestroyed(),
      )
      .subscribe((text) => {
        this.updateFilterTerm(text);
        this.enabled.next(false);
      });
  }

  /** Filters that were stored earlier wait to be switched on; one that is set now applies at once. */
  private followFilters(): void {
    const filters = [
      this.catalogue.getParsedSearchFilters$(),
      ...(this.options.customFilters ?? []),
    ];
    merge(...filters.map((value$) => value$.pipe(distinctUntilChanged(equal), skip(1))))
      .pipe(
        switchMap(() => this.filtersActive$),
        takeUntilDestroyed(),
      )
      .subscribe((active) => this.enabled.next(active));
  }

  private clearSelectionOnClose(): void {
    this.options.page.ready$
      .pipe(
        switchMap((frame) =>
          merge(outputToObservable(frame.detailClosed), outputToObservable(frame.modalClosed)),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        // Clearing activates the list, which a page that was left must not do.
        if (this.list.isActive()) void this.list.clearSelected();
      });
  }

  private shortcut(key: string, description: string, command: () => void): Shortcut {
    const label = this.options.entries?.label ?? 'Cards & Prices';
    return { key, label, description, preventDefault: true, command };
  }

  private openSelected(): void {
    const card = this.list.getSelected();
    if (!card) return;
    if (this.options.entries) this.options.entries.open(card);
    else void this.outlets.navigate(detailsRoute(card), { queryParams: this.detailQuery });
  }

  private step(delta: number): void {
    if (!this.list.isActive() || !this.list.canShiftIndex(delta)) return;
    // Enter is to open the selected card, not to press what was clicked last.
    FocusHelper.getFocusedElement()?.blur();
    this.list.shiftIndex(delta, { scroll: false });
    const offset = this.options.offsetOf(this.list.getSelectedIndex());
    if (offset === undefined) return;
    void this.content()?.scrollToPoint(0, Math.max(offset - ROOM_ABOVE_CARD, 0), SCROLL_TO_CARD_MS);
  }

  private content() {
    return this.options.page.masterDetail()?.content();
  }
}

function pageLocalTerm() {
  const value$ = new BehaviorSubject('');
  return { value$, set: (term: string) => value$.next(term) };
}

function normalize(text: string | Nil): string {
  return (text ?? '').replace(/\s+/g, ' ').trim();
}
