/*
 * Draws a row with a deck's featured card next to its name and, if it has one, its format.
 * `reversed` becomes a class on the host, which flips the row's direction so that two seats can
 * mirror each other.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { CardImgComponent, DeckSummaryComponent } from '#cards/components';
import { type DeckLike, DecknamePipe } from '#decks/core';

/** The deck at one seat of a table. */
@Component({
  selector: 'app-seat-deck',
  imports: [CardImgComponent, DecknamePipe, DeckSummaryComponent],
  template: `
    <qv-card-img size="thumb" fadeIn aria-hidden="true" [card]="deck()?.featuredCard" />
    <div>
      <b class="q-cut">{{ deck() | deckname }}</b>
      @if (deck()?.format; as format) {
        <qv-deck-summary side="start" transform="capitalize" [format]="format" />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--q-3);
      padding: var(--q-3);
      border-radius: var(--q-round-m);
      background: var(--q-raised);
    }
    :host(.reversed) {
      flex-direction: row-reverse;
    }
    qv-card-img {
      display: block;
      flex: none;
      width: 90px;
      height: 67px;
      overflow: hidden;
      border-radius: var(--q-round-m);
    }
    div {
      display: grid;
      flex: 1;
      gap: 2px;
      min-width: 0;
    }
    b {
      font: var(--q-weight-name) var(--q-name-m) / 1.3 var(--q-font-name);
    }
  `,
  host: { '[class.reversed]': 'reversed()' },
})
export class SeatDeckComponent {
  /**
   * May be left unset. The image and the name pipe then receive undefined and the format is left
   * out, while the image keeps its box of 90 by 67 pixels.
   */
  readonly deck = input<DeckLike>();
  /** Puts the image at the end. */
  readonly reversed = input(false, { transform: booleanAttribute });
}
