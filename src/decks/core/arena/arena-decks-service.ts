import { Service } from '@angular/core';
import { catchError, type Observable } from 'rxjs';
import {
  ApiUtil,
  emptyPageResult,
  type PagedResult,
  paging,
  type PagingOptions,
  readAllPages,
  RestApi,
} from '#core';
import type { Deck } from '../records';
import { ArenaDecksServiceAddress } from './arena-module';

const PAGE_SIZE = 100;

@Service()
export class ArenaDecksService {
  private readonly api = new RestApi(ArenaDecksServiceAddress);

  getDecks(arenaUserId: string, options?: PagingOptions): Observable<PagedResult<Deck>> {
    return this.api
      .get<PagedResult<Deck>>(['arena', 'users', arenaUserId, 'decks'], { query: paging(options) })
      .pipe(catchError(ApiUtil.handleError('getDecks', emptyPageResult<Deck>())));
  }

  /** A page that fails ends the list. Nothing is deleted for not being on it. */
  getAllDecks(arenaUserId: string): Observable<Deck[]> {
    return readAllPages((page) => this.getDecks(arenaUserId, { page, limit: PAGE_SIZE }));
  }
}
