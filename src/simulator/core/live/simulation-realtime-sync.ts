import { inject, Injector, runInInjectionContext } from '@angular/core';
import {
  catchError,
  EMPTY,
  filter,
  type Observable,
  retry,
  startWith,
  Subject,
  Subscription,
  switchMap,
  throwError,
  timer,
  type Unsubscribable,
} from 'rxjs';
import { debugLog, type Nil } from '#util';
import { SimulatorInteractionService, SimulatorService } from '../engine';
import { SimulationParticipantsService } from '../participants';
import {
  OPS,
  type ReducedDeck,
  type Simulation,
  type SimulationParticipant,
  type SimulatorGameState,
  stateOf,
} from '../records';
import { calculateChecksum, compareSeats, decksDiffer, returnedBy } from '../rules';
import { SimulationService } from '../store';
import { LIVE_DEBUG } from './live-debug';
import {
  ParticipantSender,
  type ParticipantUpdate,
  UPDATE_DEBOUNCE_MS,
  type UpdateExtras,
} from './participant-sender';
import { type RealtimeResource, unpack } from './realtime-resource';
import { CONNECTION_ERROR, errorCodeOf, NOT_FOUND, RealtimeService } from './realtime-service';
import { participantId, participantsId, SIMULATOR_PREFIX } from './resource-ids';

const log = debugLog(LIVE_DEBUG, 'INST:');

const RETRY_MS = 3000;
/** The log lines that the other players are shown as messages. */
const ANNOUNCED: readonly string[] = [OPS.PRIORITY_PASS, OPS.MULLIGAN, OPS.MULLIGAN_KEEP];

/**
 * The live link of one hosted table. Each player writes only their own participant, so the others
 * are stored as they come. So is the own one, which another device of the same user may have
 * changed, unless this device has got further (`compareSeats`).
 */
