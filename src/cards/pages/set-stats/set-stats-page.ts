/*
 * Leads from the set code in the route to the figures of that set in a chain of requests. All sets
 * are loaded first, the code picks a family from them, the family drives the search for its
 * printings, and those cards feed both the valued totals and the keyword and type counts. A stage
 * whose input is missing gets undefined params and stays idle. Failure and retry cover the three
 * requests together, and the open segment is kept in a persistent store.
 */
import { Component, computed, inject, resource, signal } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { filter, map } from 'rxjs';
import {
  CurrencyButtonComponent,
  DistributionListComponent,
  EndOfFilterComponent,
  rememberSegment,
  searchTermOf,
  totalsOf,
} from '#cards/components';
import {
  CardSearchClient,
  CardsService,
  CardValuationService,
  getPropDistribution,
  getTypeDistribution,
  PriceContext,
} from '#cards/core';
import { DynamicStore } from '#core';
import { NamedOutletService } from '#navigation';
import { TemplateDetailComponent } from '#shell/frame';
import {
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  SearchBarComponent,
  SegmentManagerService,
  TitleCasePipe,
} from '#ui';
import { equal } from '#util';
import { familyOf, printingsOf } from './set-statistics';
import { SetSummaryComponent } from './set-summary-component';

const SEGMENTS = ['general', 'keywords', 'types'];
const MIN_CARDS_TO_FILTER = 20;

/** Sums up a set with its subsets: figures, value, keywords and types. */
@Component({
  selector: 'app-set-stats',
  imports: [
    CurrencyButtonComponent,
    DistributionListComponent,
    EndOfFilterComponent,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    LoadingSpinnerComponent,
    NavFiltersComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    SearchBarComponent,
    SetSummaryComponent,
    TemplateDetailComponent,
    TitleCasePipe,
  ],
  providers: [SegmentManagerService],
  templateUrl: './set-stats-page.html',
  styleUrl: './set-stats-page.css',
})
export class SetStatsPage {
  private readonly outlets = inject(NamedOutletService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly catalogue = inject(CardsService);
  private readonly client = inject(CardSearchClient);
  private readonly valuation = inject(CardValuationService);
  private readonly point = inject(PriceContext).point;

  protected readonly segments = inject(SegmentManagerService);
  protected readonly segment = toSignal(this.segments.current$);
  protected readonly term = signal('');
  protected readonly isWide = mediaSignal('>sm');

  private readonly query = toSignal(this.route.queryParamMap);
  /**
   * A param map without a code is skipped, so the signal keeps the last code it had and is
   * undefined until the first one arrives.
   */
  private readonly code = toSignal(
    this.route.paramMap.pipe(
      map((params) => params.get('code')),
      filter(Boolean),
    ),
  );

  private readonly allSets = rxResource({ stream: () => this.catalogue.loadCardSets() });
  /**
   * Undefined means that the sets are not loaded, while an empty array means that no set has the
   * code. When a new family counts as equal to the old one, the old array stays and the printings
   * are not searched again.
   */
  protected readonly family = computed(
    () => (this.allSets.hasValue() ? familyOf(this.code() ?? '', this.allSets.value()) : undefined),
    { equal },
  );
  protected readonly set = computed(() => this.family()?.[0]);
  /**
   * The set's name needs the sn query param as well as a loaded set; otherwise the general title
   * stands.
   */
  protected readonly title = computed(
    () => (this.query()?.has('sn') && this.set()?.name) || 'Stats & Analysis',
  );

  /**
   * An unknown code gives an empty family and thus no first set, so no search is sent for it.
   */
  private readonly printings = rxResource({
    params: () => (this.set() ? this.family() : undefined),
    stream: ({ params: sets }) => this.client.requireAllCards(printingsOf(sets)),
  });
  protected readonly cards = computed(() =>
    this.printings.hasValue() ? this.printings.value() : undefined,
  );

  protected readonly totals = resource({
    // The price point is read here and not in the loader, because only what params reads makes the
    // resource run again.
    params: () => {
      const cards = this.cards();
      return cards && { cards, sets: this.family(), point: this.point() };
    },
    loader: async ({ params: { cards, ...options }, abortSignal }) => {
      const task = this.valuation.getSetStats(cards, options);
      // Angular aborts a run when its params change or the page is destroyed, and the listener
      // passes this on so that an outdated valuation is interrupted.
      abortSignal.addEventListener('abort', () => task.interrupt());
      return totalsOf(cards, await task);
    },
  });

  protected readonly distributions = computed(() => {
    const cards = this.cards();
    // The singular goes into the result and the plural selects the distribution, so 'type' is
    // counted by 'types'.
    const ofTypes = (name: string, field: 'type' | 'supertype' | 'subtype') => ({
      segment: 'types',
      name,
      field,
      counts: getTypeDistribution(cards, `${field}s`),
    });
    const counts = getPropDistribution(cards, { prop: 'keywords' });
    return [
      { segment: 'keywords', name: 'Keywords', field: 'keywords', counts },
      ofTypes('Types', 'type'),
      ofTypes('Supertypes', 'supertype'),
      ofTypes('Subtypes', 'subtype'),
    ];
  });
  /**
   * Cards that are not loaded count as 0; 19 cards are too few and 20 are enough.
   */
  protected readonly canFilter = computed(() => (this.cards()?.length ?? 0) >= MIN_CARDS_TO_FILTER);

  /**
   * Class fields are initialised from top to bottom, so this list has to stay below the three
   * resources or it would hold undefined.
   */
  private readonly requests = [this.allSets, this.printings, this.totals];
  protected readonly hasFailed = computed(() =>
    this.requests.some((request) => request.status() === 'error'),
  );

  constructor() {
    // The initial 'general' applies as long as no other segment has been stored.
    const store = DynamicStore.createStore({
      name: 'sets-stats-ui',
      persistent: true,
      initialState: { segment: 'general' },
    });
    this.segments.allow(SEGMENTS);
    rememberSegment(this.segments, store.query.select('segment'), (segment) =>
      store.update({ segment }),
    );
  }

  /** The query belongs to the whole URL, so the set's cards beside this page follow it. */
  goToParam(field: string, value: string): Promise<boolean> {
    this.outlets.uncoverMain();
    // An empty command list without a relative route keeps the current path. By the router's
    // default the query params are replaced as a whole, so q is the only one left.
    return this.router.navigate([], { queryParams: { q: searchTermOf(field, value) } });
  }

  protected retry(): void {
    // Answers that are already there are kept. The later stages wait for their input, so reloading
    // the failed request also sets them going again.
    for (const request of this.requests) if (request.status() === 'error') request.reload();
  }
}
