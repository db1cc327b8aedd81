/*
 * Plans which copies go to a target and writes them to the stores of binders and decks. In a move
 * the source is edited first, and the transfers that result are all that the target receives; an
 * add plans them from the offered cards alone. Both edits and their undo run in transactions, so
 * that the two lists change together.
 */
import { inject, Service } from '@angular/core';
import { CollectionService, sumQuantities } from '#collection/core';
import { type DeckCard, DecksService, type DeckZoneKey, zoneOf } from '#decks/core';
import { transaction } from '#platform';
import type { CardMergeMode } from '#search/picker';
import type { Nil } from '#util';
import type { CardListType, CardMoveSource } from './card-add-to-menu-options';
import { handleBinderMerge, handleDeckMerge } from './merge-transfers';
import { takeFromBinder, takeFromDeck } from './take-copies';
import { type OfferedCard, planTransfers, type Transfer, type TransferChoice } from './transfer';

export interface TransferTarget {
  id: string;
  type: CardListType;
  /** Defaults to "main". */
  zone?: DeckZoneKey | Nil;
  /** Defaults to "append". */
  merge?: CardMergeMode | Nil;
}

/** Adds or moves cards, with one update of each list. It reads the lists as they are stored now. */
@Service()
export class CardAddToOperations {
  private readonly collection = inject(CollectionService);
  private readonly decks = inject(DecksService);

  /** Gives the number of copies that arrived. If the target is gone it fails, and nothing changes. */
  transfer(
    offered: readonly OfferedCard[],
    choice: TransferChoice,
    target: TransferTarget,
    source?: CardMoveSource,
  ): { copies: number; undo: () => void } {
    return transaction(() => {
      // The source has the last word on quantities. If 5 copies are asked for and it holds 2, the
      // transfers sum to 2, and that is what arrives and is reported.
      const leaving = source
        ? this.edit(source, () => this.handleRemoveFromSource(offered, choice, source))
        : { result: planTransfers(offered, choice), undo: undefined };
      const arriving = this.edit(target, () => this.merge(leaving.result, target));
      const undo = () =>
        transaction(() => {
          // Taken back in reverse order, the target first. An add has no source, so its second
          // undo is missing.
          arriving.undo();
          leaving.undo?.();
        });
      return { copies: sumQuantities(leaving.result), undo };
    });
  }

  /**
   * A source that is gone gives no transfers, which ends as a move of 0 copies and not as an
   * error.
   */
  private handleRemoveFromSource(
    offered: readonly OfferedCard[],
    choice: TransferChoice,
    { id, type, zone }: CardMoveSource,
  ): Transfer[] {
    if (type === 'binder') {
      if (!this.collection.query.hasEntity(id)) return [];
      // Planning happens inside the update, because takeFromBinder works on the draft while
      // planTransfers asks it for copies.
      return this.collection.updateBinderEntries(id, (draft) =>
        planTransfers(offered, choice, takeFromBinder(draft)),
      );
    }
    const deck = this.decks.query.getEntity(id);
    if (!deck) return [];
    const { take, changedZones } = takeFromDeck(deck, zone);
    const transfers = planTransfers(offered, choice, take);
    // changedZones() is read only after planning, when the copies have been taken. If none were,
    // the deck is not written.
    if (transfers.length) this.writeZones(id, changedZones());
    return transfers;
  }

  private merge(transfers: readonly Transfer[], target: TransferTarget): void {
    const { id } = target;
    const [zone, mode] = [target.zone ?? 'main', target.merge ?? 'append'];
    // Tested before the target is looked up, so an empty move neither writes to a missing deck nor
    // fails on it.
    if (!transfers.length) return;
    if (target.type === 'binder') {
      return this.collection.updateBinderEntries(id, (draft) =>
        handleBinderMerge(draft, transfers, mode),
      );
    }
    const deck = this.decks.query.getEntity(id);
    if (!deck) throw new Error(`Could not find deck with id ${id}`);
    this.writeZones(id, { [zone]: handleDeckMerge(zoneOf(deck, zone), transfers, mode) });
  }

  /**
   * Both ways of changing a deck end here, so each write also sets the version being previewed to
   * null.
   */
  private writeZones(id: string, zones: Partial<Record<DeckZoneKey, DeckCard[]>>): void {
    this.decks.updateDeck({ id, ...zones });
    this.decks.setPreviewingChangeVersion(id, null);
  }

  /**
   * Wraps a change so that the store returns its result with an undo. A type other than "binder"
   * is treated as a deck.
   */
  private edit<Result>({ id, type }: CardMoveSource, edit: () => Result) {
    return type === 'binder'
      ? this.collection.editUndoably(id, edit)
      : this.decks.editUndoably(id, edit);
  }
}
