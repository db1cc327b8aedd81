import { md5 } from '#util';
import { type SyncItem, withoutBookkeeping } from './sync-item';

/**
 * The UUID under which an item that was deleted elsewhere comes back. Two tabs that hold the same
 * edits work out the same one, so that it comes back once. Another device's edits get another.
 */
export function revivalId(item: SyncItem, modified: unknown): string {
  const digest = md5(JSON.stringify([item.id, modified, withoutBookkeeping(item)]));
  return digest.replace(/^(.{8})(.{4}).(.{3}).(.{3})/, '$1-$2-4$3-8$4-');
}
