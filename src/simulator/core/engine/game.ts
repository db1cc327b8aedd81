import { BehaviorSubject, Subject } from 'rxjs';
import { isCommanderDeck, isOathbreakerDeck } from '#decks/core';
import { Objects, Uuids } from '#util';
import {
  type GamelogEntry,
  OPS,
  type ReducedCard,
  type ReducedDeck,
  type SimulatorGameState,
  type SimulatorZone,
  type SimulatorZoneConfig,
  STARTING_HAND_SIZE,
  type ZoneTransfer,
} from '../records';
import { ensureChecksumExists, withChecksum } from '../rules';
import { LibraryFilter } from './library-filter';
import { zoneBarOf } from './zone-bar';

const MAX_STATES = 20;

export interface GameOptions {
  handSize?: number;
  startingLife?: number;
  notify?: boolean;
}

export interface PublishOptions {
  /** False keeps the checksum that the state carries. */
  checksum?: boolean;
  /** False emits on `state$` alone. */
  notify?: boolean;
}

export interface LogOptions {
  operation?: string;
  /** Only stamps a last line of the same operation anew, or replaces it if the group is "last". */
  group?: string;
  /** The line for the player's own eyes, where it says more than the others may know. */
  full?: string;
}

export type StateListener = (state: SimulatorGameState) => void;

/**
 * What the operations of the engine work on: a deck, and an undo stack whose top is the live state.
 *
 * An operation opens a step with `next`, changes the live state in place, logs a line and
 * publishes. The live state never leaves through a stream: observers get copies, which they share
 * and must not change.
 */
export class Game {
  deck?: ReducedDeck;
  /** The deck's card records by name. */
  population = new Map<string, ReducedCard>();
  opts: GameOptions = { handSize: STARTING_HAND_SIZE };
  states: SimulatorGameState[] = [];
  /** The redo list; its last state is redone first. */
  future: SimulatorGameState[] = [];
  sessionId = Uuids.generateUUID();
  /** True while the live state is not the one that is shown. */
  muted = false;
  /** True while all operations belong to the undo step that is open. */
  private isJoining = false;

  readonly filter = new LibraryFilter();
  readonly listeners = new Set<StateListener>();
  readonly state$ = new BehaviorSubject(this.current);
  readonly stateChange$ = new Subject<SimulatorGameState>();
  readonly view$ = new BehaviorSubject<SimulatorZone>('hand');
  readonly viewChange$ = new Subject<SimulatorZone>();
  readonly zones$ = new BehaviorSubject<readonly SimulatorZoneConfig[]>(zoneBarOf());
  readonly gamelog$ = new BehaviorSubject<readonly GamelogEntry[]>([]);
  readonly started$ = new BehaviorSubject(false);
  readonly initialized$ = new Subject<SimulatorGameState>();
  readonly deckChanged$ = new Subject<ReducedDeck>();
  readonly keep$ = new Subject<SimulatorGameState>();
  readonly mulligan$ = new Subject<SimulatorGameState>();
  readonly reset$ = new Subject<SimulatorGameState>();
  readonly zoneTransfer$ = new Subject<ZoneTransfer>();

  constructor(readonly report: (event: string) => void) {}

  /** The live state; without a game, a blank one that is not kept. */
  get current(): SimulatorGameState {
    return this.states.at(-1) ?? this.blankState({ handSize: 0 });
  }

  get startingLife(): number {
    return isCommanderDeck(this.deck) && !isOathbreakerDeck(this.deck) ? 40 : 20;
  }

  blankState({ handSize, startingLife }: GameOptions = {}): SimulatorGameState {
    const isFullHand = typeof handSize !== 'number' || handSize === STARTING_HAND_SIZE;
    return {
      id: Uuids.generateUUID(),
      updated: new Date().toISOString(),
      version: 0,
      operation: isFullHand ? OPS.GAMESTART : OPS.MULLIGAN,
      gamelog: [],
      library: [],
      hand: [],
      battlefield: [],
      graveyard: [],
      exile: [],
      stack: [],
      command: [],
      sideboard: [],
      other: [],
      controlled: [],
      phase: 'untap',
      opts: { libraryVisibleCount: 0, mulliganCount: 0, other: [], tokens: [] },
      life: { total: startingLife ?? this.startingLife },
    };
  }

  /** The live list of a zone. */
  zone(zone: SimulatorZone) {
    return (this.current[zone] ??= []);
  }

  /** Opens an undo step, unless the last step is of the same group. */
  next({ group = Uuids.generateUUID() }: { group?: string } = {}): void {
    const top = this.states.at(-1);
    if (!top || this.isJoining || top.operation === group) return;
    this.future = [];
    this.states = [...this.states.slice(0, -1), Objects.clone(top), top].slice(-MAX_STATES);
    top.operation = group;
    top.updated = new Date().toISOString();
    top.version = (top.version ?? 0) + 1;
  }

  /** Makes one undo step of several operations. */
  asOneStep<Result>(operations: () => Result, options?: { group?: string }): Result {
    this.next(options);
    return this.inLastStep(operations);
  }

  /** Adds operations to the undo step that was made last. */
  inLastStep<Result>(operations: () => Result): Result {
    const wasJoining = this.isJoining;
    this.isJoining = true;
    try {
      return operations();
    } finally {
      this.isJoining = wasJoining;
    }
  }

  /** Appends a log line. */
  log(message: string, { operation, group, full }: LogOptions = {}): void {
    const lines = (this.current.gamelog ??= []);
    const line = {
      message,
      ...(full && full !== message && { full }),
      operation: operation ?? 'Unknown',
      timestamp: new Date().toISOString(),
    };
    const last = lines.at(-1);
    if (group && last && last.operation === operation) {
      lines[lines.length - 1] = group === 'last' ? line : { ...last, timestamp: line.timestamp };
    } else {
      lines.push(line);
    }
    if (!this.muted) this.gamelog$.next([...lines]);
  }

  publish(state = this.current, { checksum, notify }: PublishOptions = {}): void {
    if (this.muted) return;
    this.updateZoneBar();
    const copy = checksum === false ? ensureChecksumExists(state) : withChecksum(state);
    this.state$.next(copy);
    if (notify !== false) this.notifyListeners(copy);
  }

  /** Ends an operation: logs its line and publishes. */
  commit(message: string, options?: LogOptions): void {
    this.log(message, options);
    this.publish();
  }

  notifyListeners(state: SimulatorGameState): void {
    this.stateChange$.next(state);
    for (const listener of [...this.listeners]) listener(state);
  }

  /** An emblem opens the command zone in a game without a commander. It stays closed before a game. */
  private updateZoneBar(): void {
    if (this.zones$.value.length) this.zones$.next(zoneBarOf(this.deck, this.zone('command')));
  }
}
