import { DestroyRef, ErrorHandler, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject } from 'rxjs';
import type { EntityStoreWithUI } from '#platform';
import { TaskQueue } from '#util';
import { StorageService } from '../storage';
import type { GuardedWriterOptions } from './guarded-writer';
import { LastSync } from './last-sync';
import { SyncAdapter } from './sync-adapter';
import type { SyncItem, SyncUI } from './sync-item';
import { keepOurs, takeTheirs } from './sync-resolutions';
import type { SyncResult } from './sync-result';
import { SyncResults } from './sync-results';
import { SyncRun } from './sync-run';
import { SyncSession } from './sync-session';
import { SyncResolution } from './sync-state';
import { SyncSteps, type SyncOutcome } from './sync-steps';
import { SyncWindow } from './sync-window';
import { TabSharing } from './tab-sharing';
import { UnsentItems } from './unsent-items';

/**
 * Two-way sync between an entity store and the signed-in user's documents on the back end. An
 * adapter names its event key and supplies the five requests; all the rest is the same for all.
 * Runs and resolutions take turns, and none of their promises fails for a failed request.
 */
export abstract class SyncEngine<
  E extends SyncItem,
  U extends SyncUI<E>,
  S extends object = object,
> extends SyncAdapter<E, U, S> {
  private readonly errors = inject(ErrorHandler);
  private readonly storage = inject(StorageService);
  protected readonly allResults = inject(SyncResults);
  private readonly results = new Subject<SyncResult<E>>();
  private readonly window = new SyncWindow(() => this.sync());
  private readonly sessions = new Set<SyncSession>();
  /** The ids of the items whose saves were refused as outdated since the last listing. */
  private readonly refused = new Set<string>();
  /** The ids of the deleted items whose undo is on offer. */
  private readonly undoable = new Set<string>();

  /** The end of the line of runs and resolutions. */
  private readonly queue = new TaskQueue();
  private waitingRun?: Promise<void>;
  private activeRun?: { done: Promise<void>; session: SyncSession };
  private destroyed = false;

  readonly synced$ = this.results.asObservable();
  /** Where the listing of the user's items stands. */
  readonly lastSync = new LastSync();

  constructor(store: EntityStoreWithUI<E, U, S>, options: GuardedWriterOptions<E>) {
    super(store, options);
    inject(UnsentItems).sendWith(store.name, () => {
      this.undoable.clear();
      return this.syncAgain();
    });
    inject(TabSharing).protect(store.name, this.writer);
    this.auth.deauthenticated$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.window.cancel();
      this.undoable.clear();
      this.lastSync.reset();
    });
    inject(DestroyRef).onDestroy(() => {
      this.destroyed = true;
      for (const session of this.sessions) session.close();
      this.window.cancel();
      this.writer.destroy();
    });
  }

  /** Starts a run, or joins the one that is under way. */
  sync(): Promise<void> {
    const active = this.activeRun;
    if (!active || active.session.ended) return this.syncAgain();
    this.log('Sync already running... Aborted.');
    return active.done;
  }

  /** A run that starts after this call, and so sees everything that was done before it. */
  syncAgain(): Promise<void> {
    if (this.waitingRun) return this.waitingRun;
    const done: Promise<void> = this.enqueue(async () => {
      await this.ready().finally(() => (this.waitingRun = undefined));
      const session = this.openSession();
      this.activeRun = { done, session };
      this.log('Beginning sync');
      const end = this.auth.getUserId() ? this.lastSync.begin() : undefined;
      const steps = await this.perform(session, (steps) =>
        new SyncRun(steps, (e) => this.report(e)).run(),
      );
      end?.(steps?.hasListed ? 'done' : 'failed');
      this.log('Sync complete.');
    });
    return (this.waitingRun = done);
  }

  /** `sync`, but not within three seconds of the last such call; see `SyncWindow`. */
  requestSync(options?: { catchUp?: boolean }): Promise<void> {
    return this.window.request(options);
  }

  /** Resolves when no run or resolution is under way or waiting. */
  async settled(): Promise<void> {
    for (let awaited; awaited !== this.queue.idle();) await (awaited = this.queue.idle());
  }

  async resolveConflict(item: E, resolution: SyncResolution): Promise<void> {
    if (!item || !resolution) throw new Error('Item and SyncResolutionType must be provided.');
    const seen = this.writer.get(item.id);
    const hadEdits = this.writer.hasEdits(item.id);
    const session = this.openSession();
    const resolve = resolution === SyncResolution.Ours ? keepOurs : takeTheirs;
    await this.enqueue(async () => {
      await this.perform(session, async (steps) => {
        const isThere = this.writer.get(item.id) && !this.isMarkedForDeletion(item);
        // An earlier choice has settled it, as after a double tap.
        const isMoot = hadEdits && !this.writer.hasEdits(item.id);
        if (seen && isThere && !isMoot && !session.ended) await resolve(steps, seen);
      });
    });
  }

  /** Commits the item's edits and sends them. */
  commitChanges(id: string): Promise<void> {
    this.writer.commit(id);
    return this.sendCommitted();
  }

  commitPendingEdit(id: string, editId: string): void {
    if (this.writer.commitPendingEdit(id, editId)) void this.sendCommitted();
  }

  private sendCommitted(): Promise<void> {
    // What the user has saved must outlive a crash, and reach the other tabs before they write. In an
    // open transaction the heads are not kept yet, and the edits would be written without them.
    queueMicrotask(() => void this.storage.flush());
    return this.syncAgain();
  }

  /**
   * The next run deletes the item, or the one that follows the end of `undoOffer`. Once deleted, it
   * could only come back under a new id, to which no link leads, and without its saved versions.
   */
  override markForDeletion(item: { id: string }, undoOffer?: Promise<unknown>): void {
    super.markForDeletion(item);
    this.allResults.noteDeletion(item.id);
    if (!undoOffer) return;
    this.undoable.add(item.id);
    const end = () => {
      this.undoable.delete(item.id);
      return this.syncAgain();
    };
    void undoOffer.then(end, end);
  }

  override isUndoable({ id }: { id: string }): boolean {
    return this.undoable.has(id);
  }

  discardChanges(id: string): void {
    this.writer.discard(id);
  }

  /**
   * Undoes a deletion at once, as the page may close during a run. Gives the item as stored: under a
   * new id if a run had removed it. A run that is just deleting it will give it a new id as well.
   */
  async restore(item: E): Promise<E> {
    return this.writer.undelete(item);
  }

  publishSyncEvent(outcome: SyncOutcome<E>): void {
    const changes = outcome.updated.length + outcome.deleted.length + outcome.saved.length;
    const result = { ...outcome, changes, type: this.getSyncEventKey() };
    this.results.next(result);
    this.allResults.publish(result);
  }

  private enqueue(job: () => Promise<void>): Promise<void> {
    return this.queue.run(job).catch((error: unknown) => this.report(error));
  }

  private openSession(): SyncSession {
    const session = new SyncSession(this.auth);
    if (this.destroyed) session.close();
    else this.sessions.add(session);
    return session;
  }

  /**
   * Commits and publishes the work, and gives its steps. Rolls it back, and gives nothing, if it
   * fails or its user has left.
   */
  private async perform(
    session: SyncSession,
    work: (steps: SyncSteps<E>) => Promise<void>,
  ): Promise<SyncSteps<E> | undefined> {
    const steps = new SyncSteps<E>(this.writer, this, session, this.refused);
    try {
      await work(steps);
      if (session.ended) return void steps.rollback();
      steps.commit();
    } catch (error) {
      if (!session.ended) this.report(error);
      return void steps.rollback();
    } finally {
      session.close();
      this.sessions.delete(session);
    }
    if (steps.needsAnotherRun) {
      // Other tabs must have a revived item before it is edited, or they would revive their own.
      void this.storage.flush();
      void this.syncAgain();
    }
    this.publishSyncEvent(steps.outcome);
    return steps;
  }

  private report(error: unknown): void {
    this.errors.handleError(error);
  }
}
