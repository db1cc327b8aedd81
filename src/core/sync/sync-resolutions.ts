import { transaction } from '#platform';
import { versionOf, type SyncItem } from './sync-item';
import { SyncError, SyncOperation } from './sync-result';
import { SyncState } from './sync-state';
import type { SyncSteps } from './sync-steps';

/** Writes the stored item over the back end's. If that cannot be read, the conflict stays. */
export async function keepOurs<E extends SyncItem>(steps: SyncSteps<E>, item: E): Promise<void> {
  const { writer } = steps;
  const operation = SyncOperation.UpdateRemote;
  const before = writer.getState(item.id) ?? SyncState.Obsolete;
  steps.begin(item, SyncState.Saving);
  let replaced: E;
  try {
    const remote = await steps._loadItemFromServer(item, operation);
    if (!remote) throw new SyncError('Error loading item from server', { operation, local: item });
    replaced = remote;
  } catch (error) {
    if (before === SyncState.Obsolete) steps.fail(item, before);
    throw error;
  }
  keepOf(steps, replaced);
  const local = writer.get(item.id);
  if (!local || writer.getState(item.id) === SyncState.Deleting) return;
  const held = writer.getPendingEdits(local.id);
  const answer = await steps._saveItemToServer(local, { replaced });
  if (!answer) return;
  writer.confirmPendingEdits(local.id, held);
  steps.outcome.saved.push(answer);
}

/**
 * Gives up the item as it was when the user chose. What has been edited since was no part of that
 * choice, and so is a conflict again.
 */
export async function takeTheirs<E extends SyncItem>(steps: SyncSteps<E>, seen: E): Promise<void> {
  const { writer, outcome } = steps;
  const remote = await steps.loadAndTake(seen, seen);
  transaction(() => {
    steps.commit();
    if (!outcome.updated.length || !keepOf(steps, seen)) return;
    writer.commit(seen.id);
    steps.needsAnotherRun = true;
  });
  const local = writer.get(seen.id);
  const isRefused = !outcome.updated.length && writer.getState(seen.id) !== SyncState.Deleting;
  if (local && isRefused && versionOf(remote) > versionOf(local)) steps.conflict(local, remote);
}

/** Gives the stored item what has to outlive the copy that the user gives up, if it lacks any. */
function keepOf<E extends SyncItem>({ writer, adapter }: SyncSteps<E>, other: E): boolean {
  const local = writer.get(other.id);
  const kept = local && adapter.withKept(local, other);
  if (!kept || kept === local) return false;
  writer.restoreContent(kept);
  return true;
}
