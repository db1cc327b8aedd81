/*
 * Turns the text of a card search into conditions keyed by modifiers plus field path, then fills
 * in the defaults. The text is normalised and split, and readTerm sorts each term into a property
 * with a value or a bare word. Property terms pass through preProcessOption, which can return
 * several conditions for one term; bare words are joined under the key of a single field, or its
 * negated twin. Defaults come last, because whether one is kept depends on the keys already
 * present.
 */
import { MOD_ANCHOR, MOD_FUZZY, MOD_NEGATE, MOD_ONLY, type Nil, Strings } from '#util';
import { isColorPath } from './color-terms';
import { expandSearchProperty, isSearchProperty } from './expand-search-property';
import { preProcessOption } from './pre-process-option';
import {
  ANY_VALUE,
  getModifiers,
  MOD_EXACT,
  splitPropertyValue,
  toggleModifier,
  trimModifiers,
} from './query-syntax';
import type { QueryParserOptions, SearchOptions } from './search-options';

export const CONTAINS = MOD_FUZZY + MOD_ONLY;

type Conditions = Map<string, string | (string | number)[]>;

interface Term {
  modifiers: string[];
  /** The property, or the whole of a bare word. */
  word: string;
  value?: string;
}

export function parseQuery(
  text: string | Nil,
  defaults?: SearchOptions | Nil,
  options?: QueryParserOptions | Nil,
): SearchOptions {
  // Japanese and Chinese keyboards also write Latin letters and signs in full width.
  const typed = Strings.sanitizeQuotes(text)?.replace(/[！-～]+/g, (wide) =>
    wide.normalize('NFKC'),
  );
  const terms = Strings.splitQuoted(typed, { inWordApostrophes: true }).map(readTerm);
  const field = options?.bareTermsProperty || 'name';
  // A default "_name" of "only" turns the key for bare words from "~name" into "~:^name".
  const bareKey = (defaults?.[`_${field}`] === 'only' ? CONTAINS + MOD_ANCHOR : MOD_FUZZY) + field;

  const conditions: Conditions = new Map();
  // Properties go first: addProperty spreads lists and would break on the joined string that
  // addBareWord stores. An empty value still counts as a property, so the test is against
  // undefined.
  for (const term of terms) if (term.value !== undefined) addProperty(conditions, term, term.value);
  for (const term of terms) if (term.value === undefined) addBareWord(conditions, term, bareKey);

  const result: SearchOptions = Object.fromEntries(conditions);
  const blocks = options?.optionsOverrideTerms ? isSameKey : isSameButForModifiers;
  for (const [key, value] of Object.entries(defaults ?? {})) {
    if (key.startsWith('_') || value == null) continue;
    if (!Object.keys(result).some((taken) => blocks(taken, key))) result[key] = value;
  }
  // Defaults count here too, so a default on "games" is not overwritten below.
  const asksForOddCards = Object.keys(result).some((key) => /games|border_color|layout/.test(key));
  if (options?.defaultGames && !asksForOddCards) result['games'] = ANY_VALUE;
  return result;
}

/** Whether a term without modifiers looks for its value anywhere in the field. */
export function isDefaultFuzzy(path: string): boolean {
  return !isColorPath(path);
}

function readTerm(text: string): Term {
  const typed = getModifiers(text);
  const written = trimModifiers(text, typed);
  const parts = splitPropertyValue(written);
  if (isPartOfName(parts)) return { modifiers: typed, word: parts[1] ? written : parts[0] };
  // The "=" between word and value is dropped by the split, so it is recorded as a modifier here.
  // In "pow>=3" it survives inside ">=3" and is left alone. Toggling means that "=c=r" cancels out
  // and reads like "c:r".
  const togglesExact = text.includes(MOD_EXACT) && !parts.some((part) => part.includes(MOD_EXACT));
  const [word, value] = parts;
  return { modifiers: togglesExact ? toggleModifier(typed, MOD_EXACT) : typed, word, value };
}

/** "Summon:" before "Titan", or a whole name in quotes, such as "Summon: Titan". */
function isPartOfName([word, value]: [string] | [string, string]): boolean {
  return (
    value !== undefined && (/^(\s|$)/.test(value) || /\s/.test(word)) && !isSearchProperty(word)
  );
}

function addProperty(conditions: Conditions, { modifiers, word }: Term, typed: string): void {
  const termPath = expandSearchProperty(Strings.unquote(word));
  const trimmed = typed.trim();
  const isQuoted = Strings.unquote(trimmed) !== trimmed;
  // An unquoted plus stands for a space, as in "t:legendary+creature"; quotes keep the one in
  // "+1/+1 counter".
  const value = isQuoted ? trimmed : trimmed.replaceAll('+', ' ');
  for (const entry of preProcessOption(modifiers, termPath, value)) {
    const path = entry.property ? expandSearchProperty(entry.property) : termPath;
    const isPlain = entry.modifiers.length === 0 && isDefaultFuzzy(path);
    const key = (isPlain ? CONTAINS : entry.modifiers.join('')) + path;
    conditions.set(key, [conditions.get(key) ?? [], entry.value].flat());
  }
}

function addBareWord(conditions: Conditions, { modifiers, word }: Term, bareKey: string): void {
  const key = modifiers.includes(MOD_NEGATE) ? MOD_NEGATE + bareKey : bareKey;
  const bare = Strings.unquote(word.toLowerCase());
  // To the back end a plus sign means "and", so the one in a name such as "R+D" is encoded.
  const halves = Strings.split(bare, bare.indexOf('+'));
  // Punctuation becomes spaces only while the map is empty, so in "urza's will-o" the first word
  // turns into "urza s" and the second keeps its hyphen.
  const cleaned = conditions.size ? halves : halves.map((half) => half.replace(/[^a-z\d.]/g, ' '));
  conditions.set(key, [conditions.get(key) ?? [], cleaned.join('%2B')].flat().join(' '));
}

function isSameKey(taken: string, key: string): boolean {
  return taken.trim() === key;
}

function isSameButForModifiers(taken: string, key: string): boolean {
  const [longer, end] = [taken.trim().toLowerCase(), key.trim().toLowerCase()];
  // What precedes the path may hold no letters: "!colors" blocks the default "colors", but
  // "~oracle_id" does not block "id".
  return longer.endsWith(end) && !/[a-z]/.test(longer.slice(0, longer.length - end.length));
}
