import { type Nil, Numbers } from '#util';
import { HIDDEN_ZONES, type SimulatorCard, type SimulatorZone } from '../records';
import type { Game } from './game';
import { type CardHandle, get } from './lookups';
import { getZoneConfig } from './views';
import { isCardVisible } from './visibility';

/** Everybody at the table can read the log, so it doesn't name a hidden card. */
function nameOf(game: Game, card: SimulatorCard): string {
  return isCardVisible(game, card) ? card.name : 'a card';
}

export function addCounters(game: Game, card: CardHandle, amount: number): void {
  const change = Numbers.ensureInteger(amount);
  game.report(`${change > 0 ? 'add' : 'remove'}-counters`);
  const live = get(game, card);
  if (!live || !change) return;
  game.next({ group: `card-${live.simulatorId}counters` });
  live.counters = Math.max(0, (live.counters ?? 0) + change);
  const what = change > 0 ? `Added ${change} counters to` : `Removed ${-change} counters from`;
  game.commit(`${what} ${nameOf(game, live)}.`);
}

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
  game.commit(`${text ? `Set note "${text}" on` : 'Removed note from'} ${nameOf(game, live)}.`);
}

export function setStats(game: Game, card: CardHandle, text?: string | Nil): void {
  game.report(`${text ? 'set' : 'remove'}-stats`);
  const live = get(game, card);
  if (!live) return;
  game.next();
  live.stats = text?.trim() || undefined;
  const what = live.stats
    ? `Set power and toughness "${live.stats}" on`
    : 'Removed power and toughness from';
  game.commit(`${what} ${nameOf(game, live)}.`);
}

const revealLine = (what: string, on: boolean) =>
  `${on ? 'Revealed' : 'Stopped revealing'} ${what}.`;

export function reveal(game: Game, card: CardHandle, on: boolean): void {
  game.report('reveal-card');
  game.next();
  const live = get(game, card);
  if (!live) return game.publish();
  live.revealed = on;
  game.commit(revealLine(live.name, on));
}

export function revealZone(game: Game, zone: SimulatorZone, on: boolean): void {
  game.report('reveal-zone');
  game.next();
  for (const card of game.zone(zone)) card.revealed = on;
  game.commit(revealLine(getZoneConfig(game, zone)?.name || zone || 'unknown zone', on));
}

export function isZoneHidden(game: Game, zone: SimulatorZone): boolean {
  return HIDDEN_ZONES.includes(zone) && game.zone(zone).some((card) => !card.revealed);
}

export function isZoneRevealed(game: Game, zone: SimulatorZone): boolean {
  return game.zone(zone).some((card) => card.revealed);
}

/** Taps or untaps. */
export function rotate(game: Game, card: CardHandle): void {
  game.report('rotate-card');
  game.next({ group: 'rotate' });
  const live = get(game, card);
  if (!live) return game.publish();
  live.rotated = !live.rotated;
  game.commit(`${live.rotated ? 'Rotated' : 'Un-rotated'} ${live.name}.`);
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
