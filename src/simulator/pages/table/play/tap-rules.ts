import { cardIsType, type CardLike, hasFetchAbility, isManaSource } from '#cards/core';
import type {
  PopulatedSimulatorCard,
  SimulatorRole,
  SimulatorZone,
  ZoneTarget,
} from '#simulator/core';
import { canActivateLoyalty, upFace } from '../card-facts';

export interface Tap {
  card: PopulatedSimulatorCard;
  zone: SimulatorZone;
  tapCount: number;
  activeZone: string;
  /** The board is unlocked, and the card is the player's to move. */
  mayAct: boolean;
  /** The card may be shown to a player who can't act on it. */
  maySee: boolean;
  /** How many cards are still to be put back; absent once a hand was kept. */
  cardsToPutBack?: number;
  hasAbilityActions(): boolean;
  allCards(): readonly CardLike[];
}

export type TapOutcome =
  | 'nothing'
  | 'rotate'
  | 'sheet'
  | 'readonly-sheet'
  | 'loyalty-sheet'
  | { to: SimulatorZone; target?: ZoneTarget; role?: SimulatorRole };

const SPELL_TYPES = ['Instant', 'Sorcery'];

/** What one or several taps on a card do. */
export function tapOutcome(tap: Tap): TapOutcome {
  const { card, zone, activeZone, tapCount } = tap;
  if (!tap.mayAct) return tapCount > 1 && tap.maySee ? 'readonly-sheet' : 'nothing';

  if (tap.cardsToPutBack !== undefined) {
    if (zone === 'hand' && tap.cardsToPutBack > 0) return { to: 'library', target: 'bottom' };
    return zone === 'library' && activeZone === 'hand' ? { to: 'hand' } : 'nothing';
  }
  if (tapCount > 1 || activeZone === 'library' || zone === 'library') {
    return zone === 'battlefield' && canActivateLoyalty(card) ? 'loyalty-sheet' : 'sheet';
  }
  if (activeZone !== 'battlefield') return 'nothing';
  if (zone === 'battlefield') return 'rotate';
  if (zone === 'stack') return resolve(tap);
  if (zone !== 'hand') return 'nothing';
  const isLand = cardIsType(card, 'Land', { face: 0 });
  return isLand ? { to: 'battlefield', role: 'mana' } : { to: 'stack' };
}

function resolve(tap: Tap): TapOutcome {
  const { card } = tap;
  if (hasFetchAbility(card)) return 'sheet';
  // By the face that is up: a creature's adventure must not send it to the graveyard.
  if (cardIsType(card, SPELL_TYPES, upFace(card))) {
    return tap.hasAbilityActions() ? 'sheet' : { to: 'graveyard', target: 'top' };
  }
  if (isManaSource(card, tap.allCards(), upFace(card))) return { to: 'battlefield', role: 'mana' };
  const fights =
    cardIsType(card, 'Creature') || cardIsType(card, ['Aura', 'Equipment'], { prop: 'subtypes' });
  return { to: 'battlefield', role: fights ? 'interactive' : 'reference' };
}
