/*
 * Changes, clones, moves, features or removes one entry of a binder, mostly with an undo. A page
 * hands in a row that may be outdated, so `read` first merges it with the stored entry, and the
 * menu repeats this when the user chooses. The edits run inside `editUndoably`, whose undo then
 * goes to a toast. The selection lives apart from the binder's cards, so it is adjusted along with
 * them: `limitSelection` cuts it to the copies left, and `selectionSteps` prepares its removal and
 * return.
 */
import { inject, Service } from '@angular/core';
import { getName } from '#cards/core';
import {
  type AddedEntry,
  type Binder,
  type BinderSelection,
  CollectionService,
  findStoredEntry,
  type Listed,
  type QuantityChange,
} from '#collection/core';
import { CardPickerService } from '#search/picker';
import { type ActionMenuEntry, PromptsService } from '#ui';
import { Strings } from '#util';
import { CardAddToMenuService } from '../add-to';
import { ownFinishOf } from '../own-finish-of';
import type {
  BinderCardChangeOptions,
  BinderCardMenuOptions,
  BinderCardVersionOptions,
  BinderRow,
} from './binder-actions-options';
import { BinderMenuContext } from './binder-menu-context';

/** The part of `BinderActionsService` that acts on one entry. */
@Service()
export class BinderEntryActions {
  private readonly addTo = inject(CardAddToMenuService);
  private readonly collection = inject(CollectionService);
  /**
   * Source of the stored binder and selection, which are asked for at each use instead of being
   * kept here.
   */
  private readonly context = inject(BinderMenuContext);
  private readonly picker = inject(CardPickerService);
  private readonly prompts = inject(PromptsService);

  /** Keeps the selection within the new quantity, and offers an undo when the last copy goes. */
  readonly updateBinderCardQuantityDifference = (
    binder: Binder,
    row: BinderRow,
    difference: number,
    options: BinderCardChangeOptions = {},
  ): QuantityChange => {
    // Falls back to the row for a card that the binder doesn't hold yet, so the same call can add
    // a first copy.
    const entry = this.read(binder, row) ?? row;
    const { result, undo } = this.collection.editUndoably(binder.id, () => {
      const change = this.collection.updateBinderCardQuantityDifference(
        binder.id,
        entry,
        difference,
      );
      // Compared with the row as handed in, not with `entry`: the caller needs to learn of a
      // `refId` that its own row lacks.
      if (change.refId && change.refId !== row.refId) options.onRefCreated?.(change);
      // `original + delta` is the quantity after the change. With 4 copies and -2 that is 2, so a
      // selection of 3 drops to 2.
      this.limitSelection(binder, entry, change.original + change.delta, options.selection);
      if (isRemoval(change)) options.onRefRemoved?.(change);
      return change;
    });
    // Other changes give no toast, since the user can reverse them with the opposite step.
    if (isRemoval(result)) {
      // An entry without a finish of its own counts as nonfoil, which the message leaves out.
      const finish = ownFinishOf(entry) ?? 'nonfoil';
      const suffix = finish === 'nonfoil' ? '' : ` - ${Strings.capitalizeFirst(finish)}`;
      this.context.offerUndo(`Removed ${row.name} [${row.set_code}]${suffix}.`, undo);
    }
    return result;
  };

