/*
 * Loads the price motion data, sorts the movers for the chosen view, joins them with their cards
 * and filters the rows by the search term. The steps are chained signals, so a new term only
 * filters the rows again, while a new view also sorts and may fetch cards. Each emission of the
 * view calls refresh as well, which asks for the data again and restarts a join that has failed.
 */
import { Component, computed, DestroyRef, inject, linkedSignal, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { lastValueFrom, map, type Subscription, tap } from 'rxjs';
import { TemplateDetailComponent } from '#shell/frame';
import { CardViewerService, PriceMotionControlComponent } from '#cards/components';
import {
  CardPopulater,
  CardSearchClient,
  CardsQuery,
  CardsService,
  currencyOfPoint,
  type PriceMotionData,
  PriceMotionService,
} from '#cards/core';
import { signalOf } from '#platform';
import {
  DayPipe,
  EmptyStateComponent,
  LoadingSpinnerComponent,
  NavFiltersComponent,
  NotificationBlockComponent,
  PromptsService,
  RefresherHelper,
  RequestFailedComponent,
  SearchBarComponent,
} from '#ui';
import { equal } from '#util';
import { filterMovers, type MoverRow, sortMovers } from './mover-rows';
import { PriceMotionListComponent } from './price-motion-list-component';

/**
 * Three hours are 10800 seconds; the populater counts in milliseconds and is given 10800000.
 */
const MAX_AGE_SECONDS = 3 * 3600;

/** The printings whose prices moved most, in the category, period and metric of the user's choice. */
@Component({
  selector: 'app-cards-price-motion',
  imports: [
    DayPipe,
    EmptyStateComponent,
    IonToolbar,
    LoadingSpinnerComponent,
    NavFiltersComponent,
    NotificationBlockComponent,
    PriceMotionControlComponent,
    PriceMotionListComponent,
    RequestFailedComponent,
    SearchBarComponent,
    TemplateDetailComponent,
  ],
  templateUrl: './cards-price-motion-page.html',
  styleUrl: './cards-price-motion-page.css',
})
export class CardsPriceMotionPage {
  private readonly catalogue = inject(CardsService);
  private readonly client = inject(CardSearchClient);
  private readonly populater = inject(CardPopulater);
  private readonly motion = inject(PriceMotionService);
  private readonly viewer = inject(CardViewerService);
  private readonly prompts = inject(PromptsService);
  private readonly life = inject(DestroyRef);
  private readonly view$ = inject(CardsQuery).selectMotionView$;
  private viewing?: Subscription;

  protected readonly view = signalOf(this.view$);
  protected readonly currency = computed(() => currencyOfPoint(this.view().point));
  protected readonly data = signal<PriceMotionData | undefined>(undefined);
  protected readonly term = signal('');
  private readonly loadFailed = signal(false);

  /** A catalogue without any price history leaves nothing to choose. */
  protected readonly options = computed(() => {
    const options = this.data()?.options;
    return options?.category.length ? options : undefined;
  });

  /**
   * Undefined until the data is there, which keeps the resource below idle. A result that equal
   * takes for the same as the last one does not reach the resource, so the cards are not looked up
   * again.
   */
  private readonly sorted = computed(
    () =>
      this.data() &&
      sortMovers(this.motion.getMotionData(this.data(), this.view()), this.view().metric),
    { equal },
  );

  private readonly joined = rxResource({
    params: this.sorted,
    stream: ({ params: movers }) =>
      this.populater
        .populate(
          movers.map(({ id }) => id),
          { maxAgeMillis: MAX_AGE_SECONDS * 1000 },
        )
        .pipe(map((population) => this.client.populateCards('id', movers, { population }))),
  });

  /** The rows stay while those of another view are on their way. */
  private readonly rows = linkedSignal<MoverRow[] | undefined, MoverRow[] | undefined>({
    // Reading the value of a resource in its error state throws, so hasValue is asked first.
    source: () => (this.joined.hasValue() ? this.joined.value() : undefined),
    // The resource has no value while it loads for new movers, and the previous rows fill that
    // gap.
    computation: (rows, previous) => rows ?? previous?.value,
  });

  /**
   * Undefined means that no rows have come yet; an empty list means that there are none or that
   * the term matches none.
   */
  protected readonly movers = computed(() => {
    const rows = this.rows();
    return rows && filterMovers(rows, this.term());
  });

  /** The lookup of cards never fails: it answers with those it has, which offline may be none. */
  private readonly lacksCards = computed(
    () => this.joined.status() === 'resolved' && !this.rows()?.length && !!this.sorted()?.length,
  );
  /**
   * Once there is data, a failed reload of it no longer counts as a failure of the page: only
   * missing cards or a failed join do.
   */
  protected readonly hasFailed = computed(() =>
    this.data() ? this.lacksCards() || !!this.joined.error() : this.loadFailed(),
  );

  constructor() {
    this.view$.pipe(takeUntilDestroyed()).subscribe(() => void this.refresh());
  }

  async refresh(event?: Event): Promise<void> {
    // A reload that brings the same data leaves the sorted movers unchanged and would not start
    // the join again, so it is restarted here. Clearing the rows keeps the old ones from being
    // carried over.
    if (this.hasFailed()) {
      this.rows.set(undefined);
      this.joined.reload();
    }
    this.loadFailed.set(false);
    const loaded$ = this.catalogue.loadPriceMotion({ ttl: MAX_AGE_SECONDS }).pipe(
      tap((data) => this.data.set(data)),
      takeUntilDestroyed(this.life),
    );
    // The promise also rejects if the page is destroyed before any data came, because the stream
    // then completes without a value.
    await RefresherHelper.handle(event, lastValueFrom(loaded$)).catch(() =>
      this.loadFailed.set(true),
    );
  }

  viewCard({ id }: MoverRow): void {
    // Drops the lookup of an earlier tap, so that its late answer cannot open the wrong card.
    this.viewing?.unsubscribe();
    this.viewing = this.client
      .getCardById(id)
      .pipe(takeUntilDestroyed(this.life))
      .subscribe(({ doc }) => {
        if (doc) void this.viewer.viewFullImage(doc);
        else void this.prompts.notifyMessage({ message: 'The request failed.' });
      });
  }
}
