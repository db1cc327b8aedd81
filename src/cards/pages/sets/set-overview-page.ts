/*
 * Loads all sets and the user's progress, and turns them into the rows of the overview. Sets
 * become items, which are searched, sorted and narrowed as soon as what the current view needs has
 * arrived; until then the former rows stay. Progress is used twice: a live value feeds the totals
 * and the "owned" display, while a single snapshot decides the order by percentage. Failed
 * requests are repeated on entering the page.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { swapVertical } from 'ionicons/icons';
import { filter, map, take } from 'rxjs';
import { MasterDetailComponent, NavHeaderComponent, NavHeaderIconComponent } from '#shell/frame';
import {
  DeckSummaryComponent,
  EndOfResultsComponent,
  SetActionsService,
  sortModeText,
} from '#cards/components';
import { CardsService } from '#cards/core';
import { OwnedCardsService } from '#collection/core';
import { CacheService } from '#core';
import {
  ChoiceComponent,
  DelayPipe,
  LoadingSpinnerComponent,
  NavFiltersComponent,
  ScopedTimer,
  SearchBarComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { CatalogueListPage } from './catalogue-list-page';
import { CatalogueMenuComponent } from './catalogue-menu-component';
import {
  displaySets,
  getSetTotals,
  listSets,
  type ProgressBySet,
  type SetOverviewItem,
  toSetItems,
} from './set-list';
import { DISPLAY_MODES, FILTER_MODES, SORT_BY_MODES } from './set-overview-state';
import { SetRowComponent } from './set-row-component';

/** Until the list has scrolled to its top. */
const RESET_DELAY_MS = 100;
const PROGRESS_CACHE = { key: 'collection_progress', ttl: 30 };

/** All sets in their families, with how much of each the user owns. */
@Component({
  selector: 'app-spoilers',
  imports: [
    AsyncPipe,
    CatalogueMenuComponent,
    ChoiceComponent,
    DeckSummaryComponent,
    DelayPipe,
    EndOfResultsComponent,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    NgTemplateOutlet,
    SearchBarComponent,
    SetRowComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './set-overview-page.html',
  styleUrl: './set-overview-page.css',
})
export class SetOverviewPage extends CatalogueListPage {
  private readonly catalogue = inject(CardsService);
  private readonly cache = inject(CacheService);
  protected readonly setActions = inject(SetActionsService);
  private readonly resetTimer = new ScopedTimer();

  protected readonly displayModes = DISPLAY_MODES;
  protected readonly filterModes = FILTER_MODES;
  protected readonly sortModes = SORT_BY_MODES;

  /** The progress by set, without the owned entries themselves, which are too many to cache. */
  private readonly progress$ = inject(OwnedCardsService).collected$.pipe(
    map((bySet) => Object.entries(bySet)),
    filter((entries) => entries.length > 0),
    map((entries): ProgressBySet =>
      Object.fromEntries(entries.map(([code, { count, percent }]) => [code, { count, percent }])),
    ),
  );

  private readonly sets = rxResource({ stream: () => this.catalogue.loadCardSets() });
  private readonly collected = rxResource({ stream: () => this.progress$ });
  /**
   * hasValue() is asked first because value() throws while a resource is in its error state.
   */
  protected readonly progress = computed(() =>
    this.collected.hasValue() ? this.collected.value() : undefined,
  );
  /**
   * Doesn't wait for the progress: until it arrives, the sets and cards are counted and the
   * collected figures are 0.
   */
  protected readonly totals = computed(() =>
    this.sets.hasValue() ? getSetTotals(this.sets.value(), this.progress()) : undefined,
  );

  private readonly items = computed(() =>
    this.sets.hasValue() ? toSetItems(this.sets.value()) : undefined,
  );
  private readonly view = computed(() => ({
    filterMode: this.settings.filterMode(),
    sortByMode: this.settings.sortByMode(),
    term: this.term(),
  }));

  /** The progress by which the list is ordered. It stands still, so that rows don't jump about. */
  private readonly ranking = rxResource({
    // Undefined params leave the resource idle, so nothing is loaded for other orders. As the view
    // is a new object after each change of term or filter, the ranking is asked for again then,
    // and the cache can answer.
    params: () => (this.view().sortByMode === '% collected' ? this.view() : undefined),
    stream: () => {
      const { key, ttl } = PROGRESS_CACHE;
      // The cache never lets go of its source, which would go on counting after the page is gone.
      return this.cache.loadFromDelayedObservable(key, this.progress$.pipe(take(1)), { ttl });
    },
  });

  /**
   * Undefined means that something is still awaited, whereas an empty array is a finished result.
   * The two must stay distinct, since the visible list keeps its former rows only for undefined.
   */
  private readonly listed = computed(() => {
    const items = this.items();
    const view = this.view();
    const displayMode = this.settings.displayMode();
    if (!items?.length) return items;
    const ranking = this.ranking.hasValue() ? this.ranking.value() : undefined;
    // Without a ranking every set would stand at 0 percent, and the rows would change places once
    // it came.
    if (view.sortByMode === '% collected' && !ranking) return undefined;
    // Without progress, no set would count as owned and the list would look empty.
    if (displayMode === 'owned' && !this.progress()) return undefined;
    const ordered = listSets(items, view, ranking);
    // The progress is read for "owned" alone. Reading it in other modes would make the list depend
    // on it and be built again with each change of the collection.
    return displaySets(ordered, displayMode, displayMode === 'owned' ? this.progress() : {});
  });

  /** A list stays while the next one waits for the progress. */
  protected readonly visible = linkedSignal<
    SetOverviewItem[] | undefined,
    SetOverviewItem[] | undefined
  >({ source: this.listed, computation: (list, previous) => list ?? previous?.value });

  /**
   * Has to stand below the three resources, as it takes their values when the field is
   * initialised.
   */
  private readonly requests = [this.sets, this.collected, this.ranking];
  /**
   * A failure counts only if it leaves no list. If the progress fails while all sets are shown by
   * date, the list stays and no failure is reported.
   */
  protected readonly hasFailed = computed(
    () => !this.listed() && this.requests.some((request) => request.status() === 'error'),
  );

  /**
   * Tracking by code lets rows be kept when the items are made anew.
   */
  protected readonly trackByCode = (_index: number, { code }: SetOverviewItem) => code;
  protected readonly sortText = sortModeText;

  constructor() {
    super();
    addIcons({ swapVertical });
  }

  /** Clears the search. Without `refocus` the card search filters are cleared too. */
  resetSearch(refocus: boolean): void {
    if (refocus) void this.searchbar()?.setFocus();
    this.scrollToTop();
    // The term and the display mode change only after the delay, so the list keeps its rows while
    // it scrolls.
    this.resetTimer.start(RESET_DELAY_MS, () => {
      void this.searchbar()?.clear();
      this.settings.update({ displayMode: 'all' });
      this.term.set('');
      if (!refocus) this.catalogue.resetSearchFilters();
    });
  }

  /**
   * Touches failed requests alone, so the call on each entry reloads nothing after a success.
   */
  retry(): void {
    for (const request of this.requests) if (request.status() === 'error') request.reload();
  }

  /**
   * A subset that heads other sets counts as a head here, not as a child.
   */
  protected isChild(set: SetOverviewItem): boolean {
    return !!set.parent_set_code && !set.parent;
  }

  /** Among digital sets alone, a digital subset has no main set above it. */
  protected isIndented(set: SetOverviewItem): boolean {
    return this.isChild(set) && !(set.digital_only && this.settings.filterMode() === 'digital');
  }
}