export class SimulationRealtimeSync {
  private readonly simulator = inject(SimulatorService);
  private readonly interaction = inject(SimulatorInteractionService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly simulations = inject(SimulationService);
  private readonly realtime = inject(RealtimeService);
  private readonly injector = inject(Injector);

  private readonly received = new Subject<ParticipantUpdate>();
  private readonly sent = new Subject<ParticipantUpdate>();
  private readonly messages = new Subject<{ participantId: string; message: string }>();
  private readonly removals = new Subject<SimulationParticipant>();
  private readonly losses = new Subject<void>();

  readonly receivedUpdate$ = this.received.asObservable();
  readonly sentUpdate$ = this.sent.asObservable();
  /** For example "P-2: Kept (6) cards". */
  readonly messageReceived$ = this.messages.asObservable();
  /** Each removal once. A user who left by choice isn't reported. */
  readonly participantRemoved$ = this.removals.asObservable();
  /** The last moves of this device are gone, since the player has gone on with another one. */
  readonly movesLost$ = this.losses.asObservable();

  private simulationId = '';
  private sender?: ParticipantSender;
  private connection?: Subscription;
  /** Who sits at the table, as far as this link has heard. */
  private readonly seated = new Map<string, SimulationParticipant>();
  private readonly followed = new Map<string, Subscription>();
  /** The seats that have come since the connection, until all have. */
  private arrivals?: Map<string, SimulationParticipant>;

  constructor(private readonly leftByChoice: () => boolean = () => false) {}

  init(simulationId: string): this {
    if (!simulationId) throw new Error('Cannot init without simulationId');
    if (this.simulationId) throw new Error('Simulation realtime instances are not reusable.');
    this.simulationId = simulationId;
    this.sender = runInInjectionContext(
      this.injector,
      () => new ParticipantSender(simulationId, this.sent),
    );
    return this;
  }

  getUpdateDebounceTime(): number {
    return UPDATE_DEBOUNCE_MS;
  }

  connect(): Unsubscribable {
    if (!this.sender) throw new Error('Cannot connect without simulationId');
    if (!this.connection) {
      const { simulationId } = this;
      log('connecting', simulationId);
      for (const participant of this.stored()) this.seated.set(participant.id, participant);
      const connection = (this.connection = this.sender.start());
      connection.add(
        this.resource$<Simulation>(simulationId)
          .pipe(switchMap(({ change$ }) => change$))
          .subscribe((simulation) => this.reconcile(simulation)),
      );
      connection.add(
        this.resource$<SimulationParticipant>(participantsId(simulationId)).subscribe((list) => {
          connection.add(
            this.realtime.connected$
              .pipe(
                startWith(undefined),
                switchMap(() => this.hasAllArrived()),
              )
              .subscribe((hasAll) => hasAll && this.admitArrivals()),
          );
          for (const { id } of list.list()) this.follow(id);
          connection.add(list.add$.subscribe(({ item, idx }) => this.admit(unpack(item), idx)));
          connection.add(
            list.remove$.subscribe(({ item }) =>
              this.dismiss(unpack<SimulationParticipant>(item).id),
            ),
          );
        }),
      );
      // A table that was deleted while this client was away.
      connection.add(
        this.realtime.notFound$
          .pipe(filter((rid) => rid === `${SIMULATOR_PREFIX}.${simulationId}`))
          .subscribe(() => [...this.seated.keys()].forEach((id) => this.dismiss(id))),
      );
    }
    return { unsubscribe: () => this.teardown() };
  }

  /** Sends the last change now. Switching boards and `teardown` do so by themselves. */
  flush(): void {
    this.sender?.flush();
  }

  /** Sends what still waits, and ends every subscription. */
  teardown(): void {
    this.connection?.unsubscribe();
  }

  /** Stores a participant's state and sends the whole participant. A failed request is only logged. */
  async sendUpdate(
    id: string,
    state: SimulatorGameState | Nil,
    extras: UpdateExtras = {},
  ): Promise<void> {
    if (!this.sender) throw new Error('Simulation ID required for update.');
    if (!id) throw new Error('Participant ID required for update.');
    this.sender.flush();
    await this.sender.send(id, state, extras);
  }

  /**
   * Runs engine operations on the user's own game, whichever board is shown, and sends the result
   * with the stored turn. It is how a message or a pass is made from another player's board.
   */
  async updateOwnGame(operations: () => void): Promise<void> {
    const own = this.sender?.own();
    if (!own) return;
    if (this.participants.isActingParticipant(own)) {
      operations();
      return this.sendUpdate(own.id, this.simulator.current);
    }
    const state = stateOf(own);
    if (state) await this.sendUpdate(own.id, this.simulator.applyTo(state, operations));
  }

  handleInboundParticipantUpdate(
    simulationId: string,
    incoming: SimulationParticipant | Nil,
  ): void {
    if (!incoming) return;
    this.take(simulationId, incoming);
    this.returnCopies();
  }

  private take(simulationId: string, incoming: SimulationParticipant): void {
    const { id } = incoming;
    const before = this.participants.getParticipants(simulationId).find((one) => one.id === id);
    this.received.next({ id, participant: incoming });
    const isShown =
      this.participants.getSimulationId() === simulationId &&
      this.participants.isActingParticipant(incoming);
    const state = stateOf(incoming);
    const checksum = state && calculateChecksum(state);

    if (this.participants.isMe(incoming)) return this.takeOver(incoming, isShown, checksum);
    this.simulations.updateSimulationParticipant(simulationId, incoming);
    if (isShown) this.showOther(incoming, checksum);
    if (!state || checksum === before?.state?.checksum) return;
    if (!isShown) this.participants.markAttentionRequired(id);
    const line = state.gamelog?.at(-1);
    if (line && ANNOUNCED.includes(line.operation)) {
      const message = `${this.participants.getParticipantName(id)}: ${line.message}`;
      this.messages.next({ participantId: id, message });
    }
  }

  /**
   * After a connection the seats come one by one. Judged by its lender's old game, a borrowed card
   * would be given back, so they wait for each other. False if the connection has ended again.
   */
  private async hasAllArrived(): Promise<boolean> {
    this.arrivals ??= new Map();
    try {
      // The server answers in order, so all seats have come with the answer.
      await this.realtime.noop(`${SIMULATOR_PREFIX}.${participantsId(this.simulationId)}`);
    } catch (error) {
      if (errorCodeOf(error) === CONNECTION_ERROR) return false;
    }
    // resclient tells of a change one task after it has come.
    await new Promise((resolve) => setTimeout(resolve));
    return true;
  }

  private admitArrivals(): void {
    const arrivals = [...(this.arrivals?.values() ?? [])];
    this.arrivals = undefined;
    for (const seat of arrivals) this.take(this.simulationId, seat);
    this.returnCopies();
  }

  /** What comes is an echo of this device's changes, or the seat as another device has left it. */
  private takeOver(
    incoming: SimulationParticipant,
    isShown: boolean,
    checksum: string | undefined,
  ): void {
    // Unlocking a table that is unlocked would switch dragging on behind an open sheet.
    if (isShown && !this.interaction.isUnlocked(this.simulator)) this.interaction.setPlayable(true);
    this.sender?.flush();
    const { simulationId } = this;
    const own = this.sender?.own() ?? incoming;
    const order = compareSeats(own, incoming);
    if (own.unsent && (order === 'same' || order === 'newer')) return;
    if (order === 'newer') {
      // The server has lost the last moves, as after an older backup.
      this.simulations.updateSimulationParticipant(simulationId, { id: own.id, unsent: true });
      return this.sender?.resend();
    }
    if (order === 'parted' && checksum !== stateOf(own)?.checksum) this.losses.next();
    this.simulations.updateSimulationParticipant(simulationId, { ...incoming, unsent: false });
    if (isShown) this.showOwn(incoming, checksum);
  }

  private showOwn({ deck, state }: SimulationParticipant, checksum: string | undefined): void {
    const game = stateOf({ state });
    if (this.isOtherDeck(deck)) {
      if (game) {
        this.simulator.setDeck(deck);
      } else {
        this.simulator.init(deck);
        this.simulator.start();
      }
    }
    if (!game) return;
    const isNewDeal = game.id !== this.simulator.current.id;
    this.install(game, checksum);
    if (isNewDeal && this.simulator.isResolvingMulligans()) this.simulator.setView('hand');
  }

  /** Merged steps keep their version and a new deal starts at 0, so only a lower one is old. */
  private showOther(incoming: SimulationParticipant, checksum: string | undefined): void {
    const state = stateOf(incoming);
    if (!state && !incoming.deck) return;
    if (this.isOtherDeck(incoming.deck)) this.simulator.setDeck(incoming.deck);
    const { id, version } = this.simulator.current;
    if (state && (state.id !== id || !(state.version < version))) this.install(state, checksum);
    this.interaction.setPlayable(false);
  }

  private install(state: SimulatorGameState, checksum: string | undefined): void {
    if (checksum === calculateChecksum(this.simulator.current)) return;
    this.simulator.setState(state, { notify: false });
  }

  private isOtherDeck(deck: ReducedDeck | Nil): boolean {
    const shown = this.simulator.getDeck();
    if (!deck || !shown) return !!deck;
    return deck.checksum !== shown.checksum && (deck.id !== shown.id || decksDiffer(deck, shown));
  }

  /** A borrowed card goes when its owner has taken it back, started anew or left. */
  private returnCopies(): void {
    const own = this.sender?.own();
    if (!own) return;
    if (this.participants.isActingParticipant(own)) return this.participants.returnCopies();
    const isReturned = returnedBy(own.id, this.stored());
    if (stateOf(own)?.battlefield.some(isReturned))
      void this.updateOwnGame(() => this.simulator.returnCopies(isReturned));
  }

  /** Takes over who sits at the server's table. Those who are stored already keep their record. */
  private reconcile({ code, created, metadata, participants: listed = [] }: Simulation): void {
    const stored = this.stored();
    const storedAs = (id: string) => stored.find((one) => one.id === id);
    const gone = [...this.seated.keys()].filter((id) => !listed.some((one) => one.id === id));
    for (const participant of listed) this.seated.set(participant.id, participant);
    for (const id of gone) this.dismiss(id);
    if (listed.length === stored.length && listed.every(({ id }) => storedAs(id))) return;
    const participants = listed.map((one) => this.stored().find(({ id }) => id === one.id) ?? one);
    this.simulations.updateSimulation(this.simulationId, { code, created, metadata, participants });
  }

  private admit(participant: SimulationParticipant, index: number): void {
    this.seated.set(participant.id, participant);
    this.participants.addParticipant(this.simulationId, participant, index);
    this.follow(participant.id);
  }

  private follow(id: string): void {
    if (this.followed.has(id)) return;
    const following = this.resource$<SimulationParticipant>(participantId(this.simulationId, id))
      .pipe(switchMap(({ change$ }) => change$))
      .subscribe(({ controllers, deck, state, turn, clock }) => {
        const incoming = { id, controllers, deck, state, turn, clock };
        if (this.arrivals) this.arrivals.set(id, incoming);
        else this.handleInboundParticipantUpdate(this.simulationId, incoming);
      });
    this.followed.set(id, following);
    this.connection?.add(following);
  }

  /** Both the table's model and its collection tell of a removal, in either order. */
  private dismiss(id: string): void {
    this.followed.get(id)?.unsubscribe();
    this.followed.delete(id);
    void this.realtime.unsubscribe(`${SIMULATOR_PREFIX}.${participantId(this.simulationId, id)}`);
    this.arrivals?.delete(id);
    const known = this.seated.get(id);
    if (!known) return;
    this.seated.delete(id);
    const removed = this.participants.removeParticipant(this.simulationId, known) ?? known;
    if (
      this.participants.getSimulationId() === this.simulationId &&
      this.participants.isActingParticipant(removed)
    ) {
      this.participants.viewParticipant((this.sender?.own() ?? this.stored()[0])?.id);
    }
    this.returnCopies();
    if (!(this.participants.isMe(removed) && this.leftByChoice())) this.removals.next(removed);
  }

  /** A table that opened without a connection keeps trying; `notFound$` tells of one that is gone. */
  private resource$<T>(id: string): Observable<RealtimeResource<T>> {
    return this.realtime.subscribe<T>(SIMULATOR_PREFIX, id).pipe(
      retry({
        delay: (error: unknown) =>
          errorCodeOf(error) === CONNECTION_ERROR ? timer(RETRY_MS) : throwError(() => error),
      }),
      catchError((error: unknown) =>
        errorCodeOf(error) === NOT_FOUND ? EMPTY : throwError(() => error),
      ),
    );
  }

  private stored(): SimulationParticipant[] {
    return this.participants.getParticipants(this.simulationId);
  }
}
