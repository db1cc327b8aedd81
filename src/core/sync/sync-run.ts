import { transaction } from '#platform';
import { isMadeWithout } from './lineage';
import type { SyncItem } from './sync-item';
import { SyncError } from './sync-result';
import { isUnsent, SyncState } from './sync-state';
import type { SyncSteps } from './sync-steps';

/** Decides, item by item, what one run sends, takes, deletes or flags as a conflict. */
export class SyncRun<E extends SyncItem> {
  /** The ids of the missing items that were not deleted. Absent when the back end couldn't tell. */
  private lost?: ReadonlySet<string>;

  constructor(
    private readonly steps: SyncSteps<E>,
    private readonly report: (error: unknown) => void,
  ) {}

  async run(): Promise<void> {
    const { steps } = this;
    const { adapter, outcome } = steps;
    if (!(await adapter.syncAllowed())) {
      outcome.errors.push(new SyncError('Must be authenticated to sync.'));
      return;
    }

    const locals = await adapter.getLocalItems();
    let listed: E[];
    try {
      listed = await steps.listRemoteItems();
    } catch (error) {
      return this.failDirty(locals, error);
    }

    const idOf = (item: E) => adapter.getItemIdentifier(item);
    // Reversed, so that the first of two documents with one id counts.
    const remotes = new Map(listed.toReversed().map((remote) => [idOf(remote), remote]));
    const localIds = new Set(locals.map(idOf));
    const unknown = listed.filter(
      (one) => !localIds.has(idOf(one)) && remotes.get(idOf(one)) === one,
    );
    const missing = locals.filter(
      (local) =>
        !remotes.has(idOf(local)) &&
        !adapter.isMarkedForDeletion(local) &&
        adapter.isTrackedOnServer(local) &&
        local.sourceId === steps.session.userId,
    );
    await this.attempt(async () => void (this.lost = await steps.findLost(missing)));

    const jobs = transaction(() => [
      ...locals.map((local) => this.attempt(() => this.reconcile(local, remotes.get(idOf(local))))),
      ...unknown.map((remote) => this.attempt(() => this.pull(remote))),
    ]);
    adapter.log('Running jobs');
    await Promise.all(jobs);
  }

  private async reconcile(atStart: E, remote: E | undefined): Promise<void> {
    const { steps } = this;
    const { writer, adapter, outcome } = steps;
    // The listing took its time, so it is the item as stored now that counts.
    const local = writer.get(atStart.id);
    const state = writer.getState(atStart.id);
    if (!local || state === SyncState.Disabled) return;
    if (state === SyncState.Deleting) return this.settleDeletion(local, remote);

    if (adapter.getItemVersion(local) !== adapter.getItemVersion(atStart)) {
      // A loader brought this copy, which may be newer than the listing.
      outcome.unchanged.push(local);
      return;
    }
    // The back end still has it, so the undone deletion has changed nothing there.
    if (remote && writer.isOnlyUndeleted(local.id)) writer.setState(local.id, SyncState.Synced);
    if (remote && steps.adoptSaved(local, remote)) return;
    const isSaved = !!remote && steps.adoptOvertaken(local, remote);
    if (!isSaved && !adapter.isTrackedOnServer(local)) await this.create(local, remote);
    else if (remote) await this.compare(local, remote);
    else await this.settleMissing(local);
  }

  /** Deletes the item, unless another device has saved what the user had not seen when deleting. */
  private async settleDeletion(local: E, remote: E | undefined): Promise<void> {
    const { steps } = this;
    if (steps.adapter.isUndoable(local)) return void steps.outcome.unchanged.push(local);
    if (remote && steps.isUnseen(local, remote)) {
      steps.writer.undelete(local);
      steps.writer.setState(local.id, SyncState.Synced);
      return this.pull(remote, local);
    }
    await steps._deleteItemRemote(local);
    steps._deleteItemLocally(local);
  }

