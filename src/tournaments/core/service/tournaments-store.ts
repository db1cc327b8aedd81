/*
 * Keeps tournament entities with two kinds of view state: one `ui` record for the whole store, and
 * an entry per tournament id.
 */
import { Service } from '@angular/core';
import type { SyncUI } from '#core';
import { EntityStoreWithUI } from '#platform';
import type { Tournament } from '../tournament';

export type TournamentUI = SyncUI<Tournament>;

export interface TournamentsState {
  ui: Record<string, unknown>;
}

@Service()
export class TournamentsStore extends EntityStoreWithUI<
  Tournament,
  TournamentUI,
  TournamentsState
> {
  constructor() {
    super({ ui: {} }, { name: 'tournaments', uiDefaults: {} });
  }

  updateUI(changes: TournamentsState['ui']): void {
    // Merges one level deep: keys missing from `changes` stay, a nested object is replaced whole.
    this.update(({ ui }) => ({ ui: { ...ui, ...changes } }));
  }

  updateArticleUI(id: string, changes: Partial<TournamentUI>): void {
    this.ui.update(id, changes);
  }
}
