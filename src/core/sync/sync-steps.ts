import { transaction } from '#platform';
import { httpStatusOf } from '../api';
import type { GuardedWriter } from './guarded-writer';
import type { SyncBackend } from './sync-backend';
import type { SyncItem, SyncUI } from './sync-item';
import { SyncError, SyncOperation, type SyncResult } from './sync-result';
import type { SyncSession } from './sync-session';
import { SyncState } from './sync-state';

export type SyncOutcome<E extends SyncItem> = Omit<SyncResult<E>, 'type' | 'changes'>;

/** What the steps use of the guarded writer, whatever else its store holds. */
export type SyncWriter<E extends SyncItem> = Omit<
  GuardedWriter<E, SyncUI<E>>,
  'query' | 'dirtyCheck' | 'storeLoaded'
>;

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

  private readonly offers: { copy: E; read?: E }[] = [];
  private readonly answers: { copy: E; read: E }[] = [];
  /** The state of each item before the first step made it SAVING or LOADING. */
  private readonly statesBefore = new Map<string, SyncState>();

  constructor(
    readonly writer: SyncWriter<E>,
    readonly backend: SyncBackend<E>,
    readonly session: SyncSession,
  ) {}

  async listRemoteItems(): Promise<E[]> {
    const items = await this.session.request((userId) => this.backend.getRemoteItems(userId));
    if (!Array.isArray(items)) throw new Error('The back end gave no list.');
    return items;
  }

  async deleteRemote(local: E): Promise<void> {
    try {
      await this.session.request((userId) => this.backend.deleteRemote(local, userId));
    } catch (error) {
      if (httpStatusOf(error) === 404) return;
      const operation = SyncOperation.Delete;
      throw new SyncError('Error deleting item on remote server', { operation, local, error });
    }
  }

  /** Sends the item and gives the back end's answer. */
  async save(local: E, remote?: E): Promise<E> {
    const wasNew = this.writer.getState(local.id) === SyncState.New;
    this.begin(local, SyncState.Saving);
    try {
      const answer = await this.session.request((userId) =>
        this.backend.saveToServer(local, { userId, remote }),
      );
      if (!answer) throw new Error('The back end did not answer with the saved document.');
      this.writer.acceptSaved(local, answer);
      if (this.writer.getState(local.id) === SyncState.Dirty) this.needsAnotherRun = true;
      return answer;
    } catch (error) {
      this.fail(local, wasNew ? SyncState.New : SyncState.Failed);
      const details = { operation: SyncOperation.UpdateRemote, local, remote: null, error };
      throw new SyncError('Error saving item to remote server', details);
    }
  }

  /** Reads the back end's current document. The caller decides what a failure does to the item. */
  async load(local: E, operation: SyncOperation): Promise<E | null | undefined> {
    try {
      return await this.session.request(() => this.backend.loadFromServer(local));
    } catch (error) {
      throw new SyncError('Error loading item from server', { operation, local, error });
    }
  }

  /** Reads the item again and queues that copy in place of `read`, or as a new item without it. */
  async loadAndTake(item: E, read?: E): Promise<E> {
    const operation = SyncOperation.UpdateLocal;
    if (read) this.begin(read, SyncState.Loading);
    try {
      const copy = await this.load(item, operation);
      if (copy) return this.take(copy, read);
      if (!read) throw new SyncError('Error adding item locally', { operation, local: item });
      const error = new Error('Must provide both local and remote versions to merge changes.');
      const details = { operation, local: item, remote: null, error };
      throw new SyncError('Error processing update from remote server', details);
    } catch (error) {
      if (read) this.fail(read, SyncState.Failed);
      throw error;
    }
  }

  take(copy: E, read?: E): E {
    this.offers.push({ copy, read });
    return copy;
  }

  /** Queues the answer to a first save, which may hold fields that the back end filled in. */
  takeAnswer(copy: E, read: E): void {
    this.answers.push({ copy, read });
  }

  conflict(local: E, remote: E): void {
    this.writer.markConflict(remote);
    this.outcome.obsolete.push({ id: local.id, local, remote });
  }

  begin({ id }: E, state: SyncState): void {
    const before = this.writer.getState(id);
    if (before && !this.statesBefore.has(id)) this.statesBefore.set(id, before);
    this.writer.setState(id, state);
  }

  /** After the session's end the store may be somebody else's, so nothing is marked in it. */
  fail({ id }: E, state: SyncState): void {
    if (!this.session.ended) this.writer.setState(id, state);
  }

  /** Writes what was queued as one change of the store. */
  commit(): void {
    const { writer, outcome } = this;
    transaction(() => {
      const offers = this.offers.splice(0);
      writer.take(this.answers.splice(0));
      outcome.updated.push(...writer.take(offers));
      for (const { copy } of offers) {
        // Not taken, since it has edits. With its own version it now takes part in sync.
        const state = writer.getState(copy.id);
        if (!state || state === SyncState.Disabled) writer.setState(copy.id, SyncState.Synced);
      }
      if (writer.removeDeleted(outcome.deleted).length) this.needsAnotherRun = true;
      this.restoreStates();
    });
  }

  /** Drops what was queued. */
  rollback(): void {
    transaction(() => this.restoreStates());
  }

  private restoreStates(): void {
    for (const [id, before] of this.statesBefore) {
      this.writer.moveState(id, SyncState.Saving, before);
      this.writer.moveState(id, SyncState.Loading, before);
    }
  }
}
