import { inject, Service } from '@angular/core';
import { AuthService, type EditKeeper, type SharedItem, SyncState, TabSharing } from '#core';
import { transaction } from '#platform';
import { isSameCopy } from '../rules';
import type { Tournament } from '../tournament';
import { isDirty } from './local-marks';
import { TournamentsQuery } from './tournaments-query';
import { TournamentsStore } from './tournaments-store';

/**
 * Writes this device's copies. The dirty mark of the user's own is mirrored in the UI record's
 * `syncState`, by which other tabs and a forced sign-out know to keep them.
 */
@Service()
export class TournamentCopies implements EditKeeper {
  private readonly auth = inject(AuthService);
  private readonly store = inject(TournamentsStore);
  private readonly query = inject(TournamentsQuery);

  constructor() {
    inject(TabSharing).protect(this.store.name, this);
  }

  put(tourneys: readonly Tournament[]): void {
    transaction(() => {
      this.store.put(tourneys);
      for (const one of tourneys) this.store.ui.update(one.id, { syncState: this.stateOf(one) });
    });
  }

  isOwn(tourney: Tournament | undefined): boolean {
    return !!tourney?.sourceId && tourney.sourceId === this.auth.getUserId();
  }

  /** Whether this is the user's own copy, with a change that the back end lacks. */
  isUnsent(id: string): boolean {
    return this.isOwnIn(id, SyncState.Dirty);
  }

  /** Whether the host fetched this copy before signing in. It lacks the players' contact details. */
  isVisitorsCopy(id: string): boolean {
    return this.isOwnIn(id, SyncState.Disabled);
  }

  prevailsOver(shared: SharedItem): boolean {
    const { id, base, item } = shared as SharedItem<Tournament>;
    const stored = this.query.getEntity(id);
    if (!stored || isSameCopy(stored, base) || isSameCopy(stored, item)) return false;
    // A tab that has only cleared the mark on an older copy has nothing new to tell.
    return this.isUnsent(id) || isSameCopy(base, item);
  }

  noteReplaced(): void {
    // Nothing is derived from the copies that would have to follow.
  }

  private isOwnIn(id: string, state: SyncState): boolean {
    return this.isOwn(this.query.getEntity(id)) && this.query.ui.getEntity(id)?.syncState === state;
  }

  private stateOf(tourney: Tournament): SyncState {
    if (!this.isOwn(tourney)) return SyncState.Disabled;
    return isDirty(tourney) ? SyncState.Dirty : SyncState.Synced;
  }
}
