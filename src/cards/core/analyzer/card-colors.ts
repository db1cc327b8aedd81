import type { Nil } from '#util';
import {
  BASIC_COLOR_DEFINITIONS,
  type CardFace,
  type CardLike,
  COLOR_CODES,
  type ColorCode,
} from '../records';
import { cardIsType, type FaceOption, getFaces } from './card-faces';
import {
  type ColorRestriction,
  getAllColorIdentities,
  getAllCostIdentities,
  toColor,
} from './color-identity';
import {
  ALL_CODES,
  BASIC_LAND_TYPES,
  CREATURE_TYPE_LANDS,
  FETCHERS,
  FIXED_COLOR_LANDS,
} from './land-tables';
import { linesOfFaces, MANA_ABILITY } from './rules-text';

export * from './color-identity';

export interface ManaProductionOptions extends ColorRestriction, FaceOption {
  /** The most that a land counts as making: usually the colours of the list's costs. */
  restrictRainbowTo?: readonly string[];
  /** The same for lands whose mana is only for creatures. */
  restrictTribalTo?: readonly string[];
  /** `false` ignores what a land can search for. */
  calculateFetchlands?: boolean;
}

type Cards<T = CardLike> = readonly T[] | Nil;

const RAINBOW: readonly ColorCode[] = ['U', 'W', 'B', 'R', 'G'];

