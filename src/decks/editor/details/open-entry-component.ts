/*
 * Shows either the quantity control or the details form for the controller's active card,
 * depending on the requested part. Quantity changes go to the controller as differences, together
 * with the card's zone. A card with quantity 0 has no entry that could hold details, so it gets a
 * notice in place of the form.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ControlQuantityComponent } from '#collection/components';
import { getMaxQuantity, getMinQuantity } from '#decks/core';
import { NotificationBlockComponent } from '#ui';
import { DecklistViewController } from '../controller/decklist-view-controller';
import { DeckView } from '../page/deck-view';
import { EntryDetailsComponent } from './entry-details-component';

/** What a deck page lends to the card detail page for the open entry: its quantity, or its form. */
@Component({
  selector: 'qv-open-entry',
  imports: [ControlQuantityComponent, EntryDetailsComponent, NotificationBlockComponent],
  template: `
    @for (card of cards(); track card.zone + card.refId) {
      @if (part() === 'quantity') {
        <qv-control-quantity
          [card]="card"
          [quantity]="card.quantity"
          [quantityMin]="getMinQuantity(view.deck(), card.zone, card)"
          [quantityMax]="getMaxQuantity(view.deck(), card)"
          (quantityChanged)="
            controller.updateDeckCardQuantityDifference(card.zone, card, $event, { showUndo: true })
          "
        />
      } @else if (card.quantity) {
        <qv-deck-entry-details [card]="card" />
      } @else {
        <qv-notification-block>
          <h3>No details available</h3>
          <p>Cards must be added to your deck before details can be entered.</p>
        </qv-notification-block>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    qv-notification-block {
      animation: q-fade-in var(--q-calm) 400ms backwards;
    }
  `,
})
export class OpenEntryComponent {
  readonly part = input.required<'quantity' | 'details'>();

  protected readonly controller = inject(DecklistViewController);
  protected readonly view = inject(DeckView);
  /**
   * Templates can call only members of the component, so the imported functions are held as
   * fields.
   */
  protected readonly getMinQuantity = getMinQuantity;
  protected readonly getMaxQuantity = getMaxQuantity;

  /** At most one. As a keyed list, so that another entry gets a form of its own. */
  protected readonly cards = computed(() => {
    // The template tracks zone and refId together. The same refId in main and in the sideboard
    // makes two keys, so switching between them rebuilds the form, while a new quantity under the
    // same key keeps it.
    const card = this.controller.activeCard();
    return card ? [card] : [];
  });
}
