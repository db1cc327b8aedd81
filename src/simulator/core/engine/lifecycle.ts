import type { DeckLike } from '#decks/core';
import { type Nil, Objects, Uuids } from '#util';
import { INITIAL_ZONE, type SimulatorGameState, STARTING_HAND_SIZE } from '../records';
import { ensureChecksumExists, getReducedDeck, withChecksum } from '../rules';
import type { Game, GameOptions, PublishOptions } from './game';
import { deal, isResolvingMulligans } from './opening-hand';
import { dealtRecordsOf } from './population';
import { initZones, setView } from './views';

export function setDeck(game: Game, deck: DeckLike | Nil, options: PublishOptions = {}): void {
  if (!deck) return;
  const previous = game.deck;
  const reduced = getReducedDeck(deck);
  game.deck = options.checksum === false ? reduced : ensureChecksumExists(reduced);
  game.population = new Map(dealtRecordsOf(game.deck).map((card) => [card.name, card]));
  initZones(game);
  if (game.deck.checksum !== previous?.checksum && options.notify !== false) {
    game.deckChanged$.next(game.deck);
  }
}

/** Installs a state from outside as the only one on the undo stack. */
export function setState(
  game: Game,
  state?: SimulatorGameState | Nil,
  options: PublishOptions = {},
): void {
  const blank = game.blankState(game.opts);
  const installed = state ? Objects.clone(state) : blank;
  // Other devices write these records, and a null in place of a list would stop the page.
  const missing = Object.entries(blank).filter(
    ([key]) => installed[key as keyof typeof blank] == null,
  );
  Object.assign(installed, Object.fromEntries(missing));
  // A redo would otherwise bring one deck's game into the record of another.
  if (installed.id !== game.current.id) game.future = [];
  game.states = [installed];
  game.publish(installed, { ...options, checksum: false });
  // The live state is about to change, and would carry a checksum that is no longer its own.
  delete installed.checksum;
  if (!isResolvingMulligans(game)) setView(game, INITIAL_ZONE);
}

/**
 * Runs operations on another participant's state and returns the result. The board that is shown,
 * its undo stack and all observers are left alone. It suits operations that need no card record.
 */
export function applyTo(
  game: Game,
  state: SimulatorGameState,
  operations: () => void,
): SimulatorGameState {
  const { states, future } = game;
  Object.assign(game, { states: [Objects.clone(state)], future: [], muted: true });
  try {
    operations();
    return withChecksum(game.current);
  } finally {
    Object.assign(game, { states, future, muted: false });
  }
}

/** Returns the state that was taken back. The first state of the stack always stays. */
export function undo(game: Game): SimulatorGameState | undefined {
  game.report('state-undo');
  const undone = game.states.length > 1 ? game.states.pop() : undefined;
  if (!undone) return undefined;
  game.future.push(undone);
  game.publish();
  return undone;
}

export function redo(game: Game): void {
  game.report('state-redo');
  const redone = game.future.pop();
  if (!redone) return;
  game.states.push(redone);
  game.publish();
}

/** Deals a new game with the deck. Call `start` afterwards. */
export function init(game: Game, deck: DeckLike | Nil, options: GameOptions = {}): void {
  game.opts = { handSize: STARTING_HAND_SIZE, ...options };
  setDeck(game, deck);
  reset(game, { init: true });
  if (options.notify === false) return;
  const state = withChecksum(game.current);
  game.initialized$.next(state);
  game.stateChange$.next(state);
  game.viewChange$.next(game.view$.value);
}

export function start(game: Game): void {
  initZones(game);
  game.started$.next(true);
}

export function reset(game: Game, options: { init?: boolean; view?: string } = {}): void {
  game.sessionId = Uuids.generateUUID();
  game.report(options.init ? 'begin' : 'reset');
  game.reset$.next(game.current);
  if (!options.init) {
    game.zones$.next([]);
    game.started$.next(false);
  }
  game.states = [];
  game.future = [];
  setView(game, options.view ?? 'hand');
  game.filter.clear();
  deal(game, { notify: false });
  game.log('Started simulation.');
}

export function teardown(game: Game): void {
  game.listeners.clear();
  game.filter.teardown();
  game.state$.next(game.blankState());
  game.gamelog$.next([]);
  game.zones$.next([]);
  game.view$.next('hand');
  game.deck = undefined;
  game.states = [];
  game.future = [];
  game.population = new Map();
}
