/*
 * Loads and stores the card collection of one Arena account under a single path, with a fallback
 * value in place of an error.
 */
import { Service } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CardLike } from '#cards/core';
import { type DocResult, emptyDocResult } from '#core';
import { accountPath, arenaAddress, ArenaApi } from './arena-api';

export const ArenaCollectionServiceAddress = arenaAddress('ArenaCollectionServiceAddress');

export interface ArenaCollection {
  cards: CardLike[];
}

@Service()
export class ArenaCollectionService {
  private readonly api = new ArenaApi(ArenaCollectionServiceAddress);

  getCollection(arenaUserId: string): Observable<DocResult<ArenaCollection>> {
    const path = accountPath(arenaUserId, 'collection');
    return this.api.get('getCollection', path, emptyDocResult<ArenaCollection>());
  }

  saveCollection(arenaUserId: string, body: { arenaUserId: string; cards: object[] }) {
    // A failed save answers with this empty collection, not with a null `doc`, so a filled `doc`
    // is no proof that the cards were stored.
    const fallback = { doc: { userId: encodeURIComponent(arenaUserId), cards: [] } };
    return this.api.post('saveCollection', accountPath(arenaUserId, 'collection'), body, fallback);
  }
}
