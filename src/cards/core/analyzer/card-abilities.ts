// Abilities are recognised by their wording, a line at a time. "[^.]" keeps a match in one sentence.

import { type Nil, Numbers } from '#util';
import type { CardLike } from '../records';
import { cardIsType, type FaceOption, getFaces } from './card-faces';
import { linesOf, lineTest, MANA_ABILITY } from './rules-text';

export interface CardAbility {
  text: string;
}

export interface SearchAbility extends CardAbility {
  /** Whether it may find more than one card. */
  multiple: boolean;
}

/**
 * `text` is the whole line, reminder text included.
 */
export interface EquipAbility extends CardAbility {
  /**
   * The mana symbols alone, such as "{1}{W}".
   */
  cost: string;
}

export interface ViewLibraryAbility extends CardAbility {
  /** 0 where the number depends on the game. */
  quantity: number;
}

export interface PlaneswalkerAbility extends CardAbility {
  /** The change of loyalty. */
  cost: number;
}

type CardReader<T> = (card: CardLike | Nil, options?: FaceOption) => T;

/**
 * Any colon followed by a space counts, so mana abilities fit as well.
 */
const ACTIVATED = /: /;
const ENTERS_TAPPED = /enters (?:the battlefield )?tapped/;
const MORPH = /^Morph /i;
/**
 * The colon demands a cost before the search, which leaves out spells that search.
 */
const FETCH = /:.*Search your library for/i;
const FETCH_LAND =
  /Sacrifice.+: Search your library for[^.]+(?:Swamp|Island|Mountain|Forest|Plains|Basic Land)[^.]+card[^.]+put[^.]+ onto the battlefield/i;
const DREDGE = /Dredge (\d+)/i;
/**
 * Case matters here: the capital marks the card's own keyword, while "gains suspend 4" speaks of
 * another card.
 */
const SUSPEND = /Suspend\s+(\d+)/;
/**
 * The cost must end the line or be followed by a full stop or reminder text in brackets.
 */
