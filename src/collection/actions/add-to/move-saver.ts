import { inject, Service } from '@angular/core';
import { type Binder, BinderSync } from '#collection/core';
import { AuthService, SyncState } from '#core';
import { areBindersDifferent, areDecksDifferent, type Deck, DeckSync } from '#decks/core';
import { Timer } from '#util';
import type { CardMoveSource } from './card-add-to-menu-options';

type List = Pick<CardMoveSource, 'id' | 'type'>;

/** How long a slow line may hold up a move. */
const PATIENCE_MS = 3000;

/**
 * Saves both lists of a move: first the one that the cards reach, and the one that they leave only
 * once the other is saved. Otherwise the user's other devices could have the cards in neither.
 */
@Service()
export class MoveSaver {
  private readonly auth = inject(AuthService);
  private readonly binders = inject(BinderSync);
  private readonly decks = inject(DeckSync);

  /** Asks for what other devices have saved: with an older copy, a move would be a conflict. */
  renew(): void {
    if (!this.isConnected()) return;
    for (const sync of [this.binders, this.decks]) void sync.requestSync();
  }

  /** Waits for a run that is under way, unless that takes long. */
  async renewed(): Promise<void> {
    if (!this.isConnected()) return;
    const runs = Promise.all([this.binders.settled(), this.decks.settled()]);
    await Promise.race([runs, Timer.fn(() => undefined, PATIENCE_MS)]);
  }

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
    const left = canLeave ? this.syncOf(from).writer.get(from.id) : undefined;
    void this.saveInTurn(canReach ? to : undefined, left && { ...from, copy: left });
    return result;
  }

  /** The list that the cards leave stays unsaved if the other one fails, or if it was edited since. */
  private async saveInTurn(
    to: List | undefined,
    from: (List & { copy: Binder | Deck }) | undefined,
  ): Promise<void> {
    if (to) {
      this.save(to);
      if (this.auth.isAuthenticated()) await this.syncOf(to).settled();
      if (!this.hasArrived(to)) return;
    }
    if (from && this.isSame(from, this.syncOf(from).writer.get(from.id), from.copy))
      this.save(from);
  }

  /** A visitor's lists stay on this device. */
  private hasArrived(list: List): boolean {
    const state = this.syncOf(list).writer.getState(list.id);
    return !this.auth.isAuthenticated() || state === SyncState.Synced;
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
    return this.isSame(list, this.savedCopyOf(list), copy);
  }

  private isSame({ type }: List, a: Binder | Deck | undefined, b: Binder | Deck): boolean {
    if (!a || a === b) return !!a;
    return type === 'binder'
      ? !areBindersDifferent(a as Binder, b as Binder)
      : !areDecksDifferent(a as Deck, b as Deck);
  }

  private save(list: List): void {
    const sync = this.syncOf(list);
    if (sync.writer.isUnsaved(list.id)) void sync.commitChanges(list.id);
  }

  private isConnected(): boolean {
    return this.auth.isAuthenticated() && navigator.onLine;
  }

  private syncOf({ type }: List): BinderSync | DeckSync {
    return type === 'binder' ? this.binders : this.decks;
  }
}
