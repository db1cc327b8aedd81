import { createEnvironmentInjector, type EnvironmentInjector } from '@angular/core';
import { BehaviorSubject, defer, firstValueFrom, NEVER, of } from 'rxjs';
import { CardPopulater } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { AuthService, TrackingService } from '#core';
import { StoreRegistry } from '#platform';
import { SimulatorInteractionService, SimulatorService } from '../engine';
import { RealtimeService, SharedSimulationService, type SimulationRealtimeSync } from '../live';
import { OPEN_LIVE_SOCKET } from '../live/live-socket';
import { SimulationParticipantsService } from '../participants';
import { SimulationClient, SimulationQuery, SimulationService, SimulationStore } from '../store';

/** One user's device with its own engine, store and socket, for several of them in one test. */
export class TestPlayer {
  readonly id: string;
  readonly injector: EnvironmentInjector;
  readonly simulator: SimulatorService;
  readonly simulations: SimulationService;
  readonly participants: SimulationParticipantsService;
  readonly shared: SharedSimulationService;
  sync?: SimulationRealtimeSync;
  /** The ids that `participantRemoved$` has reported, and the texts of `messageReceived$`. */
  readonly removed: string[] = [];
  readonly messages: string[] = [];
  /** How often `movesLost$` has emitted. */
  losses = 0;
  /** How often the sign-in was to be renewed since the server had refused something. */
  refusals = 0;
  /** How long each message from the server is held back. They stay in order. */
  latency = 0;
  offline = false;

  private socket?: WebSocket;

  constructor(
    parent: EnvironmentInjector,
    private readonly backend: { api: string },
    private readonly account: { user: { id: string }; token: string },
  ) {
    const {
      user: { id },
      token,
    } = account;
    this.id = id;
    const user = { id, token: { token } };
    const auth = {
      getUser: () => user,
      getUserId: () => id,
      ready: () => Promise.resolve(),
      rawAuthenticatedUser$: new BehaviorSubject(user),
      deauthenticated$: NEVER,
      renewAfterRefusal: () => this.refusals++,
    };
    const get = (path: string) =>
      defer(async () => {
        if (this.offline) throw new Error('Offline');
        const headers = { authorization: `JWT ${token}` };
        return (await fetch(`${backend.api}/${path}`, { headers })).json() as Promise<unknown>;
      });
    const client = {
      getSimulationByCode: (code: string) => get(`simulation/${code}`),
      getUserSimulations: () => get(`users/${id}/simulation`),
    };
    this.injector = createEnvironmentInjector(
      [
        [SimulatorService, SimulatorInteractionService, SimulationParticipantsService],
        [StoreRegistry, SimulationStore, SimulationQuery, SimulationService],
        [RealtimeService, SharedSimulationService],
        { provide: AuthService, useValue: auth },
        { provide: SimulationClient, useValue: client },
        { provide: TrackingService, useValue: { track: () => undefined } },
        { provide: CardPopulater, useValue: { get: (id: string) => of(buildCard({ id })) } },
        { provide: OPEN_LIVE_SOCKET, useValue: () => this.openSocket() },
      ],
      parent,
    );
    this.simulator = this.injector.get(SimulatorService);
    this.simulations = this.injector.get(SimulationService);
    this.participants = this.injector.get(SimulationParticipantsService);
    this.shared = this.injector.get(SharedSimulationService);
  }

  /** Opens a hosted table in the order in which the table page does. */
  async open(code: string): Promise<void> {
    const simulation = await firstValueFrom(this.simulations.loadSimulationByCode(code));
    this.sync = this.shared.initRealtimeSync(simulation?.id ?? '');
    this.sync.participantRemoved$.subscribe(({ id }) => this.removed.push(id));
    this.sync.messageReceived$.subscribe(({ message }) => this.messages.push(message));
    this.sync.movesLost$.subscribe(() => this.losses++);
    this.sync.connect();
    this.participants.initParticipants(simulation);
  }

  close(): void {
    this.sync?.teardown();
    this.participants.teardown();
    this.simulator.teardown();
    this.shared.teardown();
  }

  dropSocket(): void {
    this.socket?.close();
  }

  setOffline(offline: boolean): void {
    this.offline = offline;
    if (offline) this.dropSocket();
    else this.reconnect().catch(() => undefined);
  }

  /** The same device after a reload of the page, with what its disk holds. */
  reload(parent: EnvironmentInjector): TestPlayer {
    this.close();
    const player = new TestPlayer(parent, this.backend, this.account);
    for (const one of this.simulations.query.getAll()) player.simulations.saveSimulationLocal(one);
    player.losses = this.losses;
    player.offline = this.offline;
    this.injector.destroy();
    return player;
  }

  /** On its own, resclient tries again only after three seconds. */
  private async reconnect(): Promise<void> {
    const client = await this.injector.get(RealtimeService).ready();
    // An attempt from before, which is bound to fail, may still be under way.
    await client.connect().catch(() => client.connect());
  }

  private openSocket(): WebSocket {
    const url = `${this.backend.api.replace('http', 'ws')}/${this.offline ? 'nowhere' : 'live'}`;
    const socket = (this.socket = new WebSocket(url));
    const outer = {
      send: (text: string) => socket.readyState === socket.OPEN && socket.send(text),
      close: () => socket.close(),
    } as unknown as WebSocket;
    let delivered = Promise.resolve();
    socket.onopen = (event) => outer.onopen?.(event);
    socket.onerror = (event) => outer.onerror?.(event);
    socket.onclose = (event) => outer.onclose?.(event);
    socket.onmessage = (event) => {
      const due = this.latency ? new Promise((resolve) => setTimeout(resolve, this.latency)) : null;
      delivered = delivered
        .then(() => due)
        .then(() => void (socket.readyState === socket.OPEN && outer.onmessage?.(event)));
    };
    return outer;
  }
}
