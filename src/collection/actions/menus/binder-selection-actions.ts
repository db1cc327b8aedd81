/*
 * Builds the bulk menu for a binder's selected entries and carries out what the user picks there.
 * The menu is put together from entries that act on the selected cards, entries that grow or
 * shrink the selection, and a few fixed ones. Handlers that only change the selection go through
 * one helper that writes the new selection and offers the former one as undo. Handlers that act on
 * cards mostly look the selection up in the binder again when they run, because it may have
 * changed while the menu was open.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type CardIndex, listify } from '#cards/core';
import {
  addEntry,
  type Binder,
  type BinderSelection,
  CollectionService,
  getCardCount,
  getEntryCount,
} from '#collection/core';
import { type ActionMenuEntry, PromptsService } from '#ui';
import type { Nil } from '#util';
import { CardAddToMenuService } from '../add-to';
import { ownFinishOf } from '../own-finish-of';
import type { BinderSelectionMenuOptions } from './binder-actions-options';
import { BinderMenuContext } from './binder-menu-context';
import {
  countCopies,
  countEntries,
  describeSize,
  filterSelection,
  listSelected,
  withEntriesSelected,
} from './selection-rules';
import { WholeBinderActions } from './whole-binder-actions';

/** More entries than this are deleted only after a question. */
const DELETE_WITHOUT_ASKING = 25;

const TIPS = {
  editing:
    'TIP: To edit selection quantities and bulk-select/deselect using search results, your binder must be locked.',
  selected:
    'TIP: Tap card image/quantity to add or remove from selection. Use quantity controls to adjust selected quantities. (When binder is locked.)',
  empty:
    'TIP: Long press card image or quantity to enter bulk select mode -- then tap card image/quantity to add or remove from selection.',
};

/** The part of `BinderActionsService` that acts on the selected entries. */
@Service()
export class BinderSelectionActions {
  private readonly addTo = inject(CardAddToMenuService);
  private readonly binders = inject(WholeBinderActions);
  private readonly collection = inject(CollectionService);
  private readonly context = inject(BinderMenuContext);
  private readonly prompts = inject(PromptsService);

  readonly showBulkOperationsMenu = (
    given: Binder,
    selected: BinderSelection | Nil,
    options: BinderSelectionMenuOptions = {},
  ): Promise<void> => {
    // A missing selection becomes an empty one, so the rest of the method and its helpers need no
    // null checks.
    const [binder, selection] = [this.context.current(given), selected ?? {}];
    const hasSelection = getEntryCount(selection) > 0;
    return this.context.show('selection-menu', binder, {
      trigger: options.event,
      header: 'Bulk Actions',
      subHeader: TIPS[options.editing ? 'editing' : hasSelection ? 'selected' : 'empty'],
      entries: [
        ...(hasSelection ? this.cardEntries(binder, selection) : []),
        ...this.selectingEntries(binder, selection, options),
        {
          text: 'Edit selection quantities',
          icon: 'create-outline',
          event: 'selection-menu-exit-edit',
          when: options.editing,
          // Quantities can be adjusted only while the binder is locked, as the editing tip tells
          // the user, so this entry works by leaving edit mode.
          handler: () => this.collection.updateBinderUI(binder.id, { editing: false }),
        },
        {
          text: 'View current selection',
          icon: 'eye-outline',
          event: 'selection-view',
          handler: () => this.context.openTools(binder, 'selection'),
        },
        {
          text: 'Clear selection',
          icon: 'close-outline',
          role: 'destructive',
          event: 'selection-clear',
          when: hasSelection,
          handler: () => this.replace(binder, selection, {}, 'Selection cleared'),
        },
      ],
    });
  };

  /**
   * Passes a list even when nothing is found. An empty list still counts as given entries over
   * there, so it never turns into an offer for the whole binder.
   */
  readonly buySelected = (binder: Binder, selection: BinderSelection): Promise<void> =>
    this.binders.showBulkPurchaseMenu(
      binder,
      listSelected(this.context.current(binder), selection),
    );

