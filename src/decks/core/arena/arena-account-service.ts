/*
 * Reads and links the Arena accounts of the signed-in user. The user id is read anew on each call,
 * and without one no request is made: the empty reply is emitted at once.
 */
import { inject, Service } from '@angular/core';
import { map, type Observable, of } from 'rxjs';
import { AuthService, type DocResult, emptyPageResult, type PagedResult } from '#core';
import { arenaAddress, ArenaApi } from './arena-api';

export const ArenaAccountServiceAddress = arenaAddress('ArenaAccountServiceAddress');

export interface ArenaAccount {
  /** The player's screen name, "#" and a number. */
  arenaUserId: string;
}

const pathOf = (userId: string) => ['users', userId, 'arena', 'accounts'];

/** The user's accounts in Arena. There are none for a visitor, or when asking fails. */
@Service()
export class ArenaAccountService {
  private readonly api = new ArenaApi(ArenaAccountServiceAddress);
  private readonly auth = inject(AuthService);

  getArenaAccounts(): Observable<PagedResult<ArenaAccount>> {
    const [userId, none] = [this.auth.getUserId(), emptyPageResult<ArenaAccount>()];
    return userId ? this.api.get('getArenaAccounts', pathOf(userId), none) : of(none);
  }

  /**
   * Takes the first account of the page, so an empty list or a failed request yields a null `doc`.
   */
  getArenaAccountPrimary(): Observable<DocResult<ArenaAccount>> {
    return this.getArenaAccounts().pipe(map((reply) => ({ doc: reply?.docs?.[0] ?? null })));
  }

  associateArenaAccount(arenaUserId: string): Observable<DocResult<unknown>> {
    const userId = this.auth.getUserId();
    // The same value as the fallback of a failed post, so callers see one shape for both.
    if (!userId) return of({ doc: null });
    return this.api.post('associateArenaAccount', pathOf(userId), { arenaUserId });
  }
}
