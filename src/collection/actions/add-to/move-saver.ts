import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { merge } from 'rxjs';
import { BinderSync } from '#collection/core';
import { AuthService, type PendingEdit, SyncState } from '#core';
import { DeckSync } from '#decks/core';
import { transaction } from '#platform';
import { Timer, Uuids } from '#util';
import type { CardMoveSource } from './card-add-to-menu-options';
import {
  binderChanges,
  changeBinder,
  changeDeck,
  deckChanges,
  type EntryChange,
} from './entry-changes';

type List = Pick<CardMoveSource, 'id' | 'type'>;

/** A move that is not saved in both lists. It is kept with the list that the cards leave. */
interface PendingMove extends PendingEdit {
  id: string;
  to: List;
  lost: readonly EntryChange[];
  gained: readonly EntryChange[];
  /** Whether it is saved in `to`, and so may be saved in the list that the cards leave. */
  hasArrived?: boolean;
  /** Whether the list in which it is being saved has been in conflict since. */
  isContested?: boolean;
}

/** How long a slow line may hold up a move. */
const PATIENCE_MS = 3000;

/**
 * Saves both lists of a move, whatever other edits of them wait for "Save". Cards leave a saved list
 * only once they are saved where they went: otherwise the user's other devices could have them in
 * neither. Until then the move is an edit of the list that they leave, also after a reload.
 */
@Service()
export class MoveSaver {
  private readonly auth = inject(AuthService);
  private readonly binders = inject(BinderSync);
  private readonly decks = inject(DeckSync);

  constructor() {
    merge(this.binders.synced$, this.decks.synced$)
      .pipe(takeUntilDestroyed())
      .subscribe(({ updated }) => this.follow(new Set(updated.map(({ id }) => id))));
  }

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

  /** Makes the move, and saves it and its undo. */
  saveMove<Move extends { undo: () => void }>(from: List, to: List, move: () => Move): Move {
    const { id, result } = this.carryOut(from, to, move);
    const undo = () => {
      const pending = this.pendingOf(from).find((one) => one.id === id);
      if (pending) this.forget(from, pending);
      if (!pending || pending.isCommitted) return void this.carryOut(to, from, result.undo);
      // The saved copy of the other list has never lost the cards.
      const { changes } = this.changesOf(to, result.undo);
      this.commit(to, changes);
    };
    return { ...result, undo: () => transaction(undo) };
  }

  private carryOut<Result>(from: List, to: List, edit: () => Result) {
    return transaction(() => {
      const id = Uuids.generateUUID();
      const leaving = this.changesOf(from, () => this.changesOf(to, edit));
      const { changes: gained, result } = leaving.result;
      const move: PendingMove = { id, to, lost: leaving.changes, gained };
      if (gained.length) {
        this.syncOf(from).writer.setPendingEdits(from.id, [...this.pendingOf(from), move]);
        this.commit(to, gained);
        if (this.isLocal(to)) this.leave(from, move);
        if (this.isLocal(to) && this.isLocal(from)) this.forget(from, move);
      }
      return { id, result };
    });
  }

  /** After each run, and each answer to a conflict. */
  private follow(updated: ReadonlySet<string>): void {
    for (const type of ['binder', 'deck'] as const) {
      for (const id of this.syncOf({ type }).writer.query.getValue().ids) {
        const from = { id, type };
        for (const move of this.pendingOf(from)) {
          transaction(() => this.advance(from, move, updated));
        }
      }
    }
  }

  private advance(from: List, move: PendingMove, updated: ReadonlySet<string>): void {
    const [list, changes] = move.hasArrived ? [from, move.lost] : [move.to, move.gained];
    const state = this.stateOf(list);
    if (state === SyncState.Obsolete) {
      if (!move.isContested) this.note(from, move, { isContested: true });
    } else if (move.isContested && updated.has(list.id)) {
      // The user has taken the other device's copy, which knows nothing of the move.
      this.note(from, move, { isContested: false });
      this.edit(list, changes);
      this.commit(list, changes);
    } else if (state !== SyncState.Synced) return;
    else if (move.hasArrived) this.forget(from, move);
    else this.leave(from, move);
  }

  private leave(from: List, move: PendingMove): void {
    // Its conflict decides first which copy stays.
    if (this.stateOf(from) === SyncState.Obsolete) return;
    this.note(from, move, { hasArrived: true, isContested: false, isCommitted: true });
    if (move.isCommitted) return;
    // "Cancel" has brought the cards back, though they are elsewhere.
    if (!this.syncOf(from).writer.isUnsaved(from.id)) this.edit(from, move.lost);
    this.commit(from, move.lost);
  }

  private changesOf<Result>({ id, type }: List, edit: () => Result) {
    const { binders, decks } = this;
    const [binder, deck] = [binders.writer.get(id), decks.writer.get(id)];
    const result = edit();
    const [newBinder, newDeck] = [binders.writer.get(id), decks.writer.get(id)];
    if (type === 'binder') {
      return { result, changes: binder && newBinder ? binderChanges(binder, newBinder) : [] };
    }
    return { result, changes: deck && newDeck ? deckChanges(deck, newDeck) : [] };
  }

  private edit({ id, type }: List, changes: readonly EntryChange[]): void {
    const [binder, deck] = [this.binders.writer.get(id), this.decks.writer.get(id)];
    if (type === 'binder') {
      if (binder) this.binders.writer.restoreContent(changeBinder(binder, changes));
    } else if (deck) this.decks.writer.restoreContent(changeDeck(deck, changes));
  }

  private commit({ id, type }: List, changes: readonly EntryChange[]): void {
    if (type === 'binder') void this.binders.commitChanges(id, (one) => changeBinder(one, changes));
    else void this.decks.commitChanges(id, (one) => changeDeck(one, changes));
  }

  private pendingOf(list: List): readonly PendingMove[] {
    return this.syncOf(list).writer.getPendingEdits(list.id) as readonly PendingMove[];
  }

  private note(from: List, move: PendingMove, fields: Partial<PendingMove>): void {
    const moves = this.pendingOf(from).map((one) =>
      one.id === move.id ? { ...one, ...fields } : one,
    );
    this.syncOf(from).writer.setPendingEdits(from.id, moves);
  }

  private forget(from: List, { id }: PendingMove): void {
    const rest = this.pendingOf(from).filter((one) => one.id !== id);
    this.syncOf(from).writer.setPendingEdits(from.id, rest);
  }

  private stateOf(list: List): SyncState | undefined {
    return this.syncOf(list).writer.getState(list.id);
  }

  /** Whether the list stays on this device. */
  private isLocal(list: List): boolean {
    return !this.auth.isAuthenticated() || this.stateOf(list) === SyncState.Disabled;
  }

  private isConnected(): boolean {
    return this.auth.isAuthenticated() && navigator.onLine;
  }

  private syncOf({ type }: Pick<List, 'type'>): BinderSync | DeckSync {
    return type === 'binder' ? this.binders : this.decks;
  }
}
