/**
 * - any: one of the values
 * - all: every value
 * - not: none of the values
 * - only: at least one of the values, and none of the other allowed ones
 * - exactly: every value, and none of the others
 */
export type FilterCombinator = 'any' | 'all' | 'not' | 'only' | 'exactly';

export type SearchFilterType = 'boolean' | 'list' | 'slider';

export interface SliderValue {
  lower: number;
  upper: number;
  min: number;
  max: number;
}

/** An entry of the filter "sets". */
export interface SetFilterValue {
  code: string;
  name?: string;
  type?: string;
}

/** The state of one widget of the search options. */
export interface SearchFilter {
  group?: 'general' | 'advanced' | 'settings';
  /** Absent for a filter that is only a combinator. */
  type?: SearchFilterType;
  combinator?: FilterCombinator | null;
  value?: boolean | string | readonly string[] | readonly SetFilterValue[] | SliderValue | null;
}

export type SearchFilters = Record<string, SearchFilter | null | undefined>;

/** The values that the search widgets offer, by filter key. */
export interface AllowedValues {
  colors?: string[];
  color_identity?: string[];
  finishes?: string[];
  cmc?: number[];
  mana_cost?: string[];
  legalities?: string[];
  keywords?: string[];
  [filterKey: string]: string[] | number[] | undefined;
}
