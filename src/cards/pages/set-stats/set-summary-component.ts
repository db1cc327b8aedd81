import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonBadge } from '@ionic/angular/ion-badge';
import { map, of } from 'rxjs';
import { DeckSummaryComponent, PriceComponent, PriceTrendChart } from '#cards/components';
import { type Card, CardSearchClient, type CardSet, CardsQuery, PriceContext } from '#cards/core';
import { AccessService } from '#core';
import {
  ChartComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  RoundedPipe,
  TitleifyPipe,
} from '#ui';
import { gainOf, type SetStatsTotals, sumTrends } from './set-statistics';

/** Fewer days than this make no line worth showing. */
const MIN_TREND_DAYS = 4;

/** The general figures of a set, and its value over time. */
@Component({
  selector: 'app-set-summary',
  imports: [
    ChartComponent,
    RoundedPipe,
    DeckSummaryComponent,
    IonBadge,
    NotificationBlockComponent,
    PriceComponent,
    RequestFailedComponent,
    TitleifyPipe,
  ],
  templateUrl: './set-summary-component.html',
  styleUrls: ['./heading.css', './set-summary-component.css'],
})
export class SetSummaryComponent {
  readonly set = input.required<CardSet>();
  readonly cards = input.required<readonly Card[]>();
  readonly totals = input.required<SetStatsTotals>();

  private readonly client = inject(CardSearchClient);
  private readonly access = inject(AccessService);
  private readonly chartPoint$ = inject(CardsQuery).selectMotionView$.pipe(
    map(({ point }) => point),
  );

  protected readonly point = inject(PriceContext).point;
  protected readonly gain = computed(() => gainOf(this.totals(), this.point()));
  protected readonly canViewTrends = computed(() =>
    this.access.can(AccessService.actions.collection.TRENDS.VIEW),
  );

  protected readonly trends = rxResource({
    params: () => (this.canViewTrends() && this.cards().length ? this.cards() : undefined),
    stream: ({ params: cards }) => {
      const ids = cards.map(({ id }) => id);
      return this.client
        .requirePriceTrends(ids, { limit: ids.length })
        .pipe(map((histories) => sumTrends(histories, cards)));
    },
  });

  protected readonly chart = computed(() => {
    if (!this.trends.hasValue() || this.trends.value().daily.length < MIN_TREND_DAYS) return null;
    return new PriceTrendChart(of(this.trends.value()), this.chartPoint$);
  });
}
