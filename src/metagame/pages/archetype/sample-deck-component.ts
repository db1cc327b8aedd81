/*
 * Draws the sample deck from the signals of `ArchetypeView` and sends clicks to `ArchetypeCursor`.
 * Main groups and sideboard share the `rows` template, which gets the zone so that the ownership
 * badge can tell the two apart. A row opens its card without a list, so stepping then covers the
 * whole page, while a teaser passes its own cards and stepping stays among those. The cursor's
 * `selectedId` marks the selected card in both places.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import {
  CardGroupHeaderComponent,
  CardImgComponent,
  CardPriceComponent,
  CardSymbolComponent,
} from '#cards/components';
import { CardNamePipe } from '#cards/core';
import { countZone } from '#decks/core';
import { OwnershipBadgeComponent } from '../shared/ownership-badge-component';
import { ArchetypeCursor } from './archetype-cursor';
import { ArchetypeView } from './archetype-view';

/** The list of the archetype's sample deck, with its key cards and common cards. */
@Component({
  selector: 'app-sample-deck',
  imports: [
    CardGroupHeaderComponent,
    CardImgComponent,
    CardNamePipe,
    CardPriceComponent,
    CardSymbolComponent,
    NgTemplateOutlet,
    OwnershipBadgeComponent,
  ],
  template: `
    @for (group of view.deckGroups(); track group.name) {
      <section>
        <qv-card-group-header [group]="group" />
        <ng-container *ngTemplateOutlet="rows; context: { cards: group.cards, zone: 'main' }" />
      </section>
    }
    @if (view.sideboard().length) {
      <section>
        <qv-card-group-header label="Sideboard" [quantity]="countZone(view.sideboard())" />
        <ng-container *ngTemplateOutlet="rows; context: { cards: view.sideboard(), zone: 'sb' }" />
      </section>
    }
    @for (teaser of view.teasers(); track teaser.title) {
      <section>
        <qv-card-group-header separator [label]="teaser.title" />
        <div class="teaser">
          @for (card of teaser.cards; track card.oracle_id) {
            <button
              type="button"
              [attr.aria-label]="card.name"
              [class.dimmed]="card.oracle_id === cursor.selectedId()"
              (click)="cursor.openCardDetails(card, teaser.cards)"
            >
              <qv-card-img
                size="panel"
                [card]="card"
                [fallbackImage]="false"
                [fadeIn]="!narrow()"
              />
            </button>
          }
        </div>
      </section>
    }

    <ng-template #rows let-cards="cards" let-zone="zone">
      @for (card of cards; track $index) {
        @let isSelected = card.oracle_id === cursor.selectedId();
        <div class="row" [class.selected]="isSelected">
          <app-ownership-badge [card]="card" [zone]="zone" [ownership]="view.ownership" />
          <button
            type="button"
            [attr.aria-current]="isSelected || null"
            (click)="cursor.openCardDetails(card)"
          >
            <span class="q-name q-cut">{{ card | cardname }}</span>
            <qv-card-symbol size="13" [interpolate]="card.mana_cost" />
            <qv-card-price summary="lowest" [card]="card" />
          </button>
        </div>
      }
    </ng-template>
  `,
  styleUrl: './sample-deck-component.css',
  host: { '[style.column-count]': 'columns()' },
})
export class SampleDeckComponent {
  /**
   * Bound to the host's `column-count`, so the parent decides how many columns the list flows
   * into.
   */
  readonly columns = input(1);
  /**
   * When set, teaser images appear without fading in.
   */
  readonly narrow = input(false);

  /**
   * Neither this nor `view` is provided here, so an ancestor has to provide both. Adding them to
   * this component would create a second selection and a second load, apart from the page's.
   */
  protected readonly cursor = inject(ArchetypeCursor);
  protected readonly view = inject(ArchetypeView);
  /**
   * Templates reach only members of their class, so the imported function needs this field.
   */
  protected readonly countZone = countZone;
}
