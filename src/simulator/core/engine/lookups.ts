import { Arrays, type Nil } from '#util';
import type { SimulatorCard, SimulatorZone } from '../records';
import type { Game } from './game';
import { getAllZoneNames } from './views';

/** Cards are matched by their instance number, so any copy of an instance names it. */
export type CardHandle = Pick<SimulatorCard, 'simulatorId'> | Nil;

interface SourceOption {
  /** A zone to search first. */
  source?: SimulatorZone;
}

export function count(game: Game, zone: SimulatorZone): number {
  return game.current[zone]?.length ?? 0;
}

export function indexOf(game: Game, zone: SimulatorZone, card: CardHandle): number {
  return game.zone(zone).findIndex(({ simulatorId }) => simulatorId === card?.simulatorId);
}

export function indexReversed(game: Game, position: number, zone: SimulatorZone): number {
  return Math.max(0, count(game, zone) - 1) - position;
}

/** Where lookups search that name no zone: the zone bar, and the command zone even if closed. */
function searchedZones(game: Game): SimulatorZone[] {
  return [...new Set(getAllZoneNames(game)).add('command')];
}

export function getCardZone(
  game: Game,
  card: CardHandle,
  { source }: SourceOption = {},
): SimulatorZone | undefined {
  const zones = [...(source ? [source] : []), ...searchedZones(game)];
  return zones.find((zone) => indexOf(game, zone, card) >= 0);
}

/** The live instance, in the given zone or else wherever lookups search. */
export function get(game: Game, card: CardHandle, zone?: SimulatorZone): SimulatorCard | undefined {
  const home = zone ?? getCardZone(game, card);
  return home && game.zone(home)[indexOf(game, home, card)];
}

export function getCard(
  game: Game,
  card: CardHandle,
  options?: SourceOption,
): SimulatorCard | undefined {
  const zone = getCardZone(game, card, options);
  return zone && get(game, card, zone);
}

/** With a position, whether the card lies exactly there; a negative one counts from the end. */
export function isCardInZone(
  game: Game,
  card: CardHandle,
  zones: SimulatorZone | readonly SimulatorZone[],
  position?: number,
): boolean {
  const zone = Arrays.arrayify(zones).find((name) => indexOf(game, name, card) >= 0);
  if (!zone) return false;
  if (position === undefined || !Number.isInteger(position)) return true;
  return game.zone(zone).at(position)?.simulatorId === card?.simulatorId;
}

/** The live instances that a lookup finds. */
export function configuredCards(game: Game): SimulatorCard[] {
  return searchedZones(game).flatMap((zone) => game.zone(zone));
}

export function clearSelected(game: Game): void {
  for (const card of configuredCards(game)) delete card.selected;
}
