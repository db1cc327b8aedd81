/*
 * Draws one price for each finish that the card has, in the order of FINISHES and not of the
 * card's own list, with its indicators in front. The promo and reserved badges stand beside the
 * nonfoil price, or beside a price that is alone, so a card in foil and etched shows neither.
 */
import { Component, computed, input } from '@angular/core';
import { type CardLike, FINISHES } from '#cards/core';
import type { Nil } from '#util';
import { CardIndicatorsComponent } from '../indicators';
import { CardPriceComponent } from './card-price-component';

/** The strip at the foot of a tile: one price for each finish in which the card exists. */
@Component({
  selector: 'qv-card-block-prices',
  imports: [CardIndicatorsComponent, CardPriceComponent],
  template: `
    <ng-content select="[slot=start]" />
    @for (finish of finishes(); track finish) {
      @let leads = finish === 'nonfoil' || $count === 1;
      <qv-card-price [card]="card()" [variation]="finish" [class.further]="!$first">
        <qv-card-indicators
          slot="start"
          [card]="card()"
          [foil]="finish === 'foil'"
          [etched]="finish === 'etched'"
          [showLang]="false"
          [showPromo]="leads"
          [showReserved]="leads"
        />
      </qv-card-price>
    }
    <ng-content select="[slot=end]" />
  `,
  styleUrl: './card-block-prices-component.css',
})
export class CardBlockPricesComponent {
  readonly card = input<CardLike | Nil>();

  readonly supportedVariations = FINISHES;
  /**
   * Without a card or without its list of finishes the test is undefined for each finish, so the
   * strip has no prices and only the projected slots remain.
   */
  protected readonly finishes = computed(() =>
    FINISHES.filter((finish) => this.card()?.finishes?.includes(finish)),
  );
}

export const CardBlockPricesModule = [CardBlockPricesComponent] as const;
