/*
 * Puts one `Game` object behind an injectable service. Nearly every field is either a stream taken
 * from that game or an operation with the game already filled in as its first argument. A call
 * such as `draw()` goes through `bind` to a function in a neighbouring module, which changes the
 * shared game; the outcome is then read from the streams or from getters such as `current` and
 * `life`. The service holds no table state of its own, so two operations can only affect each
 * other through `game`. Class fields are set up from top to bottom, which makes their order part
 * of the code.
 */
import { inject, Service } from '@angular/core';
import { delay, distinctUntilChanged, map, type Observable, type Unsubscribable } from 'rxjs';
import { TrackingService } from '#core';
import { equal, type Nil, shareDistinct } from '#util';
import * as records from '../records';
import type {
  ReducedDeck,
  SimulatorCard,
  SimulatorPhase,
  SimulatorRole,
  SimulatorZone,
} from '../records';
import * as rules from '../rules';
import * as faces from './card-faces';
import * as marks from './card-marks';
import { cascadeCards } from './cascade';
import { Game, type StateListener } from './game';
import * as lending from './lending';
import * as lifecycle from './lifecycle';
import * as lookups from './lookups';
import * as moves from './moves';
import * as opening from './opening-hand';
import * as population from './population';
import * as shuffles from './shuffles';
import * as tokens from './tokens';
import * as turns from './turns';
import * as views from './views';
import * as visibility from './visibility';

/** Delivers changes a tick later, so that a field may set the value while it is being drawn. */
const later = <T>(source$: Observable<T>) => source$.pipe(delay(0), distinctUntilChanged());

/**
 * The game engine: one deck and one participant's game at a time. It only composes; each operation
 * is a function of `Game` in the file that is named beside it, and is documented there.
 */
@Service()
export class SimulatorService {
  /**
   * Callers that have the class can use these without importing the records. Because they are
   * `readonly`, a plain name such as `HAND` keeps the literal type `'hand'` and doesn't widen to
   * `string`.
   */
  static readonly ZONES = records.ZONES;
  static readonly HAND = 'hand';
  static readonly BATTLEFIELD = 'battlefield';
  static readonly GRAVEYARD = 'graveyard';
  static readonly EXILE = 'exile';
  static readonly LIBRARY = 'library';
  static readonly STACK = 'stack';
  static readonly SIDEBOARD = 'sideboard';
  static readonly COMMAND = 'command';
  static readonly OTHER = 'other';
  static readonly CONTROLLED = 'controlled';
  static readonly INITIAL_ZONE = records.INITIAL_ZONE;
  static readonly PUBLIC_ZONES = records.PUBLIC_ZONES;
  static readonly HIDDEN_ZONES = records.HIDDEN_ZONES;
  static readonly UTILITY_ZONES = records.UTILITY_ZONES;
  static readonly ALL_ZONES = records.ALL_ZONES;
  static readonly STARTING_HAND_SIZE = records.STARTING_HAND_SIZE;
  static readonly ROLES = records.ROLES;
  static readonly ZONE_TARGETS = records.ZONE_TARGETS;
  static readonly OPS = records.OPS;
  static readonly PHASES = records.PHASES;

  private readonly tracking = inject(TrackingService);
  /**
   * Must stay above the fields below, which read `this.game` while they are being initialized. The
   * callback reaches `this.game` too, through `track`, so it can only run once the `Game`
   * constructor has returned.
   */
  private readonly game: Game = new Game((event) => this.track(event));

