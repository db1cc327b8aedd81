/*
 * Defines the formats a deck can have and decides which groups a format belongs to. Each format
 * object is created once and spread into the wider tables, so a format found in several tables is
 * the same object. The tables are then reduced to lists of value strings, against which `isFormat`
 * compares a deck's format. The checks that take a bare format string wrap it in an object and go
 * the same way, so both kinds treat case and blanks alike.
 */
import { Arrays, type Nil, Strings } from '#util';

export class DeckFormat {
  /** The value stored in a deck's `format`. */
  readonly value: string;
  /**
   * Made from the lower-cased value, so capitals in the key given to the constructor have no
   * effect on it.
   */
  readonly name: string;
  /** The format's key in a card's legalities. */
  readonly legalityname: string;

  /**
   * The second argument is needed where card legalities spell the format differently from decks.
   * For "standard brawl" and "standardbrawl", the value keeps the blank and `legalityname` has
   * none.
   */
  constructor(key: string, legalityName = key) {
    this.value = key.toLowerCase();
    this.name = Strings.capitalizeFirst(this.value);
    this.legalityname = legalityName.toLowerCase();
  }
}

export const FORMATS_CONSTRUCTED_COMMON = {
  STANDARD: new DeckFormat('standard'),
  ALCHEMY: new DeckFormat('alchemy'),
  EXPLORER: new DeckFormat('explorer'),
  HISTORIC: new DeckFormat('historic'),
  PIONEER: new DeckFormat('pioneer'),
  MODERN: new DeckFormat('modern'),
  PREMODERN: new DeckFormat('premodern'),
  LEGACY: new DeckFormat('legacy'),
  OLDSCHOOL: new DeckFormat('oldschool'),
  TIMELESS: new DeckFormat('timeless'),
  VINTAGE: new DeckFormat('vintage'),
} as const;

/**
 * A table of its own because it is spread into both the commander and the budget formats.
 */
export const FORMATS_CONSTRUCTED_BUDGET_COMMANDER = {
  PAUPER_COMMANDER: new DeckFormat('pauper commander', 'paupercommander'),
} as const;

/**
 * Shared by the commander formats and the "other" group, so its format counts as both.
 */
export const FORMATS_OTHER_COMMANDER = {
  OTHER_COMMANDER: new DeckFormat('other commander'),
} as const;

export const FORMATS_CONSTRUCTED_COMMANDER = {
  BRAWL: new DeckFormat('brawl'),
  DUEL: new DeckFormat('duel commander', 'duel'),
  STANDARD_BRAWL: new DeckFormat('standard brawl', 'standardbrawl'),
  COMMANDER: new DeckFormat('commander'),
  OATHBREAKER: new DeckFormat('oathbreaker'),
  TINY_LEADERS: new DeckFormat('tiny leaders'),
  ...FORMATS_CONSTRUCTED_BUDGET_COMMANDER,
  ...FORMATS_OTHER_COMMANDER,
} as const;

/**
 * Contains the commander formats too, so whatever passes as a commander format also passes as
 * singleton.
 */
export const FORMATS_CONSTRUCTED_SINGLETON = {
  GLADIATOR: new DeckFormat('gladiator'),
  ...FORMATS_CONSTRUCTED_COMMANDER,
} as const;

export const FORMATS_CONSTRUCTED_BUDGET = {
  JUMPSTART: new DeckFormat('jumpstart'),
  PENNY_DREADFUL: new DeckFormat('penny dreadful'),
  PAUPER: new DeckFormat('pauper'),
  ...FORMATS_CONSTRUCTED_BUDGET_COMMANDER,
} as const;

export const FORMATS_LIMITED = {
  CUBE: new DeckFormat('cube'),
  DRAFT: new DeckFormat('draft'),
  SEALED: new DeckFormat('sealed'),
} as const;

export const FORMATS_OTHER = {
  OTHER: new DeckFormat('other'),
  ...FORMATS_OTHER_COMMANDER,
  /** Stands for the format of a deck that has none. It can't be chosen. */
  UNKNOWN: new DeckFormat('unknown'),
} as const;

/**
 * The pauper commander format arrives twice, through the singleton and the budget tables, but
 * under one key, so it is listed once. `OTHER` is picked alone since spreading its table would
 * bring in `UNKNOWN`.
 */
