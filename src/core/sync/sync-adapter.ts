import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { EntityStoreWithUI } from '#platform';
import { Objects } from '#util';
import { AuthService } from '../auth';
import { GuardedWriter, type GuardedWriterOptions } from './guarded-writer';
import type { SyncBackend, SyncConfig } from './sync-backend';
import {
  hasSameContent,
  isTrackedOnServer,
  type SyncItem,
  type SyncUI,
  versionOf,
} from './sync-item';
import { DIRTY_STATES, isSyncCapable, SyncState } from './sync-state';
import { SyncTransaction } from './sync-transaction';

type Identified = Pick<SyncItem, 'id'>;

/**
 * The hooks of `SyncEngine`: what a run asks about items and does to them. All writes go through
 * the guarded writer, so that no hook can overwrite an edit.
 */
export abstract class SyncAdapter<
  E extends SyncItem,
  U extends SyncUI<E>,
  S extends object = object,
> implements SyncBackend<E> {
  readonly DIRTY_STATES = DIRTY_STATES;
  readonly writer: GuardedWriter<E, U, S>;

  protected readonly auth = inject(AuthService);
  private transaction?: SyncTransaction<E>;

  constructor(
    store: EntityStoreWithUI<E, U, S>,
    private readonly options: GuardedWriterOptions<E>,
  ) {
    this.writer = new GuardedWriter(store, options);
  }

  abstract getSyncEventKey(): string;
  abstract getRemoteItems(userId: string): Observable<E[]>;
  abstract loadFromServer(item: E): Observable<E | null | undefined>;
  abstract saveToServer(
    item: E,
    extras: { userId: string; remote?: E },
  ): Observable<E | null | undefined>;
  abstract deleteRemote(item: E, userId: string): Observable<unknown>;
  abstract findUndeleted(ids: readonly string[], userId: string): Observable<readonly string[]>;

  getConfig(): SyncConfig {
    return { fetchDocumentOnUpdate: false };
  }

  /** Resolves when it is known who is signed in, by which time the store has been restored. */
  async ready(): Promise<void> {
    await this.auth.ready();
  }

  async syncAllowed(): Promise<boolean> {
    return this.auth.isAuthenticated();
  }

  /** Opens a transaction, or returns the one that is open. */
  beginTransaction(): SyncTransaction<E> {
    if (!this.transaction?.isOpen) {
      this.transaction = new SyncTransaction<E>(this.writer, this.getSyncEventKey());
    }
    return this.transaction;
  }

  commitTransaction(): void {
    this.openTransaction().commit();
  }

  /** Queues a back-end item that this device lacks. */
  async addToLocal(item: E): Promise<E> {
    this.openTransaction().add(item);
    return item;
  }

  /** Queues the back end's copy to replace `local`, unless that is edited before the commit. */
  mergeFromServer(local: E | null | undefined, remote: E | null | undefined): void {
    if (!local || !remote) {
      throw new Error('Must provide both local and remote versions to merge changes.');
    }
    this.openTransaction().change(local, remote);
  }

  deleteLocal(item: E): void {
    this.openTransaction().delete(item);
  }

  /** Resolves at once: stores persist themselves. */
  persistChangesLocally(): Promise<void> {
    return Promise.resolve();
  }

  getItemIdentifier(item: Identified | null | undefined): string | null {
    return item?.id ?? null;
  }

  getItemVersion(item: E): number {
    return versionOf(item);
  }

  setItemVersion(item: Identified, version: number): void {
    this.stamp(item, { version });
  }

  getItemUpdatedTime(item: E): Date {
    return new Date(item.updated ?? 0);
  }

  setItemUpdatedTime(item: Identified, updated: string | Date): void {
    this.stamp(item, { updated });
  }

  /** Stores a new item as NEW, under a new id if it has none. */
  add(item: Omit<E, 'id'> & { id?: string | null }): E {
    return this.writer.add(item);
  }

  markForDeletion({ id }: Identified): void {
    this.writer.setState(id, SyncState.Deleting);
  }

  markAsDirty({ id }: Identified): void {
    this.writer.markAsDirty(id);
  }

  /** The items that take part in sync. */
  async getLocalItems(): Promise<E[]> {
    await this.ready();
    const { query } = this.writer;
    return query.getAll({ filterBy: ({ id }) => isSyncCapable(query.ui.getEntity(id)) });
  }

  getSyncState({ id }: Identified): SyncState {
    return this.writer.getState(id) ?? SyncState.New;
  }

  setSyncState({ id }: Identified, state: SyncState): void {
    this.writer.setState(id, state);
  }

  isSyncCapable(ui: Pick<U, 'syncState'> | null | undefined): boolean {
    return isSyncCapable(ui);
  }

  isTrackedOnServer(item: E): boolean {
    return isTrackedOnServer(item);
  }

  /** Whether the item's state is one of the `DIRTY_STATES`. */
  isDirty(item: Identified): boolean {
    return DIRTY_STATES.includes(this.getSyncState(item));
  }

  /** Whether the item has edits that are not committed. */
  isUnsaved({ id }: Identified): boolean {
    return this.writer.isUnsaved(id);
  }

  /** Whether a deletion has to wait, since the user may still undo it. */
  isUndoable(_item: Identified): boolean {
    return false;
  }

  isMarkedForDeletion(item: Identified): boolean {
    return this.getSyncState(item) === SyncState.Deleting;
  }

  isDifferent(a: E | null | undefined, b: E | null | undefined): boolean {
    return !!a && !!b && this.options.isDifferent(a, b);
  }

  /** Whether the copy matches the stored item of its id. */
  isEquivalent(copy: E): boolean {
    return !this.isDifferent(copy, this.writer.get(copy.id));
  }

  /** Whether the back end's copy is what saving `sent` would make, also where no diff looks. */
  isSavedCopyOf(remote: E, sent: E): boolean {
    const [a, b] = [Objects.clone(this.asSaved(remote)), Objects.clone(this.asSaved(sent))];
    return hasSameContent(a, b, this.options.derivedFields);
  }

  error(...details: unknown[]): void {
    console.error(`${this.getSyncEventKey()}:`, ...details);
  }

  /** In a conflict: gives the copy with what has to outlive the other one, whichever is chosen. */
  withKept(copy: E, _other: E): E {
    return copy;
  }

  /** Receives the trace of every run and prints nothing. Override it to follow a run. */
  log(text: string, item?: E): void;
  log(): void {
    // Silent.
  }

  /** The item without what a save drops from it or the back end adds to it. */
  protected asSaved(item: E): E {
    return item;
  }

  /**
   * Does nothing while the back end's content is still to come, as in a conflict or before the
   * commit: old content under the new version would pass for being in sync.
   */
  private stamp({ id }: Identified, fields: Pick<SyncItem, 'version' | 'updated'>): void {
    const isQueued = this.transaction?.isOpen && this.transaction.replaces(id);
    if (!isQueued && this.writer.getState(id) !== SyncState.Obsolete) this.writer.stamp(id, fields);
  }

  private openTransaction(): SyncTransaction<E> {
    if (this.transaction?.isOpen) return this.transaction;
    throw new Error(`${this.getSyncEventKey()}: Transaction has not been started.`);
  }
}
