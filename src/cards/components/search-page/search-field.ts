import { computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  distinctUntilChanged,
  EMPTY,
  map,
  merge,
  type Observable,
  skip,
  Subject,
  switchMap,
} from 'rxjs';
import type { MasterDetailPage } from '#shell/frame';
import { NamedOutletService } from '#navigation';
import { CardsService } from '#cards/core';
import { signalOf } from '#platform';
import { ignoreCancel, PromptsService, ScopedTimer, type SearchBarComponent } from '#ui';
import { DomEvents, equal, type Nil } from '#util';
import { oncePerPress } from '../shared';
import { LinkTerm } from './link-term';

export const SEARCH_OPTIONS_ROUTE = ['cards', 'search-options'];

const SCROLL_TO_TOP_MS = 100;

export interface SearchFieldOptions {
  page: Pick<MasterDetailPage, 'masterDetail' | 'ready$'>;
  /** The storage of the search term, if it is to outlive the page. */
  term?: { value$: Observable<string>; set(term: string): void };
  /** Emptying the term switches the filters off, as typing one switches them on. */
  emptyTermDisablesFilters?: boolean;
  /** The page's own filters. Once the user changes any filter, the toggle follows whether one is set. */
  customFilters?: readonly Observable<unknown>[];
  /** "Clear search" empties the term and leaves the filters as they are. */
  keepsFiltersOnReset?: boolean;
}

/**
 * What all pages that search cards share: the term and its query parameter, the toggle of the
 * filters, and the resets. Make it in a page's injection context; it ends with that page.
 */
export class SearchField {
  private readonly catalogue = inject(CardsService);
  protected readonly outlets = inject(NamedOutletService);
  private readonly link = new LinkTerm();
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

  private readonly flipFilters = oncePerPress(() =>
    this.enabled.next(!this.enabled.value && this.filtersActive()),
  );

  constructor(protected readonly options: SearchFieldOptions) {
    const { value$, set } = options.term ?? pageLocalTerm();
    this.storeTerm = set;
    this.text = signalOf(value$);
    this.term$ = value$.pipe(map(normalize), distinctUntilChanged());

    this.followUrl();
    this.followFilters();
  }

  updateFilterTerm(text: string): void {
    this.scrollToTop();
    if (this.applyTerm(text)) this.link.replace();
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

  /** Returns whether the term has changed. */
  private applyTerm(text: string): boolean {
    const term = normalize(text);
    if (term === this.term()) return false;
    if (term || this.options.emptyTermDisablesFilters) this.enabled.next(!!term);
    this.storeTerm(text);
    return true;
  }

  /** A link's term is searched as it stands, without the filters of whoever follows the link. */
  private followUrl(): void {
    this.link.followed$.subscribe((text) => {
      // Back from a card's details brings the term again, and finds the list as it was left.
      if (!this.applyTerm(text) && this.link.isBack()) return;
      this.scrollToTop();
      this.enabled.next(false);
    });
  }

  /**
   * Filters that were stored earlier, or set on another page, wait to be switched on; one that is
   * set while this page is on screen applies at once.
   */
  private followFilters(): void {
    const filters = [
      this.catalogue.getParsedSearchFilters$(),
      ...(this.options.customFilters ?? []),
    ];
    const edited$ = merge(
      ...filters.map((value$) => value$.pipe(distinctUntilChanged(equal), skip(1))),
    ).pipe(switchMap(() => this.filtersActive$));
    this.options.page.ready$
      .pipe(
        switchMap((frame) => frame.isEnabled$),
        switchMap((isOnScreen) => (isOnScreen ? edited$ : EMPTY)),
        takeUntilDestroyed(),
      )
      .subscribe((active) => this.enabled.next(active));
  }

  protected content() {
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