  /**
   * `asObservable` hides the subject's `next`, so a subscriber can't push a value into the game
   * through the stream.
   */
  readonly state$ = this.game.state$.asObservable();
  /** Like `state$`, but without a replay and without the states that were installed silently. */
  readonly onStateChange = this.game.stateChange$.asObservable();
  readonly view$ = this.game.view$.asObservable();
  readonly onViewChange = this.game.viewChange$.asObservable();
  readonly initialized$ = this.game.initialized$.asObservable();
  readonly onInit = this.initialized$;
  readonly deckChanged$ = this.game.deckChanged$.asObservable();
  readonly onDeckChanged = this.deckChanged$;
  /** These three carry the state from just before the operation. */
  readonly keep$ = this.game.keep$.asObservable();
  readonly mulligan$ = this.game.mulligan$.asObservable();
  readonly reset$ = this.game.reset$.asObservable();
  readonly started$ = this.game.started$.pipe(distinctUntilChanged());
  /**
   * `initZones` makes a new array on each call, which a comparison by reference would take for a
   * change every time. That is why `equal` is handed in here.
   */
  readonly zones$ = this.game.zones$.pipe(shareDistinct(equal));
  readonly gamelog$ = this.game.gamelog$.asObservable();
  readonly zoneTransfer$ = this.game.zoneTransfer$.asObservable();
  readonly zoneMulliganedCards$ = opening.watchMulliganedCards(this.game);
  /**
   * A state without options or without a count reads as 0. Most operations leave the count alone,
   * so states with the counts 0, 0, 3, 3 come out as 0, 3.
   */
  readonly libraryVisibleCount$ = later(
    this.state$.pipe(map(({ opts }) => opts?.libraryVisibleCount ?? 0)),
  );
  readonly libraryFilter$ = later(this.game.filter.text$);
  readonly libraryFilterInit$ = later(this.game.filter.initialText$);
  /**
   * Says only whether there is a filter text. Going on typing in a filter that is already set
   * emits nothing here, since `true` follows `true`.
   */
  readonly libraryFiltered$ = later(this.game.filter.text$.pipe(map(Boolean)));

  /**
   * These five are methods of `Game` itself, so they are bound to it. Without that,
   * `simulator.next()` would run with the service as `this`.
   */
  readonly _getBlankGameState = this.game.blankState.bind(this.game);
  readonly next = this.game.next.bind(this.game);
  readonly setCurrentState = this.game.publish.bind(this.game);
  readonly notifyListeners = this.game.notifyListeners.bind(this.game);
  readonly gamelogAppend = this.game.log.bind(this.game);
  /**
   * Looks the deck up on each call, so a caller gets the present one even after `setDeck`.
   */
  readonly getDeck = () => this.game.deck;
  /**
   * `bind` is declared at the end of the class but is a method on the prototype, so field
   * initializers can already call it.
   */
  readonly setDeck = this.bind(lifecycle.setDeck);
  readonly setState = this.bind(lifecycle.setState);
  readonly applyTo = this.bind(lifecycle.applyTo);
  readonly undo = this.bind(lifecycle.undo);
  readonly redo = this.bind(lifecycle.redo);
  readonly init = this.bind(lifecycle.init);
  readonly start = this.bind(lifecycle.start);
  readonly reset = this.bind(lifecycle.reset);
  readonly teardown = this.bind(lifecycle.teardown);

  readonly _shuffleAndDraw = this.bind(opening.deal);
  readonly draw = this.bind(opening.draw);
  readonly drawCards = this.bind(opening.drawCards);
  readonly mulligan = this.bind(opening.mulligan);
  readonly keep = this.bind(opening.keep);
  readonly getStartingHandSize = () => records.STARTING_HAND_SIZE;
  readonly getMulliganCount = this.bind(opening.getMulliganCount);
  readonly isFreeMulliganAllowed = this.bind(opening.isFreeMulliganAllowed);
  readonly isFreeMulligan = this.bind(opening.isFreeMulligan);
  readonly getMulliganHandSize = this.bind(opening.getMulliganHandSize);
  readonly getMulliganedCardsCount = this.bind(opening.getMulliganedCardsCount);
  readonly getMulliganCardsRemain = this.bind(opening.getMulliganCardsRemain);
  readonly getMulliganAction = this.bind(opening.getMulliganAction);
  readonly canKeep = this.bind(opening.canKeep);
  readonly canMulligan = this.bind(opening.canMulligan);
  readonly isResolvingMulligans = this.bind(opening.isResolvingMulligans);

