import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { merge } from 'rxjs';
import { binderChanges, BinderSync } from '#collection/core';
import { AuthService, SyncState } from '#core';
import { deckChanges, DeckSync, type PendingEntryEdits } from '#decks/core';
import { transaction } from '#platform';
import { Timer, Uuids } from '#util';
import type { CardMoveSource } from './card-add-to-menu-options';

type List = Pick<CardMoveSource, 'id' | 'type'>;

/** One half of a move, kept with its list until it is saved there. Both have the move's id. */
interface PendingHalf extends PendingEntryEdits {
  /** Whether the cards have come to this list, and not left it. */
  isArrival?: boolean;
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
      .subscribe(() => this.advance());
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
      const leaving = this.halvesOf(from).find((half) => half.id === id && !half.isArrival);
      if (!leaving || leaving.isCommitted) return void this.carryOut(to, from, result.undo);
      // The saved copy of the list that the cards left has never lost them.
      this.forget(from, leaving);
      const { changes } = this.changesOf(to, result.undo);
      this.keep(to, { id: Uuids.generateUUID(), changes });
      this.advance();
    };
    return { ...result, undo: () => transaction(undo) };
  }

  private carryOut<Result>(from: List, to: List, edit: () => Result) {
    return transaction(() => {
      const id = Uuids.generateUUID();
      const leaving = this.changesOf(from, () => this.changesOf(to, edit));
      const arriving = leaving.result;
      this.keep(from, { id, changes: leaving.changes });
      this.keep(to, { id, changes: arriving.changes, isArrival: true });
      this.advance();
      return { id, result: arriving.result };
    });
  }

  /** Commits what may be saved now, arrivals first, and forgets what is saved. */
  private advance(): void {
    transaction(() => {
      for (const isArrival of [true, false]) {
        for (const [list, half] of this.allHalves()) {
          if (!half.isArrival === isArrival) continue;
          const isDue = isArrival || !this.isUnderWay(half);
          if (isDue) this.syncOf(list).commitPendingEdit(list.id, half.id);
          if (half.isSaved || (isDue && this.isLocal(list))) this.forget(list, half);
        }
      }
    });
  }

  /** Whether the cards are not yet saved where they went. A list that is gone has taken them along. */
  private isUnderWay({ id }: PendingHalf): boolean {
    return this.allHalves().some(([, half]) => half.isArrival && half.id === id);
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

  private allHalves(): [List, PendingHalf][] {
    return (['binder', 'deck'] as const).flatMap((type) =>
      this.syncOf({ type })
        .writer.query.getValue()
        .ids.flatMap((id) => this.halvesOf({ id, type }).map((half) => [{ id, type }, half])),
    ) as [List, PendingHalf][];
  }

  private halvesOf(list: List): readonly PendingHalf[] {
    return this.syncOf(list).writer.getPendingEdits(list.id) as readonly PendingHalf[];
  }

  private keep(list: List, half: PendingHalf): void {
    if (!half.changes.length) return;
    this.syncOf(list).writer.setPendingEdits(list.id, [...this.halvesOf(list), half]);
  }

  private forget(list: List, { id, isArrival }: PendingHalf): void {
    const rest = this.halvesOf(list).filter((one) => one.id !== id || one.isArrival !== isArrival);
    this.syncOf(list).writer.setPendingEdits(list.id, rest);
  }

  /** Whether the list stays on this device. */
  private isLocal(list: List): boolean {
    const state = this.syncOf(list).writer.getState(list.id);
    return !this.auth.isAuthenticated() || state === SyncState.Disabled;
  }

  private isConnected(): boolean {
    return this.auth.isAuthenticated() && navigator.onLine;
  }

  private syncOf({ type }: Pick<List, 'type'>): BinderSync | DeckSync {
    return type === 'binder' ? this.binders : this.decks;
  }
}
