import { Service } from '@angular/core';
import { accountPath, arenaAddress, ArenaApi } from '#decks/core';

export const ArenaStoreServiceAddress = arenaAddress('ArenaStoreServiceAddress');

/** What the user has redeemed in Arena's shop. */
@Service()
export class ArenaStoreService {
  private readonly api = new ArenaApi(ArenaStoreServiceAddress);

  /** The back end expects the id in this body URL-encoded. */
  saveRedeemedCode(arenaUserId: string, code: string) {
    const path = accountPath(arenaUserId, 'store', 'code-redeemed');
    const body = { arenaUserId: encodeURIComponent(arenaUserId), code };
    return this.api.postUntilReached('saveRedeemedCode', path, body, { doc: {} });
  }
}
