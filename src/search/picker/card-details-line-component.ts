/*
 * Lays out the small facts about one card in a single flex row. The two flags and `priceOf` decide
 * which parts appear beside the set symbol, and nothing is kept or emitted.
 */
import { Component, input } from '@angular/core';
import { CardPriceComponent, CardSymbolComponent, SetImgComponent } from '#cards/components';
import type { Card, Finish } from '#cards/core';

/** The second line of a picker's row: set symbol, number or cost, and price. */
@Component({
  selector: 'qv-card-details-line',
  imports: [CardPriceComponent, CardSymbolComponent, SetImgComponent],
  template: `
    @let shown = card();
    <qv-set-img [code]="shown.set_code" [rarity]="shown.rarity" [size]="14" />
    @if (versionSelect()) {
      <span class="badge">{{ shown.set_code?.toUpperCase() }} #{{ shown.collector_number }}</span>
    }
    @if (priceOf(); as finish) {
      <qv-card-price [card]="shown" [variation]="finish" />
    }
    @if (!versionSelect() && shown.mana_cost) {
      <qv-card-symbol [interpolate]="shown.mana_cost" [size]="15" />
    }
    @if (shown.flavor_name && !setSearch()) {
      <span class="q-cut">— {{ shown.name }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    .badge {
      padding: 0 5px;
      border-radius: var(--q-round-s);
      background: var(--q-line);
      font-size: var(--q-type-mark);
      font-weight: var(--q-weight-strong);
    }
  `,
})
export class CardDetailsLineComponent {
  readonly card = input.required<Card>();
  /**
   * Swaps the mana cost for a badge with the set code in capitals and the collector number, such
   * as "LEA #161", since printings of one card differ in these and not in their cost.
   */
  readonly versionSelect = input(false);
  /**
   * Leaves out the card's own name, which otherwise follows the other parts when the card has a
   * flavor name.
   */
  readonly setSearch = input(false);
  /** The finish whose price is shown, if any. */
  readonly priceOf = input<Finish | null>(null);
}
