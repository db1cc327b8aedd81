import { DynamicStore } from '#core';
import { createTournament, type Tournament, updateTotalRounds } from '#tournaments/core';

/** The tournament that is being set up. It outlives the page, and so a detour to sign up. */
export class TournamentAddStore {
  private readonly store = DynamicStore.createStore({
    name: 'tournament-add',
    reentrant: true,
    initialState: { tourney: createTournament() },
  });

  readonly tourney = this.store.query.signal('tourney');

  /** `totalRounds` always follows the players here. A chosen number is applied at the start. */
  save(tourney: Tournament): void {
    this.store.update({ tourney: updateTotalRounds(tourney) });
  }
}
