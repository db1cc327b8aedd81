/*
 * Deals opening hands, settles mulligans and draws cards for a game. A deal builds a whole new
 * state, numbers and shuffles its cards, and pushes it on the undo stack; a mulligan is such a
 * deal with a higher `opts.mulliganCount`. The cards still owed are not stored: the helpers derive
 * them from that count, the kind of deck and the present size of the hand. The keep writes a log
 * line marked `OPS.MULLIGAN_KEEP`, by which later states are known to be past the mulligans.
 */
import type { Observable } from 'rxjs';
import { isCommanderDeck } from '#decks/core';
import { Numbers, Objects } from '#util';
import {
  INITIAL_ZONE,
  MAX_COPIES,
  OPS,
  type PopulatedSimulatorCard,
  type ReducedCard,
  type SimulatorCard,
  type SimulatorGameState,
  type SimulatorZone,
  STARTING_HAND_SIZE,
} from '../records';
import { applyTilt, getSimulatorCard } from '../rules';
import type { Game } from './game';
import { move } from './moves';
import { watchZone } from './population';
import { shuffleCards } from './shuffles';
import { setView } from './views';
import { shiftVisibleCount } from './visibility';
import { cardCount } from './wording';

interface DealOptions {
  mulligan?: boolean;
  notify?: boolean;
  handsize?: number;
}

/** Puts a fresh game on top of the undo stack and publishes it. */
export function deal(game: Game, options: DealOptions = {}): void {
  pushDeal(game, options);
  game.publish(game.current, options);
}

function pushDeal(game: Game, { mulligan, handsize }: DealOptions): void {
  const state = game.blankState();
  // The count comes from the deal underneath, so it must be read before the new state is pushed.
  if (mulligan) state.opts.mulliganCount = getMulliganCount(game) + 1;

  // Numbers run on across the zones, so no two cards of a deal share one. The order of the `fill`
  // calls sets them, with the main deck starting at 0.
  let simulatorId = 0;
  const fill = (zone: SimulatorZone, entries: readonly ReducedCard[] = []) => {
    for (const entry of entries) {
      for (let copy = 0; copy < Math.min(entry.quantity, MAX_COPIES); copy++) {
        const card = { ...getSimulatorCard(entry), simulatorId: simulatorId++, quantity: 1 };
        applyTilt(card, zone);
        state[zone].push(card);
      }
    }
  };
  fill('library', game.deck?.main);
  fill('sideboard', game.deck?.sb);
  fill('command', game.deck?.command);
  fill('other', game.deck?.other);
  // A deck lists its commanders in the main zone too.
  for (const { name } of state.command) {
    // Takes out one library copy per commander before the hand is dealt. The number of that copy
    // stays unused, so the numbers can have gaps.
    const twin = state.library.findIndex((card) => card.name === name);
    if (twin >= 0) state.library.splice(twin, 1);
  }
  shuffleCards(state.other);
  shuffleCards(state.library);

  const size = Numbers.ensureInteger(handsize, STARTING_HAND_SIZE);
  // The hand comes from the end of the array, while `draw` takes from index 0. With 30 cards and a
  // size of 7 the splice starts at 23. With 5 cards `Math.max` makes the start 0 and the hand gets
  // all five, where a start of -2 would take only two.
  state.hand = state.library.splice(Math.max(0, state.library.length - size)).reverse();
  for (const card of state.hand) applyTilt(card, 'hand');
  game.states.push(state);
  game.future = [];
}

export function draw(game: Game): void {
  game.report('draw-card');
  const [top] = game.zone('library');
  if (top) move(game, top, 0, 'library', 'hand', { silent: true });
}

export function drawCards(game: Game, count: number): void {
  game.report('draw-cards');
  // The negated test also turns away NaN. Returning before `game.next()` keeps a draw that does
  // nothing from adding an undo step.
  if (!(count > 0) || !game.zone('library').length) return;
  game.next();
  const drawn = game.zone('library').splice(0, count);
  game.zone('hand').push(...drawn);
  shiftVisibleCount(game, -drawn.length);
  game.commit(`Drew ${cardCount(count)}.`);
}

