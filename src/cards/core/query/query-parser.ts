import type { Nil } from '#util';
import { invertColors } from './color-terms';
import { expandSearchProperty } from './expand-search-property';
import { parseFilters } from './parse-filters';
import { isDefaultFuzzy, parseQuery } from './parse-query';
import { preProcessOption } from './pre-process-option';
import {
  getModifiers,
  sanitizeValue,
  splitPropertyValue,
  splitValueOperator,
  trimModifiers,
} from './query-syntax';
import type { SearchOptions } from './search-options';

type Joinable = string | number | false | Nil;

/**
 * Turns a typed query ("t:goblin c>=rg mv<=3 -is:funny") or the search widgets into the conditions
 * that the back end evaluates. Odd input gives odd conditions, never an error.
 */
export class QueryParser {
  static readonly filterTypes = { BOOLEAN: 'boolean', LIST: 'list', SLIDER: 'slider' } as const;

  /** What a search for nothing but a name looks like. */
  readonly defaultOptions = parseQuery('default');

  /** The conditions of a query, then those of the defaults that no term overrides. */
  readonly parseQuery = parseQuery;
  readonly parseFilters = parseFilters;
  readonly expandSearchProperty = expandSearchProperty;
  readonly preProcessOption = preProcessOption;
  readonly isDefaultFuzzy = isDefaultFuzzy;
  readonly getModifiers = getModifiers;
  readonly trimModifiers = trimModifiers;
  readonly splitPropertyValue = splitPropertyValue;
  readonly splitValueOperator = splitValueOperator;
  readonly sanitizeValue = sanitizeValue;
  readonly invertColors = invertColors;

  /** Whether some key of the options or filters contains the text. */
  hasFilter(options: object | Nil, text: string): boolean {
    return Object.keys(options ?? {}).some((key) => key.includes(text));
  }

  /** Whether the options ask for nothing, or for nothing but bare words in the name. */
  isDefaultNameSearch(
    options: SearchOptions | Nil,
    { ignore = [] }: { ignore?: string | readonly string[] } = {},
  ): boolean {
    const ignored = [ignore].flat();
    return Object.keys(options ?? {}).every(
      (key) => ignored.includes(key) || Object.hasOwn(this.defaultOptions, key),
    );
  }

  /** One value that means "any of these", each quoted so that it may hold commas. */
  joinTerms(values: Joinable | readonly Joinable[]): string {
    return [values]
      .flat()
      .filter(Boolean)
      .map((value) => `"${value}"`)
      .join(',');
  }
}
