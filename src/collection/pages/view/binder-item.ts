/*
 * Gives tiles and rows their common inputs, host listeners and derived state. It is all computed
 * from the inputs, with the view's `entries` answering questions about the row and receiving its
 * presses, so a subclass adds just what is special to its own look.
 */
import { computed, Directive, input } from '@angular/core';
import type { PopulatedBinderEntry } from '#collection/core';
import type { BinderView } from './binder-view';

/** What a tile and a row of the binder view both show of their entry. */
@Directive({
  host: {
    'data-keeps-focus': '',
    '[class.card--active]': 'isActive()',
    '(press)': 'entries().handleCardPressed(row(), $event)',
    '(contextmenu)': 'entries().handleCardPressed(row(), $event)',
  },
})
export abstract class BinderItem {
  readonly row = input.required<PopulatedBinderEntry>();
  readonly view = input.required<BinderView>();
  readonly cached = input(false);
  readonly narrow = input(false);

  protected readonly entries = computed(() => this.view().entries);
  protected readonly editing = computed(() => this.view().mode.editing());
  /**
   * `row` is what the list handed over, while `entry` carries what the binder stores now.
   * Quantities and details are therefore read from here.
   */
  protected readonly entry = computed(() => this.entries().current(this.row()));
  protected readonly finish = computed(() => this.entry().details?.finish);
  protected readonly isFoil = computed(
    () => this.finish() === 'foil' || this.finish() === 'etched',
  );
  protected readonly isActive = computed(() => this.entries().isActive(this.row()));
  protected readonly hasSelection = computed(() => this.entries().selectionTotal() > 0);
  protected readonly selected = computed(() => this.entries().selectedQuantity(this.row()));
  protected readonly canSelect = computed(() => this.view().canEdit() && !this.editing());

  /** What minus and plus change: the copies selected while locked, else the copies held. */
  protected readonly counter = computed(() => {
    const [selected, { quantity }] = [this.selected(), this.entry()];
    const text = selected ? `${selected} / ${quantity}` : '';
    // With 2 of 4 copies selected in a locked binder, this gives the value 2, the maximum 4 and
    // the text `2 / 4`. While editing, the same row gives the value 4 and the maximum -1, with the
    // text unchanged. Without a selection the text is empty.
    return selected && !this.editing()
      ? { value: selected, max: quantity, text }
      : { value: quantity, max: -1, text };
  });
}
