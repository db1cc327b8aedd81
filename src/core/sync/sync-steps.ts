import { transaction } from '#platform';
import { httpStatusOf } from '../api';
import type { GuardedWriter } from './guarded-writer';
import { isMadeFromSave, isMadeWithout, lineageOf, newMark } from './lineage';
import { failIfStillTooLarge, isTooLarge, refusalOf } from './size-refusal';
import type { SyncAdapter } from './sync-adapter';
import type { SyncItem, SyncUI } from './sync-item';
import { SyncError, SyncOperation, type SyncResult } from './sync-result';
import type { SyncSession } from './sync-session';
import { SyncState } from './sync-state';
import type { SyncTransaction } from './sync-transaction';

export type SyncOutcome<E extends SyncItem> = Omit<SyncResult<E>, 'type' | 'changes'>;

/** What the steps use of the guarded writer, whatever else its store holds. */
export type SyncWriter<E extends SyncItem> = Omit<
  GuardedWriter<E, SyncUI<E>>,
  'query' | 'dirtyCheck' | 'storeLoaded'
>;

type SyncHooks<E extends SyncItem> = Omit<SyncAdapter<E, SyncUI<E>>, 'writer' | 'isSyncCapable'>;

/**
 * The steps that one run or one resolution is made of, and its transaction.
 *
 * Sync states and the bookkeeping of our own saves go to the store at once, since they are facts
 * even if the page closes next. Copies and removals wait for `commit`. A copy's version never goes
 * ahead of its content: old content under the new version would pass for being in sync.
 */
export class SyncSteps<E extends SyncItem> {
  readonly outcome: SyncOutcome<E> = {
    updated: [],
    deleted: [],
    saved: [],
    obsolete: [],
    unchanged: [],
    errors: [],
  };
  /** Whether something was left for another run to send. */
  needsAnotherRun = false;
  /** Whether the back end has given the whole list. */
  hasListed = false;

  private readonly queued: SyncTransaction<E>;
  /** The answers to first saves. Taking one is no update. */
  private readonly answers = new Set<E>();
  /** The state of each item before the first step made it SAVING or LOADING. */
  private readonly statesBefore = new Map<string, SyncState>();
  /** What was refused before this run's listing. */
  private refusedEarlier = new Set<string>();

  constructor(
    readonly writer: SyncWriter<E>,
    readonly adapter: SyncHooks<E>,
    readonly session: SyncSession,
    /** The ids of the items that got a 409. The engine keeps them from one run to the next. */
    private readonly refused: Set<string>,
  ) {
    this.queued = adapter.beginTransaction();
  }

  async listRemoteItems(): Promise<E[]> {
    const items = await this.session.request((userId) => this.adapter.getRemoteItems(userId));
    if (!Array.isArray(items)) throw new Error('The back end gave no list.');
    this.hasListed = true;
    this.refusedEarlier = new Set(this.refused);
    this.refused.clear();
    return items;
  }

  /** The ids of those items that the back end has lost, and not deleted. */
  async findLost(missing: readonly E[]): Promise<Set<string>> {
    if (!missing.length) return new Set();
    const ids = missing.map(({ id }) => id);
    try {
      const undeleted = await this.session.request((userId) =>
        this.adapter.findUndeleted(ids, userId),
      );
      return new Set(undeleted);
    } catch (error) {
      throw new SyncError('Error during sync.', { error });
    }
  }

  async _deleteItemRemote(local: E): Promise<void> {
    this.adapter.log('Deleting from remote server', local);
    try {
      await this.session.request((userId) => this.adapter.deleteRemote(local, userId));
    } catch (error) {
      if (httpStatusOf(error) === 404) return;
      this.adapter.log('FAILED: Deleting from remote server', local);
      const operation = SyncOperation.Delete;
      throw new SyncError('Error deleting item on remote server', { operation, local, error });
    }
  }

  _deleteItemLocally(local: E): void {
    this.adapter.log('Deleting from local storage', local);
    try {
      this.adapter.deleteLocal(local);
    } catch (error) {
      const operation = SyncOperation.Delete;
      throw new SyncError('Error deleting item locally', { operation, local, error });
    }
    this.outcome.deleted.push(local);
  }

