/*
 * Supplies the conditions behind "is:" and "not:" words. The caller has already put the negation
 * of "not:" into the modifiers, so traitEntries sees one form for both. Words that need several
 * conditions or special modifiers have their own case; the others are looked up among the layouts,
 * then in the table of traits, and finally taken as a type. Entries name their field by keyword,
 * and the caller expands it into a path.
 */
import { MOD_FUZZY, MOD_NEGATE } from '#util';
import { LAYOUT_ALIASES } from './layout-aliases';
import { ANY_VALUE, type TermEntry, toggleModifier, withModifiers } from './query-syntax';

/**
 * Built while the module loads, which works because the function below is hoisted. Each name must
 * be a key of LAYOUT_ALIASES, or its place in the list stays empty.
 */
const MULTI_FACED = layouts('adventure dft flip meld modal_dfc split reversible_card transform');
const DOUBLE_SIDED = layouts('dft flip meld modal_dfc reversible_card transform');

/** Patterns that occur only in the text of abilities that are more than a keyword. */
const SIGNS_OF_ABILITIES = ':,whenever,during,"at the"';

/** The traits that are a single condition. */
const TRAITS = new Map<string, [property: string, value: string]>([
  ['permanent', ['types', 'Artifact,Creature,Land,Planeswalker,Enchantment']],
  ['spell', ['types', 'Artifact,Creature,Planeswalker,Enchantment,Instant,Sorcery']],
  ['historic', ['type', 'Legendary,Saga,Artifact']],
  ['doublesided', ['layout', DOUBLE_SIDED]],
  ['multi', ['layout', MULTI_FACED]],
  ['multifaced', ['layout', MULTI_FACED]],
  ['funny', ['border_color', 'silver']],
  ['modal', ['oracle_text', '• ']],
  ['full', ['full_art', 'true']],
  ['fullart', ['full_art', 'true']],
  ['borderless', ['border_color', 'borderless']],
  ['commander', ['text', leader('commander', 'Legendary Creature')]],
  ['oathbreaker', ['text', leader('oathbreaker', 'Legendary Planeswalker')]],
]);

/** The conditions of "is:word". A word without a meaning of its own is taken for a type. */
export function traitEntries(word: string, typed: string[]): TermEntry[] {
  const entry = (property: string, value: string | number, modifiers = typed): TermEntry => ({
    property,
    value,
    modifiers,
  });
  const creature = entry('types', 'Creature');
  const negated = typed.includes(MOD_NEGATE);

  switch (word) {
    case 'party':
      return [entry('type', 'Cleric,Rogue,Warrior,Wizard', withModifiers(typed, MOD_FUZZY))];
    case 'bear':
      return [creature, entry('power', 2), entry('toughness', 2), entry('mv', 2)];
    case 'vanilla':
      // The empty modifier keeps the key plain: every text would contain the empty one.
      return negated
        ? [entry('oracle_text', '""', [MOD_NEGATE])]
        : [creature, entry('oracle_text', '""', [''])];
    case 'frenchvanilla': {
      // The trait is the absence of these patterns, so negation is flipped: "is:" gives "!~" and
      // "not:" gives "~".
      const inverted = withModifiers(toggleModifier(typed, MOD_NEGATE), MOD_FUZZY);
      const text = entry('oracle_text', SIGNS_OF_ABILITIES, inverted);
      // The negated form drops the type condition, which would otherwise rule out creatures
      // altogether.
      return negated ? [text] : [creature, entry('keywords', ANY_VALUE), text];
    }
    default: {
      // Checking own keys keeps an inherited name such as "toString" from passing for a layout; it
      // is searched as a type.
      if (Object.hasOwn(LAYOUT_ALIASES, word)) return [entry('layout', layouts(word))];
      const [property, value] = TRAITS.get(word) ?? ['type', word];
      return [entry(property, value)];
    }
  }
}

function layouts(words: string): string {
  return words
    .split(' ')
    .map((word) => LAYOUT_ALIASES[word])
    .join(',');
}

function leader(role: string, type: string): string {
  // The alternative sits inside the value, where no keyword is expanded, so it spells out its
  // modifiers and full path.
  return `"can be your ${role}" || ~:card_faces.type_line="${type}"`;
}
