/*
 * Changes the marks on cards in the live state: counters, notes, stats, revealing and rotation. A
 * changer reports its event, finds the live instance by its number, opens an undo step with
 * `game.next`, alters the card in place and ends with a log line and a publish. The step must open
 * before the change, because `next` stores a clone of the state as the undo copy, while the
 * instance already looked up stays live.
 */
import { type Nil, Numbers } from '#util';
import { HIDDEN_ZONES, type SimulatorCard, type SimulatorZone } from '../records';
import type { Game } from './game';
import { type CardHandle, get } from './lookups';
import { commitNamed, HIDDEN_NAME, isOpen } from './telling';
import { getZoneConfig } from './views';
import { isCardVisible } from './visibility';
import { plural } from './wording';

/** Ends a change of a card's marks. Its own player too may not know which card it is. */
function commitMark(game: Game, card: SimulatorCard, word: (name: string) => string): void {
  commitNamed(game, card, word, { name: isCardVisible(game, card) ? card.name : HIDDEN_NAME });
}

/**
 * A negative amount removes counters, and the total stops at zero: 2 counters and an amount of -5
 * leave 0.
 */
export function addCounters(game: Game, card: CardHandle, amount: number): void {
  const change = Numbers.ensureInteger(amount);
  game.report(`${change > 0 ? 'add' : 'remove'}-counters`);
  const live = get(game, card);
  if (!live || !change) return;
  // The group is per card, so repeated changes to one card's counters join one undo step until
  // another operation opens its own.
  game.next({ group: `card-${live.simulatorId}counters` });
  live.counters = Math.max(0, (live.counters ?? 0) + change);
  const counters = `${Math.abs(change)} counter${plural(Math.abs(change))}`;
  const what = change > 0 ? `Added ${counters} to` : `Removed ${counters} from`;
  commitMark(game, live, (name) => `${what} ${name}.`);
}

/**
 * Works by difference: a wanted 5 on a card that has 2 becomes `addCounters` with 3, and an equal
 * count ends there without an undo step.
 */
export function setCounters(game: Game, card: CardHandle, counters: number): void {
  game.report('set-counters');
  if (!card) return;
  // The given card may be an older copy, with other counters than the instance has by now.
  addCounters(game, card, Numbers.ensureInteger(counters) - (get(game, card)?.counters ?? 0));
}

export function setNote(game: Game, card: CardHandle, text?: string | Nil): void {
  game.report(`${text ? 'set' : 'remove'}-note`);
  const live = get(game, card);
  if (!live) return;
  game.next();
  live.note = text?.trim() || undefined;
  const what = text ? `Set note "${text}" on` : 'Removed note from';
  commitMark(game, live, (name) => `${what} ${name}.`);
}

export function setStats(game: Game, card: CardHandle, text?: string | Nil): void {
  game.report(`${text ? 'set' : 'remove'}-stats`);
  const live = get(game, card);
  if (!live) return;
  game.next();
  live.stats = text?.trim() || undefined;
  // Worded by the stored value, so text of blanks alone is logged as a removal.
  const what = live.stats
    ? `Set power and toughness "${live.stats}" on`
    : 'Removed power and toughness from';
  commitMark(game, live, (name) => `${what} ${name}.`);
}

const revealLine = (what: string, on: boolean) =>
  `${on ? 'Revealed' : 'Stopped revealing'} ${what}.`;

export function reveal(game: Game, card: CardHandle, on: boolean): void {
  game.report('reveal-card');
  game.next();
  const live = get(game, card);
  if (!live) return game.publish();
  // Must be read before the flag changes, since `commitNamed` needs to know how the card lay until
  // now.
  const wasOpen = isOpen(game, live);
  live.revealed = on;
  commitNamed(game, live, (name) => revealLine(name, on), { wasOpen });
}

export function revealZone(game: Game, zone: SimulatorZone, on: boolean): void {
  game.report('reveal-zone');
  game.next();
  for (const card of game.zone(zone)) card.revealed = on;
  game.commit(revealLine(getZoneConfig(game, zone)?.name || zone || 'unknown zone', on));
}

/**
 * One unrevealed card is enough, and an empty zone is not hidden. A hand with one of three cards
 * revealed is both hidden and revealed by these two checks.
 */
export function isZoneHidden(game: Game, zone: SimulatorZone): boolean {
  return HIDDEN_ZONES.includes(zone) && game.zone(zone).some((card) => !card.revealed);
}

export function isZoneRevealed(game: Game, zone: SimulatorZone): boolean {
  return game.zone(zone).some((card) => card.revealed);
}

/** Taps or untaps. */
export function rotate(game: Game, card: CardHandle): void {
  game.report('rotate-card');
  // `rotationReset` uses the same group, so a run of taps and the untapping after it are undone
  // together.
  game.next({ group: 'rotate' });
  const live = get(game, card);
  if (!live) return game.publish();
  live.rotated = !live.rotated;
  commitNamed(game, live, (name) => `${live.rotated ? 'Rotated' : 'Un-rotated'} ${name}.`);
}

export function areAnyRotated(game: Game, zone: SimulatorZone): boolean {
  return game.zone(zone).some((card) => card.rotated);
}

/** Untaps the whole battlefield. */
export function rotationReset(game: Game): void {
  game.report('un-rotate-all-cards');
  game.next({ group: 'rotate' });
  for (const card of game.zone('battlefield')) card.rotated = false;
  game.commit('Untapped.');
}
