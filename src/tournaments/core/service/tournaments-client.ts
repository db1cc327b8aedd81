/*
 * Builds the requests for tournaments and hands each back as a stream, keeping no state between
 * calls. Paths are given as lists of segments below the events address, so an id is a segment of
 * its own. Creating and saving both send the tournament under `event`, but a save strips this
 * device's marks first.
 */
import { Service } from '@angular/core';
import { type Observable, throwError } from 'rxjs';
import { type DocResult, findUndeleted, type PagedResult, RestApi } from '#core';
import type { Deck } from '#decks/core';
import { type Conflicts, withoutMarks } from '../rules';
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

  /** The reply holds what the back end has made of this copy and its own. */
  saveTournament(tourney: Tournament): Observable<DocResult<Tournament> & Conflicts> {
    return this.api.put(['events', tourney.id], { event: withoutMarks(tourney) });
  }

  findUndeleted(userId: string, ids: readonly string[]): Observable<string[]> {
    return findUndeleted(this.api, userId, ids);
  }

  getTournamentById(id: string): Reply {
    return this.api.get(['events', id, 'custom']);
  }

  /**
   * One page per call; a caller that wants the whole list has to ask for page after page, from 0.
   */
  getUserTournaments(userId: string, page = 0): Observable<PagedResult<Tournament>> {
    return this.api.get(['users', userId, 'events'], { query: { page } });
  }

  /**
   * The error comes on subscribing and not at the call. No request is made, so the arguments go
   * unused.
   */
  joinTournament(_id: string, _userId: string | undefined, _deck: Deck): Reply {
    return throwError(() => new Error('The back end has no way to join a tournament.'));
  }

  getTournamentByCode(_code: string): Reply {
    return throwError(() => new Error('The back end has no way to find a tournament by its code.'));
  }
}
