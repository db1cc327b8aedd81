import { Service } from '@angular/core';
import { type Observable, throwError } from 'rxjs';
import { type DocResult, findUndeleted, type PagedResult, RestApi } from '#core';
import type { Deck } from '#decks/core';
import type { Tournament } from '../tournament';
import { EventsServiceAddress } from './events-module';

type Reply = Observable<DocResult<Tournament>>;

/** The event paths of the main back end. A failed request fails its stream. */
@Service()
export class TournamentsClient {
  private readonly api = new RestApi(EventsServiceAddress);

  createTournament(event: Tournament): Reply {
    return this.api.post(['events', 'create', 'custom'], { event });
  }

  /** Fails with 409 if another copy has been saved since this one was fetched or sent. */
  saveTournament({ edits: _edits, known, ...tourney }: Tournament): Reply {
    const event = { ...tourney, ...(known && { base: known.updated }) };
    return this.api.put(['events', event.id], { event });
  }

  findUndeleted(userId: string, ids: readonly string[]): Observable<string[]> {
    return findUndeleted(this.api, userId, ids);
  }

  getTournamentById(id: string): Reply {
    return this.api.get(['events', id, 'custom']);
  }

  getUserTournaments(userId: string, page = 0): Observable<PagedResult<Tournament>> {
    return this.api.get(['users', userId, 'events'], { query: { page } });
  }

  joinTournament(_id: string, _userId: string | undefined, _deck: Deck): Reply {
    return throwError(() => new Error('The back end has no way to join a tournament.'));
  }

  getTournamentByCode(_code: string): Reply {
    return throwError(() => new Error('The back end has no way to find a tournament by its code.'));
  }
}
