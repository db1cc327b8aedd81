/*
 * Moves cards between and within zones, keeping the count of visible library cards, the log and
 * the players' knowledge in step. The two single moves look up the live card, open an undo step,
 * note who could see it, adjust the visible count, then lift it, put it down, log the line and let
 * `arrive` publish. Visibility and position have to be read before the lift, as they depend on
 * where the card lies. `moveX` handles a batch in its own loop and ends through `game.commit`,
 * without the tapping and transfer event of `arrive`.
 */
import { hasEntersTappedAbility } from '#cards/core';
import { type Nil, Numbers, Objects } from '#util';
import type {
  SimulatorCard,
  SimulatorRole,
  SimulatorZone,
  ZoneTarget,
  ZoneTransfer,
} from '../records';
import {
  applyRole,
  applyTilt,
  canExistIn,
  defaultRole,
  isSeenByAll,
  resetZoneSpecificProperties,
} from '../rules';
import type { Game } from './game';
import { get, indexOf } from './lookups';
import { complete } from './population';
import { shuffleCards } from './shuffles';
import { HIDDEN_NAME, withNames } from './telling';
import {
  getLibraryVisibleCount,
  isCardVisible,
  isLibraryVisible,
  setKnown,
  setLibraryVisibleCount,
  shiftVisibleCount,
} from './visibility';
import { cardCount } from './wording';

export interface MoveOptions {
  /** Leaves out the analytics event. */
  silent?: boolean;
  /**
   * `move` inserts at the start only for "top" and otherwise appends; `moveToPosition` merely
   * passes this on in the transfer.
   */
  target?: ZoneTarget;
  role?: SimulatorRole;
  /** Names the card in the log although it was hidden. */
  known?: boolean;
}

export interface MoveXOptions {
  /** The end of the source zone that the cards are taken from. */
  source?: ZoneTarget;
  /**
   * Only "bottom" appends. Unlike in `move`, leaving it out puts the cards on top.
   */
  target?: ZoneTarget;
  filter?: (card: SimulatorCard) => boolean;
  random?: boolean;
  /**
   * Cards put on top one by one end up in opposite order: A, B, C lie as C, B, A, and with this as
   * A, B, C.
   */
  reverse?: boolean;
}

/** The text of this card speaks of entering tapped, but the card itself enters untapped. */
const NEVER_TAPPED_ORACLE_ID = 'dba16032-66c1-4ccb-9d65-d41ac550d182';

export function cardEntersTapped(game: Game, card: SimulatorCard): boolean {
  return card.oracle_id !== NEVER_TAPPED_ORACLE_ID && hasEntersTappedAbility(complete(game, card));
}

/** Turns a position within one row of the battlefield into an index of the zone. */
export function indexOfAdjustedForRole(
  game: Game,
  zone: SimulatorZone | Nil,
  role: SimulatorRole | Nil,
  position: number,
): number {
  if (!zone || !role) return position;
  const cards = game.zone(zone);
  // The battlefield shows a card without a role in the mana row.
  const fallback = zone === 'battlefield' ? 'mana' : undefined;
  // Holds the zone indexes of the row's cards. With roles interactive, mana, interactive, none,
  // the mana row is [1, 3]: position 1 gives index 3, and position 2 lies past the row and gives
  // 4, the end of the zone.
  const row = cards.flatMap((card, index) => ((card.role ?? fallback) === role ? index : []));
  return row.length ? (row[position] ?? cards.length) : position;
}