  /**
   * Sends the item, to be saved over `replaced` if it was not made from that copy. Returns the back
   * end's answer, or nothing if a newer save came first (409), which the next run finds.
   */
  async _saveItemToServer(
    local: E,
    { remote, replaced }: { remote?: E; replaced?: E } = {},
  ): Promise<E | undefined> {
    const before = this.adapter.getSyncState(local);
    const unconfirmed = this.writer.getSent(local.id);
    const { version, updated } = replaced ?? local;
    const lineage = lineageOf({ lineage: [newMark()] }, local, replaced);
    const sent = { ...local, version, updated, lineage };
    this.adapter.log('Saving item to remote server', local);
    transaction(() => {
      this.begin(local, SyncState.Saving);
      this.writer.setSent(local.id, sent);
    });
    try {
      const answer = await this.send(local, { sent, remote });
      if (!answer) throw new Error('The back end did not answer with the saved document.');
      this._updateVersionFromServer(local, answer);
      return answer;
    } catch (error) {
      if (httpStatusOf(error) === 409 && !this.session.ended) {
        this.refused.add(local.id);
        // Once only, or a back end that refuses whatever it gets would be asked without end.
        if (!this.refusedEarlier.has(local.id)) this.needsAnotherRun = true;
        return undefined;
      }
      if (isTooLarge(error) && !this.session.ended) this.writer.setSent(local.id, unconfirmed);
      this.fail(local, before === SyncState.New ? before : SyncState.Failed);
      throw this.saveError(local, error);
    }
  }

  /**
   * Gives back what the back end has lost: the item as it was committed. In a conflict that is the
   * newer copy, which the user has still to choose against.
   */
  async sendAgain(local: E): Promise<void> {
    const committed = this.writer.getCommitted(local.id) ?? local;
    if (this.writer.getState(local.id) !== SyncState.Obsolete) {
      if (await this._saveItemToServer(committed)) this.outcome.saved.push(local);
      return;
    }
    try {
      const answer = await this.send(committed);
      if (answer) this.conflict(local, answer);
    } catch (error) {
      throw this.saveError(local, error);
    }
  }

  /** Fails without a request for an item that was refused for its size and has not shrunk since. */
  private async send(
    local: E,
    { sent = local, remote }: { sent?: E; remote?: E } = {},
  ): Promise<E | null | undefined> {
    const { adapter, session, writer } = this;
    failIfStillTooLarge(local, writer.getRefusal(local.id));
    try {
      const answer = await session.request((userId) =>
        adapter.saveToServer(sent, { userId, remote }),
      );
      writer.setRefusal(local.id, null);
      return answer;
    } catch (error) {
      if (isTooLarge(error) && !session.ended) writer.setRefusal(local.id, refusalOf(local));
      throw error;
    }
  }

  /** Only for an answer that holds the content of `sent`. */
  _updateVersionFromServer(sent: E, answer: E): void {
    const { adapter } = this;
    adapter.log('Merging VERSION from remote server', sent);
    transaction(() => {
      if (!this.writer.acceptSaved(sent, answer)) return;
      if (answer.updated) adapter.setItemUpdatedTime(sent, answer.updated);
      if (answer.version != null) adapter.setItemVersion(sent, adapter.getItemVersion(answer));
    });
    if (adapter.getSyncState(sent) === SyncState.Dirty) this.needsAnotherRun = true;
  }

  /**
   * Counts a save as done if the back end holds the very content that was committed or sent here:
   * another tab has sent it, or the answer got lost, perhaps because the page was closed. What the
   * user has changed since then stays an edit. Returns whether that is so.
   */
  adoptSaved(local: E, remote: E): boolean {
    const { adapter } = this;
    if (adapter.getItemVersion(remote) <= adapter.getItemVersion(local)) return false;
    const copies = [
      adapter.isDirty(local) && local,
      adapter.isUnsaved(local) && this.committedHere(local),
      this.writer.getSent(local.id),
    ];
    const saved = copies.find((copy) => copy && adapter.isSavedCopyOf(remote, copy));
    if (!saved) return false;
    const isUnchanged = saved === local;
    if (!isUnchanged && adapter.getSyncState(local) === SyncState.Obsolete) return false;
    adapter.setSyncState(local, isUnchanged ? SyncState.Saving : SyncState.Dirty);
    this._updateVersionFromServer(saved, remote);
    this.outcome.saved.push(local);
    return true;
  }

  /**
   * Counts a save as done whose answer got lost, and on top of which somebody else has saved.
   * Returns whether that is so, and nothing has been committed here since.
   */
  adoptOvertaken(local: E, remote: E): boolean {
    const sent = this.writer.getSent(local.id);
    const committed = this.committedHere(local) ?? local;
    if (!sent || !isMadeFromSave(remote, sent, local)) return false;
    if (!this.adapter.isSavedCopyOf(committed, sent)) return false;
    this.writer.confirmPendingEdits(local.id);
    this.adapter.setSyncState(local, SyncState.Synced);
    return true;
  }

