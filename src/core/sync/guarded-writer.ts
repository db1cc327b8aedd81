import type { Observable, Subscription } from 'rxjs';
import {
  EntityQueryWithUI,
  type EntityUI,
  transaction,
  type EntityStoreWithUI,
  type EntityTable,
} from '#platform';
import { getOwn, Uuids } from '#util';
import { EntityDirtyCheck } from './entity-dirty-check';
import { isMadeWithout } from './lineage';
import { revivalId } from './revival-id';
import type { SharedItem } from './shared-items';
import type { SizeRefusal } from './size-refusal';
import {
  hasSameContent,
  isTrackedOnServer,
  type PendingEdit,
  versionOf,
  withBookkeepingOf,
  withContentOf,
  withoutBookkeeping,
  type SyncItem,
  type SyncUI,
} from './sync-item';
import { isSyncCapable, isUnsent, SyncState } from './sync-state';

export interface GuardedWriterOptions<E> {
  /** Whether two copies differ in a way that the user would have to commit. */
  isDifferent(a: E, b: E): boolean;
  /** Fields that the application works out by itself (a value in money): changing one is no edit. */
  derivedFields?: readonly (keyof E)[];
  /** Makes a pending edit in another copy of the item. */
  redo?(copy: E, edit: PendingEdit): E;
}

export interface LoadedOptions<E, U> {
  /** The signed-in user, whose own items join the sync. */
  userId: string | null | undefined;
  mayEdit(item: E): boolean;
  /** Fields for each item's UI record, instead of the sync state that the owner decides. */
  ui?: Partial<U>;
}

/**
 * Every write of a deck or binder that is not the user's own edit goes through here: what a loader
 * brings, each step of a sync, every undo. None of them overwrites an edit made meanwhile.
 *
 * Edits are plain updates of the store. The writer notices them, and keeps the head of each edited
 * item in its UI record from the same moment on, so that both are persisted together.
 */
export class GuardedWriter<E extends SyncItem, U extends SyncUI<E>, S extends object = object> {
  readonly query: EntityQueryWithUI<E, U, S>;
  readonly dirtyCheck: EntityDirtyCheck<E, S>;
  private readonly subscription: Subscription;
  /** The items that another tab has replaced since this one last began to save them. */
  private readonly replaced = new Set<string>();

  constructor(
    private readonly store: EntityStoreWithUI<E, U, S>,
    private readonly options: GuardedWriterOptions<E>,
  ) {
    this.query = new EntityQueryWithUI(store);
    this.dirtyCheck = new EntityDirtyCheck(this.query, {
      comparator: options.isDifferent,
      initialHead: (id) => this.keptHead(id),
    });
    this.followKeptHeads(store.getValue().ids);

    let seen: EntityTable<E> = {};
    this.subscription = this.query
      .select(({ entities }): EntityTable<E> => entities)
      .subscribe((entities) => {
        const changed = Object.keys(entities).filter((id) => entities[id] !== getOwn(seen, id));
        seen = entities;
        transaction(() => changed.forEach((id) => this.keepHead(id)));
      });
  }

  get(id: string): E | undefined {
    return this.query.getEntity(id);
  }

  getState(id: string): SyncState | undefined {
    return this.query.ui.getEntity(id)?.syncState;
  }

  /** The item as last committed or synchronised, without the edits that the user may still discard. */
  getCommitted(id: string): E | undefined {
    return this.dirtyCheck.getHead(id) ?? this.get(id);
  }

  /** The copy that was last sent, if the back end has not confirmed it. */
  getSent(id: string): E | null {
    return this.query.ui.getEntity(id)?.sent ?? null;
  }

  setSent(id: string, sent: E | null): void {
    if (sent !== this.getSent(id)) this.writeUI(id, { sent });
  }

  getPendingEdits(id: string): readonly PendingEdit[] {
    return this.query.ui.getEntity(id)?.pendingEdits ?? [];
  }

  setPendingEdits(id: string, edits: readonly PendingEdit[]): void {
    this.writeUI(id, { pendingEdits: edits.length ? edits : null });
  }

  /** To be called once the back end has what was committed, or a copy that held these edits. */
  confirmPendingEdits(id: string, held: readonly PendingEdit[] = []): void {
    const ids = new Set(held.map((edit) => edit.id));
    this.notePendingEdits(id, (edit) =>
      edit.isCommitted || ids.has(edit.id) ? { isCommitted: true, isSaved: true } : edit,
    );
  }

