/*
 * Decides which cards may lead a deck, in two stages. Search filters, chosen by the deck's format,
 * first narrow a query; predicates then test the cards that were found against the format and
 * against what already stands in the command zone. The deck is read and never changed.
 */
import {
  cardIsType,
  type CardLike,
  getFaces,
  isSameOracleCard,
  type SearchFilter,
  type SearchFilters,
  type TypeWords,
} from '#cards/core/pure';
import { Arrays, type Nil } from '#util';
import { type DeckLike, zoneOf } from '../records';
import { isBackground, isOathbreakerDeck, SIGNATURE_SPELL_TYPES } from './command-zone';
import { FORMATS, isCommanderDeck, isFormat } from './deck-formats';
import { hasCard } from './zone-lookups';

export interface CardLegalityOptions {
  supertype?: TypeWords;
  type?: TypeWords;
  /** Keys of a card's legalities. */
  format?: string | readonly string[];
}

const BRAWL_FORMATS = [FORMATS.BRAWL, FORMATS.STANDARD_BRAWL];
/**
 * Must stay without the `g` flag: a global pattern remembers its position between calls of `test`,
 * and `hasText` would then miss matches.
 */
const PARTNER = /partner|friends forever/i;

/** A creature everywhere but on the battlefield, which its type line doesn't say. */
const CREATURE_IN_COMMAND_ZONE = 'Grist, the Hunger Tide';

/** Legendary permanents that are legal in one of the formats, or are about to be released. */
export function getCardLegalityFilters({
  supertype = 'legendary',
  type = ['creature', 'planeswalker', 'artifact', 'enchantment'],
  format = [],
}: CardLegalityOptions = {}): SearchFilters {
  // A card needs all of the supertypes, but just one of the types and one of the legalities.
  // Because 'future' is appended, the last list has a value even when no format is given.
  return {
    supertypes: listFilter('all', supertype),
    types: listFilter('any', type),
    legalities: listFilter('any', [...Arrays.arrayify(format), 'future']),
  };
}

/** Narrows a search to what could lead the deck. `canBeCommander` has the last word. */
export function getCommanderFilters(deck: DeckLike | Nil): SearchFilters {
  if (!isCommanderDeck(deck)) return {};
  if (isOathbreakerDeck(deck)) {
    // A kind stays open until the zone holds two partners of it. With two partner planeswalkers 2
    // < 2 fails, which leaves instant, sorcery and enchantment. Enchantments stay in for the sake
    // of Backgrounds.
    const open = [SIGNATURE_SPELL_TYPES, ['planeswalker']].filter(
      (types) => countPartners(deck, types) < 2,
    );
    return { types: listFilter('any', [...open.flat(), 'enchantment']) };
  }
  if (isFormat(deck, FORMATS.PAUPER_COMMANDER.value)) {
    return { rarity: listFilter('only', 'uncommon'), border_color: listFilter('not', 'silver') };
  }
  // A format that is not a brawl format, such as duel commander, is searched by the legality of
  // commander.
  return getCardLegalityFilters({
    format: (brawlFormatOf(deck) ?? FORMATS.COMMANDER).legalityname,
  });
}

/** Whether the card is of a kind that may stand in the command zone of the deck's format. */
export function canBeCommander(deck: DeckLike | Nil, card: CardLike | Nil): boolean {
  const fitsOathbreaker = cardIsType(card, ['planeswalker', ...SIGNATURE_SPELL_TYPES]);
  // This branch returns in every case, so the tests for Backgrounds and for the card's text
  // concern other cards than creatures.
  if (cardIsType(card, 'creature')) {
    if (isOathbreakerDeck(deck)) return fitsOathbreaker;
    // Pauper commander takes creatures that aren't legendary. Their rarity is left to the search
    // filter.
    return (
      isFormat(deck, FORMATS.PAUPER_COMMANDER.value) ||
      cardIsType(card, 'legendary', { prop: 'supertypes' })
    );
  }
  // Has to come before the oathbreaker test, which would refuse an enchantment.
  if (isBackground(card)) return true;
  if (isOathbreakerDeck(deck)) return fitsOathbreaker;
  if (hasText(card, /can be your commander/)) return true;
  // Brawl takes a planeswalker without any such text on it. In the remaining formats that is
  // granted to one card by name, which passes in brawl as a planeswalker.
  return brawlFormatOf(deck)
    ? cardIsType(card, 'planeswalker')
    : card?.name === CREATURE_IN_COMMAND_ZONE;
}

/**
 * Compares by oracle card, so another printing of a current commander is refused as well.
 */
export function getCommanderResultFilter(deck: DeckLike | Nil): (card: CardLike) => boolean {
  return (card) => !isInCommandZone(deck, card) && canBeCommander(deck, card);
}

/**
 * Doesn't test for the companion ability, which the search of `getCompanionSearchOpts` has asked
 * for already.
 */
export function getCompanionResultFilter(deck: DeckLike | Nil): (card: CardLike) => boolean {
  return (card) => !isInCommandZone(deck, card);
}

function isInCommandZone(deck: DeckLike | Nil, card: CardLike): boolean {
  return hasCard(deck, 'command', card, { comparator: isSameOracleCard });
}

function brawlFormatOf(deck: DeckLike | Nil) {
  return BRAWL_FORMATS.find(({ value }) => isFormat(deck, value));
}

function countPartners(deck: DeckLike | Nil, types: TypeWords): number {
  return zoneOf(deck, 'command').filter((card) => cardIsType(card, types) && hasText(card, PARTNER))
    .length;
}

function hasText(card: CardLike | Nil, pattern: RegExp): boolean {
  // One matching face is enough, so the text on the back of a double-faced card counts.
  return getFaces(card).some((face) => pattern.test(face.oracle_text ?? ''));
}

function listFilter(
  combinator: SearchFilter['combinator'],
  values: string | readonly string[],
): SearchFilter {
  return { combinator, type: 'list', value: Arrays.arrayify(values) };
}
