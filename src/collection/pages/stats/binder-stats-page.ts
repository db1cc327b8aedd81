/*
 * Computes the statistics of the binder that the route names. Its cards and the price point feed
 * one resource, which first counts by set and then totals the whole binder from that count. The
 * result passes through `figures`, from which the list of set codes is derived. Type counts come
 * straight from the cards and the price chart from a request of its own, so neither waits for the
 * resource. The chosen segment and set order live in a persistent store, while the filter text is
 * lost when the segment changes.
 */
import { Component, computed, inject, linkedSignal, resource } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { addIcons } from 'ionicons';
import { swapVertical } from 'ionicons/icons';
import { delay, filter, map, of, switchMap } from 'rxjs';
import {
  CurrencyButtonComponent,
  DistributionListComponent,
  EndOfFilterComponent,
  ListSummaryComponent,
  type ListTotals,
  MIN_TREND_DAYS,
  PriceTrendChart,
  searchTermOf,
} from '#cards/components';
import {
  CardValuationService,
  CurrencyService,
  getTypeDistribution,
  PriceContext,
  type SetStats,
} from '#cards/core';
import { ActiveBinderService, CollectionService, getBinderName } from '#collection/core';
import { DynamicStore } from '#core';
import { UnloadedCardsComponent } from '#decks/components';
import { NamedOutletService } from '#navigation';
import { TemplateDetailComponent } from '#shell/frame';
import {
  ChartComponent,
  ChoiceComponent,
  EmptyStateComponent,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  SearchBarComponent,
  SegmentBarComponent,
} from '#ui';
import { ROUTED_BINDER_PROVIDERS, RoutedBinder } from '../routed-binder';
import { binderTotals, setCodesOf, type SetSortMode, SORT_BY_MODES } from './binder-statistics';
import { SetBreakdownComponent } from './set-breakdown-component';

const MIN_SETS_TO_FILTER = 10;
const MIN_ENTRIES_TO_FILTER = 20;
/** Edits made beside this page are counted in once they pause, not at every tap on plus. */
const EDIT_PAUSE_MS = 500;
/**
 * `as const` keeps each field a literal type, so that the key built from it later is typed as
 * well: 'type' becomes 'types' when the counts are read.
 */
const TYPE_LISTS = [
  { name: 'Types', field: 'type' },
  { name: 'Supertypes', field: 'supertype' },
  { name: 'Subtypes', field: 'subtype' },
] as const;

interface Figures {
  bySet: SetStats;
  totals: ListTotals;
}

