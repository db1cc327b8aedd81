/*
 * Shows the totals handed in by the parent and adds a chart of what the cards were worth over
 * time. The cards input starts one request for price histories, these are summed into a series per
 * period, and the chart is built from the result. The price point goes to the chart as a stream
 * and takes no part in the request, so another point does not load the histories again.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonBadge } from '@ionic/angular/ion-badge';
import { map, of } from 'rxjs';
import {
  ListSummaryComponent,
  type ListTotals,
  MIN_TREND_DAYS,
  PriceTrendChart,
} from '#cards/components';
import {
  type Card,
  CardSearchClient,
  type CardSet,
  CardsQuery,
  CurrencyService,
} from '#cards/core';
import { AccessService } from '#core';
import {
  ChartComponent,
  NotificationBlockComponent,
  RequestFailedComponent,
  TitleifyPipe,
} from '#ui';
import { sumTrends } from './set-statistics';

/** The general figures of a set, and its value over time. */
@Component({
  selector: 'app-set-summary',
  imports: [
    ChartComponent,
    IonBadge,
    ListSummaryComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    TitleifyPipe,
  ],
  templateUrl: './set-summary-component.html',
  styleUrl: './set-summary-component.css',
})
export class SetSummaryComponent {
  readonly set = input.required<CardSet>();
  readonly cards = input.required<readonly Card[]>();
  readonly totals = input.required<ListTotals>();

  private readonly client = inject(CardSearchClient);
  private readonly access = inject(AccessService);
  private readonly currencies = inject(CurrencyService);
  private readonly chartPoint$ = inject(CardsQuery).selectMotionView$.pipe(
    map(({ point }) => point),
  );

  private readonly canViewTrends = computed(() =>
    this.access.can(AccessService.actions.collection.TRENDS.VIEW),
  );

  protected readonly trends = rxResource({
    // Undefined keeps the request idle, both for a user without the right to view trends and for
    // an empty list of cards.
    params: () => (this.canViewTrends() && this.cards().length ? this.cards() : undefined),
    stream: ({ params: cards }) => {
      const ids = cards.map(({ id }) => id);
      // The limit grows with the list, so 300 cards ask for up to 300 histories.
      return this.client
        .requirePriceTrends(ids, { limit: ids.length })
        .pipe(map((histories) => sumTrends(histories, cards)));
    },
  });

  protected readonly chart = computed(() => {
    // The check for a value comes first because reading the value of a failed resource throws.
    // Only the daily series decides whether there are enough days for a chart.
    if (!this.trends.hasValue() || this.trends.value().daily.length < MIN_TREND_DAYS) return null;
    return new PriceTrendChart(of(this.trends.value()), this.chartPoint$, this.currencies);
  });
}
