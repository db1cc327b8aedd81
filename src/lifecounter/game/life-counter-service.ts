import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  BehaviorSubject,
  delay,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  shareReplay,
  skip,
  startWith,
} from 'rxjs';
import { DynamicStore, StorageService, TrackingService } from '#core';
import { signalOf, transaction } from '#platform';
import { ScopedTimer } from '#ui';
import { equal } from '#util';
import { createGame, flashPlayer, withSnapshots } from './game-rules';
import {
  type GameOptions,
  INITIAL_STATE,
  type LifeCounterDice,
  type LifeCounterGame,
  type LifeCounterModes,
  type LifeCounterTimer,
} from './records';

const ACTIVE_TIME = 2500;

export interface HistoryStep {
  /** Null if the game had ended meanwhile. */
  game: LifeCounterGame | null;
  /** The ids of the players who got a snapshot. */
  state: Record<string, true>;
}

const hasActivePlayer = (game: LifeCounterGame | null) => !!game?.players.some((p) => p.active);

/** Keeps the running game, its timer, the dice, the modes and the players' colours across runs. */
@Service()
export class LifeCounterService {
  /** Changes less than this many milliseconds apart end in one snapshot. */
  static readonly HISTORY_DELAY = 1500;

  private readonly tracking = inject(TrackingService);
  private readonly store = DynamicStore.createStore({
    name: 'life_counter_game',
    initialState: INITIAL_STATE,
    persistent: true,
    resettable: true,
    shared: ['game', 'timer', 'dice', 'modes', 'settings'],
  });
  private readonly historyTimer = new ScopedTimer();
  private readonly historySaved = new BehaviorSubject<HistoryStep | null>(null);
  private readonly dice$ = this.store.query.select('dice').pipe(
    filter(Boolean),
    startWith(INITIAL_STATE.dice),
    distinctUntilChanged((a, b) => equal(a, b)),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  readonly historySaved$ = this.historySaved.asObservable();
  readonly game = signalOf(this.loadGame$());
  readonly modes = signalOf(this.loadModes$());
  readonly timer = signalOf(this.loadTimer$());
  readonly dice = signalOf(this.loadDice$());

  constructor() {
    // Each tab ends the ring and takes snapshots by itself, and must not do so with an older game.
    const storage = inject(StorageService);
    this.loadGame$()
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe(() => void storage.flush());
    this.loadGame$()
      .pipe(filter(hasActivePlayer), delay(ACTIVE_TIME), takeUntilDestroyed())
      .subscribe(() =>
        this.updateGame(this.game(), (game) =>
          hasActivePlayer(game) ? flashPlayer(game, -1) : game,
        ),
      );
  }

  loadGame$(): Observable<LifeCounterGame | null> {
    return this.store.query.select('game');
  }

  loadModes$(): Observable<LifeCounterModes> {
    return this.store.query
      .select('modes')
      .pipe(map((modes) => ({ ...INITIAL_STATE.modes, ...modes })));
  }

  loadTimer$(): Observable<LifeCounterTimer> {
    return this.store.query.select('timer');
  }

  loadDice$(): Observable<LifeCounterDice> {
    return this.dice$;
  }

  /** Makes a game with the colours remembered for its player count, and doesn't store it. */
  newGame(options: GameOptions): LifeCounterGame {
    return createGame(options, this.store.getValue().settings[options.numPlayers]?.colors);
  }

  /** Stores a new game with the player count and life of the modes. */
  startGame(): LifeCounterGame {
    const { numPlayers, startingLife } = this.modes();
    return this.saveGame(this.newGame({ numPlayers, startingLife, pickFirstPlayer: true }));
  }

  saveGame<G extends LifeCounterGame | null>(game: G): G {
    transaction(() => {
      this.store.update({ game });
      if (game) this.saveGameSettings(game);
    });
    if (game) this.historyTimer.start(LifeCounterService.HISTORY_DELAY, () => this.snapshot(game));
    return game;
  }

  /**
   * The one way to change a running game. `change` gets the game as it is stored now, which may be
   * ahead of `seen`. Does nothing, and returns null, once that game has ended or was replaced.
   */
  updateGame(
    seen: Pick<LifeCounterGame, 'id'> | null,
    change: (game: LifeCounterGame) => LifeCounterGame,
  ): LifeCounterGame | null {
    const { game } = this.store.getValue();
    if (!game || game.id !== seen?.id) return null;
    const changed = change(game);
    return changed === game ? game : this.saveGame(changed);
  }

  /** Remembers the colours that were picked, for later games with as many players. */
  saveGameSettings({ players, numPlayers }: LifeCounterGame): void {
    const { settings } = this.store.getValue();
    const before = settings[numPlayers]?.colors ?? {};
    const seats = players.map(({ color }, index) => ({ ...(!color.random && color), index }));
    const colors = { ...before, ...Object.fromEntries(seats.entries()) };
    if (equal(colors, before)) return;
    this.store.update({ settings: { ...settings, [numPlayers]: { colors } } });
  }

  /** Ends the game. Timer, dice, modes and colours stay. */
  reset(): void {
    this.saveGame(null);
  }

  getTimer(): LifeCounterTimer {
    return this.store.getValue().timer;
  }

  saveTimer(fields: Partial<LifeCounterTimer>): LifeCounterTimer {
    this.store.update({ timer: { ...this.getTimer(), ...fields } });
    return this.getTimer();
  }

  setNumPlayers(numPlayers: number): void {
    this.updateModes({ numPlayers });
  }

  setStartingLife(startingLife: number): void {
    this.updateModes({ startingLife });
  }

  setControlLayoutMode(controlLayout: LifeCounterModes['controlLayout']): void {
    this.updateModes({ controlLayout });
  }

  setCommanderDamageLinkedMode(mode: LifeCounterModes['commanderDamageLinked']): void {
    this.updateModes({ commanderDamageLinked: mode });
  }

  setCommanderDamageMode(commanderDamage: LifeCounterModes['commanderDamage']): void {
    this.updateModes({ commanderDamage });
  }

  resetModes({ keep }: { keep?: Partial<LifeCounterModes> } = {}): void {
    this.updateModes({ ...INITIAL_STATE.modes, ...keep });
  }

  updateDice(fields: Partial<LifeCounterDice>): void {
    this.store.update({ dice: { ...this.dice(), ...fields } });
  }

  clearDiceResult(): void {
    if (this.dice().result !== null) this.updateDice({ result: null });
  }

  resetDice(): void {
    this.updateDice(INITIAL_STATE.dice);
  }

  /** Sends an analytics event, labelled with the game's starting life unless a label is given. */
  track(event: string, about: LifeCounterGame | string | null = this.game()): void {
    const label = typeof about === 'string' ? about : `life-${about?.startingLife ?? ''}`;
    void this.tracking.track(event, { category: 'life-counter', label });
  }

  private updateModes(fields: Partial<LifeCounterModes>): void {
    this.store.update({ modes: { ...this.modes(), ...fields } });
  }

  /** Leaves a game that another tab has changed meanwhile to that tab, or its next tap would be lost. */
  private snapshot(saved: LifeCounterGame): void {
    const before = this.game();
    if (before !== saved || !before.players.length) {
      return this.historySaved.next({ game: null, state: {} });
    }
    const game = withSnapshots(before);
    const changed = game.players.filter((player, seat) => player !== before.players[seat]);
    this.store.update({ game });
    const state = Object.fromEntries(changed.map((player) => [player.id, true] as const));
    this.historySaved.next({ game, state });
  }
}
