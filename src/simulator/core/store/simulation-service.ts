import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, filter, firstValueFrom, type Observable, of, switchMap, tap } from 'rxjs';
import { AuthService, type DocResult, emptyDocResult } from '#core';
import type { DeckLike } from '#decks/core';
import { transaction } from '#platform';
import { type Nil, Numbers, Sort, Time, Uuids } from '#util';
import type {
  Simulation,
  SimulationParticipant,
  SimulatorGameState,
  StartingHandRecord,
} from '../records';
import {
  assertDeckValid,
  ensureChecksumExists,
  fewestTurns,
  getReducedDeck,
  isHosted,
  isParticipant,
  withChecksum,
} from '../rules';
import { snapshotOf } from '../rules/snapshot';
import { SimulationClient } from './simulation-client';
import { SimulationQuery } from './simulation-query';
import { type SimulationState, SimulationStore } from './simulation-store';
import { keepUnsentMoves } from './unsent-moves';

export interface NewSimulation extends Pick<Simulation, 'source' | 'sourceId'> {
  /** A populated or a reduced deck. */
  deck: DeckLike | Nil;
  state?: SimulatorGameState | Nil;
  id?: string;
  /** The id of the first participant. */
  partId?: string;
  /** How many turns the first participant has had. */
  turn?: number;
}

const IDS_REQUIRED = 'Simulation and Participant IDs are required for update';

/** When a table last changed, in milliseconds; 0 without a readable date. */
export function updatedAt({ updated }: Simulation): number {
  return new Date(updated ?? 0).getTime() || 0;
}

/** Creates, loads and changes simulation records. Nobody else writes them. */
@Service()
export class SimulationService {
  readonly query = inject(SimulationQuery);
  /** Counts as a device of its own in the clocks of hosted seats, as a second tab does. */
  readonly deviceId = Uuids.generateUUID();

  private readonly store = inject(SimulationStore);
  private readonly client = inject(SimulationClient);
  private readonly auth = inject(AuthService);