  /** Whether the back end's copy is newer than all that this device knows, or has sent itself. */
  isUnseen(local: E, remote: E): boolean {
    const { adapter, writer } = this;
    // In a conflict the head is the newer copy.
    const known = [local, writer.getCommitted(local.id), writer.getSent(local.id)];
    return known.every((copy) => {
      if (!copy) return true;
      const isNewer = adapter.getItemVersion(remote) > adapter.getItemVersion(copy);
      return (isNewer || isMadeWithout(remote, copy)) && !adapter.isSavedCopyOf(remote, copy);
    });
  }

  /** Reads the back end's current document. The caller decides what a failure does to the item. */
  async _loadItemFromServer(local: E, operation: SyncOperation): Promise<E | null | undefined> {
    this.adapter.log('Loading from remote server', local);
    try {
      const copy = await this.session.request(() => this.adapter.loadFromServer(local));
      this.adapter.log('Loaded from remote server', local);
      return copy;
    } catch (error) {
      throw new SyncError('Error loading item from server', { operation, local, error });
    }
  }

  /** Reads the item again and queues that copy in place of `read`, or as a new item without it. */
  async loadAndTake(item: E, read?: E): Promise<E> {
    if (read) this.begin(read, SyncState.Loading);
    try {
      const copy = await this._loadItemFromServer(item, SyncOperation.UpdateLocal);
      if (read) this._mergeFromServer(read, copy);
      else if (copy) await this._addItemToLocal(copy);
      if (copy) return copy;
      const operation = SyncOperation.UpdateLocal;
      throw new SyncError('Error adding item locally', { operation, local: item });
    } catch (error) {
      if (read) this.fail(read, SyncState.Failed);
      throw error;
    }
  }

  async _addItemToLocal(copy: E): Promise<void> {
    this.adapter.log('Adding item to local storage', copy);
    try {
      await this.adapter.addToLocal(copy);
    } catch (error) {
      const operation = SyncOperation.UpdateLocal;
      throw new SyncError('Error adding item locally', { operation, local: copy, error });
    }
  }

  _mergeFromServer(local: E, remote: E | null | undefined): void {
    this.adapter.log('Merging from remote server', local);
    try {
      this.adapter.mergeFromServer(local, remote);
    } catch (error) {
      const details = { operation: SyncOperation.UpdateLocal, local, remote, error };
      throw new SyncError('Error processing update from remote server', details);
    }
  }

  /** Queues the answer to a first save, which may hold fields that the back end filled in. */
  takeAnswer(local: E, answer: E): void {
    this.answers.add(answer);
    this._mergeFromServer(local, answer);
  }

  conflict(local: E, remote: E): void {
    this.writer.markConflict(this.adapter.withKept(remote, local));
    this.outcome.obsolete.push({ id: local.id, local, remote });
  }

  begin(item: E, state: SyncState): void {
    const before = this.writer.getState(item.id);
    if (before && !this.statesBefore.has(item.id)) this.statesBefore.set(item.id, before);
    this.adapter.setSyncState(item, state);
  }

  /** After the session's end the store may be somebody else's, so nothing is marked in it. */
  fail(item: E, state: SyncState): void {
    if (!this.session.ended) this.adapter.setSyncState(item, state);
  }

  /** Writes what was queued as one change of the store. */
  commit(): void {
    if (!this.queued.isOpen) return;
    transaction(() => {
      const { taken, revived } = this.queued.commit();
      this.outcome.updated.push(...taken.filter((copy) => !this.answers.has(copy)));
      if (revived.length) this.needsAnotherRun = true;
      this.restoreStates();
    });
  }

  /** Drops what was queued. */
  rollback(): void {
    this.queued.rollback();
    transaction(() => this.restoreStates());
  }

  /** The head, unless it is the back end's copy of a conflict, as also after a failed listing. */
  committedHere(local: E): E | undefined {
    const head = this.writer.getCommitted(local.id);
    const [a, b] = [local, head ?? local].map((copy) => this.adapter.getItemUpdatedTime(copy));
    return a?.getTime() === b?.getTime() ? head : undefined;
  }

  private saveError(local: E, error: unknown): SyncError<E> {
    const details = { operation: SyncOperation.UpdateRemote, local, remote: null, error };
    return new SyncError('Error saving item to remote server', details);
  }

  private restoreStates(): void {
    for (const [id, before] of this.statesBefore) {
      this.writer.moveState(id, SyncState.Saving, before);
      this.writer.moveState(id, SyncState.Loading, before);
    }
  }
}
