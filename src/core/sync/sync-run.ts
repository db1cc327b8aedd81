import { transaction } from '#platform';
import { isTrackedOnServer, versionOf, type SyncItem } from './sync-item';
import { SyncError } from './sync-result';
import { isUnsent, SyncState } from './sync-state';
import type { SyncSteps } from './sync-steps';

export interface SyncRunHooks<E> {
  getLocalItems(): Promise<E[]>;
  isDifferent(a: E, b: E): boolean;
  report(error: unknown): void;
}

/** Decides, item by item, what one run sends, takes, deletes or flags as a conflict. */
export class SyncRun<E extends SyncItem> {
  constructor(
    private readonly steps: SyncSteps<E>,
    private readonly hooks: SyncRunHooks<E>,
  ) {}

  async run(): Promise<void> {
    const { steps } = this;
    const { writer, outcome } = steps;
    if (!steps.session.userId) {
      outcome.errors.push(new SyncError('Must be authenticated to sync.'));
      return;
    }

    const locals = await this.hooks.getLocalItems();
    for (const local of locals) {
      if (writer.getState(local.id) !== SyncState.Deleting) continue;
      await this.attempt(async () => {
        await steps.deleteRemote(local);
        outcome.deleted.push(local);
      });
    }
    const remaining = locals.filter((local) => !outcome.deleted.includes(local));

    let listed: E[];
    try {
      listed = await steps.listRemoteItems();
    } catch (error) {
      return this.failDirty(remaining, error);
    }

    // Reversed, so that the first of two documents with one id counts.
    const remotes = new Map(listed.toReversed().map((remote) => [remote.id, remote]));
    const localIds = new Set(locals.map(({ id }) => id));
    const unknown = listed.filter((one) => !localIds.has(one.id) && remotes.get(one.id) === one);
    const jobs = transaction(() => [
      ...remaining.map((local) => this.attempt(() => this.reconcile(local, remotes.get(local.id)))),
      ...unknown.map((remote) => this.attempt(() => this.pull(remote))),
    ]);
    await Promise.all(jobs);
  }

  private async reconcile(atStart: E, remote: E | undefined): Promise<void> {
    const { writer, outcome } = this.steps;
    // The listing took its time, so it is the item as stored now that counts.
    const local = writer.get(atStart.id);
    const state = writer.getState(atStart.id);
    if (!local || state === SyncState.Deleting || state === SyncState.Disabled) return;

    if (versionOf(local) !== versionOf(atStart)) {
      // A loader brought this copy, which may be newer than the listing.
      outcome.unchanged.push(local);
    } else if (!isTrackedOnServer(local)) {
      await this.create(local, remote);
    } else if (remote) {
      await this.compare(local, remote);
    } else {
      outcome.deleted.push(local);
    }
  }

  private async create(local: E, remote: E | undefined): Promise<void> {
    const { steps } = this;
    // A new item is listed if the reply to its first save got lost. Another device may have edited
    // it.
    const isEditedElsewhere = remote && versionOf(remote) > versionOf(local) + 1;
    if (isEditedElsewhere && this.hooks.isDifferent(remote, local)) {
      return steps.conflict(local, remote);
    }
    steps.takeAnswer(await steps.save(local), local);
    steps.outcome.saved.push(local);
  }

  private async compare(local: E, remote: E): Promise<void> {
    const { steps } = this;
    const isDirty = isUnsent(steps.writer.getState(local.id));
    const isUnsaved = steps.writer.isUnsaved(local.id);

    if (versionOf(local) < versionOf(remote)) {
      const hasEdits = isDirty || (isUnsaved && this.hooks.isDifferent(remote, local));
      if (hasEdits) steps.conflict(local, remote);
      else await this.pull(remote, local);
    } else if ((isDirty || versionOf(local) > versionOf(remote)) && !isUnsaved) {
      await steps.save(local, remote);
      steps.outcome.saved.push(local);
    } else if (!isDirty && !isUnsaved && this.isSavedAnew(local, remote)) {
      await this.pull(remote, local);
    } else {
      steps.outcome.unchanged.push(local);
    }
  }

  /** A save that arrives after a deletion counts the versions anew, and may meet ours by chance. */
  private isSavedAnew(local: E, remote: E): boolean {
    const isLater = new Date(remote.updated ?? 0) > new Date(local.updated ?? 0);
    return isLater && this.hooks.isDifferent(remote, local);
  }

  private async pull(remote: E, local?: E): Promise<void> {
    const { steps } = this;
    if (!steps.backend.getConfig().fetchDocumentOnUpdate) steps.take(remote, local);
    else await steps.loadAndTake(local ?? remote, local);
  }

  private failDirty(locals: readonly E[], error: unknown): void {
    const { writer, outcome } = this.steps;
    transaction(() => {
      for (const local of locals) {
        const state = writer.getState(local.id);
        if (!isUnsent(state) || state === SyncState.Deleting) continue;
        // NEW is all that tells a deletion that was taken back from one made on another device.
        const isUndeleted = state === SyncState.New && isTrackedOnServer(local);
        if (!isUndeleted) this.steps.fail(local, SyncState.Failed);
        outcome.errors.push(new SyncError('Error during sync.', { local, error }));
      }
    });
  }

  /** One item's failure never stops the others. */
  private async attempt(job: () => Promise<void>): Promise<void> {
    try {
      await job();
    } catch (error) {
      if (this.steps.session.ended) return;
      this.steps.outcome.errors.push(error instanceof Error ? error : new Error(String(error)));
      this.hooks.report(error);
    }
  }
}