  readonly showCardMenu = (given: Binder, row: BinderRow, options: BinderCardMenuOptions = {}) => {
    const { event, selection, buttons = [] } = options;
    const binder = this.context.current(given);
    const isOwner = this.context.isOwner(binder);
    // Decides whether the entry's actions are offered at all: the user must own the binder, and
    // the binder must hold the entry.
    const when = isOwner && !!this.read(binder, row);
    const isSelected = this.collection.isSelected(selection, row);
    // Splits the caller's buttons by slot and drops the `slot` field. A button without a slot
    // lands at the end, because `undefined` isn't "start".
    const callers = (atStart: boolean) =>
      buttons.flatMap(({ slot, ...button }) => ((slot === 'start') === atStart ? button : []));
    /** The entry is read again when it is chosen, and may be gone by then. */
    const onEntry = (act: (entry: BinderRow) => unknown): ActionMenuEntry => ({
      when,
      // If the entry has gone while the menu was open, choosing does nothing.
      handler: () => {
        const entry = this.read(binder, row);
        return entry && act(entry);
      },
    });

    return this.context.show('card-actions-menu', binder, {
      trigger: event,
      header: 'Card Actions',
      subHeader: nameOf(row),
      entries: [
        {
          text: 'Remove',
          icon: 'trash',
          role: 'destructive',
          event: 'card-remove',
          ...onEntry((entry) => this.remove(binder, entry)),
        },
        ...callers(true),
        {
          text: 'Use as featured card',
          icon: 'star',
          event: 'card-set-as-featured',
          when: isOwner && binder.featuredCard?.id !== row.id,
          // Uses the row itself, because featuring needs only a card and not a stored entry. The
          // same printing isn't offered again.
          handler: () => this.feature(binder, row),
        },
        {
          text: 'Move to deck or binder...',
          icon: 'caret-forward-outline',
          event: 'card-add-move-to',
          ...onEntry((entry) => this.move(binder, entry)),
        },
        {
          text: 'Add to deck or binder...',
          icon: 'add-outline',
          event: 'card-add-move-to',
          ...onEntry((entry) => this.addTo.showAddToMenu(entry, { origin: { id: binder.id } })),
        },
        {
          text: `${isSelected ? 'Remove from' : 'Add to'} selection`,
          icon: isSelected ? 'bag-remove-outline' : 'bag-add-outline',
          event: `card-${isSelected ? 'remove-from' : 'add-to'}-selection`,
          ...onEntry((entry) => this.collection.toggleCardSelected(binder.id, selection, entry)),
          when: when && !!selection,
        },
        {
          text: 'Clone this entry',
          icon: 'copy-outline',
          ...onEntry((entry) => this.cloneCardEntry(binder, entry)),
        },
        {
          text: 'Change version/printing/quantity',
          icon: 'images',
          ...onEntry((entry) => this.showCardVersionSelect(binder, entry, options)),
        },
        ...callers(false),
      ],
    });
  };

  /** Gives the copy. */
  readonly cloneCardEntry = (binder: Binder, row: BinderRow): AddedEntry | null => {
    // Comes before the check, so attempts that fail are counted too.
    this.context.track('card-entry-clone', binder);
    // A row without a `refId` doesn't name one particular entry, so it isn't cloned even if a
    // similar one is stored.
    const entry = row.refId && this.read(binder, row);
    if (!entry) {
      void this.prompts.notifyMessage({ message: 'Unable to clone invalid card entry.' });
      return null;
    }
    // Clearing the `refId` makes the copy an entry of its own. Quantity and details come from the
    // stored entry: a row showing 1 copy of a stored 4 gives a clone of 4.
    const { result, undo } = this.collection.editUndoably(binder.id, () =>
      this.collection.updateBinderCardAdd(
        binder.id,
        { ...entry, refId: undefined },
        entry.quantity,
      ),
    );
    this.context.offerUndo(`Cloned card entry: ${nameOf(row)} [${row.set_name}]`, undo);
    return result;
  };

  readonly showCardVersionSelect = async (
    binder: Binder,
    row: BinderRow,
    { onChangedFn }: BinderCardVersionOptions = {},
  ): Promise<void> => {
    this.context.track('card-version-select', binder);
    // Kept beyond the dialog as the baseline that tells whether the user touched the quantity.
    const shown = this.read(binder, row) ?? row;
    const choice = await this.picker.chooseCardVersion(row.oracle_id, {
      initialSelection: shown,
      initialFinish: ownFinishOf(shown),
      initialQuantity: shown.quantity,
      showIndicators: true,
      showPrices: true,
      showQuantitySelect: true,
    });
    // The dialog may stay open for long, so the entry is read again. A cancelled dialog or a
    // vanished entry ends the action without a toast.
    const [printing, entry] = [choice?.selected, this.read(binder, row)];
    if (!printing?.id || !entry) return;

    // A quantity that the user left alone must not overwrite one that a sync has brought since.
    const quantity = (choice?.quantity !== shown.quantity && choice?.quantity) || entry.quantity;
    // If the picker opened with 4 and still says 4 while the stored entry has gone to 5,
    // `quantity` is 5; had the user picked 3, it would be 3. A choice of 0 also keeps the stored
    // quantity.
    const { undo } = this.collection.editUndoably(binder.id, () => {
      const finish = choice?.finish ?? undefined;
      // The steps below must use `moved`, the entry as it stands after the change, and not
      // `entry`, which still describes the former printing.
      const moved = this.collection.updateBinderCardVersion(binder.id, entry, printing, { finish });
      if (!moved) return;
      this.collection.updateBinderCardQuantity(binder.id, moved, quantity);
      this.limitSelection(binder, moved, quantity);
      const { refId, details } = moved;
      // The page gets the new printing's card fields joined to the entry's own `refId`, details
      // and quantity, enough to replace its row.
      onChangedFn?.({ ...printing, refId, details, quantity }, printing);
    });
    // Names the quantity only if it changed: 4 to 3 reads "Updated to: [3x]", while an unchanged 4
    // reads "Changed to:".
    const change = quantity === entry.quantity ? 'Changed to:' : `Updated to: [${quantity}x]`;
    this.context.offerUndo(`${change} ${printing.set_name}`, undo, () =>
      onChangedFn?.(entry, entry),
    );
  };

