/*
 * Translates one term into the conditions its field calls for. Colours, numbers, exact names and
 * exact mana costs are settled first, and the switch handles the other special fields before a
 * general default. An entry without a property stays on the term's own path, while one with a
 * property is moved to another field by the caller. The exact marker is taken out at the start, so
 * each branch has to express exactness through other modifiers or ignore it.
 */
import { MOD_ANCHOR, MOD_FUZZY, MOD_GROUPS, MOD_NEGATE, MOD_ONLY } from '#util';
import { RARITIES } from '../records';
import { colorEntries, isColorPath } from './color-terms';
import {
  MOD_EXACT,
  NO_VALUE,
  readComparison,
  type TermEntry,
  toggleModifier,
  withModifiers,
} from './query-syntax';
import { traitEntries } from './trait-terms';

/** The numbers of a face, each with the words that name it on the right of a comparison. */
const NUMBER_FIELDS = new Map([
  ['card_faces.toughness', /^to/],
  ['card_faces.power', /^po/],
  ['card_faces.loyalty', /^lo/],
  ['card_faces.cmc', /^(mv|mana|cmc)/],
]);

/** The conditions that one term stands for, by the rules of its field. */
export function preProcessOption(
  typed: readonly string[],
  path: string,
  value: string,
): TermEntry[] {
  const exact = typed.includes(MOD_EXACT);
  const modifiers = typed.filter((modifier) => modifier !== MOD_EXACT);
  const asTyped = (...added: string[]) => [
    { value, modifiers: withModifiers(modifiers, ...added) },
  ];

  if (isColorPath(path)) return colorEntries(value, modifiers, exact);
  if (NUMBER_FIELDS.has(path)) return [{ value: numberComparison(value), modifiers }];
  // "n=bolt" ends up under "~:^name"; without the "=", a name falls through to the default and
  // gets "~name".
  if (path === 'name' && exact) return asTyped(MOD_FUZZY, MOD_ONLY, MOD_ANCHOR);
  if (path === 'mana_cost' && exact) return asTyped(MOD_ONLY, MOD_ANCHOR);
  switch (path) {
    case 'card_faces.oracle_text':
      // Rules texts have been reworded, but people still type the old phrase.
      return [{ value: value.replace(/enters\s+the\s+battlefield/gi, 'enters'), modifiers }];
    case 'rarity':
      return [rarityEntry(value, modifiers)];
    case 'is':
      return traitEntries(value, modifiers);
    case 'not':
      return traitEntries(value, toggleModifier(modifiers, MOD_NEGATE));
    case 'in':
      return value === 'booster' || value === 'promo'
        ? [{ property: value, value: 'true', modifiers }]
        : [{ property: 'promo_types', value, modifiers }];
    default:
      return asTyped(exact ? MOD_GROUPS : MOD_FUZZY);
  }
}

function numberComparison(value: string): string {
  const { operator, operand } = readComparison(value);
  // Only the beginning of the operand is matched, so "pow>tou" becomes ">card_faces.toughness". An
  // operand that names no field, such as "3", is kept as typed.
  const [otherField] = [...NUMBER_FIELDS].find(([, words]) => words.test(operand)) ?? [];
  return operator + (otherField ?? operand);
}

function rarityEntry(value: string, modifiers: string[]): TermEntry {
  const { operator, operand } = readComparison(value);
  // Words that begin no rarity drop out: "r,m,x" gives "rare,mythic". If nothing is left, the
  // typed text itself is searched, as with "bonus".
  const named = operand.match(/\w+/g)?.flatMap((word) => RARITIES[rankOf(word)] ?? []) ?? [];
  if (!operator) return { value: named.join(',') || operand, modifiers };

  const rank = rankOf(operand);
  let selection: string[] = [];
  if (operator.includes('<')) {
    // An unknown rarity has rank -1, which slice would count from the end; the floor of 0 selects
    // nothing instead.
    selection = RARITIES.slice(0, Math.max(rank, 0));
  } else if (operator.includes('>')) {
    selection = RARITIES.slice(rank + 1);
  } else if (operator.includes(MOD_NEGATE)) {
    selection = named;
    modifiers = toggleModifier(modifiers, MOD_NEGATE);
  }
  // For "r>=u" the slice gives rare, mythic and special, and uncommon is added behind them.
  if (operator.includes('=')) selection = selection.concat(RARITIES[rank] ?? []);
  return { value: selection.join(',') || NO_VALUE, modifiers };
}

function rankOf(beginning: string): number {
  return RARITIES.findIndex((rarity) => rarity.startsWith(beginning));
}