  readonly move = this.bind(moves.move);
  readonly moveToPosition = this.bind(moves.moveToPosition);
  readonly moveX = this.bind(moves.moveX);
  readonly moveAll = this.bind(moves.moveAll);
  readonly discardRandom = this.bind(moves.discardRandom);
  readonly cardEntersTapped = this.bind(moves.cardEntersTapped);
  readonly indexOfAdjustedForRole = this.bind(moves.indexOfAdjustedForRole);
  readonly cascadeCards = this.bind(cascadeCards);
  readonly shuffle = this.bind(shuffles.shuffle);
  readonly shuffleGraveyardIntoLibrary = this.bind(shuffles.shuffleGraveyardIntoLibrary);
  /**
   * The functions from `rules` are assigned as they are, without `bind`, because they take no
   * `Game`. The caller has to pass everything they need.
   */
  readonly resetZoneSpecificProperties = rules.resetZoneSpecificProperties;
  readonly applyTilt = rules.applyTilt;
  readonly applyRole = rules.applyRole;
  readonly defaultZone = rules.defaultZone;
  readonly defaultRole = rules.defaultRole;
  readonly defaultTarget = rules.defaultTarget;
  readonly canExistIn = rules.canExistIn;

  readonly addCounters = this.bind(marks.addCounters);
  readonly setCounters = this.bind(marks.setCounters);
  /**
   * A missing card, a missing count and a count of 0 all give false.
   */
  readonly hasCounters = (card: SimulatorCard | Nil) => (card?.counters ?? 0) > 0;
  readonly setNote = this.bind(marks.setNote);
  /**
   * Blanks alone don't make a note: `'  '` is trimmed to nothing and gives false. `hasStats`
   * treats its text the same way.
   */
  readonly hasNote = (card: SimulatorCard | Nil) => !!card?.note?.trim();
  readonly setStats = this.bind(marks.setStats);
  readonly hasStats = (card: SimulatorCard | Nil) => !!card?.stats?.trim();
  readonly reveal = this.bind(marks.reveal);
  readonly revealZone = this.bind(marks.revealZone);
  readonly isZoneHidden = this.bind(marks.isZoneHidden);
  readonly isZoneRevealed = this.bind(marks.isZoneRevealed);
  readonly rotate = this.bind(marks.rotate);
  readonly areAnyRotated = this.bind(marks.areAnyRotated);
  readonly rotationReset = this.bind(marks.rotationReset);
  readonly flip = this.bind(faces.flip);
  readonly turnFaceDown = this.bind(faces.turnFaceDown);
  readonly manifest = this.bind(faces.manifest);
  readonly morph = this.bind(faces.morph);
  readonly meld = this.bind(faces.meld);
  readonly isManifested = rules.isManifested;
  readonly isMorphed = rules.isMorphed;
  readonly addTokens = this.bind(tokens.addTokens);
  readonly getToken = this.bind(tokens.getToken);
  /**
   * False for a missing id too, because `getToken` never matches without one.
   */
  readonly hasToken = (oracleId: string | Nil) => !!this.getToken(oracleId);
  readonly getTokenByName = this.bind(tokens.getTokenByName);
  readonly getNextSimulatorId = this.bind(tokens.getNextSimulatorId);
  readonly setController = this.bind(lending.setController);
  readonly resetController = this.bind(lending.resetController);
  readonly returnCopies = this.bind(lending.returnCopies);
  readonly isCardControllable = rules.isCardControllable;
  readonly isCardControlled = rules.isCardControlled;

  readonly getStartingLife = () => this.game.startingLife;
  readonly updateLifeTotal = this.bind(turns.updateLifeTotal);
  readonly phaseConfig = (phase: SimulatorPhase) => records.SIMULATOR_PHASE_LABELS[phase];
  readonly setPhase = this.bind(turns.setPhase);
  readonly playNextPhase = this.bind(turns.playNextPhase);
  /**
   * Changes the phase and nothing else, unlike `playNextPhase`, which also draws or does the
   * upkeep. Both directions wrap around at the ends of the phase order.
   */
  readonly setNextPhase = () => turns.stepPhase(this.game, 1);
  readonly setPrevPhase = () => turns.stepPhase(this.game, -1);
  readonly sendPriorityMessage = this.bind(turns.sendPriorityMessage);
  readonly upkeep = this.bind(turns.upkeep);
  readonly removeSuspendCounter = this.bind(turns.removeSuspendCounter);

