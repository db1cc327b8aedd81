import type { Nil } from '#util';
import { ALL_ZONES, type SimulatorZone, type SimulatorZoneConfig } from '../records';
import type { Game } from './game';
import { zoneBarOf } from './zone-bar';

/** The zone of a name in any case and with blanks around it. */
export function zoneNamed(name: string | Nil): SimulatorZone | undefined {
  const wanted = name?.trim().toLowerCase();
  return ALL_ZONES.find((zone) => zone === wanted);
}

export function toView(name: string | Nil): SimulatorZone {
  return zoneNamed(name) ?? 'hand';
}

export function initZones(game: Game): void {
  game.zones$.next(zoneBarOf(game.deck, game.zone('command')));
}

export function getZoneConfig(game: Game, zone: string | Nil): SimulatorZoneConfig | undefined {
  return game.zones$.value.find((config) => config.zone === zone);
}

/** The zones of the zone bar. */
export function getAllZoneNames(game: Game): SimulatorZone[] {
  return game.zones$.value.map(({ zone }) => zone);
}

export function setView(game: Game, name: string | Nil): void {
  const view = toView(name);
  game.view$.next(view);
  game.viewChange$.next(view);
}

export function isView(game: Game, name: string | Nil): boolean {
  return zoneNamed(name) === game.view$.value;
}

export function getViewIndex(game: Game, name?: string | Nil): number {
  const wanted = zoneNamed(name ?? game.view$.value);
  return game.zones$.value.findIndex(({ zone }) => zone === wanted);
}

/** A negative position counts from the end of the zone bar; past its end comes the hand. */
export function setViewIndex(game: Game, position: number): void {
  setView(game, game.zones$.value.at(position)?.zone);
}
