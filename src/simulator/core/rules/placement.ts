/*
 * Settles how a card lies on the table and what an instance loses when it changes zone. The
 * functions up to `isMorphed` only read, deriving defaults from the card record and visibility
 * from the instance. `applyTilt`, `applyRole` and `resetZoneSpecificProperties` write to the
 * instance they are given, so they need one that may be changed in place.
 */
import { cardIsType, type CardLike, hasManaAbility } from '#cards/core';
import { Numbers } from '#util';
import {
  PUBLIC_ZONES,
  type SimulatorCard,
  type SimulatorRole,
  type SimulatorZone,
  type ZoneTarget,
} from '../records';

const FRONT = { face: 0 };
const SPELLS = ['Instant', 'Sorcery'];
const MAX_TILT: Partial<Record<SimulatorZone, number>> = {
  library: 5,
  battlefield: 3,
  command: 18,
  hand: 0,
};
/** The one card whose counters stay on it outside the battlefield. */
const KEEPS_COUNTERS = 'Skullbriar, the Walking Grave';

/**
 * The first match wins, so a creature whose front face has a mana ability lands in the mana row,
 * not among the fighters.
 */
export function defaultRole(card: CardLike): SimulatorRole {
  if (cardIsType(card, 'Land', FRONT) || hasManaAbility(card, FRONT)) return 'mana';
  if (cardIsType(card, SPELLS)) return 'interactive';
  if (cardIsType(card, 'Emblem')) return 'reference';
  const fights =
    cardIsType(card, 'Creature') || cardIsType(card, ['Aura', 'Equipment'], { prop: 'subtypes' });
  return fights ? 'interactive' : 'reference';
}

export function defaultZone(card: CardLike): SimulatorZone {
  if (cardIsType(card, SPELLS, FRONT)) return 'stack';
  return cardIsType(card, 'Emblem', FRONT) ? 'command' : 'battlefield';
}

export function defaultTarget(zone: SimulatorZone): ZoneTarget {
  return zone === 'stack' || zone === 'library' || zone === 'hand' ? 'bottom' : 'top';
}

export function canExistIn(card: SimulatorCard, zone: SimulatorZone): boolean {
  return !card.exists_in?.length || card.exists_in.includes(zone);
}

/** Whether every player can see what a card in the zone is. */
export function isSeenByAll(card: SimulatorCard, zone: SimulatorZone | undefined): boolean {
  // `revealed` outweighs `faceDown`. Without a zone, only a revealed card counts as seen.
  return !!card.revealed || (!card.faceDown && !!zone && PUBLIC_ZONES.includes(zone));
}

export function isManifested(card: SimulatorCard): boolean {
  return !!card.faceDown && card.note === 'manifest';
}

export function isMorphed(card: SimulatorCard): boolean {
  return !!card.faceDown && card.note === 'morph';
}

export function applyTilt(card: SimulatorCard, zone: SimulatorZone): void {
  // A zone without an entry, such as the graveyard, gets 10, for a tilt from -10 to 10. The hand's
  // 0 passes `??` and then stops at `&&`, so its cards lie straight.
  const most = MAX_TILT[zone] ?? 10;
  card.tilt = most && Numbers.getRandomIntInclusive(-most, most);
}

/**
 * Leaving out `role` clears it on the battlefield too.
 */
export function applyRole(card: SimulatorCard, zone: SimulatorZone, role?: SimulatorRole): void {
  card.role = zone === 'battlefield' || zone === 'controlled' ? role : undefined;
}

/** Makes a live instance forget what doesn't follow it into the target zone. */
export function resetZoneSpecificProperties(
  card: SimulatorCard,
  source: SimulatorZone,
  target: SimulatorZone,
): void {
  card.selected = card.rotated = card.flipped = false;
  if (source !== target) card.revealed = false;
  // A permanent that is lent face down stays a secret.
  if (target === 'battlefield' || (target === 'controlled' && card.faceDown)) return;
  // This must come before `faceDown` is cleared below, because both tests read it. Otherwise a
  // morph going to the graveyard would keep its note.
  if (isManifested(card) || isMorphed(card) || target === 'library') delete card.note;
  delete card.stats;
  if (target !== 'exile') card.faceDown = false;
  if (card.counters && (card.name !== KEEPS_COUNTERS || target === 'library')) card.counters = 0;
}
