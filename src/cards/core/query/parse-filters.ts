/*
 * Turns widget states into search conditions, keyed by field path with modifiers in front.
 * filterConditions normalizes one filter and finishes switches and sliders itself, while lists
 * with values go on to listConditions, which picks the function for their field. Fields without
 * rules of their own go straight to combine; the others adjust the selection first or write their
 * keys themselves. The results are plain objects merged key by key, so a later condition replaces
 * an earlier one with the same key.
 */
import { Arrays, Booleans, MOD_NEGATE, type Nil, Strings } from '#util';
import { isColorPath } from './color-terms';
import { expandSearchProperty } from './expand-search-property';
import { CONTAINS } from './parse-query';
import { getModifiers, NO_VALUE, sanitizeValue, trimModifiers } from './query-syntax';
import type {
  AllowedValues,
  FilterCombinator,
  SearchFilter,
  SearchFilters,
  SetFilterValue,
  SliderValue,
} from './search-filter';
import type { SearchOptions } from './search-options';

/** The filters whose values people type. */
const TYPED_FILTERS = ['keywords', 'text', 'artists', 'subtypes'];

/**
 * One list filter on its way to becoming conditions. The functions pass on changed copies and
 * leave the one they were given alone.
 */
interface Selection {
  path: string;
  combinator: FilterCombinator;
  values: string[];
  /** Empty while they are not known. */
  allowed: string[];
}

/** Turns the states of the search widgets into conditions. */
export function parseFilters(
  filters?: SearchFilters | Nil,
  allowedValues?: AllowedValues | Nil,
): SearchOptions {
  const result: SearchOptions = {};
  for (const [key, filter] of Object.entries(filters ?? {})) {
    if (filter) Object.assign(result, filterConditions(key, filter, allowedValues?.[key] ?? []));
  }
  return result;
}

function filterConditions(key: string, filter: SearchFilter, offered: unknown[]): SearchOptions {
  // Conditions use the expanded path, but the function for a list is chosen by the widget's own
  // key: "text" is matched as such, although its path is "card_faces.oracle_text".
  const path = expandSearchProperty(key);
  const combinator = filter.combinator ?? 'any';
  const value = filter.value ?? '';
  // A yes/no widget stores its one answer bare.
  const list = value && typeof value === 'string' ? [value] : value;
  // An empty list goes past this and leaves only its combinator behind.
  if (filter.type === 'list' && Array.isArray(list) && list.length) {
    const values = list.map((item: string | SetFilterValue) =>
      typeof item === 'object' ? item.code : String(item),
    );
    return listConditions(key, { path, combinator, values, allowed: offered.map(String) });
  }
  const conditions: SearchOptions = {};
  if (filter.type === 'boolean') {
    conditions[path] = Array.isArray(value) ? value.length > 0 : Booleans.isTrueProperty(value);
  } else if (filter.type === 'slider') {
    const { lower, upper, min, max } = value as SliderValue;
    // An end at its limit sets no bound: 2 to 5 on a scale of 0 to 15 gives ">=2" and "<=5", and
    // the full scale an empty list.
    conditions[path] = [lower > min ? `>=${lower}` : [], upper < max ? `<=${upper}` : []].flat();
  }
  // The combinator is kept even when there is no value. Lists with values have returned above and
  // don't get this key.
  return { ...conditions, [`_${path}`]: combinator };
}

function listConditions(key: string, selection: Selection): SearchOptions {
  if (TYPED_FILTERS.includes(key)) {
    // Modifiers are taken off first and put back afterwards, so that sanitizeValue works on the
    // words alone.
    const clean = (value: string) =>
      getModifiers(value).join('') + sanitizeValue(trimModifiers(value));
    selection = { ...selection, values: selection.values.map(clean) };
  }
  if (isColorPath(key)) return combine(withoutColorless(selection));
  switch (key) {
    case 'legalities':
      return legalityConditions(selection);
    case 'text':
      return textConditions(selection);
    case 'keywords':
      return keywordConditions(selection);
    case 'mana_cost':
      return manaConditions(selection);
    case 'collector_number':
      return numberConditions(selection);
    default:
      return combine(selection);
  }
}

/** A number marked with "!" is ruled out, however the others are combined. */
function numberConditions(selection: Selection): SearchOptions {
  const { path, combinator, values } = selection;
  const isExcluded = (value: string) => value.startsWith(MOD_NEGATE);
  const plain = values.filter((value) => !isExcluded(value));
  const excluded = values.filter(isExcluded).map((value) => value.slice(1));
  // Under "not", a value marked with "!" is ruled out like the plain ones, not negated twice.
  if (combinator === 'not') return joined(`!${path}`, [...plain, ...excluded]);
  // With nothing but exclusions there is no positive part. Under "all", combine would otherwise
  // add an empty list for the path.
  const wanted = plain.length ? combine({ ...selection, values: plain }) : {};
  return { ...wanted, ...joined(`!${path}`, excluded) };
}

