import { inject, Service } from '@angular/core';
import { type Binder, BinderSync } from '#collection/core';
import { SyncState } from '#core';
import { areBindersDifferent, areDecksDifferent, type Deck, DeckSync } from '#decks/core';
import type { CardMoveSource } from './card-add-to-menu-options';

type List = Pick<CardMoveSource, 'id' | 'type'>;

/**
 * Saves both lists of a move at once. If the user saved only one, their other devices would have the
 * cards in neither list, or in both.
 */
@Service()
export class MoveSaver {
  private readonly binders = inject(BinderSync);
  private readonly decks = inject(DeckSync);

  /**
   * Other edits of the list that the cards leave wait for "Save". If the list that they reach has
   * edits of its own, the move waits with them.
   */
  saveMove<Move extends { undo: () => void }>(from: List, to: List, move: () => Move): Move {
    const before = this.savedCopyOf(from);
    const done = this.saveBoth(from, to, move);
    return { ...done, undo: () => this.saveBoth(to, from, done.undo, before) };
  }

  /** If `to` was last saved as `holder`, it holds the cards there, and needn't be saved again. */
  private saveBoth<Result>(
    from: List,
    to: List,
    edit: () => Result,
    holder?: Binder | Deck,
  ): Result {
    const isHeld = !!holder && this.isSavedAs(to, holder);
    const canReach = !isHeld && this.isSaved(to);
    const canLeave = (isHeld || canReach) && this.isSaved(from);
    const result = edit();
    if (canReach) this.save(to);
    if (canLeave) this.save(from);
    return result;
  }

  private isSaved(list: List): boolean {
    const { writer } = this.syncOf(list);
    const state = writer.getState(list.id);
    // To save a list is no answer to a conflict, and would take back its deletion.
    const isOpen = state !== SyncState.Obsolete && state !== SyncState.Deleting;
    return isOpen && !writer.isUnsaved(list.id);
  }

  private savedCopyOf(list: List): Binder | Deck | undefined {
    return this.syncOf(list).writer.getCommitted(list.id);
  }

  private isSavedAs(list: List, copy: Binder | Deck): boolean {
    const saved = this.savedCopyOf(list);
    if (!saved || saved === copy) return !!saved;
    return list.type === 'binder'
      ? !areBindersDifferent(saved as Binder, copy as Binder)
      : !areDecksDifferent(saved as Deck, copy as Deck);
  }

  private save(list: List): void {
    const sync = this.syncOf(list);
    if (sync.writer.isUnsaved(list.id)) void sync.commitChanges(list.id);
  }

  private syncOf({ type }: List): BinderSync | DeckSync {
    return type === 'binder' ? this.binders : this.decks;
  }
}
