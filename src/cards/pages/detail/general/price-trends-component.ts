import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, EMPTY, switchMap } from 'rxjs';
import {
  CardPriceComponent,
  PriceComponent,
  PriceMotionChart,
  PriceMotionControlComponent,
} from '#cards/components';
import { type Card, CardsQuery, CardsService } from '#cards/core';
import { ChartComponent } from '#ui';
import { CardDetail } from '../card-detail';
import { VersionPricesComponent } from '../widgets/version-prices-component';
import { priceMotionOf } from './price-motion-of';

/** A card's price, how it has moved, and what the vendors ask. */
@Component({
  selector: 'qv-price-trends',
  imports: [
    CardPriceComponent,
    ChartComponent,
    PriceComponent,
    PriceMotionControlComponent,
    VersionPricesComponent,
  ],
  templateUrl: './price-trends-component.html',
  styleUrls: ['../section.css', '../widgets/choice.css', './price-trends-component.css'],
})
export class PriceTrendsComponent {
  private readonly cards = inject(CardsService);
  protected readonly detail = inject(CardDetail);

  readonly card = input.required<Card>();

  /** Shared with the page of the price movers. */
  protected readonly view = toSignal(inject(CardsQuery).selectMotionView$, { requireSync: true });
  // Offline the choices are missing, but the card's own prices still show.
  protected readonly options = toSignal(
    this.cards.loadPriceMotion().pipe(
      switchMap((data) => this.cards.getPriceMotionOptions(data)),
      catchError(() => EMPTY),
    ),
  );
  protected readonly motion = computed(() => priceMotionOf(this.card(), this.view()));
  protected readonly chart = new PriceMotionChart(
    toObservable(computed(() => this.motion().series)),
    toObservable(computed(() => this.motion().point)),
  );
}
