import { DestroyRef, ErrorHandler, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subject, type Observable } from 'rxjs';
import type { EntityStoreWithUI } from '#platform';
import { TaskQueue } from '#util';
import { AuthService } from '../auth';
import { StorageService } from '../storage';
import { GuardedWriter, type GuardedWriterOptions } from './guarded-writer';
import type { SyncBackend, SyncConfig } from './sync-backend';
import { isTrackedOnServer, type SyncItem, type SyncUI } from './sync-item';
import { keepOurs, takeTheirs } from './sync-resolutions';
import type { SyncResult } from './sync-result';
import { SyncResults } from './sync-results';
import { SyncRun } from './sync-run';
import { SyncSession } from './sync-session';
import { DIRTY_STATES, isSyncCapable, SyncResolution, SyncState } from './sync-state';
import { SyncSteps, type SyncOutcome } from './sync-steps';
import { SyncWindow } from './sync-window';
import { TabSharing } from './tab-sharing';

type Identified = Pick<SyncItem, 'id'>;

/**
 * Two-way sync between an entity store and the signed-in user's documents on the back end. An
 * adapter names its event key and supplies the four requests; all the rest is the same for all.
 * Runs and resolutions take turns, and none of their promises fails for a failed request.
 */
export abstract class SyncEngine<
  E extends SyncItem,
  U extends SyncUI<E>,
  S extends object = object,
> implements SyncBackend<E> {
  readonly DIRTY_STATES = DIRTY_STATES;
  readonly writer: GuardedWriter<E, U, S>;

  protected readonly auth = inject(AuthService);
  private readonly errors = inject(ErrorHandler);
  private readonly storage = inject(StorageService);
  private readonly allResults = inject(SyncResults);
  private readonly results = new Subject<SyncResult<E>>();
  private readonly window = new SyncWindow(() => this.sync());
  private readonly sessions = new Set<SyncSession>();

  /** The end of the line of runs and resolutions. */
  private readonly queue = new TaskQueue();
  private waitingRun?: Promise<void>;
  private activeRun?: { done: Promise<void>; session: SyncSession };
  private destroyed = false;

  readonly synced$ = this.results.asObservable();

  constructor(
    store: EntityStoreWithUI<E, U, S>,
    private readonly options: GuardedWriterOptions<E>,
  ) {
    this.writer = new GuardedWriter(store, options);
    inject(TabSharing).protect(store.name, this.writer);
    this.auth.deauthenticated$.pipe(takeUntilDestroyed()).subscribe(() => this.window.cancel());
    inject(DestroyRef).onDestroy(() => {
      this.destroyed = true;
      for (const session of this.sessions) session.close();
      this.window.cancel();
      this.writer.destroy();
    });
  }

  abstract getSyncEventKey(): string;
  abstract getRemoteItems(userId: string): Observable<E[]>;
  abstract loadFromServer(item: E): Observable<E | null | undefined>;
  abstract saveToServer(
    item: E,
    extras: { userId: string; remote?: E },
  ): Observable<E | null | undefined>;
  abstract deleteRemote(item: E, userId: string): Observable<unknown>;

  getConfig(): SyncConfig {
    return { fetchDocumentOnUpdate: false };
  }

  /** Resolves when it is known who is signed in, by which time the store has been restored. */
  async ready(): Promise<void> {
    await this.auth.ready();
  }

  /** Starts a run, or joins the one that is under way. */
  sync(): Promise<void> {
    const active = this.activeRun;
    return active && !active.session.ended ? active.done : this.syncAgain();
  }

  /** A run that starts after this call, and so sees everything that was done before it. */
  syncAgain(): Promise<void> {
    if (this.waitingRun) return this.waitingRun;
    const done: Promise<void> = this.enqueue(async () => {
      await this.ready().finally(() => (this.waitingRun = undefined));
      const session = this.openSession();
      this.activeRun = { done, session };
      await this.perform(session, (steps) => this.createRun(steps).run());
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
    const session = this.openSession();
    const resolve = resolution === SyncResolution.Ours ? keepOurs : takeTheirs;
    await this.enqueue(() =>
      this.perform(session, async (steps) => {
        const isThere = this.writer.get(item.id) && !this.isMarkedForDeletion(item);
        if (seen && isThere && !session.ended) await resolve(steps, seen);
      }),
    );
  }

  /** Commits the item's edits and sends them. */
  commitChanges(id: string): Promise<void> {
    this.writer.commit(id);
    // What the user has saved must outlive a crash, and reach the other tabs before they write.
    void this.storage.flush();
    return this.syncAgain();
  }

  discardChanges(id: string): void {
    this.writer.discard(id);
  }

  /** Stores a new item as NEW, under a new id if it has none. */
  add(item: Omit<E, 'id'> & { id?: string | null }): E {
    return this.writer.add(item);
  }

  /** Undoes a deletion, and gives the item as stored: under a new id if a run had removed it. */
  async restore(item: E): Promise<E> {
    await this.settled();
    return this.writer.undelete(item);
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

  publishSyncEvent(outcome: SyncOutcome<E>): void {
    const changes = outcome.updated.length + outcome.deleted.length + outcome.saved.length;
    const result = { ...outcome, changes, type: this.getSyncEventKey() };
    this.results.next(result);
    this.allResults.publish(result);
  }

  error(...details: unknown[]): void {
    console.error(`${this.getSyncEventKey()}:`, ...details);
  }

  private createRun(steps: SyncSteps<E>): SyncRun<E> {
    return new SyncRun(steps, {
      getLocalItems: () => this.getLocalItems(),
      isDifferent: (a, b) => this.isDifferent(a, b),
      report: (error) => this.report(error),
    });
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

  /** Commits and publishes the work, or rolls it back if it fails or its user has left. */
  private async perform(
    session: SyncSession,
    work: (steps: SyncSteps<E>) => Promise<void>,
  ): Promise<void> {
    const steps = new SyncSteps(this.writer, this, session);
    try {
      await work(steps);
      if (session.ended) return steps.rollback();
      steps.commit();
    } catch (error) {
      if (!session.ended) this.report(error);
      return steps.rollback();
    } finally {
      session.close();
      this.sessions.delete(session);
    }
    if (steps.needsAnotherRun) void this.syncAgain();
    this.publishSyncEvent(steps.outcome);
  }

  private report(error: unknown): void {
    this.errors.handleError(error);
  }
}
