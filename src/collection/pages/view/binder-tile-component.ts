/*
 * Draws one binder entry as a card image with its quantity, indicators and price. State and row
 * come from BinderItem, and the class adds only the template. Taps and quantity steps are passed
 * on to the view's entries, so the tile changes nothing itself.
 */
import { Component } from '@angular/core';
import {
  CardBlockComponent,
  CardBlockPricesComponent,
  CardIndicatorsComponent,
  CardPriceComponent,
} from '#cards/components';
import { BinderItem } from './binder-item';

/**
 * Once anything is selected, the highlight means "selected" and no longer "active": an active row
 * with none selected loses it. The controls follow another rule, so while editing that same row
 * still shows them. A tap on the quantity selects where selection is allowed, and otherwise makes
 * the row active.
 */
@Component({
  selector: 'app-binder-tile',
  imports: [
    CardBlockComponent,
    CardBlockPricesComponent,
    CardIndicatorsComponent,
    CardPriceComponent,
  ],
  template: `
    @let card = entry();
    <qv-card-block
      button
      hoverEffect
      shadowEffect
      imageFadeIn
      showQuantities
      [card]="card"
      [cached]="cached()"
      [foil]="isFoil()"
      [size]="narrow() ? 'small' : 'medium'"
      [tiltEffect]="!editing()"
      [showControls]="selected() > 0 || (editing() && isActive())"
      [active]="hasSelection() ? selected() > 0 : isActive()"
      [quantity]="counter().value"
      [quantityMax]="counter().max"
      [quantityText]="counter().text"
      (quantitiesClicked)="
        canSelect() ? entries().toggleSelected(row()) : entries().setActive(row())
      "
      (quantityChanged)="entries().step(row(), $event)"
      (imageClicked)="entries().handleCardTapped(row())"
    >
      <qv-card-block-prices slot="end">
        <qv-card-indicators
          slot="start"
          [card]="card"
          [custom]="card.set_code"
          [etched]="finish() === 'etched'"
          [foil]="finish() === 'foil'"
          [suffix]="card.details?.language"
        />
        <qv-card-price slot="end" [card]="card" [variation]="finish()" />
      </qv-card-block-prices>
    </qv-card-block>
  `,
  styles: ':host { display: block; -webkit-touch-callout: none }',
})
export class BinderTileComponent extends BinderItem {}