/** "When this enters, add {B}{B}." */
const MANA_TRIGGER = /^\s*When.*\sadd\s+\{[^}]+\}/;
const ANY_COLOR = /^[^.]*(?:any color|mana of any|the chosen color|any combination of colors)/i;
const QUOTATION = /["“][^"”]*["”]/g;

export function hasManaAbility(card: CardLike | Nil, options?: FaceOption): boolean {
  return ownLines(getFaces(card, options)).some((line) => MANA_ABILITY.test(line));
}

export function hasManaTriggeredAbility(card: CardLike | Nil, options?: FaceOption): boolean {
  return ownLines(getFaces(card, options)).some((line) => MANA_TRIGGER.test(line));
}

/** What the mana abilities of one face (a record or its index) add, or those of all faces. */
export function getColorsAddedByAbility(
  card: CardLike | Nil,
  face?: CardFace | number | null,
  options?: ColorRestriction,
): ColorCode[] {
  const faces =
    face && typeof face === 'object' ? [face] : getFaces(card, { face: face as number });
  const added: string[] = [];
  for (const line of ownLines(faces)) {
    const effects = line.split(': Add').slice(1);
    for (const effect of effects) {
      added.push(...colorsOfSymbols(effect), ...(ANY_COLOR.test(effect) ? RAINBOW : []));
    }
    if (!effects.length && MANA_TRIGGER.test(line)) {
      added.push(...colorsOfSymbols(line.slice(line.search(/\badd\b/))));
    }
  }
  return limit(added, options?.restrictColorsTo);
}

/** The colours of a land that is known by name, or else those of its abilities. */
export function calculateNonBasicLandColorsAdded(
  card: CardLike | Nil,
  options: ManaProductionOptions = {},
): ColorCode[] {
  const name = card?.name ?? '';
  const forCreatures = CREATURE_TYPE_LANDS.has(name);
  const allowed = (forCreatures ? options.restrictTribalTo : options.restrictRainbowTo) ?? [];
  const known = forCreatures ? ALL_CODES : FIXED_COLOR_LANDS.get(name);
  if (!known) return getColorsAddedByAbility(card, 0, { restrictColorsTo: allowed });
  return limit(known, allowed.length ? allowed : undefined);
}

/** The colours of a land's own abilities, and those of whatever it can fetch from the list. */
export function calculateFetchlandColorsProduced(
  card: CardLike | Nil,
  cards: Cards,
  options?: ColorRestriction,
): ColorCode[] {
  const fetched = fetchTargets(card, cards).flatMap((land) => colorsOfFetched(land, cards));
  return limit([...getColorsAddedByAbility(card, 0, options), ...fetched]);
}

/** The lands that a card can fetch; a land occurs once for each of its types that fits. */
export function calculateFetchableLands<T extends CardLike>(
  card: CardLike | Nil,
  cards: Cards<T>,
  options?: ColorRestriction,
): T[] {
  return fetchTargets(card, cards).filter(
    (land) => limit(colorsOfFetched(land, cards), options?.restrictColorsTo).length > 0,
  );
}

/** Whether `isFetchableBy` knows which lands this card finds. */
export function hasKnownFetchTargets(card: CardLike | Nil): boolean {
  return FETCHERS.has(card?.name ?? '');
}

export function isFetchableBy(fetchLand: CardLike | Nil, land: CardLike | Nil): boolean {
  return !!land && calculateFetchableLands(fetchLand, [land]).length > 0;
}

/** The colours of mana that a card can make when played with the cards of the list. */
export function getColorsProduced(
  card: CardLike | Nil,
  cards: Cards,
  options: ManaProductionOptions = {},
): ColorCode[] {
  const { restrictTribalTo: tribal } = options;
  const usable = tribal && CREATURE_TYPE_LANDS.has(card?.name ?? '') ? ['C', ...tribal] : undefined;
  const landColors =
    card && cardIsType(card, 'Land') ? limit(colorsOfLand(card, cards, options), usable) : [];
  const face = options.face ?? 0;
  if (landColors.length || !addsMana(card, face)) return landColors;
  const restrictColorsTo = toColor(getAllColorIdentities(cards, { includeColorless: true }));
  return limit(getColorsAddedByAbility(card, face, { restrictColorsTo }), usable);
}

export function getAllColorsProduced(
  cards: Cards,
  options: ManaProductionOptions & { restrictRainbowTo: readonly string[] },
): ColorCode[] {
  const withColorless = { ...options, restrictRainbowTo: [...options.restrictRainbowTo, 'C'] };
  const inChartOrder = BASIC_COLOR_DEFINITIONS.map(({ code }) => code);
  return limit(
    (cards ?? [])
      .filter((card) => cardIsType(card, 'Land') || addsMana(card, 0))
      .flatMap((card) => limit(inChartOrder, getColorsProduced(card, cards, withColorless))),
  );
}

/** Whether the card produces mana. With `face`, only that face is judged. */
export function isManaSource(
  card: CardLike | Nil,
  cards: Cards,
  options: ManaProductionOptions = {},
): boolean {
  const judged = options.face == null ? card : { ...card, card_faces: getFaces(card, options) };
  const produced = getColorsProduced(judged, cards, {
    ...options,
    face: 0,
    calculateFetchlands: true,
  });
  return produced.length > 0;
}

/** Limits production to the colours that the list can spend. */
export function getDefaultColorsProducedOpts(cards: Cards): {
  restrictRainbowTo: ColorCode[];
  restrictTribalTo: ColorCode[];
} {
  const creatures = { includes: 'Creature', excludes: 'Land' };
  return {
    restrictRainbowTo: toColor(getAllCostIdentities(cards)),
    restrictTribalTo: toColor(getAllCostIdentities(cards, { includes: creatures })),
  };
}

function colorsOfLand(land: CardLike, cards: Cards, options: ManaProductionOptions): ColorCode[] {
  const restrictColorsTo = options.restrictRainbowTo;
  const library = options.calculateFetchlands === false ? [] : cards;
  let colors: readonly string[] = calculateFetchlandColorsProduced(land, library, {
    restrictColorsTo,
  });
  if (!colors.length) colors = calculateNonBasicLandColorsAdded(land, options);
  if (!colors.length) colors = land.color_identity ?? [];
  return limit(colors, restrictColorsTo);
}

function colorsOfFetched(land: CardLike, cards: Cards): ColorCode[] {
  return getColorsProduced(land, cards, { calculateFetchlands: false });
}

function fetchTargets<T extends CardLike>(card: CardLike | Nil, cards: Cards<T>): T[] {
  const fetcher = FETCHERS.get(card?.name ?? '');
  if (!fetcher || !cards) return [];
  return fetcher.codes.flatMap((code) =>
    cards.filter(
      (land) =>
        hasLandType(land, code) &&
        (!fetcher.basicOnly || cardIsType(land, 'Basic', { prop: 'supertypes' })) &&
        land.color_identity,
    ),
  );
}

/** Wastes has no land type, so it goes by its name. */
function hasLandType(land: CardLike, code: ColorCode): boolean {
  const type = BASIC_LAND_TYPES[code];
  const isWastes = code === 'C' && [type, `Snow-Covered ${type}`].includes(land.name ?? '');
  return isWastes || cardIsType(land, type, { prop: 'subtypes' });
}

/**
 * The lines without the abilities of the tokens that they make, such as a Treasure's. Other
 * reminder text stays: a basic land has nothing else.
 */
function ownLines(faces: readonly CardFace[]): string[] {
  return linesOfFaces(faces).map((line) =>
    line
      .replace(/\([^()]*\)/g, (reminder) => (/["“]/.test(reminder) ? '' : reminder))
      .replace(/\btokens?\b.*/i, (rest) => rest.replace(QUOTATION, '')),
  );
}

function addsMana(card: CardLike | Nil, face: number): boolean {
  return hasManaAbility(card, { face }) || hasManaTriggeredAbility(card, { face });
}

function colorsOfSymbols(text: string): string[] {
  return [...text.matchAll(/\{([CUWBRG])[^}]*\}/g)].map(([, code = '']) => code);
}

/** The allowed colour codes among the given ones, each once and in their order. */
function limit(codes: readonly string[], allowed: readonly string[] = COLOR_CODES): ColorCode[] {
  return [...new Set(codes)].filter((code): code is ColorCode => allowed.includes(code));
}
