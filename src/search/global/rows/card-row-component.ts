/*
 * Draws one card of the results as a list item, with the matched excerpt in place of the name when
 * the entry has a match. An entry holds too little to draw, so the card comes from `CardRecords`,
 * while the entry itself is what goes to `SearchNavigation` on an image click or a press. With
 * `controls` on, the mana cost makes way for the projected buttons.
 */
import { Component, computed, inject, input } from '@angular/core';
import {
  CardListItemComponent,
  CardNameComponent,
  CardSymbolComponent,
  DigitalLogoComponent,
} from '#cards/components';
import { MatchExcerptComponent } from '#decks/components';
import { CardRecords } from '../card-records';
import type { CardEntry } from '../global-search-state';
import { SearchNavigation } from '../search-navigation';

/** A card among the results. Its segment listens for the tap; children stand at the row's end. */
@Component({
  selector: 'app-card-row',
  imports: [
    CardListItemComponent,
    CardNameComponent,
    CardSymbolComponent,
    DigitalLogoComponent,
    MatchExcerptComponent,
  ],
  template: `
    @let shown = card();
    <qv-card-list-item
      imageFadeIn
      showName="false"
      [card]="shown"
      [button]="!controls()"
      [showSymbols]="controls()"
      [imageFallback]="!!shown.card_faces"
      [lines]="last() ? 'none' : null"
      (imageClicked)="navigation.viewFullImage(entry())"
      (press)="navigation.cardResultPressed(entry(), $event)"
    >
      <span slot="text" class="q-name">
        <qv-digital-logo [card]="shown" />
        @if (entry().match; as match) {
          <qv-match-excerpt [match]="match" />
        } @else {
          <qv-card-name display="expanded" [card]="shown" />
        }
      </span>
      <div slot="end">
        @if (shown.mana_cost && !controls()) {
          <qv-card-symbol [interpolate]="shown.mana_cost" [size]="16" />
        }
        <ng-content />
      </div>
    </qv-card-list-item>
  `,
  styles: ':host { display: block; min-width: 0; }',
})
export class CardRowComponent {
  readonly entry = input.required<CardEntry>();
  /**
   * True drops the dividing line under the row.
   */
  readonly last = input(false);
  /** The row has buttons of its own, and so is none itself. */
  readonly controls = input(false);

  private readonly records = inject(CardRecords);
  protected readonly navigation = inject(SearchNavigation);
  /**
   * The template reads `card_faces` and `mana_cost` without a null check, so `shown` has to return
   * an object for whatever entry it gets.
   */
  protected readonly card = computed(() => this.records.shown(this.entry()));
}
