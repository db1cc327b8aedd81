/*
 * Renders a row of prices for one card: first the lowest, then one for each entry of its finishes,
 * in their given order. The first of these also carries the set code, and finishes other than
 * nonfoil are dimmed and marked with an indicator.
 */
import { Component, input } from '@angular/core';
import { CardIndicatorsComponent, CardPriceComponent } from '#cards/components';
import type { Card } from '#cards/core';

/** The lowest price of a card, and the prices of one printing in each of its finishes. */
@Component({
  selector: 'qv-price-strip',
  imports: [CardIndicatorsComponent, CardPriceComponent],
  template: `
    @if (card().reserved) {
      <qv-card-indicators showFoil="false" showLang="false" [card]="card()" />
    }
    <span>
      <qv-card-indicators custom="Low" />
      <qv-card-price summary="lowest" [card]="card()" />
    </span>
    @for (finish of card().finishes; track finish) {
      <span [class.q-dim]="finish !== 'nonfoil'">
        @if ($first) {
          <qv-card-indicators [custom]="card().set_code" />
        }
        <qv-card-price [card]="card()" [variation]="finish" [format]="$first" />
        @if (finish !== 'nonfoil') {
          <qv-card-indicators
            showLang="false"
            showPromo="false"
            showReserved="false"
            [card]="card()"
            [etched]="finish === 'etched'"
            [foil]="finish === 'foil'"
          />
        }
      </span>
    }
  `,
  styles: `
    :host,
    span {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--q-1);
    }
    :host {
      flex-wrap: wrap;
      column-gap: 10px;
      padding: 7px var(--q-3) 6px;
      font-size: var(--q-type-body);
      font-weight: var(--q-weight-strong);
    }
  `,
  host: { role: 'group', 'aria-label': 'Prices' },
})
export class PriceStripComponent {
  /**
   * With finishes nonfoil and foil, the set code stands before the nonfoil price and the foil
   * price follows dimmed. A card made only in foil gets the set code, the dimming and the foil
   * mark on its single price.
   */
  readonly card = input.required<Card>();
}