/** Moves a card to the top of a zone, or else to its end. It is found by its instance number. */
export function move(
  game: Game,
  card: SimulatorCard,
  _index: number | Nil,
  from: SimulatorZone,
  to: SimulatorZone,
  options: MoveOptions = {},
): void {
  if (!options.silent) game.report(`move-card-${from}-to-${to}`);
  const moved = find(game, card, from);
  if (!moved) return;
  // Opened only once the card is found, so a failed lookup leaves no empty undo step.
  game.next();
  const { target } = options;
  const position = indexOf(game, from, moved);
  const seen = options.known || isCardVisible(game, moved);
  const wasOpen = isSeenByAll(moved, from);
  const visible = getLibraryVisibleCount(game);
  if (from === 'library' && to !== 'library') {
    // The visible cards are the topmost ones: with 3 visible, taking position 1 leaves 2, while
    // taking position 3 changes nothing.
    if (position < visible) shiftVisibleCount(game, -1);
  } else if (from !== 'library' && to === 'library' && canExistIn(moved, to)) {
    if (target !== 'bottom' || visible === game.zone(to).length) shiftVisibleCount(game, 1);
  }

  lift(game, moved, from, to, options.role);
  // `splice` limits Infinity to the length of the list, so the card is appended.
  put(game, moved, to, target === 'top' ? 0 : Infinity);
  const line = (what: string) =>
    `Moved ${what} from ${from} to ${target ? `${target} of ` : ''}${to}.`;
  const full = line(`${seen ? moved.name : 'card'} (${moved.simulatorId})`);
  // The number would tell a card too, since the deck list is known.
  game.log(wasOpen || isSeenByAll(moved, to) ? full : line(HIDDEN_NAME), { full });
  // Whoever saw the card before the move still knows it where it now lies hidden.
  if (seen && !isCardVisible(game, moved)) {
    setKnown(game, moved);
    // A move within the library passes both branches above, so the visible count is corrected
    // here.
    const leftTheTop = from === 'library' && to === 'library' && position < visible;
    if (leftTheTop) setLibraryVisibleCount(game, visible - 1);
  }
  const index = target === 'top' ? 0 : game.zone(to).length - 1;
  arrive(game, { from, to, card: moved, index, target: target ?? 'bottom', type: 'zone' });
}

/** Moves a card to a position, which on the battlefield counts within the row of `role`. */
export function moveToPosition(
  game: Game,
  card: SimulatorCard,
  sourceIndex: number,
  from: SimulatorZone,
  to: SimulatorZone,
  targetIndex: number,
  options: MoveOptions = {},
): void {
  if (!options.silent) game.report(`move-card-${from}-to-${to}-pos`);
  const moved = find(game, card, from);
  const role = options.role ?? undefined;
  // Dropping a card where it already lies does nothing, unless it changes its role. `sourceIndex`
  // serves this test alone; the real position is looked up again.
  if (!moved || (from === to && sourceIndex === targetIndex && role === moved.role)) return;
  const seen = options.known || isCardVisible(game, moved);
  const wasOpen = isSeenByAll(moved, from);
  game.next();
  const position = indexOf(game, from, moved);
  let index = indexOfAdjustedForRole(game, to, role, targetIndex);
  const visible = getLibraryVisibleCount(game);
  if (from === 'library' && to !== 'library') {
    if (position < visible) shiftVisibleCount(game, -1);
  } else if (from === 'library' && isLibraryVisible(game)) {
    if (position < visible && index > visible) shiftVisibleCount(game, -1);
    // A hidden card dropped among visible ones ends the visible run at its own place, so it is not
    // exposed: with 4 visible and index 1, only 1 stays visible.
    if (position >= visible && index < visible) shiftVisibleCount(game, index - visible);
  } else if (from !== 'library' && to === 'library' && canExistIn(moved, to)) {
    if (index <= visible) shiftVisibleCount(game, 1);
  }

  lift(game, moved, from, to, role);
  // The index was counted with the card still in the list. Lifting it shifts the later cards up by
  // one, so a move from 1 to 4 inserts at 3.
  if (from === to && position < index) index--;
  put(game, moved, to, index);
  if (seen) setKnown(game, moved);
  const line = (what: string) => `Moved ${what} from ${from} to ${to} position [${index}].`;
  const full = line(seen ? moved.name : HIDDEN_NAME);
  game.log(wasOpen || isSeenByAll(moved, to) ? full : line(HIDDEN_NAME), { full });
  const target = options.target ?? 'bottom';
  arrive(game, { from, to, card: moved, index, target, type: 'position' });
}

/**
 * Both errors are only logged. On a differing name the live instance is still returned and moved,
 * since the instance number decides.
 */
function find(game: Game, card: SimulatorCard, zone: SimulatorZone): SimulatorCard | undefined {
  if (!game.zone(zone).length) console.error(`Zone ${zone} has NO cards to move`);
  const found = get(game, card, zone);
  if (found && found.name !== card.name) {
    console.error(`Card to be moved (${found.name}) did not match provided data (${card.name})`);
  }
  return found;
}

/**
 * The card must lie in `from`: an index of -1 would make `splice` remove the zone's last card.
 * Within one zone the role and tilt are applied anew, but the zone-specific properties stay.
 */
function lift(
  game: Game,
  card: SimulatorCard,
  from: SimulatorZone,
  to: SimulatorZone,
  role: SimulatorRole | undefined,
): void {
  game.zone(from).splice(indexOf(game, from, card), 1);
  applyRole(card, to, role);
  applyTilt(card, to);
  if (from !== to) resetZoneSpecificProperties(card, from, to);
}

