/*
 * Renders a row of prices for one card: the lowest first, then one for each finish the card comes
 * in. The card input drives it all, and a new card recomputes the list of finishes. The set code
 * is shown beside the nonfoil price alone, while other finishes are dimmed.
 */
import { Component, computed, input } from '@angular/core';
import { type Card, FINISHES } from '#cards/core';
import { CardIndicatorsComponent } from '../indicators';
import { CardPriceComponent } from '../prices';

/** The lowest price of a card, and that of this printing in each of its finishes. */
@Component({
  selector: 'qv-viewer-prices',
  imports: [CardIndicatorsComponent, CardPriceComponent],
  template: `
    <qv-card-price summary="lowest" [card]="card()">
      <qv-card-indicators slot="start" suffix="Low" [card]="card()" />
    </qv-card-price>
    @for (finish of finishes(); track finish) {
      @let plain = finish === 'nonfoil';
      <qv-card-price [class.special]="!plain" [card]="card()" [variation]="finish" [format]="plain">
        <qv-card-indicators
          slot="start"
          [card]="card()"
          [custom]="plain ? card().set_code : null"
          [foil]="finish === 'foil'"
          [etched]="finish === 'etched'"
          [showLang]="false"
          [showReserved]="false"
          [showPromo]="false"
        />
      </qv-card-price>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      gap: 0 var(--q-3);
      min-height: 40px;
      font-size: 20px;
      font-weight: var(--q-weight-strong);
    }
    .special {
      opacity: 0.7;
    }
  `,
})
export class ViewerPricesComponent {
  readonly card = input.required<Card>();

  /**
   * Filtering FINISHES rather than the card's own list keeps the order the same for all cards and
   * drops unknown values. A card without `finishes` gets an empty list, which leaves just the
   * lowest price.
   */
  protected readonly finishes = computed(() =>
    FINISHES.filter((finish) => this.card().finishes?.includes(finish)),
  );
}
