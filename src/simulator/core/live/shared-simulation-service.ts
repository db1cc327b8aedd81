import { inject, Injector, runInInjectionContext, Service } from '@angular/core';
import { AuthService } from '#core';
import type { DeckLike } from '#decks/core';
import { type Nil, Uuids } from '#util';
import type { ReducedDeck, Simulation, SimulatorGameState } from '../records';
import { assertDeckValid, ensureChecksumExists } from '../rules';
import { SimulationService } from '../store';
import { RealtimeService } from './realtime-service';
import { SIMULATOR_PREFIX } from './resource-ids';
import { SimulationRealtimeSync } from './simulation-realtime-sync';

/** Hosts, joins and leaves tables on the live channel. The server decides who may. */
@Service()
export class SharedSimulationService {
  private readonly auth = inject(AuthService);
  private readonly realtime = inject(RealtimeService);
  private readonly simulations = inject(SimulationService);
  private readonly injector = inject(Injector);
  /** The tables that the user has chosen to leave or delete, which is no removal by the host. */
  private readonly abandoned = new Set<string>();

  /** Hosts a new table with the deck, the game so far and its turn number, and stores it. */
  async createSharedSimulation(
    deck: DeckLike | Nil,
    state?: SimulatorGameState | Nil,
    turn?: number,
  ): Promise<Simulation> {
    const userId = this.auth.getUserId();
    const { id, code, source, sourceId, metadata, participants, created, updated } =
      await this.host(
        this.simulations.create({
          deck,
          state,
          turn,
          partId: userId,
          source: 'user',
          sourceId: userId ?? '',
        }),
      );
    const hosted = { id, code, source, sourceId, metadata, participants, created, updated };
    if (code) this.simulations.saveSimulationLocal(hosted);
    return hosted;
  }

  /** Gives the server's record, which has the invite code. */
  async host(simulation: Simulation): Promise<Simulation> {
    if (!simulation.participants?.length) throw new Error('Host participant data is required.');
    for (const { id, controllers, deck } of simulation.participants) {
      if (!Uuids.isUUID(id)) throw new Error('Participant ID is required.');
      if (!controllers?.length || !controllers.every((one) => Uuids.isUUID(one))) {
        throw new Error('Participant controller IDs are required (and must be UUIDs).');
      }
      assertDeckValid(deck);
    }
    if (!this.realtime.isSubscribed(`${SIMULATOR_PREFIX}.${simulation.id}`)) {
      await this.realtime.create(SIMULATOR_PREFIX, { ...simulation });
    }
    return (await this.realtime.get<Simulation>(SIMULATOR_PREFIX, simulation.id)).value();
  }

  async join(simulationId: string, deck: ReducedDeck): Promise<void> {
    assertDeckValid(deck);
    const id = this.auth.getUserId();
    const participant = { id, controllers: [id], deck: ensureChecksumExists(deck), state: null };
    await this.realtime.call(SIMULATOR_PREFIX, simulationId, 'join', participant);
    this.abandoned.delete(simulationId);
  }

  /** Leaves a table, or as its host removes another player. */
  removeParticipant(simulationId: string, id: string): Promise<void> {
    const leave = () => this.realtime.call(SIMULATOR_PREFIX, simulationId, 'leave', { id });
    return id === this.auth.getUserId() ? this.abandon(simulationId, leave) : leave();
  }

  deleteSharedSimulation(simulationId: string): Promise<void> {
    return this.abandon(simulationId, () => this.realtime.delete(SIMULATOR_PREFIX, simulationId));
  }

  /** A new live link for one table, which the caller connects. */
  initRealtimeSync(simulationId: string): SimulationRealtimeSync {
    const leftByChoice = () => this.abandoned.has(simulationId);
    const create = () => new SimulationRealtimeSync(leftByChoice);
    return runInInjectionContext(this.injector, create).init(simulationId);
  }

  teardown(): void {
    this.realtime.unsubscribeAll((rid) => rid.includes(SIMULATOR_PREFIX));
  }

  private async abandon(simulationId: string, request: () => Promise<void>): Promise<void> {
    this.abandoned.add(simulationId);
    try {
      await request();
    } catch (error) {
      this.abandoned.delete(simulationId);
      throw error;
    }
  }
}
