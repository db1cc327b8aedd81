/*
 * Takes log events one at a time, looks up a handler by type and lets it change the shared state:
 * the current event, the current match and the game in progress. A game is created by initGame,
 * timed from handleGameStarted, and moved into its match by handleGameEnded, which then clears it.
 * The match outlives its games until beginFreshMatch replaces it. The getters read this state, and
 * between games several of them give a neutral answer such as 0, -1 or an empty deck.
 */
import type { ArenaCardDatabase } from './arena-card-database';
import { ArenaGame } from './arena-game';
import { ArenaMatch } from './arena-match';
import {
  emptyArenaDeck,
  entriesOf,
  listOf,
  populateCardList,
  populateDeck,
  sideboardChangesOf,
} from './deck-lists';
import { DraftTracker } from './draft-tracker';
import { DrawChances } from './draw-chances';
import type { GameStateMessage } from './gre-messages';
import * as matchEvents from './match-events';
import { GreMessageProcessor } from './messages/gre-message-processor';
import {
  accountOf,
  type ArenaCardEntry,
  type ArenaDeck,
  type ArenaEvent,
  type ArenaLogEvent,
  type ArenaMatchPlayer,
  type OverlayControls,
  type TrackerStorage,
} from './records';
import { TrackerClock } from './tracker-clock';
import { TrackerSaves } from './tracker-saves';

const HAND_SIZE = 7;
/** More than any match has. A broken number would make `games` a huge sparse list. */
const MAX_GAME_NUMBER = 100;

/** Each handler names the form of its own payload; a payload of another form fails in it. */
type Handler = (tracker: GameStateProcessor, payload: never, event: ArenaLogEvent<never>) => void;

/**
 * The error is caught and logged by mtgaEventReceived, so a retired type shows up in the console,
 * while a type that the map lacks is skipped silently.
 */
const retired: Handler = (_tracker, _payload, { type }) => {
  throw new Error(`Event no longer handled independently: ${type}`);
};

const HANDLERS = new Map<string, Handler>([
  ['event.selected', matchEvents.handleEventSelected],
  ['event.direct-challenge', matchEvents.handleDirectGameSelected],
  ['event.joined', matchEvents.handleEventJoined],
  ['event.entry-received', matchEvents.handleEventJoined],
  ['game.deck-submitted', matchEvents.handleDeckSubmitted],
  ['event.match-created', matchEvents.handleMatchCreated],
  ['event.game-config', matchEvents.handleGameConfig],
  ['event.game-started', retired],
  ['event.game-state-messages', ({ gameProcessor }, messages) => gameProcessor.process(messages)],
  ['event.game-ended', retired],
  ['event.match-ended', matchEvents.handleMatchEnded],
  ['draft.pack-received', ({ draft }, pack) => draft.handleDraftPackReceived(pack)],
  ['draft.pick-made', ({ draft }, _, event) => draft.handleDraftPickMade(event)],
  ['draft.picks-complete', ({ draft }, event) => draft.handleDraftPicksComplete(event)],
  ['protobuf', matchEvents.handleProtobufMessage],
]);

type Chance = Pick<ArenaCardEntry, 'arena_id' | 'name' | 'remaining' | 'percent'>;

/** The tracker: takes Arena's log event by event, and knows the event, match and game being played. */
export class GameStateProcessor {
  readonly clock = new TrackerClock();
  /**
   * Field initializers run before the constructor body, so `saves` is still unset when this object
   * and the draft tracker are handed the tracker.
   */
  readonly gameProcessor: GreMessageProcessor = new GreMessageProcessor(this);
  readonly draft: DraftTracker = new DraftTracker(this);
  readonly saves: TrackerSaves;
  /** The Arena account that the log last named. */
  account?: string;
  currentEvent?: ArenaEvent;
  /**
   * Never undefined: between matches an empty one stands here, and it can collect a deck and
   * players before the match itself is announced.
   */
  currentMatch = new ArenaMatch();
  currentGame?: ArenaGame;

  constructor(
    readonly arenaDb: ArenaCardDatabase,
    storage: TrackerStorage,
    readonly controls: OverlayControls,
  ) {
    this.saves = new TrackerSaves(this, storage);
  }

