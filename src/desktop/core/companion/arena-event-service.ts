/*
 * Maps each kind of played record to its path in the back end's event API and hands it to one API
 * client. Records are saved below the account's path, while a single event and its draft picks are
 * read by the event's id alone. The save methods keep no order among themselves; ArenaDataService
 * queues them.
 */
import { Service } from '@angular/core';
import { emptyDocResult, emptyPageResult } from '#core';
import { accountPath, arenaAddress, ArenaApi } from '#decks/core';
import type { ArenaDraftPick, ArenaEvent, ArenaGameRecord, ArenaMatchRecord } from '../tracker';
import type { PlayedEvent } from './event-stats';

export const ARENA_EVENT_SERVICE_ADDRESS = arenaAddress('ARENA_EVENT_SERVICE_ADDRESS');

/** The back end's events with their draft picks, matches and games. */
@Service()
export class ArenaEventService {
  private readonly api = new ArenaApi(ARENA_EVENT_SERVICE_ADDRESS);

  saveEvent(arenaUserId: string, event: ArenaEvent) {
    // Sent again after the answers 0, 429 and 503 but given up after a 500, as the tests of
    // ArenaDataService check.
    return this.api.postUntilReached('saveEvent', accountPath(arenaUserId, 'events', event.id), {
      event,
    });
  }

  saveDraftPick(arenaUserId: string, eventId: string, pick: ArenaDraftPick) {
    const path = accountPath(arenaUserId, 'events', eventId, 'draft-pick');
    return this.api.postUntilReached('saveDraftPick', path, { pick });
  }

  saveMatch(arenaUserId: string, eventId: string, match: ArenaMatchRecord) {
    const path = accountPath(arenaUserId, 'events', eventId, 'match');
    return this.api.postUntilReached('saveMatch', path, { match });
  }

  saveGame(arenaUserId: string, eventId: string, matchId: string, game: ArenaGameRecord) {
    // A game lies below its match: for event "e" and match "m" the path ends in the parts events,
    // e, match, m, games.
    const path = accountPath(arenaUserId, 'events', eventId, 'match', matchId, 'games');
    return this.api.postUntilReached('saveGame', path, { game });
  }

  getEvent(eventId: string) {
    return this.api.get('getEvent', ['events', eventId], emptyDocResult<PlayedEvent>());
  }

  getEvents(arenaUserId: string) {
    const path = accountPath(arenaUserId, 'events');
    return this.api.get('getEvents', path, emptyPageResult<PlayedEvent>());
  }

  getDraftPicks(eventId: string) {
    const path = ['events', eventId, 'draft-picks'];
    return this.api.get('getDraftPicks', path, emptyPageResult<ArenaDraftPick>());
  }

  getMatches(arenaUserId: string) {
    // "matches" takes the place that an event's id has in the other paths, since this request is
    // not limited to one event.
    const path = accountPath(arenaUserId, 'events', 'matches');
    return this.api.get('getMatches', path, { docs: [] as ArenaMatchRecord[] });
  }
}
