/*
 * Gives read access to the tournaments in the store and to their UI records. Those marked as
 * deleted can still be read by id, while the stream of active ones leaves them out.
 */
import { inject, Service } from '@angular/core';
import { EntityQueryWithUI } from '#platform';
import { equal, shareDistinct } from '#util';
import type { Tournament } from '../tournament';
import { type TournamentsState, TournamentsStore, type TournamentUI } from './tournaments-store';

@Service()
export class TournamentsQuery extends EntityQueryWithUI<
  Tournament,
  TournamentUI,
  TournamentsState
> {
  /** All that are not deleted. */
  readonly selectActiveTournaments$ = this.selectAll({ filterBy: ({ deleted }) => !deleted }).pipe(
    shareDistinct(equal),
  );

  constructor() {
    super(inject(TournamentsStore));
  }
}