  private cardEntries(binder: Binder, selection: BinderSelection): ActionMenuEntry[] {
    const when = this.context.isOwner(binder);
    // A function rather than a value, so that the lookup happens on tap. Entries that have left
    // the binder drop out, and quantities are capped: 4 selected copies of an entry that now holds
    // 3 are listed as 3.
    const list = () => listSelected(this.context.current(binder), selection);
    // Serves both as the entry's text and as the question that a large deletion asks.
    const deleteText = `Delete ${countEntries(getEntryCount(selection))}`;
    return [
      {
        text: deleteText,
        icon: 'trash',
        role: 'destructive',
        when,
        handler: () => this.delete(binder, selection, deleteText),
      },
      {
        text: `Clone ${describeSize(selection)}`,
        icon: 'copy-outline',
        event: 'selection-clone',
        when,
        handler: () => this.clone(binder, selection),
      },
      {
        text: 'Move to deck or binder...',
        icon: 'caret-forward-outline',
        event: 'selection-move-to',
        when,
        handler: () => this.move(binder, selection),
      },
      {
        text: 'Add to deck or binder...',
        icon: 'add-outline',
        event: 'card-add-move-to',
        // Unlike the entries above, this one has no owner condition, since it leaves this binder's
        // cards where they are.
        handler: () => {
          const entries = list();
          // The quantity of the first listed entry stands for the whole list. It is undefined if
          // none of the selected entries is found.
          const initialQuantity = entries[0]?.quantity;
          return this.addTo.showAddToMenu(entries, { origin: { id: binder.id }, initialQuantity });
        },
      },
      {
        text: `Buy or sell ${countCopies(getCardCount(selection))}`,
        icon: 'cart-outline',
        handler: () => {
          // The tracked number counts entries still found in the binder, while the text of the
          // menu entry counts copies.
          this.context.track('selection-bulk-purchase', binder, list().length);
          return this.buySelected(binder, selection);
        },
      },
    ];
  }

  private selectingEntries(
    binder: Binder,
    selection: BinderSelection,
    { editing, cardsInView$ }: BinderSelectionMenuOptions,
  ): ActionMenuEntry[] {
    const count = getEntryCount(selection);
    // Compares entries, not copies. With all 10 entries selected nothing can be added, even if one
    // of them is selected with 1 of its 4 copies, because selecting never raises a quantity that
    // is already set.
    const canGrow = count < getEntryCount(binder.cards);
    // Falsy while editing or when the page gave no search results. The same value hides the
    // entries that need results and makes their handlers do nothing.
    const results$ = !editing && cardsInView$;
    const select = (index: CardIndex) => {
      const message = `Added ${describeSize(index)} to selection`;
      // Entries selected before keep their quantity, so selecting everything does not reset one
      // that the user had set to 1 of 4.
      this.replace(binder, selection, withEntriesSelected(selection, index), message);
    };
    // With A (2 copies), B (1) and C (3) selected and results B and D, 'among' leaves B and
    // 'others' leaves A and C. The message gives the difference: for 'among' that is 3 - 1 entries
    // and 6 - 1 copies, so "2 entries (5 cards)".
    const keep = (part: 'among' | 'others') => (index: CardIndex) => {
      const kept = filterSelection(selection, index, part);
      this.replace(
        binder,
        selection,
        kept,
        `Removed ${describeSize(selection, kept)} from selection`,
      );
    };
    // Takes the first results emitted after the tap and ignores later ones. A stream that fails,
    // or completes without a value, ends in the notice. The failure callback is the second
    // argument of `then`, not a `catch`, so an error thrown by `act` itself is not reported as a
    // failed search.
    const byResults = (act: (results: CardIndex) => void) => () =>
      results$ &&
      firstValueFrom(results$).then(act, () =>
        this.prompts.notifyMessage({
          message: 'The search failed, so the selection was not changed.',
          color: 'danger',
        }),
      );
    return [
      {
        text: 'Select all entries',
        icon: 'add',
        event: 'selection-select-entries',
        when: canGrow,
        handler: () => select(this.context.current(binder).cards),
      },
      {
        text: 'Select all search results',
        icon: 'add',
        event: 'selection-select-search-results',
        when: canGrow && results$,
        handler: byResults(select),
      },
      {
        text: 'Deselect all except current results',
        icon: 'remove',
        event: 'selection-deselect-others',
        when: count && results$,
        handler: byResults(keep('among')),
      },
      {
        text: 'Deselect all search results',
        icon: 'remove',
        event: 'selection-deselect-visible',
        when: count && results$,
        handler: byResults(keep('others')),
      },
    ];
  }

