import { ErrorHandler, inject, Service } from '@angular/core';
import type { CardLike, CardRef, Finish } from '#cards/core';
import type { Nil } from '#util';
import {
  addEntry,
  type BinderDraft,
  changeDetails,
  changePrinting,
  changeQuantity,
  type DetailChanges,
  editBinder,
  type EntryRef,
  type QuantityChange,
  removeEntries,
  removeEntry,
  repairFinishes,
  repairRefIds,
  setQuantity,
} from '../editing';
import type { Binder } from '../records';
import { CollectionQuery, CollectionStore } from '../store';
import { BinderSync } from '../sync';

const REPAIRS = [
  { repair: repairRefIds, notice: 'MONITOR: Invalid binder entries were corrected (invalid).' },
  { repair: repairFinishes, notice: 'MONITOR: Invalid binder details were corrected (finishes).' },
];

/** The part of `CollectionService` that changes entries. Each edit is one update of the store. */
@Service()
export class BinderEntryEditor {
  private readonly store = inject(CollectionStore);
  private readonly query = inject(CollectionQuery);
  private readonly sync = inject(BinderSync);
  private readonly errors = inject(ErrorHandler);

  /** Gives the new entry; null for a quantity that is not above 0, or a binder that is gone. */
  readonly updateBinderCardAdd = (binderId: string, card: EntryRef, quantity: number) =>
    this.edit(binderId, (draft) => addEntry(draft, card, quantity)) ?? null;

  /** Gives the quantity removed. */
  readonly updateBinderCardRemove = (binderId: string, card: EntryRef) =>
    this.edit(binderId, (draft) => removeEntry(draft, card)) ?? 0;

  readonly updateBinderCardRemoveMany = (binderId: string, cards: readonly EntryRef[]) =>
    this.edit(binderId, (draft) => removeEntries(draft, cards)) ?? {
      totalCardsRemoved: 0,
      totalEntriesRemoved: 0,
    };

  /** Gives the change in quantity. */
  readonly updateBinderCardQuantity = (binderId: string, card: EntryRef, quantity: number) =>
    this.edit(binderId, (draft) => setQuantity(draft, card, quantity)) ?? 0;

  readonly updateBinderCardQuantityDifference = (
    binderId: string,
    card: EntryRef,
    delta: number,
  ): QuantityChange => this.editOrFail(binderId, (draft) => changeQuantity(draft, card, delta));

  /** Many differences as one edit, which copies a large binder once instead of once for each. */
  readonly updateBinderCardQuantityDifferences = (
    binderId: string,
    changes: readonly { card: EntryRef; delta: number }[],
  ): QuantityChange[] =>
    this.editOrFail(binderId, (draft) =>
      changes.map(({ card, delta }) => changeQuantity(draft, card, delta)),
    );

  /** Any number of the edits of `BinderDraft`, as one. */
  readonly updateBinderEntries = <Result>(binderId: string, edit: (draft: BinderDraft) => Result) =>
    this.editOrFail(binderId, edit);

  readonly updateBinderCardDetails = (
    binderId: string,
    card: EntryRef,
    details: DetailChanges | Nil,
    options?: { deleteNils?: boolean },
  ): void => this.edit(binderId, (draft) => changeDetails(draft, card, details, options));

  /** Gives the entry at its new printing. */
  readonly updateBinderCardVersion = <Card extends EntryRef>(
    binderId: string,
    card: Card,
    next: CardLike & CardRef,
    options?: { finish?: Finish },
  ) => this.edit(binderId, (draft) => changePrinting(draft, card, next, options));

  /** Repairs and commits the stored binder, unless that would commit edits of the user's too. */
  readonly fixIssues = (binder: Binder): Binder => {
    const { id } = binder;
    const stored = this.query.getEntity(id);
    if (!stored || !this.query.mayEdit(stored) || this.sync.isUnsaved(stored)) return binder;
    // A commit would bring it back.
    if (this.sync.isMarkedForDeletion(stored)) return binder;

    const made = this.editOrFail(id, (draft) => REPAIRS.filter(({ repair }) => repair(draft)));
    if (!made.length) return binder;
    void this.sync.commitChanges(id);
    for (const { notice } of made) this.errors.handleError(new Error(notice));
    return this.query.getEntity(id) ?? binder;
  };

  private edit<Result>(id: string, edit: (draft: BinderDraft) => Result): Result | undefined {
    return this.query.hasEntity(id) ? this.editOrFail(id, edit) : undefined;
  }

  private editOrFail<Result>(id: string, edit: (draft: BinderDraft) => Result): Result {
    const stored = this.query.getEntity(id);
    if (!stored) throw new Error(`Could not find binder with id ${id}`);
    const { binder, result } = editBinder(stored, edit);
    this.store.put(binder);
    return result;
  }
}