/**
 * A card that cannot exist in the zone is not inserted, and having been lifted before, it is gone
 * from the game.
 */
function put(game: Game, card: SimulatorCard, zone: SimulatorZone, index: number): void {
  if (canExistIn(card, zone)) game.zone(zone).splice(index, 0, card);
}

function arrive(game: Game, transfer: ZoneTransfer): void {
  const { from, to, card } = transfer;
  card.moved = new Date().toISOString();
  if (from !== to) {
    if (to === 'battlefield' && !card.faceDown && cardEntersTapped(game, card)) card.rotated = true;
    // Observers get a clone, and they get it before the new state is published.
    game.zoneTransfer$.next({ ...transfer, card: Objects.clone(card) });
  }
  game.publish();
}

/** Moves several cards as one step: mills, exiles, discards, or turns a zone's top to its bottom. */
export function moveX(
  game: Game,
  from: SimulatorZone,
  to: SimulatorZone,
  number: number,
  options: MoveXOptions = {},
): void {
  game.report(`move-${from}-to-${to}`);
  if (from === to && options.target === options.source) return;
  game.next();
  const picked = pick(game.zone(from), Math.max(0, Numbers.ensureInteger(number)), options);
  // Both sets are taken while the cards still lie in the source zone, because the log compares
  // their visibility before and after.
  const seen = new Set(picked.filter((card) => isCardVisible(game, card)));
  const open = new Set(picked.filter((card) => isSeenByAll(card, from)));
  // Installs a new list, so one fetched from this zone earlier is no longer live.
  game.current[from] = game.zone(from).filter((card) => !picked.includes(card));
  const moved = picked.filter((card) => canExistIn(card, to));
  for (const card of moved) {
    resetZoneSpecificProperties(card, from, to);
    card.role = defaultRole(complete(game, card));
  }
  if (options.random) shuffleCards(moved);

  for (const card of options.reverse ? [...moved].reverse() : moved) {
    const toBottom = options.target === 'bottom';
    put(game, card, to, toBottom ? Infinity : 0);
    if (to === 'library' && toBottom && seen.has(card)) setKnown(game, card);
    if (to === 'library' && !toBottom && !options.random) shiftVisibleCount(game, 1);
    if (from === 'library' && options.source !== 'bottom') shiftVisibleCount(game, -1);
  }
  const what = describeMove(cardCount(picked.length), from, to, options);
  // The shared line names just the cards that all could see before or after the move; the full
  // line goes by what this player saw.
  game.commit(
    withNames(what, moved, (card) => open.has(card) || isSeenByAll(card, to)),
    { full: withNames(what, moved, (card) => seen.has(card) || isCardVisible(game, card)) },
  );
}

/** With a filter the search runs from the opposite end. */
function pick(cards: SimulatorCard[], count: number, { source, filter }: MoveXOptions) {
  // Copied because `reverse` works in place and would turn the live zone around.
  const candidates = filter ? cards.filter(filter) : [...cards];
  // From A, B, C, D, a count of 2 takes A, B, or D, C from the bottom. If a filter matches B and
  // C, a count of 1 takes C, or B from the bottom.
  if ((source === 'bottom') !== !!filter) candidates.reverse();
  return candidates.slice(0, count);
}

function describeMove(cards: string, from: string, to: string, { source }: MoveXOptions): string {
  if (to === 'exile') return `Exiled ${cards} from ${from}`;
  if (to === 'graveyard' && from === 'library' && source !== 'bottom') return `Milled ${cards}`;
  if (to === 'graveyard' && from === 'hand') return `Discarded ${cards}`;
  return `Moved ${cards} from ${from} to ${to}`;
}

/**
 * With a filter, only the matching cards move, as the zone's full size is just the upper limit.
 */
export function moveAll(
  game: Game,
  from: SimulatorZone | Nil,
  to: SimulatorZone,
  options?: MoveXOptions,
): void {
  if (from) moveX(game, from, to, game.zone(from).length, options);
}

export function discardRandom(game: Game): void {
  game.report('discard-random-card');
  const hand = game.zone('hand');
  const index = Numbers.getRandomIntInclusive(0, hand.length - 1);
  const card = hand[index];
  // An empty hand yields no card whatever the index, so nothing moves.
  if (card) move(game, card, index, 'hand', 'graveyard', { target: 'top' });
}