const EQUIP = /^Equip ((?:\{[^}]+\})+)(?:\.|$| \()/;
/**
 * The lazy gaps stop at the first "card" or "cards" after "library". So "for a card, then draw two
 * cards" captures "card".
 */
const SEARCH_LIBRARY = /\bsearch\b[^.]*?library[^.]*?\b(cards?)\b/i;
const SEARCH_OUTSIDE = /\b(cards?)\b[^.]*from outside the game/i;
const OPEN_ATTRACTION = /\bopen an Attraction\./i;
/**
 * The count is optional: "top three cards" captures "three", "top card" nothing.
 */
const VIEW_LIBRARY = /(?:Look|Reveal).*top\s+(?:\{?(\w+)\}?\s+)?cards?\b.*of your library/i;
/**
 * Accepts both the hyphen and the true minus sign. A cost of X has no digits and doesn't fit.
 */
const LOYALTY = /^\s*([+\-−]?)(\d+)\s*:\s*(\S.*)/;
/**
 * Captures a leading "a" or "an" apart from the words before "counter", so "a shield counter"
 * gives "a" and "shield".
 */
const ENTERS_WITH_COUNTERS = /enters\s[^.]*with\s+(?:(an?)\s+)?([^.]+)\s+counters?/i;
const ABOUT_OTHERS = /\bother\b/i;

/**
 * These constants are worked out as the module loads, so the patterns must stay above them. The
 * helper functions below are hoisted and may come later.
 */
export const hasActivatedAbility = lineTest(ACTIVATED);
export const hasEntersTappedAbility = lineTest(ENTERS_TAPPED);
export const hasMorphAbility = lineTest(MORPH);
export const hasFetchAbility = lineTest(FETCH);
export const hasFetchLandAbility = lineTest(FETCH_LAND);
export const hasSuspendAbility = lineTest(SUSPEND);
export const hasEquipAbility = lineTest(EQUIP);
export const hasSearchAbility = lineTest(SEARCH_LIBRARY);
export const hasSearchAbilityFromOutside = lineTest(SEARCH_OUTSIDE);
export const hasOpenAttractionAbility = lineTest(OPEN_ATTRACTION);

/** -1 without the ability, like `getSuspendAmount`. */
export const getDredgeAmount = amountReader(DREDGE);
export const getSuspendAmount = amountReader(SUSPEND);

export const getSearchAbility = abilityReader(SEARCH_LIBRARY, toSearchAbility);
export const getSearchAbilityFromOutside = abilityReader(SEARCH_OUTSIDE, toSearchAbility);
export const getOpenAttractionAbility = abilityReader<CardAbility>(OPEN_ATTRACTION, (text) => ({
  text,
}));
export const getEquipAbility = abilityReader<EquipAbility>(EQUIP, (text, cost = '') => ({
  text,
  cost,
}));
/**
 * Nothing captured means a single card. "X" has no value as a number and becomes 0.
 */
export const getViewLibraryAbility = abilityReader<ViewLibraryAbility>(
  VIEW_LIBRARY,
  (text, count = '1') => ({ text, quantity: valueOfWord(count.toLowerCase()) }),
);

export function hasDredgeAbility(card: CardLike | Nil, options?: FaceOption): boolean {
  return getDredgeAmount(card, options) > 0;
}

export function hasViewLibraryAbility(card: CardLike | Nil, options?: FaceOption): boolean {
  // A quantity of 0 counts as no, although `getViewLibraryAbility` still returns an ability for
  // it.
  return (getViewLibraryAbility(card, options)?.quantity ?? 0) > 0;
}

export function hasNonManaActivatedAbility(card: CardLike | Nil, options?: FaceOption): boolean {
  // Both tests look at the same line, so a mana ability on one line doesn't hide another ability
  // on the next.
  return linesOf(card, options).some((line) => ACTIVATED.test(line) && !MANA_ABILITY.test(line));
}

/** Whether the card does anything beyond making mana and entering tapped. */
export function hasNonManaAbility(card: CardLike | Nil, options?: FaceOption): boolean {
  return linesOf(card, options).some(
    (line) => !MANA_ABILITY.test(line) && !ENTERS_TAPPED.test(line),
  );
}

/** The loyalty abilities whose cost is a fixed number. */
export function getPlaneswalkerAbilities(
  card: CardLike | Nil,
  options?: FaceOption,
): PlaneswalkerAbility[] {
  return linesOf(card, options).flatMap((line) => {
    const [, sign, digits, text] = LOYALTY.exec(line) ?? [];
    // Lines that don't fit leave `text` undefined and add nothing to the list.
    if (!text) return [];
    // "−3: Burn." gives -3, and "0: Wait." has an empty sign and gives 0. Subtracting from 0
    // avoids a negative zero.
    return { cost: sign && sign !== '+' ? 0 - Number(digits) : Number(digits), text };
  });
}

/** The number of counters with which the card enters the battlefield. */
export function getDefaultCounters(card: CardLike | Nil, options?: FaceOption): number {
  // The second face steps in where the first has no value, as with a creature that turns into a
  // planeswalker.
  const [first, second] = getFaces(card, options);
  if (cardIsType(card, 'Planeswalker', options)) {
    return Numbers.ensureInteger(first?.loyalty || second?.loyalty);
  }
  if (cardIsType(card, 'Battle', options)) {
    return Numbers.ensureInteger(first?.defense || second?.defense);
  }
  if (cardIsType(card, 'Army', { ...options, prop: 'subtypes' })) return 1;
  // Takes the first line with a count other than 0.
  return linesOf(card, options).map(countersOfLine).find(Boolean) ?? 0;
}

function countersOfLine(line: string): number {
  const [, article, phrase] = ENTERS_WITH_COUNTERS.exec(line) ?? [];
  // "Each other Elf enters with..." gives counters to other cards, not to this one.
  if (!phrase || ABOUT_OTHERS.test(line)) return 0;
  if (article) return article.startsWith('a') ? 1 : 0;
  // The first word worth more than 0 decides. "three +1/+1" gives 3; in "X +1/+1" the X is worth
  // 0, so the counter's own "+1/+1" makes it 1.
  return (
    phrase
      .split(/\s+/)
      .map(valueOfWord)
      .find((value) => value > 0) ?? 0
  );
}

function valueOfWord(word: string): number {
  // Understands digits as well as number words such as "three".
  return Numbers.ensureInteger(word, Numbers.parse(word));
}

function toSearchAbility(text: string, word?: string): SearchAbility {
  return { text, multiple: word?.toLowerCase() === 'cards' };
}

/** Makes the reader of the first line that fits, from the line and what the pattern captures. */
function abilityReader<T>(
  pattern: RegExp,
  toAbility: (line: string, captured?: string) => T,
): CardReader<T | null> {
  return (card, options) => {
    // Later lines are ignored once one fits, so a card with two such abilities yields the first.
    for (const line of linesOf(card, options)) {
      const match = pattern.exec(line);
      if (match) return toAbility(line, match[1]);
    }
    return null;
  };
}

function amountReader(pattern: RegExp): CardReader<number> {
  const read = abilityReader(pattern, (_, digits) => Number(digits));
  // Only a missing ability becomes -1; an amount of 0 is kept.
  return (card, options) => read(card, options) ?? -1;
}
