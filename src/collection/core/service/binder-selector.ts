import { inject, Service } from '@angular/core';
import { CardIndexOperations } from '#decks/core';
import { type Nil, Numbers } from '#util';
import type { EntryRef } from '../editing';
import type { BinderSelection, SelectionEntry } from '../records';
import { BinderAnalyzer, getCardCount, getRefQuantity, hasSameRefId, indexFindRef } from '../rules';
import { CollectionStore } from '../store';

type Selection = BinderSelection | Nil;

/**
 * The part of `CollectionService` that keeps the binder view's selection. Each operation is given
 * the selection as it is shown, and stores the new one; without a binder id it stores nothing.
 */
@Service()
export class BinderSelector {
  private readonly store = inject(CollectionStore);
  private readonly analyzer = inject(BinderAnalyzer);

  readonly getSelectionTotal = getCardCount;
  readonly getSelectedQuantity = getRefQuantity;

  readonly isSelected = (selection: Selection, card: EntryRef): boolean =>
    indexFindRef(selection, card).length > 0;

  readonly setBinderSelection = (binderId: string | Nil, selectedCards: BinderSelection): void => {
    if (binderId) this.store.updateBinderUI(binderId, { selectedCards });
  };

  readonly clearSelectedCards = (binderId: string | Nil): void =>
    this.setBinderSelection(binderId, {});

  readonly toggleCardSelected = (binderId: string | Nil, selection: Selection, card: EntryRef) => {
    if (this.isSelected(selection, card)) this.removeSelected(binderId, selection, card);
    else this.setSelected(binderId, selection, card);
  };

  readonly setSelected = (
    binderId: string | Nil,
    selection: Selection,
    card: EntryRef,
    { quantity = card.quantity }: { quantity?: number } = {},
  ): void => {
    if (this.isSelected(selection, card)) return;
    const entry: SelectionEntry = {
      refId: card.refId,
      quantity: Math.max(Numbers.ensureInteger(quantity), 0),
    };
    this.setBinderSelection(
      binderId,
      CardIndexOperations.instance.indexAddTo(selection ?? {}, card, entry),
    );
  };

  /** Deselects an entry, also one that was selected before it moved to another printing. */
  readonly removeSelected = (binderId: string | Nil, selection: Selection, card: EntryRef) => {
    if (!selection || !this.isSelected(selection, card)) return;
    const isOther = (entry: SelectionEntry) => !hasSameRefId(entry, card);
    this.setBinderSelection(
      binderId,
      this.analyzer.indexFilterCoord(selection, card, isOther, { exact: !card.refId }),
    );
  };

  /** A difference that would take an entry below 0 leaves it as it is. */
  readonly updateSelectedQuantityDifference = (
    binderId: string | Nil,
    selection: Selection,
    card: EntryRef,
    delta: number,
  ): void => {
    const changed = this.analyzer.indexMapAll(
      selection,
      (entry) => {
        const quantity = entry.quantity + Numbers.ensureInteger(delta);
        return quantity < 0 ? entry : { ...entry, quantity };
      },
      { predicate: (entry) => hasSameRefId(entry, card) && (!!card.refId || entry.id === card.id) },
    );
    this.setBinderSelection(
      binderId,
      this.analyzer.indexFilterAll(changed, ({ quantity }) => quantity > 0),
    );
  };
}
