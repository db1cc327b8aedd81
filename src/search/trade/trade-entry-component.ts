import { Component, computed, input } from '@angular/core';
import {
  CardIndicatorsComponent,
  CardListItemComponent,
  CardNameComponent,
  CardPriceComponent,
  DigitalLogoComponent,
  SetImgComponent,
} from '#cards/components';
import type { Card } from '#cards/core';
import { QuantityIndicatorComponent } from '#collection/components';
import type { TradeEntry } from './trade';

/** One entry of a trade. The two sides mirror each other, so that the quantities face the middle. */
@Component({
  selector: 'qv-trade-entry',
  imports: [
    CardIndicatorsComponent,
    CardListItemComponent,
    CardNameComponent,
    CardPriceComponent,
    DigitalLogoComponent,
    QuantityIndicatorComponent,
    SetImgComponent,
  ],
  templateUrl: './trade-entry-component.html',
  styleUrl: './trade-entry-component.css',
  host: { '[class.mirrored]': 'mirrored()' },
})
export class TradeEntryComponent {
  readonly entry = input.required<TradeEntry>();
  readonly card = input.required<Card>();
  readonly mirrored = input(false);
  /** Leaves out the image and the price of one copy. */
  readonly narrow = input(false);

  protected readonly details = computed(() => this.entry().details ?? {});
  protected readonly adjustment = computed(() => {
    const percent = this.details().percentAdjust;
    return percent ? `(${percent > 0 ? '+' : ''}${percent}%)` : '';
  });
}