  /** Never fails: a broken event is logged, and what it had changed stays. */
  mtgaEventReceived(isReplay: boolean, event: ArenaLogEvent): void {
    try {
      // Must come before the handler, because handlers take the start times of matches and games
      // from this clock.
      this.clock.setCurrentLogTime(isReplay, event);
      // Events that name no account leave the last known one in place.
      this.account = accountOf(event) ?? this.account;
      const typed = event as ArenaLogEvent<never>;
      // An event without a payload still moves the clock and the account, but reaches no handler.
      if (event.payload) HANDLERS.get(event.type)?.(this, event.payload as never, typed);
    } catch (error) {
      const where = `${event?.type} in match ${this.currentMatch.id}`;
      console.error('Failed to handle MTGA Data event', where, String(error));
    }
  }

  setCollection(collection: unknown): void {
    this.draft.setCollection(collection);
  }

  setCurrentEvent(event: ArenaEvent): void {
    const deck = populateDeck(this.arenaDb, event.deck);
    // A new object, so the event passed in keeps its own lists. The populated deck and card pool
    // must follow the spread, or the raw ones would overwrite them.
    this.currentEvent = {
      ...event,
      deck,
      cardPool: populateCardList(this.arenaDb, event.cardPool),
    };
  }

  beginFreshMatch(): void {
    // Match and game are replaced together: initGame would otherwise hand the old match's running
    // game to the new match.
    this.currentMatch = new ArenaMatch();
    this.currentGame = undefined;
  }

