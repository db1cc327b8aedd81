import { inject } from '@angular/core';
import { Subject, Subscription } from 'rxjs';
import type { DeckLike } from '#decks/core';
import type { Nil } from '#util';
import { SimulatorService } from '../engine';
import { SimulationParticipantsService } from '../participants';
import {
  type ReducedDeck,
  type SimulationParticipant,
  type SimulatorGameState,
  stateOf,
} from '../records';
import { getReducedDeck, hasOnlyReturned, tick, withChecksum } from '../rules';
import { asSnapshot } from '../rules/snapshot';
import { SimulationService } from '../store';
import { RealtimeService } from './realtime-service';
import { participantId, SIMULATOR_PREFIX } from './resource-ids';

/** A burst of changes makes one request. */
export const UPDATE_DEBOUNCE_MS = 10;

export interface ParticipantUpdate {
  id: string;
  participant: SimulationParticipant;
}

export interface UpdateExtras extends Pick<SimulationParticipant, 'controllers' | 'turn'> {
  deck?: DeckLike | Nil;
}

/** The outgoing half of the live link: stores the user's own changes and sends them. */
export class ParticipantSender {
  private readonly simulator = inject(SimulatorService);
  private readonly participants = inject(SimulationParticipantsService);
  private readonly simulations = inject(SimulationService);
  private readonly realtime = inject(RealtimeService);

  private readonly checkedDecks = new WeakMap<DeckLike, ReducedDeck>();
  private waiting?: { id: string; state: SimulatorGameState; deck?: ReducedDeck };
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly simulationId: string,
    private readonly sent: Subject<ParticipantUpdate>,
  ) {}

  /** Follows the engine until unsubscribed, and then sends what still waits. */
  start(): Subscription {
    const running = new Subscription(() => this.flush());
    running.add(this.simulator.onStateChange.subscribe((state) => this.queue(state)));
    running.add(this.participants.leavingBoard$.subscribe(() => this.flush()));
    running.add(this.realtime.connected$.subscribe(() => this.resend()));
    this.resend();
    return running;
  }

  own(): SimulationParticipant | undefined {
    return this.participants
      .getParticipants(this.simulationId)
      .find((one) => this.participants.isMe(one));
  }

  /** Sends the own seat as it is stored, if the server hasn't confirmed it. */
  resend(): void {
    const own = this.own();
    if (own?.unsent) void this.post(own);
  }

  flush(): void {
    const { waiting } = this;
    this.waiting = undefined;
    clearTimeout(this.timer);
    // A player who has been removed meanwhile must not be written back into the table.
    if (waiting && waiting.id === this.own()?.id)
      void this.send(waiting.id, waiting.state, waiting);
  }

  async send(id: string, state: SimulatorGameState | Nil, extras: UpdateExtras): Promise<void> {
    const stored = this.participants
      .getParticipants(this.simulationId)
      .find((one) => one.id === id);
    const deck = extras.deck ? this.checked(extras.deck) : undefined;
    const last = stateOf(stored);
    const isReturn = state && last && hasOnlyReturned(last, state);
    const patch = {
      id,
      state: state && outgoing(state, last),
      deck: deck?.checksum === stored?.deck?.checksum ? undefined : deck,
      controllers: extras.controllers,
      turn: extras.turn,
      clock: isReturn ? undefined : tick(stored?.clock, this.simulations.deviceId),
      unsent: true,
    };
    if (!patch.state && !patch.deck) return;
    const participant = this.simulations.updateSimulationParticipant(this.simulationId, patch);
    if (participant) await this.post(participant);
  }

  private queue(state: SimulatorGameState): void {
    const own = this.own();
    if (!own || this.participants.getSimulationId() !== this.simulationId) return;
    if (!this.participants.isActingParticipant(own)) return;
    if (state.checksum === (this.waiting?.state ?? stateOf(own))?.checksum) return;
    this.waiting = { id: own.id, state, deck: this.simulator.getDeck() };
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.flush(), UPDATE_DEBOUNCE_MS);
  }

  private async post({ unsent, ...participant }: SimulationParticipant): Promise<void> {
    const rid = participantId(this.simulationId, participant.id);
    try {
      await this.realtime.call(SIMULATOR_PREFIX, rid, 'set', participant);
      if (unsent) this.confirm(participant);
    } catch (error) {
      console.warn('MODEL ERR:', error);
    }
    this.sent.next({ id: participant.id, participant });
  }

  /** A change made since then is still to be confirmed. */
  private confirm({ id, deck, state, turn }: SimulationParticipant): void {
    const own = this.own();
    if (own?.id !== id || own.deck !== deck || own.state !== state || own.turn !== turn) return;
    this.simulations.updateSimulationParticipant(this.simulationId, { id, unsent: false });
  }

  /** The engine's deck is the same object from move to move, so it is reduced only once. */
  private checked(deck: DeckLike): ReducedDeck {
    const reduced = this.checkedDecks.get(deck) ?? withChecksum(getReducedDeck(deck));
    this.checkedDecks.set(deck, reduced);
    return reduced;
  }
}

/** An undo lowers the version, and viewers ignore a lower one. So on the wire it keeps rising. */
function outgoing(
  state: SimulatorGameState,
  last: SimulatorGameState | undefined,
): SimulatorGameState {
  const checked = withChecksum(state);
  const isBehind = last?.id === state.id && state.version < last.version;
  return isBehind ? asSnapshot({ ...checked, version: last.version + 1 }) : checked;
}
