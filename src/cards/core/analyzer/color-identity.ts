import { Arrays, type Nil } from '#util';
import {
  BASIC_COLOR_DEFINITIONS,
  type BasicColorDefinition,
  type CardLike,
  COLOR_CODES,
  COLOR_DEFINITIONS,
  type ColorCode,
} from '../records';
import { cardIsTypes, mergeFaceProperty, type TypeFilter, type TypeFilters } from './card-faces';
import { FIVE_COLORS } from './land-tables';
import { linesOf } from './rules-text';

export interface ColorRestriction {
  /** The only codes that may be found. An empty list allows none. */
  restrictColorsTo?: readonly string[];
}

export interface IdentityOptions {
  /** Only cards of these types count. */
  includes?: TypeFilters;
  /** Cards of these types don't count. */
  excludes?: TypeFilters;
  fallbackToColorless?: boolean;
}

export interface CastingColor extends BasicColorDefinition {
  occurrences: number;
}

/** A colour definition, or any filter whose words are colour codes. */
type ColorFilter = TypeFilter;
type ColorFilters = ColorFilter | readonly ColorFilter[];

/** "Kicker {R}", "Flashback—{1}{U}" */
const KEYWORD_COST = /^\s*\w+(?:[\s—-]+\w+){0,2}[\s—-]*\{[^}]+\}/;
/** "Whenever this attacks, you may pay {G}." */
const TRIGGER_PAYMENT = /^\s*When.*\spay\s+\{[^}]+\}/;

/** Colorless is part of an identity only where no colour is. */
export function getColorIdentity(
  card: CardLike | Nil,
  options?: { includeColorless?: boolean },
): BasicColorDefinition[] {
  const codes = [...(card?.color_identity ?? [])];
  if (options?.includeColorless) {
    const costs = `${card?.mana_cost ?? ''}${mergeFaceProperty(card, 'mana_cost')}`;
    if (!codes.length || costs.includes('C')) codes.push('C');
  }
  return BASIC_COLOR_DEFINITIONS.filter(
    ({ includes, excludes }) =>
      Arrays.arrayContainsAny(codes, includes) && !Arrays.arrayContainsAny(codes, excludes),
  );
}

export function getAllColorIdentities(
  cards: readonly CardLike[] | Nil,
  options: IdentityOptions & { includeColorless?: boolean } = {},
): BasicColorDefinition[] {
  return collectIdentities(cards, options, (card) => getColorIdentity(card, options));
}

/** The colours needed to get everything out of a card: its cost, abilities and other costs. */
export function getCostIdentity(card: CardLike | Nil): BasicColorDefinition[] {
  const needed = [...getColorsToActivateAbilities(card), ...getColorsToAlternateCast(card)];
  return COLOR_CODES.filter(
    (code) => card?.mana_cost?.includes(code) || needed.includes(code),
  ).flatMap(toColorIdentity);
}

export function getAllCostIdentities(
  cards: readonly CardLike[] | Nil,
  options: IdentityOptions = {},
): BasicColorDefinition[] {
  return collectIdentities(cards, options, getCostIdentity);
}

export function getColorsToActivateAbilities(
  card: CardLike | Nil,
  options?: ColorRestriction,
): ColorCode[] {
  const costs = linesOf(card).map((line) => {
    if (line.includes(':')) return line.slice(0, line.indexOf(':'));
    return TRIGGER_PAYMENT.test(line) ? line : '';
  });
  return colorsOfCosts(costs, options);
}

export function getColorsToAlternateCast(
  card: CardLike | Nil,
  options?: ColorRestriction,
): ColorCode[] {
  const costs = linesOf(card).filter((line) => !line.includes(':') && KEYWORD_COST.test(line));
  return colorsOfCosts(costs, options);
}

/** The colours of the mana cost, each with the number of its symbols. */
export function getCastingColorIdentity(card: CardLike | Nil): CastingColor[] {
  return BASIC_COLOR_DEFINITIONS.flatMap((definition) => {
    const occurrences = (card?.mana_cost ?? '').split(definition.code).length - 1;
    return occurrences ? [{ ...definition, occurrences }] : [];
  });
}

export function toColorIdentity(codes: string | readonly string[] | Nil): BasicColorDefinition[] {
  const given = Arrays.arrayify(codes ?? []);
  return BASIC_COLOR_DEFINITIONS.filter(({ code }) => given.includes(code));
}

/** The codes that the definitions stand for; a code occurs once for each that has it. */
export function toColor(definitions: ColorFilters | Nil): ColorCode[] {
  const filters = Arrays.arrayify(definitions ?? []);
  return COLOR_CODES.flatMap((code) =>
    filters
      .filter(({ includes, excludes }) => includes?.includes(code) && !excludes?.includes(code))
      .map(() => code),
  );
}

export function cardCostIsColors(card: CardLike | Nil, definitions: ColorFilters | Nil): boolean {
  if (!card || !definitions) return true;
  const inCost = costTest(card);
  return Arrays.arrayify(definitions).every(
    ({ includes = [], excludes = [] }) =>
      Arrays.arrayify(includes).every(inCost) && !Arrays.arrayify(excludes).some(inCost),
  );
}

export function cardCostIsAnyColors(
  card: CardLike | Nil,
  definitions: ColorFilters | Nil,
): boolean {
  if (!card || !definitions) return false;
  const inCost = costTest(card);
  return Arrays.arrayify(definitions).some(
    ({ includes = [], excludes = [] }) =>
      (!includes.length || Arrays.arrayify(includes).some(inCost)) &&
      !Arrays.arrayify(excludes).some(inCost),
  );
}

export function isSingleColor(
  card: CardLike | Nil,
  definition: ColorFilter & { code?: string },
): boolean {
  const others = toColorIdentity(FIVE_COLORS.filter((code) => code !== definition.code));
  return cardCostIsColors(card, definition) && !cardCostIsAnyColors(card, others);
}

/** The symbols, without their braces, that occur more than once. */
export function getDuplicateSymbols(text: unknown): string[] {
  if (typeof text !== 'string') return [];
  const symbols = (text.match(/\{[^}]+\}/g) ?? []).map((symbol) => symbol.slice(1, -1));
  return [...new Set(symbols.filter((symbol, index) => symbols.includes(symbol, index + 1)))];
}

function collectIdentities(
  cards: readonly CardLike[] | Nil,
  { includes, excludes, fallbackToColorless }: IdentityOptions,
  identityOf: (card: CardLike) => BasicColorDefinition[],
): BasicColorDefinition[] {
  const counted = (cards ?? []).filter(
    (card) => (!includes || cardIsTypes(card, includes)) && !cardIsTypes(card, excludes),
  );
  const found = [...new Set(counted.flatMap(identityOf))];
  return found.length || !fallbackToColorless ? found : [COLOR_DEFINITIONS.colorless];
}

function colorsOfCosts(costs: readonly string[], options?: ColorRestriction): ColorCode[] {
  const allowed = (options?.restrictColorsTo ?? COLOR_CODES) as readonly ColorCode[];
  const found = costs.flatMap((cost) => {
    // Words go, so that the "R" of "Remove" is not taken for red.
    const symbols = cost
      .split(/[^A-Za-z\d{}/]+/)
      .filter((piece) => /[{}]/.test(piece))
      .join('');
    return allowed.filter((code) => symbols.includes(code));
  });
  return [...new Set(found)];
}

function costTest(card: CardLike): (code: string) => boolean {
  const cost = card.mana_cost?.toUpperCase() ?? '';
  return (code) => cost.includes(code.toUpperCase());
}
