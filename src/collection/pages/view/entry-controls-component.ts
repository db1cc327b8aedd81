/*
 * Offers quantity controls for the open card and passes each change to the binder's entries. A
 * card with quantity 0 still gets them, so it can be added; with no open card nothing is rendered.
 */
import { Component, input } from '@angular/core';
import { ControlQuantityComponent } from '#collection/components';
import type { BinderEntries } from './binder-entries';

/** Minus and plus for the entry that the card page shows. */
@Component({
  selector: 'app-entry-controls',
  imports: [ControlQuantityComponent],
  template: `
    @if (entries().openCard(); as entry) {
      <qv-control-quantity
        [card]="entry"
        [eager]="false"
        [quantity]="entry.quantity"
        [isWanted]="entry.details?.finish === 'foil' || entry.details?.finish === 'etched'"
        (quantityChanged)="entries().changeQuantity(entry, $event)"
      />
    }
  `,
})
export class EntryControlsComponent {
  readonly entries = input.required<BinderEntries>();
}