  readonly initZones = this.bind(views.initZones);
  /**
   * Hands out the very array that the subject holds, not a copy, so callers must not sort or
   * change it.
   */
  readonly getAllZoneConfigs = () => this.game.zones$.value;
  readonly getZoneConfig = this.bind(views.getZoneConfig);
  readonly getAllZoneNames = this.bind(views.getAllZoneNames);
  /**
   * Ignores case and outer blanks, so `' Hand '` is a zone.
   */
  readonly isZone = (name: string | Nil) => !!views.zoneNamed(name);
  readonly toView = views.toView;
  readonly setView = this.bind(views.setView);
  readonly isView = this.bind(views.isView);
  readonly getViewIndex = this.bind(views.getViewIndex);
  readonly setViewIndex = this.bind(views.setViewIndex);

  /**
   * `toView` turns an unknown or missing name into the hand, so a misspelt zone yields the cards
   * in hand instead of an error. Check with `isZone` first where that matters.
   */
  readonly _zone = (name: string | Nil) => this.game.zone(views.toView(name));
  readonly zone = (name: string) => this.zoneFromState(this.current, name);
  readonly zoneFromState = this.bind(population.zoneFromState);
  /**
   * `reverse` works in place, so the zone is copied first. Without the copy, a mere read would
   * turn the live zone around.
   */
  readonly zoneReversed = (zone: SimulatorZone) => [...this._zone(zone)].reverse();
  readonly count = this.bind(lookups.count);
  readonly hasCards = (zone: SimulatorZone) => this.count(zone) > 0;
  readonly indexReversed = this.bind(lookups.indexReversed);
  readonly indexOf = this.bind(lookups.indexOf);
  /**
   * Tests every item and looks for the last `true`: for even numbers in `[1, 4, 6, 3]` the results
   * are `[false, true, true, false]`, which gives 2. Without a match it is -1. The test must
   * return a real boolean, as `lastIndexOf` compares strictly and would miss a merely truthy
   * value.
   */
  readonly findLastIndex = <T>(list: readonly T[], test: (item: T) => boolean) =>
    list.map(test).lastIndexOf(true);
  readonly get = this.bind(lookups.get);
  readonly getCard = this.bind(lookups.getCard);
  readonly getCardZone = this.bind(lookups.getCardZone);
  readonly getZoneOfCard = (card: lookups.CardHandle) => this.getCardZone(card);
  readonly isCardInZone = this.bind(lookups.isCardInZone);
  readonly getAllCards = () => this.populateFromDeck(lookups.configuredCards(this.game));
  readonly clearSelected = this.bind(lookups.clearSelected);
  readonly populateCard = this.bind(population.populateCard);
  readonly populateFromDeck = this.bind(population.populateFromDeck);

  readonly getLibraryVisibleCount = this.bind(visibility.getLibraryVisibleCount);
  readonly setLibraryVisibleCount = this.bind(visibility.setLibraryVisibleCount);
  readonly hideLibrary = this.bind(visibility.hideLibrary);
  readonly isLibraryVisible = this.bind(visibility.isLibraryVisible);
  /**
   * Asks only about the search text. `isLibraryVisible` is also true while the top cards are being
   * looked at.
   */
  readonly isLibraryFiltered = () => this.game.filter.isSet;
  readonly isLibrarySearchable = () => this.hasCards('library');
  readonly setLibraryFilter = (text: string | Nil) => this.game.filter.set(text);
  readonly clearLibraryFilter = () => this.game.filter.clear();
  readonly matchesLibraryFilter = this.bind(visibility.matchesLibraryFilter);
  readonly setKnown = this.bind(visibility.setKnown);
  readonly isCardVisible = this.bind(visibility.isCardVisible);

