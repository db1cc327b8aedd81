import { Component, computed, inject, input } from '@angular/core';
import { PriceContext } from '#cards/core';
import { ACCESS_ACTIONS, AccessService } from '#core';
import { NotificationBlockComponent, RoundedPipe } from '#ui';
import type { Nil } from '#util';
import { DeckSummaryComponent } from '../deck-summary/deck-summary-component';
import { PriceComponent } from '../prices/price-component';
import { gainOf, type ListTotals } from './list-totals';

/** The general figures of a list of cards. Its children show the list's value over time. */
@Component({
  selector: 'qv-list-summary',
  imports: [DeckSummaryComponent, NotificationBlockComponent, PriceComponent, RoundedPipe],
  templateUrl: './list-summary-component.html',
  styleUrls: ['./heading.css', './list-summary-component.css'],
})
export class ListSummaryComponent {
  /** The kind of list, such as "Expansion" or "haves". */
  readonly label = input<string | Nil>();
  readonly totals = input.required<ListTotals>();

  private readonly access = inject(AccessService);

  protected readonly point = inject(PriceContext).point;
  protected readonly gain = computed(() => gainOf(this.totals(), this.point()));
  protected readonly canViewTrends = computed(() =>
    this.access.can(ACCESS_ACTIONS.collection.TRENDS.VIEW),
  );
}