  private remove(binder: Binder, entry: BinderRow): void {
    // Must come before the edit, because the selected quantity is noted here and `deselect` wipes
    // it.
    const { deselect, reselect } = this.selectionSteps(binder, entry);
    const { undo } = this.collection.editUndoably(binder.id, () => {
      this.collection.updateBinderCardRemove(binder.id, entry);
      deselect();
    });
    this.context.offerUndo(`Removed ${nameOf(entry)}`, undo, reselect);
  }

  private feature({ id }: Binder, featuredCard: BinderRow): void {
    // Passes only the id and the changed field, so the undo leaves a later rename alone.
    const { undo } = this.collection.editUndoably(id, () =>
      this.collection.updateBinder({ id, featuredCard }),
    );
    this.context.offerUndo(`Set ${nameOf(featuredCard)} as featured card`, undo);
  }

  private move(binder: Binder, entry: BinderRow): Promise<void> {
    // The move happens in another menu, so both steps are handed over as callbacks, to run once
    // the card is added or the move undone.
    const { deselect: onAdd, reselect: onUndo } = this.selectionSteps(binder, entry);
    return this.addTo.showMoveToMenu(entry, { id: binder.id, type: 'binder' }, { onAdd, onUndo });
  }

  /** Takes the entry out of the selection, and puts it back as it was selected. */
  private selectionSteps(binder: Binder, entry: BinderRow) {
    // A function, because the selection may change between the removal and the undo; each step
    // needs the current one.
    const selection = () => this.context.selectionOf(binder);
    // Noted once, up front. With 3 of 4 copies selected, the undo selects 3 again; with 0 it
    // selects nothing.
    const quantity = this.collection.getSelectedQuantity(selection(), entry);
    return {
      deselect: () => this.collection.removeSelected(binder.id, selection(), entry),
      reselect: () => {
        if (quantity) this.collection.setSelected(binder.id, selection(), entry, { quantity });
      },
    };
  }

  /**
   * Lowers the selection to the copies held, and never raises it.
   */
  private limitSelection(
    binder: Binder,
    entry: BinderRow,
    held: number,
    given?: BinderSelection | null,
  ): void {
    const selection = given ?? this.context.selectionOf(binder);
    // 3 selected and 2 held give an excess of 1, which is taken off. At 0 or below the entry
    // leaves the selection altogether.
    const excess = this.collection.getSelectedQuantity(selection, entry) - held;
    if (held <= 0) this.collection.removeSelected(binder.id, selection, entry);
    else if (excess > 0) {
      this.collection.updateSelectedQuantityDifference(binder.id, selection, entry, -excess);
    }
  }

  /** The row with the fields of its stored entry; nothing if the binder doesn't hold it. */
  private read(binder: Binder, row: BinderRow): (BinderRow & Listed) | undefined {
    const stored = findStoredEntry(this.context.current(binder), row);
    if (!stored) return undefined;
    // The row's card fields are those of another printing if the entry has changed it since.
    const card = stored.id === row.id ? row : { name: row.name };
    // The order matters: stored fields win over the row's, and `details` is cleared first so that
    // the row's can't linger when the stored entry has none.
    return { ...card, details: undefined, ...stored };
  }
}

/**
 * Something must have been there before: 2 with -5 is a removal, but 0 with -1 isn't, so no undo
 * is offered for a card that was never held.
 */
function isRemoval({ original, delta }: QuantityChange): boolean {
  return original > 0 && original + delta <= 0;
}

function nameOf(row: BinderRow): string {
  return getName(row, { mode: 'disambiguate' });
}
