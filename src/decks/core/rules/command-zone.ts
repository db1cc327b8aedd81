// The editor keeps a copy of each commander in the main deck, and of each companion in the
// sideboard. That second copy is all that tells the two apart in the command zone.

import {
  type BasicColorDefinition,
  cardIsType,
  type CardLike,
  getAllCostIdentities,
  isSameOracleCard,
} from '#cards/core/pure';
import type { Nil } from '#util';
import type { EntryMatchOptions } from '../card-lists';
import { type DeckCard, type DeckLike, type DeckZone, zoneOf } from '../records';
import { getCombinedZones } from './combined-zones';
import { FORMATS, isCommanderDeck, isFormat, isLimitedDeck } from './deck-formats';
import { PLAYED_ZONES } from './zone-counts';
import { hasCard } from './zone-lookups';

export interface HasCommanderOptions {
  /** Which entries of the command zone count; all by default, companions too. */
  predicate?: (entry: CardLike) => unknown;
  /**
   * Defaults to `getCommandMinimum`. A 0 is kept, and lets an empty command zone pass.
   */
  minimum?: number;
  /**
   * Inclusive. Without it there is no upper bound, not even that of `getCommandMaximum`.
   */
  maximum?: number;
}

export const SIGNATURE_SPELL_TYPES = ['instant', 'sorcery'] as const;

export function isOathbreakerDeck(deck: DeckLike | Nil): boolean {
  return isFormat(deck, FORMATS.OATHBREAKER.value);
}

export function isBackground(card: CardLike | Nil): boolean {
  return cardIsType(card, 'background', { prop: 'subtypes' });
}

/**
 * True when the card is found in both zones. By default any printing matches, so the two copies
 * may be different printings. The format plays no part.
 */
export function isCurrentCompanion(
  deck: DeckLike | Nil,
  card: CardLike | Nil,
  { comparator = isSameOracleCard }: EntryMatchOptions = {},
): boolean {
  return (
    hasCard(deck, 'command', card, { comparator }) && hasCard(deck, 'sb', card, { comparator })
  );
}

/**
 * A companion in the command zone passes too. Code that needs the difference also asks
 * `isCurrentCompanion`, as `areControlsDisabled` does.
 */
export function isCurrentCommander(
  deck: DeckLike | Nil,
  card: CardLike | Nil,
  { comparator = isSameOracleCard }: EntryMatchOptions = {},
): boolean {
  return isCommanderDeck(deck) && hasCard(deck, 'command', card, { comparator });
}

export function getCompanions<Entry extends DeckCard>(deck: DeckLike<Entry> | Nil): Entry[] {
  return zoneOf(deck, 'command').filter((entry) => isCurrentCompanion(deck, entry));
}

/** The command zone without its companions. */
export function getCommanders<Entry extends DeckCard>(deck: DeckLike<Entry> | Nil): Entry[] {
  // An entry that loses its copy in the sideboard counts as a commander from then on.
  return zoneOf(deck, 'command').filter((entry) => !isCurrentCompanion(deck, entry));
}

export function hasCompanion(deck: DeckLike | Nil): boolean {
  return getCompanions(deck).length > 0;
}

export function canAddCompanion(deck: DeckLike | Nil): boolean {
  return !hasCompanion(deck);
}

/**
 * Oathbreaker needs a pair: the planeswalker and its signature spell.
 */
export function getCommandMinimum(deck: DeckLike | Nil): number {
  return isOathbreakerDeck(deck) ? 2 : 1;
}

/**
 * `canAddCommander` compares this with the commanders alone, so a zone with a companion may hold
 * one entry more.
 */
export function getCommandMaximum(deck: DeckLike | Nil): number {
  return isOathbreakerDeck(deck) ? 5 : 3;
}

export function canAddCommander(deck: DeckLike | Nil): boolean {
  return isCommanderDeck(deck) && getCommanders(deck).length < getCommandMaximum(deck);
}

/**
 * Counts entries, not copies. A commander deck whose command zone holds just a companion passes
 * with the defaults, since 1 >= 1; `predicate` can leave companions out. A deck of any other
 * format fails, even with a minimum of 0.
 */
export function hasCommander(deck: DeckLike | Nil, options: HasCommanderOptions = {}): boolean {
  if (!deck?.command || !isCommanderDeck(deck)) return false;
  const { predicate = () => true, minimum = getCommandMinimum(deck), maximum } = options;
  const count = deck.command.filter((entry) => predicate(entry)).length;
  return count >= minimum && count <= (maximum ?? Infinity);
}

/**
 * No commanders at all take the plural too. Oathbreaker stays without the suffix, as its title
 * names both roles in the singular.
 */
export function getCommanderPlurality(deck: DeckLike | Nil): '' | 's' {
  return isOathbreakerDeck(deck) || getCommanders(deck).length === 1 ? '' : 's';
}

export function getCompanionPlurality(deck: DeckLike | Nil): '' | 's' {
  return getCompanions(deck).length === 1 ? '' : 's';
}

export function getCommanderTitle(
  deck: DeckLike | Nil,
  options?: { abbreviate?: boolean },
): string {
  if (!isOathbreakerDeck(deck)) return 'Commander';
  return options?.abbreviate ? 'Oathbreaker / Sig. Spell' : 'Oathbreaker / Signature Spell';
}

export function getCommanderCardTitle(deck: DeckLike | Nil, card: CardLike | Nil): string {
  // Tested before the format, so a Background keeps this title in an oathbreaker deck.
  if (cardIsType(card, 'enchantment') && isBackground(card)) return 'Background';
  if (isOathbreakerDeck(deck)) {
    if (cardIsType(card, 'planeswalker')) return 'Commander / Oathbreaker';
    if (cardIsType(card, SIGNATURE_SPELL_TYPES)) return 'Signature Spell';
  }
  return 'Commander';
}

/** The colours of a populated deck: those of its commanders, or else those of its cards. */
export function getDeckColors(
  deck: DeckLike | Nil,
  options?: { fallbackToColorless?: boolean },
): BasicColorDefinition[] {
  const commanded = isCommanderDeck(deck);
  let zones: readonly DeckZone[] = isLimitedDeck(deck) ? ['main'] : PLAYED_ZONES;
  // This looks at the raw zone, companions included. If a companion stands there alone, the filter
  // below leaves nothing, and the main deck isn't used instead.
  if (commanded && deck?.command?.length) zones = ['command'];
  // Outside the commander formats no entry is dropped here.
  const entries = getCombinedZones(deck, { zones }).filter(
    (entry) => !commanded || !isCurrentCompanion(deck, entry),
  );
  // Cards without a colour give colourless. A deck without entries does so just on request, so
  // that a caller can tell an empty deck from a colourless one.
  return getAllCostIdentities(entries, {
    fallbackToColorless: entries.length > 0 || options?.fallbackToColorless,
  });
}