  private async settleMissing(local: E): Promise<void> {
    const { steps, lost } = this;
    if (lost?.has(local.id)) await steps.sendAgain(local);
    else if (lost) steps._deleteItemLocally(local);
    else steps.outcome.unchanged.push(local);
  }

  private async create(local: E, remote: E | undefined): Promise<void> {
    const { steps } = this;
    steps.adapter.log('Item is NEW', local);
    // Another device has saved the item, as when a visitor's browser profile was copied before.
    if (remote) return steps.conflict(local, remote);
    const answer = await steps._saveItemToServer(local);
    if (!answer) return;
    steps.takeAnswer(local, answer);
    steps.outcome.saved.push(local);
  }

  private async compare(local: E, remote: E): Promise<void> {
    const { steps } = this;
    const { adapter, outcome } = steps;
    const [isDirty, isUnsaved] = [adapter.isDirty(local), adapter.isUnsaved(local)];
    const lead = adapter.getItemVersion(local) - adapter.getItemVersion(remote);

    const committed = isUnsaved ? steps.committedHere(local) : local;
    const haveParted = this.haveParted(local, remote);
    if (haveParted && adapter.isDifferent(remote, local)) {
      adapter.log('Local and server version have parted', local);
      steps.conflict(local, remote);
    } else if (lead < 0) {
      adapter.log('Local version is OBSOLETE', local);
      const hasEdits = isDirty || (isUnsaved && !adapter.isEquivalent(remote));
      adapter.log(hasEdits ? 'Local version is DIRTY or UNSAVED' : 'Local version is CLEAN', local);
      if (hasEdits) steps.conflict(local, remote);
      else await this.pull(remote, local);
    } else if ((isDirty || lead > 0) && !committed) {
      adapter.log('Server version is OBSOLETE, but Local version is UNSAVED', local);
      outcome.unchanged.push(local);
    } else if (committed && (isDirty || lead > 0)) {
      adapter.log('Server version is OBSOLETE', local);
      // The whole copy that is ahead of a restored backup tells its version and lineage. A patch can't.
      const extras = haveParted ? { replaced: remote } : lead > 0 ? {} : { remote };
      if (await steps._saveItemToServer(committed, extras)) outcome.saved.push(local);
    } else if (!isUnsaved && this.isSavedAnew(local, remote)) {
      await this.pull(remote, local);
    } else {
      outcome.unchanged.push(local);
    }
  }

  /** Whether each copy holds a save that the other was made without, as after a restored backup. */
  private haveParted(local: E, remote: E): boolean {
    const { adapter } = this.steps;
    const isAhead = adapter.getItemVersion(local) > adapter.getItemVersion(remote);
    const [earlier, later] = isAhead ? [remote, local] : [local, remote];
    return isMadeWithout(earlier, later);
  }

  /** A save that arrives after a deletion counts the versions anew, and may meet ours by chance. */
  private isSavedAnew(local: E, remote: E): boolean {
    const { adapter } = this.steps;
    const isLater = adapter.getItemUpdatedTime(remote) > adapter.getItemUpdatedTime(local);
    return isLater && adapter.isDifferent(remote, local);
  }

  private async pull(remote: E, local?: E): Promise<void> {
    const { steps } = this;
    const { fetchDocumentOnUpdate } = steps.adapter.getConfig();
    if (fetchDocumentOnUpdate) await steps.loadAndTake(local ?? remote, local);
    else if (local) steps._mergeFromServer(local, remote);
    else await steps._addItemToLocal(remote);
  }

  private failDirty(locals: readonly E[], error: unknown): void {
    const { writer, outcome } = this.steps;
    transaction(() => {
      for (const local of locals) {
        if (!isUnsent(writer.getState(local.id))) continue;
        // An undone deletion stays one, or the item would pass for edited.
        if (!writer.isOnlyUndeleted(local.id)) this.steps.fail(local, SyncState.Failed);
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
      this.report(error);
    }
  }
}
