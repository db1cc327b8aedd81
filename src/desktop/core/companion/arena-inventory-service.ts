/*
 * Reads and posts an account's inventory, its changes and its redeemed wildcards through one API
 * client. The inventory itself goes out with a plain post, since a later one replaces it. Changes
 * and redemptions use postUntilReached, because no later event repeats them.
 */
import { Service } from '@angular/core';
import { emptyPageResult } from '#core';
import { accountPath, arenaAddress, ArenaApi } from '#decks/core';

export const ArenaInventoryServiceAddress = arenaAddress('ArenaInventoryServiceAddress');

/** Gold, gems, wildcards and their changes. They are passed through as the log has them. */
@Service()
export class ArenaInventoryService {
  private readonly api = new ArenaApi(ArenaInventoryServiceAddress);

  getInventory(arenaUserId: string) {
    const path = accountPath(arenaUserId, 'inventory');
    return this.api.get<{ doc: unknown }>('getInventory', path, { doc: [] });
  }

  saveInventory(arenaUserId: string, inventory: unknown) {
    return this.api.post('saveInventory', accountPath(arenaUserId, 'inventory'), inventory);
  }

  saveInventoryDelta(arenaUserId: string, delta: object) {
    const path = accountPath(arenaUserId, 'inventory', 'delta');
    // One change is sent as "delta", and several as "deltas" by the next method, both to the same
    // path.
    return this.api.postUntilReached('saveInventoryDelta', path, { delta }, { docs: [] });
  }

  saveInventoryDeltas(arenaUserId: string, deltas: object[]) {
    const path = accountPath(arenaUserId, 'inventory', 'delta');
    return this.api.postUntilReached('saveInventoryDeltas', path, { deltas }, { docs: [] });
  }

  getInventoryDeltas(arenaUserId: string, page = 1) {
    // The empty last part sets this path apart from the one to which changes are posted.
    const path = accountPath(arenaUserId, 'inventory', 'delta', '');
    return this.api.get('getInventoryDeltas', path, emptyPageResult<object>(), { query: { page } });
  }

  /** The back end expects the id in this body URL-encoded. */
  saveRedeemedWildcards(arenaUserId: string, cards: unknown[]) {
    const path = accountPath(arenaUserId, 'inventory', 'wildcards-redeemed');
    // For the account Ada#1 the body holds "Ada%231".
    const body = { arenaUserId: encodeURIComponent(arenaUserId), cards };
    return this.api.postUntilReached('saveRedeemedWildcards', path, body);
  }
}
