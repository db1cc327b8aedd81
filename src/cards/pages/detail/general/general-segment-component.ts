/*
 * Stacks the blocks of the general segment and hands each the card it should describe. The face
 * details take no input, as they read the shared detail service themselves.
 */
import { Component, inject, input } from '@angular/core';
import type { Card } from '#cards/core';
import { CardDetail } from '../card-detail';
import { FaceDetailsComponent } from './face-details-component';
import { LegalitiesComponent } from './legalities-component';
import { OwnedCopiesComponent } from './owned-copies-component';
import { PriceTrendsComponent } from './price-trends-component';
import { RelatedCardsComponent } from './related-cards-component';

@Component({
  selector: 'qv-general-segment',
  imports: [
    FaceDetailsComponent,
    LegalitiesComponent,
    OwnedCopiesComponent,
    PriceTrendsComponent,
    RelatedCardsComponent,
  ],
  template: `
    <qv-face-details />
    <qv-legalities [card]="card()" />
    <qv-price-trends [card]="detail.current() ?? card()" />
    <qv-owned-copies [card]="card()" />
    <qv-related-cards [card]="card()" />
  `,
  styles: ':host, :host > * { display: block }',
})
export class GeneralSegmentComponent {
  /**
   * Price trends prefer the service's current card and fall back to the input while there is none;
   * the other blocks with an input get the page's card.
   */
  protected readonly detail = inject(CardDetail);

  readonly card = input.required<Card>();
}