  /** Sets the sync state. Only `add`, `commit` and `undelete` take an item out of DELETING. */
  setState(id: string, state: SyncState): void {
    if (state === SyncState.Saving) this.replaced.delete(id);
    const before = this.getState(id);
    if (before === SyncState.Deleting) return;
    const isDeletion = state === SyncState.Deleting;
    this.writeUI(id, { syncState: state, ...(isDeletion && { deletedAs: before }) });
  }

  getRefusal(id: string): SizeRefusal | null | undefined {
    return this.query.ui.getEntity(id)?.refusal;
  }

  setRefusal(id: string, refusal: SizeRefusal | null): void {
    if (refusal || this.getRefusal(id)) this.writeUI(id, { refusal });
  }

  /** Changes the state only if nobody has changed it since it was set to `from`. */
  moveState(id: string, from: SyncState, to: SyncState): void {
    if (this.getState(id) === from) this.setState(id, to);
  }

  /** Whether all that the back end may lack is the undo of a deletion: nothing was committed. */
  isOnlyUndeleted(id: string): boolean {
    const { syncState, deletedAs } = this.query.ui.getEntity(id) ?? {};
    return syncState === SyncState.New && deletedAs === SyncState.Synced;
  }

  /** Whether the item has edits that are not committed. */
  isUnsaved(id: string): boolean {
    return this.dirtyCheck.isDirty(id, false);
  }

  isUnsaved$(id: string): Observable<boolean> {
    return this.dirtyCheck.isDirty(id);
  }

  /** Whether the item holds anything, committed or not, that the back end may lack. */
  hasEdits(id: string): boolean {
    const [stored, head] = [this.get(id), this.dirtyCheck.getHead(id)];
    if (!stored) return false;
    return isUnsent(this.getState(id)) || (!!head && !this.isSame(head, stored));
  }

  /**
   * Whether the item must stay as it is, against the copy that another tab has made of `base`: it
   * has changed here too, and either holds edits or is the only one whose content has changed.
   */
  prevailsOver({ id, base, item }: SharedItem<E>): boolean {
    const stored = this.get(id);
    if (!stored || [base, item].some((copy) => copy && this.isSame(stored, copy))) return false;
    return this.hasEdits(id) || (!!base && !!item && this.isSame(base, item));
  }

  /** To be called in the transaction that has put another tab's copies and records in place. */
  noteReplaced(ids: readonly string[]): void {
    for (const id of ids) this.replaced.add(id);
    this.followKeptHeads(ids);
  }

  /** Stores an item of the user's own making as NEW, under a new id if it has none. */
  add(item: Omit<E, 'id'> & { id?: string | null }): E {
    const added = { ...item, id: item.id || Uuids.generateUUID() } as E;
    // A copy that kept its original's bookkeeping would pass for an item deleted on the back end.
    if (!this.get(added.id) && isTrackedOnServer(added)) delete added.sourceId;
    transaction(() => {
      this.store.put(added);
      this.writeUI(added.id, { syncState: SyncState.New });
      this.setHead(added.id);
    });
    return added;
  }

  /**
   * Makes the item as it is now its head, and hands it to the sync. A visitor's deleted item can
   * still be opened by its URL, and whoever saves it there wants to keep it. In a conflict the head
   * stays the back end's copy: without a difference, to take that copy would seem to lose nothing.
   */
  commit(id: string): void {
    transaction(() => {
      if (this.getState(id) === SyncState.Deleting)
        this.writeUI(id, { syncState: SyncState.Dirty });
      this.markAsDirty(id);
      if (this.getState(id) !== SyncState.Obsolete) this.setHead(id);
    });
  }

  /**
   * Commits one pending edit, and leaves all others. Returns whether it did: in a conflict the edit
   * waits, since the head is the back end's copy.
   */
  commitPendingEdit(id: string, editId: string): boolean {
    const [stored, head] = [this.get(id), this.getCommitted(id)];
    const edit = this.getPendingEdits(id).find((one) => one.id === editId);
    if (!stored || !head || !edit || edit.isCommitted) return false;
    if (this.getState(id) === SyncState.Obsolete) return false;
    const committed = this.options.redo?.(head, edit) ?? head;
    transaction(() => {
      this.markAsDirty(id);
      this.notePendingEdits(id, (one) => ({ isCommitted: one === edit || one.isCommitted }));
      this.setHead(id, this.options.isDifferent(committed, stored) ? committed : undefined);
    });
    return true;
  }