/** The new deal lies on top of the old one, so one undo brings the previous hand back. */
export function mulligan(game: Game): void {
  game.mulligan$.next(Objects.clone(game.current));
  game.report('mulligan');
  const { length } = game.zone('hand');
  const size = length === STARTING_HAND_SIZE ? '' : ` to ${length}`;
  const line = `Took mulligan (${getMulliganCount(game)})${size}.`;
  pushDeal(game, { mulligan: true });
  game.commit(line, { operation: OPS.MULLIGAN });
}

export function keep(game: Game): void {
  game.keep$.next(Objects.clone(game.current));
  game.report('keep');
  // `SimulatorInteractionService.canUndo` refuses to go back while this is the last group.
  game.next({ group: OPS.MULLIGAN_KEEP });
  setView(game, INITIAL_ZONE);
  game.log(`Kept (${game.zone('hand').length}) cards`, { operation: OPS.MULLIGAN_KEEP });
  game.started$.next(true);
  game.publish();
}

export function getMulliganCount(game: Game): number {
  return game.current.opts.mulliganCount ?? 0;
}

export function isFreeMulliganAllowed(game: Game): boolean {
  return isCommanderDeck(game.deck);
}

export function isFreeMulligan(game: Game): boolean {
  return isFreeMulliganAllowed(game) && getMulliganCount(game) === 1;
}

/** The mulligans that cost a card. */
function paidMulligans(game: Game): number {
  return Math.max(0, getMulliganCount(game) - (isFreeMulliganAllowed(game) ? 1 : 0));
}

export function getMulliganHandSize(game: Game): number {
  return STARTING_HAND_SIZE - paidMulligans(game);
}

/** How many cards have been put back so far. */
export function getMulliganedCardsCount(game: Game): number {
  return STARTING_HAND_SIZE - game.zone('hand').length;
}

/** How many cards are still to be put back. */
export function getMulliganCardsRemain(game: Game): number {
  // In a commander game two mulligans make one paid one: a hand of 7 has put back 0, so 1 remains,
  // and a hand of 6 leaves 0.
  return paidMulligans(game) - getMulliganedCardsCount(game);
}

export function getMulliganAction(game: Game): string {
  const remaining = getMulliganCardsRemain(game);
  if (getMulliganCount(game) > 0 && remaining !== 0) return `Put ${remaining} back`;
  return isFreeMulligan(game) ? 'Keep free hand?' : 'Keep this hand?';
}

export function canKeep(game: Game): boolean {
  return game.zone('hand').length === getMulliganHandSize(game);
}

export function canMulligan(game: Game): boolean {
  return getMulliganHandSize(game) > 0 && isResolvingMulligans(game);
}

export function isResolvingMulligans(game: Game): boolean {
  return isBeforeKeep(game.current);
}

function isBeforeKeep({ operation, gamelog = [] }: SimulatorGameState): boolean {
  // Right after a deal the operation alone decides; later steps are judged by the log.
  if (operation === OPS.GAMESTART || operation === OPS.MULLIGAN) return true;
  return !gamelog.some((line) => line.operation === OPS.MULLIGAN_KEEP);
}

/** The cards that were put on the bottom of the library from this hand, last first. */
export function cardsPutBack(state: SimulatorGameState): SimulatorCard[] {
  const count = Math.max(0, STARTING_HAND_SIZE - state.hand.length);
  return [...state.library].reverse().slice(0, count);
}

export function watchMulliganedCards(game: Game): Observable<PopulatedSimulatorCard[]> {
  // After the keep the hand changes through play, so its size no longer tells how many cards were
  // put back.
  return watchZone(game, 'library', (_, state) => (isBeforeKeep(state) ? cardsPutBack(state) : []));
}