  /** The live state. Read it, but change it only through the operations. */
  get current() {
    return this.game.current;
  }
  get depth() {
    return this.game.states.length;
  }
  get redoDepth() {
    return this.game.future.length;
  }
  get lastOperationGroup() {
    // Undefined while no state is stored.
    return this.game.states.at(-1)?.operation;
  }
  get lastGamelogEntry() {
    return this.current.gamelog.at(-1);
  }
  /** The same through the mulligans of one game, and new after every reset. */
  get sessionId() {
    return this.game.sessionId;
  }
  get view() {
    // The present value of `view$`, for code that can't wait for an emission.
    return this.game.view$.value;
  }
  get phase() {
    return turns.phaseOf(this.game);
  }
  get life() {
    // `??` and not `||`, so that a total of 0 stays 0. Only a game whose life was never set falls
    // back to the starting life.
    return this.current.life?.total ?? this.game.startingLife;
  }

  /** Makes one undo step of several operations. */
  asOneStep<Result>(operations: () => Result): Result {
    return this.game.asOneStep(operations);
  }

  /** Adds operations to the undo step that was made last. */
  inLastStep<Result>(operations: () => Result): Result {
    return this.game.inLastStep(operations);
  }

  /** Sends an analytics event of the table, labelled with the deck's format. */
  track(event: string): void {
    // The label is undefined as long as no deck is set, and the value is the number of stored
    // states at the moment of the call.
    const options = {
      category: 'decklist-simulate',
      label: this.game.deck?.format,
      value: this.depth,
    };
    // `void` marks that nobody waits for the result, so the operation that caused the event goes
    // on at once.
    void this.tracking.track(event, options);
  }

  /**
   * Always returns a handle, so the caller can unsubscribe without a check; without a listener
   * that does nothing.
   */
  addStateChangeListener(listener?: StateListener): Unsubscribable {
    if (listener) this.game.listeners.add(listener);
    return { unsubscribe: () => void (listener && this.game.listeners.delete(listener)) };
  }

  /** The last lines of the log, or all of it. */
  gamelog(count = -1): records.GamelogEntry[] {
    // With five entries, a count of 2 becomes `slice(-2)` and gives the last two, oldest first.
    // Any count below 1, such as the default, becomes `slice(0)` and gives all of them, and so
    // does a count beyond the length. The result is a new array, but the entries in it are those
    // of the state.
    return this.current.gamelog.slice(count >= 1 ? -count : 0);
  }

  /**
   * Goes by name, not by instance, so a copy that bears the commander's name counts as well.
   * Without a deck or a command list nobody is a commander.
   */
  isCommander(card: { name?: string } | Nil): boolean {
    return !!this.game.deck?.command?.some(({ name }) => name === card?.name);
  }

  populateCards(deck: ReducedDeck | Nil, cards: readonly SimulatorCard[]) {
    return cards.map((card) => this.populateCard(deck, card));
  }

  /**
   * Without a limit, `slice(0, undefined)` keeps the whole zone.
   */
  zone$(zone: SimulatorZone, limit?: number) {
    return population.watchZone(this.game, zone, (cards) => cards.slice(0, limit));
  }

  /**
   * Reverses before it cuts, so the limit counts from the end of the zone: `[a, b, c, d]` with a
   * limit of 2 gives `[d, c]`. The copy keeps the cards that `watchZone` passes in their order.
   */
  zoneReversed$(zone: SimulatorZone, limit?: number) {
    return population.watchZone(this.game, zone, (cards) => [...cards].reverse().slice(0, limit));
  }

  /** The cards of one row, or those that pass a test. */
  zoneRole$(
    zone: SimulatorZone,
    role: SimulatorRole | ((card: SimulatorCard) => boolean),
    limit?: number,
  ) {
    const test = typeof role === 'function' ? role : (card: SimulatorCard) => card.role === role;
    // Filters first, so the limit counts matching cards. Cutting first could leave too few, or
    // none, although later cards match.
    return population.watchZone(this.game, zone, (cards) => cards.filter(test).slice(0, limit));
  }

  /**
   * Turns a function of `Game` into a field that takes only the remaining arguments:
   * `updateLifeTotal(20)` runs `turns.updateLifeTotal(game, 20)`. `Args` is inferred from the
   * parameters after the first, so each field keeps the types and optional parameters of its
   * function. As arrow functions, the results can also be passed on without the service.
   */
  private bind<Args extends unknown[], Result>(operation: (game: Game, ...args: Args) => Result) {
    return (...args: Args): Result => operation(this.game, ...args);
  }
}