  /** SAVING and LOADING give way too: that is how a step under way learns of the commit. */
  markAsDirty(id: string): void {
    const state = this.getState(id) ?? SyncState.Synced;
    const isClean = state === SyncState.Synced || this.isOnlyUndeleted(id);
    if (isClean || state === SyncState.Saving || state === SyncState.Loading) {
      this.setState(id, SyncState.Dirty);
    }
  }

  /** Takes back the uncommitted edits, other than the pending ones. */
  discard(id: string): void {
    const head = this.dirtyCheck.getHead(id);
    if (head) this.restoreContent(this.withPendingEdits(head));
  }

  /**
   * For every undo: gives the stored item the content of an earlier copy, as an edit. Its version
   * and times stay, since old ones would put it in conflict with the user's own save.
   */
  restoreContent(earlier: E): void {
    const stored = this.get(earlier.id);
    if (stored) this.store.put(withContentOf(stored, earlier));
  }

  /** Undoes a deletion. An item that is gone already comes back under a new id. */
  undelete(item: E): E {
    const stored = this.get(item.id);
    if (!stored) return this.revive(item);
    if (this.getState(item.id) === SyncState.Deleting) {
      this.writeUI(item.id, { syncState: SyncState.New });
    }
    return stored;
  }

  /**
   * Stores what a loader fetched. An item stays as it is if it has edits, is newer than the copy, or
   * holds a save that the copy was made without.
   */
  storeLoaded(copies: readonly E[], { userId, mayEdit, ui }: LoadedOptions<E, U>): void {
    const isProtected = (copy: E) => {
      const stored = this.get(copy.id);
      if (!stored) return false;
      if (!mayEdit(stored) && !isSyncCapable(this.query.ui.getEntity(copy.id))) return false;
      if (this.hasEdits(copy.id) || versionOf(stored) > versionOf(copy)) return true;
      return isMadeWithout(stored, copy) && !this.isSame(stored, copy);
    };
    transaction(() => {
      const taken = new Set(copies.filter((copy) => !isProtected(copy)));
      this.put([...taken]);
      for (const copy of copies) {
        const { id } = copy;
        const state = this.getState(id);
        if (ui) this.store.ui.update(id, isUnsent(state) ? { ...ui, syncState: state } : ui);
        else if (!mayEdit(copy) && taken.has(copy)) this.setState(id, SyncState.Disabled);
        if (userId && copy.sourceId === userId && !this.getState(id)) {
          this.setState(id, SyncState.Synced);
        }
      }
    });
  }

  /**
   * Puts the back end's copies in place of the items as they were `read` (nothing, for one that was
   * not stored), except where one has been edited, committed or deleted since. Gives those taken.
   */
  take(offers: readonly { copy: E; read?: E }[]): E[] {
    const taken = offers.filter(({ copy, read }) => this.mayTake(copy, read));
    transaction(() => {
      this.put(taken.map(({ copy }) => copy));
      for (const { copy } of taken) this.setState(copy.id, SyncState.Synced);
    });
    return taken.map(({ copy }) => copy);
  }

  /**
   * Takes the reply to our own save. The item keeps its content. Returns whether the reply counts;
   * if so, the caller `stamp`s its version and time in the same transaction.
   */
  acceptSaved(sent: E, answer: E): boolean {
    const { id } = sent;
    const stored = this.get(id);
    if (!stored) return false;
    if (this.replaced.has(id)) {
      // The other tab has saved it too, and whichever save came later is what the back end holds.
      if (versionOf(stored) > versionOf(answer)) return false;
      this.markAsDirty(id);
    }
    const state = this.getState(id);
    const committed = this.dirtyCheck.getHead(id) ?? stored;
    const isAllSent =
      state === SyncState.Saving || (state === SyncState.Dirty && this.isSame(committed, sent));
    const head = isAllSent ? sent : committed;
    transaction(() => {
      const { version, updated } = stored;
      this.store.put({ ...withBookkeepingOf(stored, answer), version, updated });
      this.setSent(id, null);
      if (isAllSent) this.setState(id, SyncState.Synced);
      else if (state !== SyncState.Dirty) return;
      this.setHead(id, this.isSame(stored, head) ? undefined : withBookkeepingOf(head, answer));
      if (isAllSent) this.confirmPendingEdits(id);
    });
    return true;
  }

