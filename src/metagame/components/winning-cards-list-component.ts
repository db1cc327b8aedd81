import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, type TemplateRef } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { Subject, throttleTime } from 'rxjs';
import {
  CardIndicatorsComponent,
  CardPriceComponent,
  CardSymbolComponent,
} from '#cards/components';
import type { Card } from '#cards/core';
import type { MetagameCard } from '#metagame/core';
import { VirtualItemDirective, VirtualScrollComponent } from '#ui';
import { type Nil, Numbers } from '#util';
import { SampleNoticeComponent } from './sample-notice-component';

/** An entry of the top cards, joined with its card record. */
export type WinningCard = MetagameCard & Card;

const TAP_PAUSE_MS = 300;

/** The table of the most played cards, in the order given. */
@Component({
  selector: 'qv-winning-cards-list',
  imports: [
    CardIndicatorsComponent,
    CardPriceComponent,
    CardSymbolComponent,
    NgTemplateOutlet,
    SampleNoticeComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './winning-cards-list-component.html',
  styleUrl: './winning-cards-list-component.css',
})
export class WinningCardsListComponent {
  readonly cards = input<readonly WinningCard[] | Nil>();
  /** Below 0 there is none. */
  readonly limit = input(-1, { transform: (limit: unknown) => Numbers.ensureInteger(limit, -1) });
  readonly header = input(true, { transform: booleanAttribute });
  readonly stickyHeader = input(false, { transform: booleanAttribute });
  readonly costs = input(true, { transform: booleanAttribute });
  readonly prices = input(true, { transform: booleanAttribute });
  readonly indicators = input(true, { transform: booleanAttribute });
  readonly indexes = input(false, { transform: booleanAttribute });
  /** The content of the last cell. It gets the row's `card`. */
  readonly quantityTemplate = input<TemplateRef<{ card: WinningCard }> | Nil>();
  /** The page's scrolling element. When it is given, only the rows in view are rendered. */
  readonly virtualScrollElement = input<HTMLElement | Nil>();

  /** Rows can be tapped only while somebody listens. */
  protected readonly clicks = new Subject<WinningCard>();
  readonly cardClicked = outputFromObservable(this.clicks.pipe(throttleTime(TAP_PAUSE_MS)));

  protected readonly rows = computed(() =>
    (this.cards() ?? [])
      .slice(0, this.limit() < 0 ? undefined : this.limit())
      .map((card) => ({ ...card, quantity: Numbers.round(Numbers.ensureFloat(card.quantity), 1) })),
  );
  protected readonly isSample = computed(() => this.rows().some(({ sample }) => sample));
  protected readonly trackByCard = (_index: number, { oracle_id }: WinningCard) => oracle_id;

  protected shareOf({ percent }: WinningCard): string {
    return `${Numbers.ensureFloat(percent).toFixed(1)}%`;
  }

  protected onRowClicked(event: Event, card: WinningCard): void {
    event.stopPropagation();
    this.clicks.next({ ...card });
  }
}