  /** Removes whole entries, however many of their copies are selected. */
  private async delete(binder: Binder, selection: BinderSelection, message: string): Promise<void> {
    const { id } = binder;
    const selected = listify(selection);
    // 25 entries are deleted at once and 26 bring up the question. The answer is not inspected:
    // cancelling rejects the awaited promise, which leaves the method before anything is edited.
    if (selected.length > DELETE_WITHOUT_ASKING) {
      const subHeader = 'This action cannot be un-done.';
      const buttons = [{ text: 'Remove', role: 'destructive' }];
      await this.prompts.verifyProceed({ message, subHeader, cancelVisible: true, buttons });
    }
    // Clearing the selection belongs to the same edit as the removal, so it does not go on
    // pointing at removed entries. What the callback returns comes back as `result`.
    const { result, undo } = this.collection.editUndoably(id, () => {
      this.collection.clearSelectedCards(id);
      return this.collection.updateBinderCardRemoveMany(id, selected);
    });
    const { totalEntriesRemoved: entries, totalCardsRemoved: cards } = result;
    // The numbers come from the removal itself. The last argument puts the selection back, which
    // the user would otherwise have to rebuild after an undo.
    this.context.offerUndo(`Deleted ${countEntries(entries)} (${countCopies(cards)})`, undo, () =>
      this.collection.setBinderSelection(id, selection),
    );
    this.context.track('selection-delete', binder, selected.length);
  }

  private clone(binder: Binder, selection: BinderSelection): void {
    const copies = listSelected(this.context.current(binder), selection).map((entry) => {
      // The copy carries only ids and details, so a finish known from the legacy `foil` flag has
      // to be written into the details or it would be lost. The date of adding is left out, as it
      // belongs to the original.
      const { added: _added, ...details } = { ...entry.details, finish: ownFinishOf(entry) };
      return { card: { id: entry.id, oracle_id: entry.oracle_id, details }, delta: entry.quantity };
    });
    // Adds as many copies as were selected: 2 of an entry's 4 give a delta of 2. The list was
    // completed before the edit, so it does not depend on the draft while that grows.
    const { undo } = this.collection.editUndoably(binder.id, () =>
      this.collection.updateBinderEntries(binder.id, (draft) =>
        copies.forEach(({ card, delta }) => addEntry(draft, card, delta)),
      ),
    );
    this.context.offerUndo(`Cloned ${countEntries(copies.length)}`, undo);
  }

  private move(binder: Binder, selection: BinderSelection): Promise<void> {
    const { id } = binder;
    const entries = listSelected(this.context.current(binder), selection);
    const options = {
      initialQuantity: entries[0]?.quantity,
      // Clearing is handed over as a callback because no destination has been chosen yet. Doing it
      // here would lose the selection of a user who leaves the menu.
      onAdd: () => this.collection.clearSelectedCards(id),
      onUndo: () => this.collection.setBinderSelection(id, selection),
    };
    return this.addTo.showMoveToMenu(entries, { id, type: 'binder' }, options);
  }

  /**
   * The undo writes the whole former selection back, not just the difference, so `former` must be
   * the selection as it was before `next`.
   */
  private replace({ id }: Binder, former: BinderSelection, next: BinderSelection, message: string) {
    this.collection.setBinderSelection(id, next);
    this.context.offerUndo(message, () => this.collection.setBinderSelection(id, former));
  }
}