  constructor() {
    // When a sign-in ends by itself, the games are kept for when its user comes back.
    this.auth.deauthenticated$
      .pipe(
        filter(() => !this.auth.hasExpired()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.reset());
  }

  /** Builds a record with one participant, and stores nothing. */
  create({ deck, state, id, partId, turn = 0, source, sourceId }: NewSimulation): Simulation {
    assertDeckValid(deck);
    const userId = this.auth.getUserId();
    const participant: SimulationParticipant = {
      id: partId ?? Uuids.generateUUID(),
      controllers: userId ? [userId] : [],
      deck: ensureChecksumExists(getReducedDeck(deck)),
      state: state && withChecksum(state),
      turn: { num: turn },
    };
    const participants = [participant];
    return {
      id: id ?? Uuids.generateUUID(),
      code: null,
      metadata: {},
      source,
      sourceId,
      participants,
    };
  }

  async getSimulationByCode(code: string): Promise<Simulation | undefined> {
    return (await firstValueFrom(this.client.getSimulationByCode(code)))?.doc ?? undefined;
  }

  /**
   * Fetches the table with an invite code and follows its record; an unknown code gives none. Tables
   * change and codes are used again, so the stored record serves only if the request fails.
   */
  loadSimulationByCode(code: string): Observable<Simulation | undefined> {
    return this.client.getSimulationByCode(code).pipe(
      tap((reply) =>
        transaction(() => {
          this.store.remove((stored) => stored.code === code && stored.id !== reply?.doc?.id);
          if (reply?.doc) this.storeFetched([reply.doc]);
        }),
      ),
      catchError((error: unknown) => {
        if (!this.query.getAll().some((stored) => stored.code === code)) throw error;
        return of(null);
      }),
      switchMap(() => this.query.selectByCode(code)),
    );
  }

  async reloadSharedSimulation({ id, code }: Simulation): Promise<Simulation | undefined> {
    if (!id || !code)
      throw new Error('Cannot re-load non-hosted simulations. Use refresh() instead');
    const fetched = await this.getSimulationByCode(code);
    // The code may belong to another table by now.
    return this.updateSimulation(id, fetched?.id === id ? this.withUnsentMoves(fetched) : null);
  }

  saveSimulationLocal(simulation: Simulation): void {
    this.store.upsert({ ...simulation, updated: new Date() });
  }

  removeSimulationLocal(id: string): void {
    this.store.remove(id);
  }

  addSimulationParticipant(
    id: string | Nil,
    participant: SimulationParticipant,
  ): Simulation | undefined {
    if (!id || !participant?.id) throw new Error(IDS_REQUIRED);
    const participants = this.participantsOf(id);
    const added: SimulationParticipant = {
      ...participant,
      controllers: participant.controllers?.filter(Boolean) ?? [],
      state: { ...participant.state } as SimulationParticipant['state'],
      turn: { num: fewestTurns(participants), ...participant.turn },
    };
    return this.updateSimulation(id, { participants: [...participants, added] });
  }

  removeSimulationParticipant(
    id: string | Nil,
    participantId: string | Nil,
  ): Simulation | undefined {
    if (!id || !participantId) {
      throw new Error('Simulation and Participant IDs are required to remove a participant');
    }
    const all = this.participantsOf(id);
    if (all.length < 2) throw new Error('Cannot remove last participant from simulation.');
    return this.updateSimulation(id, {
      participants: all.filter((one) => one.id !== participantId),
    });
  }

  updateSimulation(id: string | Nil, data: Partial<Simulation> | Nil): Simulation | undefined {
    if (!id || !data) throw new Error('Simulation ID and update data are required');
    const participants = this.participantsOf(id);
    if (participants.some((one) => !one?.id)) console.error('PARTICIPANT IS NIL', participants);
    this.store.update(id, { ...data, updated: new Date() });
    return this.query.getEntity(id);
  }

  /**
   * Writes the given fields over a participant, or appends a new one. A field that is null stays as
   * it is stored; the state `{}` takes the game away.
   */
  updateSimulationParticipant(
    id: string | Nil,
    { id: participantId, controllers, deck, state, turn, clock, unsent }: SimulationParticipant,
  ): SimulationParticipant | undefined {
    if (!id || !participantId) throw new Error(IDS_REQUIRED);
    const all = this.participantsOf(id);
    const stored = all.find((one) => one.id === participantId);
    const changed: SimulationParticipant = {
      ...stored,
      id: participantId,
      ...(controllers && { controllers: controllers.filter(Boolean) }),
      ...(deck && deck !== stored?.deck && { deck: snapshotOf(deck) }),
      ...(state && state !== stored?.state && { state: snapshotOf(state) }),
      ...(turn && { turn: { ...turn } }),
      ...(clock && { clock }),
      ...(unsent != null && { unsent }),
    };
    const participants = stored
      ? all.map((one) => (one === stored ? changed : one))
      : [...all, changed];
    return this.updateSimulation(id, { participants }) && changed;
  }

  /** Brings the user's hosted tables up to date, and drops those that the back end no longer lists. */
  async loadUserSimulations(): Promise<void> {
    const userId = this.auth.getUserId();
    // A table that is hosted or joined while the request is under way is missing from the reply.
    const known = new Set(
      this.query
        .getAll()
        .filter((one) => isParticipant(userId, one))
        .map(({ id }) => id),
    );
    const listed = await this.fetchUserSimulations();
    if (!listed) return;
    for (const { id } of listed) known.delete(id);
    transaction(() => {
      this.storeFetched(listed);
      this.store.remove((one) => one.source === 'user' && isHosted(one) && known.has(one.id));
    });
  }

  /** Replaces all stored tables, local ones too, with the user's hosted ones, if there are any. */
  async refresh(): Promise<void> {
    const listed = await this.fetchUserSimulations();
    if (listed?.length) this.store.set(listed.map((fetched) => this.withUnsentMoves(fetched)));
  }

  async saveStartingHand(record: StartingHandRecord): Promise<DocResult<unknown>> {
    if (!this.auth.isAuthenticated()) return emptyDocResult();
    return firstValueFrom(this.client.saveStartingHand(record));
  }

  /** Of old local tables and of other people's tables, keeps the newest `maxEntries`. */
  async purgeLRU({ maxEntries = 100, maxAgeMillis = Time.WEEK } = {}): Promise<void> {
    const userId = this.auth.getUserId();
    const stale = this.query.getAll({
      filterBy: (one) =>
        isHosted(one) ? !isParticipant(userId, one) : Date.now() - updatedAt(one) > maxAgeMillis,
    });
    const surplus = Sort.desc(stale, updatedAt).slice(Numbers.ensureInteger(maxEntries, 100));
    this.store.remove(surplus.map(({ id }) => id));
  }

  updateShowCardTooltips(showCardTooltips: boolean): void {
    this.updateUI({ showCardTooltips });
  }

  updateUI(ui: Partial<SimulationState['ui']>): void {
    this.store.updateUI(ui);
  }

  reset(): void {
    this.store.reset();
  }

  private participantsOf(id: string): SimulationParticipant[] {
    return this.query.getEntity(id)?.participants ?? [];
  }

  /** None without a user, or when the user has changed by the time of the reply. */
  private async fetchUserSimulations(): Promise<Simulation[] | undefined> {
    const userId = this.auth.getUserId();
    if (!userId) return undefined;
    const page = await firstValueFrom(this.client.getUserSimulations(userId));
    return userId === this.auth.getUserId() ? (page?.docs ?? []) : undefined;
  }

  private storeFetched(simulations: readonly Simulation[]): void {
    this.store.upsertMany(simulations.map((fetched) => this.withUnsentMoves(fetched)));
  }

  private withUnsentMoves(fetched: Simulation): Simulation {
    return keepUnsentMoves(fetched, this.query.getEntity(fetched.id), this.auth.getUserId());
  }
}
