import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY } from 'rxjs';
import { CardPriceComponent, PriceComponent, PriceMotionControlComponent } from '#cards/components';
import { type Card, CardsQuery, currencyOfPoint } from '#cards/core';
import { signalOf } from '#platform';
import { VersionPricesComponent } from '../widgets/version-prices-component';
import { PriceChartComponent } from './price-chart-component';
import { PriceMotionChoices } from './price-motion-choices';
import { priceMotionOf } from './price-motion-of';

/** A card's price, how it has moved, and what the vendors ask. */
@Component({
  selector: 'qv-price-trends',
  imports: [
    CardPriceComponent,
    PriceChartComponent,
    PriceComponent,
    PriceMotionControlComponent,
    VersionPricesComponent,
  ],
  templateUrl: './price-trends-component.html',
  styleUrls: ['../section.css', '../widgets/choice.css', './price-trends-component.css'],
})
export class PriceTrendsComponent {
  /** The printing whose prices are shown. */
  readonly card = input.required<Card>();

  /** Shared with the page of the price movers. */
  protected readonly view = signalOf(inject(CardsQuery).selectMotionView$);
  // Offline the choices are missing, but the card's own prices still show.
  protected readonly options = toSignal(
    inject(PriceMotionChoices).options$.pipe(catchError(() => EMPTY)),
  );
  protected readonly motion = computed(() => priceMotionOf(this.card(), this.view()));
  protected readonly currency = computed(() => currencyOfPoint(this.view().point));
}