export const FORMATS = {
  ...FORMATS_CONSTRUCTED_COMMON,
  ...FORMATS_CONSTRUCTED_SINGLETON,
  ...FORMATS_CONSTRUCTED_BUDGET,
  ...FORMATS_LIMITED,
  OTHER: FORMATS_OTHER.OTHER,
} as const;

/**
 * Keeps the order in which the keys were first spread: common constructed formats come first and
 * `OTHER` last.
 */
export const FORMATS_LIST: readonly DeckFormat[] = Object.values(FORMATS);

/** The format of new decks. */
export const FORMAT_DEFAULT = FORMATS.COMMANDER;

export const FORMAT_TYPES_COMMANDER = valuesOf(FORMATS_CONSTRUCTED_COMMANDER);
export const FORMAT_TYPES_SINGLETON = valuesOf(FORMATS_CONSTRUCTED_SINGLETON);
export const FORMAT_TYPES_CONSTRUCTED = valuesOf({
  ...FORMATS_CONSTRUCTED_COMMON,
  ...FORMATS_CONSTRUCTED_COMMANDER,
  ...FORMATS_CONSTRUCTED_BUDGET,
});
export const FORMAT_TYPES_LIMITED = valuesOf(FORMATS_LIMITED);
/**
 * Groups may overlap: "other commander" is in this list and in the constructed one, so a format
 * can't be assumed to belong to a single group.
 */
export const FORMAT_TYPES_OTHER = valuesOf(FORMATS_OTHER);

/** The formats as Arena spells them. */
export const ARENA_FORMATS: readonly string[] = [
  'brawl',
  'directgame',
  'draft',
  'historic',
  'pauper',
  'sealed',
  'standard',
  'standardbrawl',
  'traditional',
  'precon',
];

type HasFormat = { format?: string | null } | Nil;

/** Whether the deck has one of the formats, whatever the case and the blanks around them. */
export function isFormat(
  deck: HasFormat,
  formats: string | Nil | readonly (string | Nil)[],
): boolean {
  // A missing deck or format matches nothing, even if the given formats contain nil.
  if (typeof deck?.format !== 'string') return false;
  const own = deck.format.trim().toLowerCase();
  // Nil and empty candidates are dropped before `trim`, which would throw on nil. A deck format of
  // " Standard " matches "standard", as both sides are trimmed and lower-cased.
  return Arrays.arrayify(formats).some((format) => !!format && format.trim().toLowerCase() === own);
}

export const isCommanderDeck = (deck: HasFormat) => isFormat(deck, FORMAT_TYPES_COMMANDER);
export const isSingletonDeck = (deck: HasFormat) => isFormat(deck, FORMAT_TYPES_SINGLETON);
export const isConstructedDeck = (deck: HasFormat) => isFormat(deck, FORMAT_TYPES_CONSTRUCTED);
export const isLimitedDeck = (deck: HasFormat) => isFormat(deck, FORMAT_TYPES_LIMITED);
/**
 * Compares with Arena's spelling, in which "standardbrawl" has no blank.
 */
export const isArenaDeck = (deck: HasFormat) => isFormat(deck, ARENA_FORMATS);

/**
 * Nil is allowed here and gives false, by way of the type check in `isFormat`.
 */
export const isCommanderFormat = (format: string | Nil) => isCommanderDeck({ format });
export const isSingletonFormat = (format: string | Nil) => isSingletonDeck({ format });
export const isConstructedFormat = (format: string | Nil) => isConstructedDeck({ format });
export const isLimitedFormat = (format: string | Nil) => isLimitedDeck({ format });
export const isArenaFormat = (format: string | Nil) => isArenaDeck({ format });
export const isOtherFormat = (format: string | Nil) => isFormat({ format }, FORMAT_TYPES_OTHER);

/** Whether the format has rules that a deck can be checked against. */
export const isValidatedFormat = (format: string | Nil) => !!format && !isOtherFormat(format);

/** Whether the format has a sideboard for more than a companion. */
export const hasSideboard = (deck: HasFormat) => !isSingletonDeck(deck);

/** Whether the deck is played without a sideboard. */
export const isMainOnlyDeck = (deck: HasFormat) =>
  isSingletonDeck(deck) || isFormat(deck, FORMATS.JUMPSTART.value);

/**
 * Has to stay a function declaration: the constants above call it while the module loads, which
 * works only because declarations are hoisted.
 */
function valuesOf(group: Record<string, DeckFormat>): readonly string[] {
  return Object.values(group).map(({ value }) => value);
}