/** Says a combinator in modifiers and separators. `others` is what "only" and "exactly" rule out. */
function combine(selection: Selection, others = unselected(selection)): SearchOptions {
  const { path, combinator, values } = selection;
  switch (combinator) {
    case 'all':
      // Kept as a list, so the values stay separate conditions instead of one joined text.
      return { [path]: values };
    case 'not':
      return joined(`!${path}`, values);
    case 'only':
    case 'exactly':
      // For R and G, "only" gives "R,G" and "exactly" gives "R+G". Both rule out the others, as
      // far as those are known.
      return {
        ...joined(`:${path}`, values, combinator === 'only' ? ',' : '+'),
        ...joined(`!${path}`, others),
      };
    default:
      return joined(path, values);
  }
}

/** No values make no condition: the empty text would be taken for a value. */
function joined(key: string, values: string[], separator = ','): SearchOptions {
  return values.length ? { [key]: values.join(separator) } : {};
}

function unselected({ values, allowed }: Selection): string[] {
  // Typed values may carry quotes that the allowed ones lack, so both sides are compared without
  // them.
  const selected = new Set(values.map((value) => Strings.unquote(value)));
  return allowed.filter((value) => !selected.has(Strings.unquote(value)));
}

function differing({ values, allowed }: Selection): string[] {
  // Without known values there is nothing to rule out, so the comparison is skipped.
  return allowed.length ? Arrays.diff(values, allowed) : [];
}

/** Colourless is no colour that a card has, so it is said through the five that it lacks. */
function withoutColorless(selection: Selection): Selection {
  if (!selection.values.includes('C')) return selection;
  const values = selection.values.filter((code) => code !== 'C');
  switch (selection.combinator) {
    case 'all':
    case 'only':
      // "only" with C and R becomes not W, U, B or G, which lets red cards and colourless ones
      // through.
      return { ...selection, combinator: 'not', values: unselected(selection) };
    case 'not':
      // As values and combinator both change, combine works out the others afresh: "not" with C
      // and R turns into only W, U, B or G, and R is ruled out.
      return { ...selection, combinator: 'only', values: unselected(selection) };
    case 'exactly':
      // "exactly" with C alone leaves no values, so combine writes just the exclusion of the five
      // colours.
      return { ...selection, values };
    default:
      return { ...selection, values: [...values, NO_VALUE] };
  }
}

function legalityConditions(selection: Selection): SearchOptions {
  const playableIn = (format: string) => `${format}@legal|restricted`;
  const values = selection.values.map(playableIn);
  // The others are worked out from the bare format names. The default in combine would compare
  // names that already carry the suffix, and so recognize none of the chosen ones.
  return combine({ ...selection, values }, differing(selection).map(playableIn));
}

function textConditions({ path, combinator, values }: Selection): SearchOptions {
  const phrases = (key: string, negated: boolean): SearchOptions => {
    const quoted = values
      .map(sanitizeValue)
      .filter((value) => value.startsWith(MOD_NEGATE) === negated)
      .map((value) => `"${negated ? value.slice(1) : value}"`);
    if (!quoted.length) return {};
    const distinct = [...new Set(quoted)];
    // "any" puts the alternatives into one text with "||" between them. Otherwise each phrase is a
    // condition of its own.
    return { [key]: combinator === 'any' ? [distinct.join(' || ')] : distinct };
  };
  // "not" flips the sign of each phrase: "draw" goes under "#!", and "!draw" under "#".
  const swapped = combinator === 'not';
  return { ...phrases(`#${path}`, swapped), ...phrases(`#!${path}`, !swapped) };
}

function keywordConditions(selection: Selection): SearchOptions {
  const { path, combinator, values } = selection;
  if (combinator === 'only' || combinator === 'exactly') {
    // The keywords are joined before combine sees them, so "exactly" gets commas too. The others
    // must come from the unjoined values, since a text of several keywords equals no allowed one.
    return combine({ ...selection, values: [values.join(',')] }, unselected(selection));
  }
  const key = CONTAINS + (combinator === 'not' ? MOD_NEGATE : '') + path;
  // Unquoted, "10,000 Needles" would be two keywords.
  const terms = values.map((value) => (value.includes(',') ? `"${value}"` : value));
  return { [key]: [terms.join(combinator === 'all' ? '+' : ',')] };
}

function manaConditions(selection: Selection): SearchOptions {
  const { path, combinator, values, allowed } = selection;
  // Only the counts are compared, which relies on the values being distinct and taken from the
  // allowed ones.
  if (values.length === allowed.length) {
    // With every symbol chosen, the question is only whether there is a cost.
    if (combinator === 'not') return { [path]: [''] };
    if (combinator === 'only' || combinator === 'any') return { [`!${path}`]: [''] };
    return combine({ ...selection, values: [NO_VALUE] });
  }
  if (combinator === 'only') {
    const braced = (symbols: string[]) => symbols.map((symbol) => `{${symbol}}`);
    // "only" with R and G, out of six symbols, asks for "{R},{G}" and rules out "{W},{U},{B},{C}".
    return {
      ...joined(`~!${path}`, braced(differing(selection))),
      ...joined(`~${path}`, braced(values)),
    };
  }
  const key = combinator === 'not' ? `~!${path}` : `~${path}`;
  return joined(key, values, combinator === 'all' ? '+' : ',');
}