  stamp(id: string, fields: Pick<SyncItem, 'version' | 'updated'>): void {
    const stored = this.get(id);
    if (stored) this.store.put({ ...stored, ...fields });
  }

  /** The newer copy becomes the head, so that the item shows its edits against the back end's. */
  markConflict(remote: E): void {
    if (this.getState(remote.id) === SyncState.Deleting) return;
    transaction(() => {
      this.setState(remote.id, SyncState.Obsolete);
      this.notePendingEdits(remote.id, ({ isSaved }) => ({ isCommitted: isSaved }));
      this.setHead(remote.id, remote);
    });
  }

  /**
   * Removes items that the back end no longer has. One that holds edits, or whose deletion the user
   * has taken back, lives on under a new id; those are returned.
   */
  removeDeleted(items: readonly E[]): E[] {
    const ids = items.map(({ id }) => id);
    const revived = this.query
      .getMany(ids)
      .filter(({ id }) => this.hasEdits(id) && this.getState(id) !== SyncState.Deleting)
      .map((item) => ({
        item,
        id: revivalId(item, this.query.ui.getEntity(item.id)?.modified),
        pendingEdits: this.getPendingEdits(item.id),
      }));
    return transaction(() => {
      this.store.remove(ids);
      return revived
        .filter(({ id }) => !this.get(id))
        .map(({ item, id, pendingEdits }) => {
          const copy = this.revive(item, id);
          this.setPendingEdits(copy.id, pendingEdits);
          this.notePendingEdits(copy.id, () => ({ isCommitted: true, isSaved: false }));
          return copy;
        });
    });
  }

  destroy(): void {
    this.subscription.unsubscribe();
    this.dirtyCheck.destroy();
  }

  private revive(item: E, id?: string): E {
    return transaction(() => {
      const revived = this.add({ ...(withoutBookkeeping(item) as E), id });
      this.writeUI(revived.id, { formerId: item.id });
      return revived;
    });
  }

  private mayTake(copy: E, read: E | undefined): boolean {
    const stored = this.get(copy.id);
    if (!stored) return !read;
    const state = this.getState(copy.id);
    if (state === SyncState.Loading) return !!read && this.isSame(stored, read);
    if (isUnsent(state) || versionOf(stored) > versionOf(copy)) return false;
    return read ? this.isSame(stored, read) : !this.hasEdits(copy.id);
  }

  private isSame(a: E, b: E): boolean {
    return hasSameContent(a, b, this.options.derivedFields);
  }

  private put(copies: readonly E[]): void {
    const ids = copies.map(({ id }) => id);
    this.store.put(copies);
    this.dirtyCheck.setHead(ids);
    for (const copy of copies) {
      const { id } = copy;
      this.notePendingEdits(id, ({ isSaved }) => ({ isCommitted: isSaved }));
      const changed = this.withPendingEdits(copy);
      if (changed !== copy) this.restoreContent(changed);
      this.keepHead(id);
      this.setSent(id, null);
    }
  }

  /** A committed copy with the pending edits that it lacks. */
  private withPendingEdits(copy: E): E {
    return this.getPendingEdits(copy.id)
      .filter(({ isCommitted }) => !isCommitted)
      .reduce((changed, edit) => this.options.redo?.(changed, edit) ?? changed, copy);
  }

  private notePendingEdits(id: string, note: (edit: PendingEdit) => Partial<PendingEdit>): void {
    const edits = this.getPendingEdits(id);
    if (edits.length)
      this.setPendingEdits(
        id,
        edits.map((one) => ({ ...one, ...note(one) })),
      );
  }

  private setHead(id: string, head?: E): void {
    this.dirtyCheck.rebaseOne(id, head);
    this.keepHead(id);
    if (!head) this.notePendingEdits(id, () => ({ isCommitted: true }));
  }

  private followKeptHeads(ids: readonly string[]): void {
    this.dirtyCheck.setHead(ids, Object.fromEntries(ids.map((id) => [id, this.keptHead(id)])));
  }

  private keptHead(id: string): E | null {
    return this.query.ui.getEntity(id)?.head ?? null;
  }

  private keepHead(id: string): void {
    const head = this.isUnsaved(id) ? this.dirtyCheck.getHead(id) : null;
    if (head !== this.keptHead(id)) this.writeUI(id, { head });
  }

  private writeUI(id: string, fields: Omit<SyncUI<E>, keyof EntityUI>): void {
    this.store.ui.update(id, (record) => ({ ...record, ...fields }));
  }
}
