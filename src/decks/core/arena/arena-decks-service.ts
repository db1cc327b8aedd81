/*
 * Reads an Arena account's decks by page or as one list, and saves them singly or in bulk, all
 * under the account's `decks` path.
 */
import { Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { emptyPageResult, type PagedResult, paging, type PagingOptions, readAllPages } from '#core';
import type { Deck } from '../records';
import { accountPath, arenaAddress, ArenaApi } from './arena-api';

export const ArenaDecksServiceAddress = arenaAddress('ArenaDecksServiceAddress');

/**
 * The limit that `getAllDecks` asks for; callers of `getDecks` choose their own.
 */
const PAGE_SIZE = 100;

@Service()
export class ArenaDecksService {
  private readonly api = new ArenaApi(ArenaDecksServiceAddress);

  getDecks(arenaUserId: string, options?: PagingOptions): Observable<PagedResult<Deck>> {
    const path = accountPath(arenaUserId, 'decks');
    return this.api.get('getDecks', path, emptyPageResult<Deck>(), { query: paging(options) });
  }

  /** A page that fails ends the list. Nothing is deleted for not being on it. */
  getAllDecks(arenaUserId: string): Observable<Deck[]> {
    return readAllPages((page) => this.getDecks(arenaUserId, { page, limit: PAGE_SIZE }));
  }

  /**
   * Posts to the deck's own path with the deck wrapped in an object, while `saveDecks` posts its
   * body as given to the path of the list.
   */
  saveDeck(arenaUserId: string, deck: { id: string }) {
    return this.api.post('saveDeck', accountPath(arenaUserId, 'decks', deck.id), { deck });
  }

  saveDecks(arenaUserId: string, body: { arenaUserId: string; decks: object[] }) {
    return this.api.post('saveDecks', accountPath(arenaUserId, 'decks'), body);
  }
}