/** Sums up a binder: its figures and value over time, its sets, and its card types. */
@Component({
  selector: 'app-binder-stats',
  imports: [
    ChartComponent,
    ChoiceComponent,
    CurrencyButtonComponent,
    DistributionListComponent,
    EmptyStateComponent,
    EndOfFilterComponent,
    ListSummaryComponent,
    LoadingSpinnerComponent,
    NavFiltersComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    SearchBarComponent,
    SegmentBarComponent,
    SetBreakdownComponent,
    TemplateDetailComponent,
    UnloadedCardsComponent,
  ],
  providers: ROUTED_BINDER_PROVIDERS,
  templateUrl: './binder-stats-page.html',
  styleUrl: '../side-page.css',
  styles: `
    .footer {
      justify-content: flex-end;
      min-height: 44px;
      color: var(--q-text-2);
      font-size: var(--q-type-body);
    }
    qv-search-bar {
      margin-inline: var(--q-1);
    }
    qv-notification-block {
      box-shadow: var(--q-edge);
    }
  `,
})
export class BinderStatsPage {
  private readonly collection = inject(CollectionService);
  protected readonly routed = inject(RoutedBinder);
  private readonly outlets = inject(NamedOutletService);
  private readonly router = inject(Router);
  private readonly valuation = inject(CardValuationService);
  private readonly currencies = inject(CurrencyService);
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);
  protected readonly active = inject(ActiveBinderService);
  /** The copies that the figures lack. */
  protected readonly unloaded = toSignal(this.active.unloaded$);
  /**
   * `edits` is the index that `switchMap` passes, so the first cards (0) go through at once and
   * later ones wait. Three edits 200 ms apart cancel each other's delay and give one emission, 500
   * ms after the last.
   */
  private readonly cards = toSignal(
    this.active.populatedCards$.pipe(
      switchMap((cards, edits) => (edits ? of(cards).pipe(delay(EDIT_PAUSE_MS)) : of(cards))),
    ),
  );

  protected readonly store = DynamicStore.createStore<{ segment: string; sortByMode: SetSortMode }>(
    {
      name: 'binder-stats-ui',
      persistent: true,
      initialState: { segment: 'general', sortByMode: 'a-z' },
    },
  );
  private readonly prices = inject(PriceContext);
  protected readonly binder = this.routed.binder;
  protected readonly segments = ['general', 'sets', 'types'];
  protected readonly segment = this.store.query.signal('segment');
  protected readonly sortModes = SORT_BY_MODES;
  protected readonly sortByMode = this.store.query.signal('sortByMode');
  protected readonly isWide = mediaSignal('>sm');
  /**
   * The binder's name needs both the `sn` parameter and a loaded binder. Until the binder is
   * there, or after its request failed, the general title stands.
   */
  protected readonly title = computed(() =>
    this.query()?.has('sn') && this.binder() ? getBinderName(this.binder()) : 'Stats & Analysis',
  );
  /** Each segment begins with an empty filter. */
  protected readonly term = linkedSignal({ source: this.segment, computation: () => '' });

  /**
   * Only what `params` reads is tracked. The loader also reads the binder, but a change of the
   * binder alone does not start a new run.
   */
  private readonly run = resource({
    params: () => {
      const cards = this.cards();
      // While the cards are undefined so are the params, and the resource stays idle. An empty
      // binder gives an empty array, which is truthy, so its figures are still computed.
      return cards && { cards, point: this.prices.point() };
    },
    loader: async ({ params: { cards, point }, abortSignal }) => {
      const task = this.valuation.getSetStats(cards, { point });
      // New cards or another price point abort a run that is still going. Interrupting the task
      // keeps an outdated count from working on to its end.
      abortSignal.addEventListener('abort', () => task.interrupt());
      // Array elements are evaluated in order, so the binder is read only after the count has
      // finished and is the one current by then. If there is none, the run ends with undefined.
      const [bySet, binder] = [await task, this.binder()];
      return (
        binder && {
          bySet,
          totals: await binderTotals(this.valuation, { binder, cards, bySet, point }),
        }
      );
    },
  });
  /** The former figures stay while an edit beside this page is being counted in. */
  protected readonly figures = linkedSignal<Figures | undefined, Figures | undefined>({
    // `hasValue` is asked first because reading `value` of a failed resource throws.
    source: () => (this.run.hasValue() ? this.run.value() : undefined),
    // A run under way or failed makes the source undefined, and the former value is then kept. Old
    // figures can therefore stand beside an error, and `hasFailed` is what tells the two cases
    // apart. Before the first result there is nothing to keep.
    computation: (figures, former) => figures ?? former?.value,
  });
  protected readonly hasFailed = computed(() => this.run.status() === 'error');

  /**
   * Changing the sort mode or the filter only picks and orders the codes again; the figures
   * themselves are not recomputed.
   */
  protected readonly codes = computed(() => {
    const bySet = this.figures()?.bySet;
    return bySet ? setCodesOf(bySet, this.sortByMode(), this.term()) : [];
  });
  protected readonly distributions = computed(() =>
    TYPE_LISTS.map((list) => ({
      ...list,
      counts: getTypeDistribution(this.cards(), `${list.field}s`),
    })),
  );
  /**
   * Sets are filtered from 10 sets up, types from 20 entries up, so 9 sets or 19 entries offer no
   * filter. Entries are rows, not copies: one row with quantity 30 counts as 1. The 'general'
   * segment has no filter.
   */
  protected readonly canFilter = computed(() =>
    this.segment() === 'sets'
      ? (this.figures()?.totals.sets ?? 0) >= MIN_SETS_TO_FILTER
      : this.segment() === 'types' && (this.cards()?.length ?? 0) >= MIN_ENTRIES_TO_FILTER,
  );
  /**
   * Holds a chart only if there are enough daily points; otherwise the value is falsy. A route
   * without an id makes no request, and `switchMap` drops the trends of a former id when the route
   * moves to another.
   */
  protected readonly chart = toSignal(
    this.routed.requestedId$.pipe(
      filter(Boolean),
      switchMap((id) => this.collection.loadBinderPriceTrends$(id)),
      map(
        (trends) =>
          trends &&
          trends.daily?.length >= MIN_TREND_DAYS &&
          new PriceTrendChart(of(trends), of('market'), this.currencies),
      ),
    ),
  );

  constructor() {
    addIcons({ swapVertical });
  }

  /**
   * Either the binder's own request or the count can have failed. Without the binder, reloading
   * the count would not fetch it, so its request is repeated first; cards that arrive then change
   * the params and start the count by themselves.
   */
  protected retry(): void {
    if (this.routed.hasFailed()) this.routed.retry();
    else this.run.reload();
  }

  /**
   * The search travels to the binder's page in the `q` parameter. The main view is uncovered right
   * away, without waiting for the navigation to finish.
   */
  protected goToBinder(field: string, value: string): void {
    const queryParams = { q: searchTermOf(field, value) };
    void this.router.navigate(['/', 'collection', this.routed.id()], { queryParams });
    this.outlets.uncoverMain();
  }
}
