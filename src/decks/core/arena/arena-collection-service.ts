import { Service } from '@angular/core';
import { catchError, type Observable } from 'rxjs';
import type { CardLike } from '#cards/core';
import { ApiUtil, type DocResult, emptyDocResult, RestApi } from '#core';
import { ArenaCollectionServiceAddress } from './arena-module';

export interface ArenaCollection {
  cards: CardLike[];
}

@Service()
export class ArenaCollectionService {
  private readonly api = new RestApi(ArenaCollectionServiceAddress);

  getCollection(arenaUserId: string): Observable<DocResult<ArenaCollection>> {
    return this.api
      .get<DocResult<ArenaCollection>>(['arena', 'users', arenaUserId, 'collection'])
      .pipe(catchError(ApiUtil.handleError('getCollection', emptyDocResult<ArenaCollection>())));
  }
}
