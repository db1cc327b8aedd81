/*
 * Keeps the signed-in user's Arena data in one store, which `ArenaQuery` reads.
 * `refreshArenaVitals` finds the primary account and then runs five loads side by side, each of
 * which merges its own field into `user` when it answers. A sign-out both resets `user` and ends
 * the loads, so a late answer can't refill the state of a user who has left.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, lastValueFrom, map, merge, takeUntil, tap } from 'rxjs';
import { AuthService } from '#core';
import { ArenaAccountService, type ArenaPlayerStats } from '#decks/core';
import { Query, Store } from '#platform';
import type { ArenaMatchRecord } from '../tracker';
import { ArenaEventService } from './arena-event-service';
import { ArenaInventoryService } from './arena-inventory-service';
import { ArenaRankService } from './arena-rank-service';
import {
  calculateEventStats,
  getPlayerStats,
  getRankFormat,
  type PlayedEvent,
} from './event-stats';

interface ArenaState {
  client: { detailedLoggingEnabled: boolean };
  user: {
    /** The primary Arena account. */
    id: string | null;
    rank: Partial<ArenaPlayerStats> | null;
    events: ReturnType<typeof withFigures>[];
    inventory: unknown;
    inventoryDeltas: object[];
    matches: ArenaMatchRecord[];
  };
  loading?: boolean;
}

const INITIAL_STATE: ArenaState = {
  client: { detailedLoggingEnabled: false },
  user: { id: null, rank: null, events: [], inventory: null, inventoryDeltas: [], matches: [] },
};

/**
 * Works the figures out once, on loading, from the point of view of `arenaUserId`. If that account
 * isn't among the event's players, `playerStats` is "Unranked" with tier 0.
 */
function withFigures(event: PlayedEvent, arenaUserId: string) {
  return {
    ...event,
    rankFormat: getRankFormat(event),
    playerStats: getPlayerStats(event, arenaUserId),
    stats: calculateEventStats(event, arenaUserId),
  };
}

@Service()
export class ArenaStore extends Store<ArenaState> {
  constructor() {
    super(INITIAL_STATE, { name: 'arena' });
  }
}

@Service()
export class ArenaQuery extends Query<ArenaState> {
  readonly isDetailedLoggingEnabled$ = this.select(({ client }) => client.detailedLoggingEnabled);

  constructor() {
    super(inject(ArenaStore));
  }
}

/** Fills the "arena" store from the back end. */
@Service()
export class ArenaProvider {
  private readonly store = inject(ArenaStore);
  private readonly accounts = inject(ArenaAccountService);
  private readonly events = inject(ArenaEventService);
  private readonly inventory = inject(ArenaInventoryService);
  private readonly ranks = inject(ArenaRankService);
  private readonly signOuts$ = inject(AuthService).deauthenticated$;

  constructor() {
    // `INITIAL_STATE.user` has a value for each field, so merging it amounts to a full reset. The
    // `client` part stays, as it doesn't depend on the user.
    this.signOuts$.pipe(takeUntilDestroyed()).subscribe(() => this.updateUser(INITIAL_STATE.user));
  }

  async refreshArenaVitals(): Promise<void> {
    // A sign-out during the lookup completes the stream without a value. The default then gives
    // null and a quiet return, where `firstValueFrom` would otherwise reject.
    const primary$ = this.accounts.getArenaAccountPrimary().pipe(takeUntil(this.signOuts$));
    const id = (await firstValueFrom(primary$, { defaultValue: null }))?.doc?.arenaUserId;
    if (!id) return;
    this.store.update({ loading: true });
    // Only the id changes here. Fields from an earlier refresh stay until their own load replaces
    // them.
    this.updateUser({ id });
    const loads$ = merge(
      this.ranks.getRank(id).pipe(map(({ doc }) => ({ rank: doc ?? null }))),
      this.inventory.getInventory(id).pipe(map(({ doc }) => ({ inventory: doc }))),
      this.inventory.getInventoryDeltas(id).pipe(map(({ docs }) => ({ inventoryDeltas: docs }))),
      this.events.getMatches(id).pipe(map(({ docs }) => ({ matches: docs }))),
      this.events
        .getEvents(id)
        .pipe(map(({ docs }) => ({ events: docs.map((event) => withFigures(event, id)) }))),
    ).pipe(
      takeUntil(this.signOuts$),
      tap((fields) => this.updateUser(fields)),
    );
    // Waits for the last of the five loads. If one fails, `merge` drops the others and the caller
    // gets the error, but `finally` still ends the loading state.
    await lastValueFrom(loads$, { defaultValue: null }).finally(() =>
      this.store.update({ loading: false }),
    );
  }

  updateDetailedLoggingEnabled(detailedLoggingEnabled: boolean): void {
    this.updateClient({ detailedLoggingEnabled });
  }

  updateClient(changes: Partial<ArenaState['client']>): void {
    this.store.update(({ client }) => ({ client: { ...client, ...changes } }));
  }

  /**
   * Merges one level deep: a list in `changes` replaces the stored list as a whole.
   */
  updateUser(changes: Partial<ArenaState['user']>): void {
    this.store.update(({ user }) => ({ user: { ...user, ...changes } }));
  }
}
