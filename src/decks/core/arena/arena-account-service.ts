import { inject, Service } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import {
  ApiUtil,
  AuthService,
  type DocResult,
  emptyPageResult,
  type PagedResult,
  RestApi,
} from '#core';
import { ArenaAccountServiceAddress } from './arena-module';

export interface ArenaAccount {
  /** The player's screen name, "#" and a number. */
  arenaUserId: string;
}

/** The user's accounts in Arena. There are none for a visitor, or when asking fails. */
@Service()
export class ArenaAccountService {
  private readonly api = new RestApi(ArenaAccountServiceAddress);
  private readonly auth = inject(AuthService);

  getArenaAccounts(): Observable<PagedResult<ArenaAccount>> {
    const userId = this.auth.getUserId();
    if (!userId) return of(emptyPageResult());
    return this.api
      .get<PagedResult<ArenaAccount>>(['users', userId, 'arena', 'accounts'])
      .pipe(catchError(ApiUtil.handleError('getArenaAccounts', emptyPageResult<ArenaAccount>())));
  }

  getArenaAccountPrimary(): Observable<DocResult<ArenaAccount>> {
    return this.getArenaAccounts().pipe(map((reply) => ({ doc: reply?.docs?.[0] ?? null })));
  }
}