  /** Arena restarted in the middle of a match: its new log doesn't announce the match again. */
  resumeMatch(id: string): void {
    const { currentMatch: match, account } = this;
    // A match that already has an id or an opponent was announced in the usual way and must not be
    // overwritten.
    if (match.id || match.oppName) return;
    const players = match.getPlayers();
    const isKnown = players.some(({ playerName }) => playerName === account);
    // The opponent is whichever player isn't the account. If the account is not among the players,
    // the two can't be told apart and nothing is changed.
    const opponent = isKnown && players.find(({ playerName }) => playerName !== account);
    if (!opponent) return;
    match.id = id;
    // Also what lets handleMatchEnded save this match, since it skips one without a begin time.
    match.beginTime = this.clock.currentLogTime ?? Date.now();
    // Drops the number at the end of the name: "Player#12345" becomes "Player".
    match.oppName = opponent.playerName.replace(/#\d*$/, '');
  }

  initGame(): ArenaGame {
    if (!this.currentGame) console.log('>>> INITIALIZED NEW GAME');
    // Safe to call repeatedly: a running game is returned as it is. A new one takes the
    // sideboarded deck if the match has one, else the submitted deck.
    return (this.currentGame ??= new ArenaGame(this.getPlayerDeck()));
  }

  showPlayerDeck(): void {
    this.controls.requestOverlayAction({ collapse: false, seat: this.getPlayerSeat() });
  }

  handleGameStarted(): void {
    const game = this.initGame();
    // A repeated start keeps the first times, so the game's length isn't cut short.
    game.started ??= this.clock.currentTime;
    game.startedTime ??= new Date(this.clock.currentLogTime ?? Date.now());
    console.log('>>> GAME CREATED, woo!');
    this.controls.showOverlay(true);
    this.controls.setPinned({ pinned: true, seat: this.getPlayerSeat() });
    this.showPlayerDeck();
    void this.saves.saveEvent();
  }

  handleGameEnded({ gameInfo, mulliganedHands }: GameStateMessage): void {
    const { currentMatch: match, currentGame: game } = this;
    // Comes before the checks, so the overlay is hidden even if the message belongs to another
    // match or no game is running.
    this.controls.showOverlay(false);
    if (!game || !gameInfo || gameInfo.matchID !== match.id) return;
    console.log('>>> GAME ENDED');
    // A game that never started adds 0. One that lasted 90,400 ms adds 90 seconds.
    match.duration += Math.round(this.getSecondsInGame(game));
    const number = (game.gameNumber = gameInfo.gameNumber ?? 1);
    // A card that can't be identified becomes -1 instead of being dropped, so the positions that
    // the slice below counts on don't shift.
    game.initialLibrary = game.initialLibraryInstanceIds.map(
      (id) => this.arenaDb.findCard(game.getObject(id)?.grpId)?.grpid ?? -1,
    );
    const thrownBack = listOf(mulliganedHands).map((hand) =>
      listOf(hand).map(({ grpId }) => grpId),
    );
    // The kept hand is read from the front of the library list, one card fewer for each hand
    // thrown back: after two mulligans it is the first 7 - 2 = 5 cards.
    game.handsDrawn = [...thrownBack, game.initialLibrary.slice(0, HAND_SIZE - thrownBack.length)];
    // The first game is played with the submitted deck, and without a known original there is
    // nothing to compare with.
    if (number > 1 && match.originalDeck.main.length) {
      game.sideboardChanges = sideboardChangesOf(game.deck.main, match.originalDeck.main);
      console.log('>>> DECK DIFF', game.sideboardChanges.length);
    }
    // Game 2 goes to index 1. A number out of range keeps the game out of the match's list, but
    // the game is still saved below.
    if (number >= 1 && number <= MAX_GAME_NUMBER) match.games[number - 1] = game;
    void this.saves.saveGame(game);
    // Last, so that the next initGame builds a new game rather than returning this one.
    this.currentGame = undefined;
  }

  getDrawChances(game = this.currentGame, seat = this.getPlayerSeat()): DrawChances {
    return new DrawChances(this.arenaDb, game, seat);
  }

  /** Sets `remaining` and `percent` of each card, and sorts by chance unless all are 0. */
  updateProbabilities(cards: Chance[]): void {
    const chances = this.getDrawChances();
    for (const card of cards) {
      const percent = chances.getChanceToDraw(card);
      card.remaining = chances.getCardsRemaining(card);
      // Only positive chances are rounded, so 12.4 becomes 12 and a negative value passes through
      // unchanged.
      card.percent = percent > 0 ? Math.round(percent) : percent;
    }
    // Looks at the rounded values: if the best chance is 0.4, it counts as 0 and the cards keep
    // their order.
    if (!cards.some(({ percent = 0 }) => percent > 0)) return;
    cards.sort(
      (a, b) => (b.percent ?? 0) - (a.percent ?? 0) || (a.name ?? '').localeCompare(b.name ?? ''),
    );
  }

  /** The milliseconds that a seat has held priority; with `running`, up to this moment. */
  getPriorityTime(seat: number, running: boolean): number {
    const game = this.currentGame;
    if (!game || seat <= 0) return 0;
    const holdsIt = running && game.turnPriority === seat;
    const since = holdsIt ? this.clock.now() - game.lastPriorityChangeTime : 0;
    // The seat's stored total plus the stretch still running: 4000 stored, with the last change at
    // 10,000 and now at 12,500, gives 6500.
    return (game.priorityTimers[seat] ?? 0) + since;
  }

  getPlayerSeat(): number {
    return this.currentMatch.getPlayerSeat();
  }

  getOppSeat(): number {
    return this.currentMatch.getOppSeat();
  }

  getPrioritySeat(): number {
    // With no game this is -1, which getPriorityTime answers with 0.
    return this.currentGame?.turnPriority ?? -1;
  }

  isGameActive(): boolean {
    return !!this.currentGame;
  }

  isPlayerTurn(): boolean {
    return this.currentGame?.turnActive === this.getPlayerSeat();
  }

  isOppTurn(): boolean {
    return this.currentGame?.turnActive === this.getOppSeat();
  }

  getTimeInGame(game = this.currentGame): number {
    // Compared with undefined because a start time of 0 is valid. A clock that reads earlier than
    // the start gives 0, not a negative time.
    return game?.started === undefined ? 0 : Math.max(0, this.clock.currentTime - game.started);
  }

  getSecondsInGame(game = this.currentGame): number {
    return this.getTimeInGame(game) / 1000;
  }

  getPlayerDeck(game = this.currentGame): ArenaDeck {
    // From the most to the least specific: the game's own deck, the sideboarded deck of the match,
    // then the deck first submitted.
    return game?.deck ?? this.currentMatch.currentDeck ?? this.getPlayerDeckOriginal();
  }

  getPlayerDeckOriginal(): ArenaDeck {
    return this.currentMatch.originalDeck;
  }

  getDeckName(): string | undefined {
    return this.getPlayerDeck().name ?? undefined;
  }

  getPlayerDeckSeen(game = this.currentGame): ArenaDeck {
    return this.seenDeckOf(this.currentMatch.getPlayer(), game);
  }

  getOppDeck(game = this.currentGame): ArenaDeck {
    return this.seenDeckOf(this.currentMatch.getOpp(), game);
  }

  getMatchFormatType(): 'limited' | 'constructed' | 'unknown' {
    const format = this.currentEvent?.deck.format;
    if (!format) return 'unknown';
    // The whole format must match, in either case: "Sealed" is limited, "Standard" is constructed.
    return /^(draft|sealed)$/i.test(format) ? 'limited' : 'constructed';
  }

  private seenDeckOf(player: ArenaMatchPlayer | undefined, game?: ArenaGame): ArenaDeck {
    if (!player || !game) return emptyArenaDeck();
    const seen = entriesOf(game.getSeenCards(player.systemSeatId));
    return emptyArenaDeck({ name: player.playerName, main: populateCardList(this.arenaDb, seen) });
  }
}
