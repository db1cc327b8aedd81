import type { Nil, RegexExerpt } from '#util';
import type { QuickSearchValue } from '../search/card-replies';

export interface QuickSearchOptions<Value extends QuickSearchValue = QuickSearchValue> {
  /** All card names unless given. */
  population?: readonly Value[] | Nil;
  /** Unless false, each `id` is found once. */
  unique?: boolean;
  /** Unless false, each hit has its `matches`. */
  excerpt?: boolean;
  /** Keeps the first hits of the population, before any sorting. */
  limit?: number | Nil;
  /** "position" puts the hits first whose match begins earliest. */
  sort?: string | Nil;
}

/** The worker keeps a population until a request brings another. */
export interface QuickSearchRequest {
  term: string | Nil;
  opts: QuickSearchOptions;
}

export type QuickSearchResult<Value extends QuickSearchValue = QuickSearchValue> = Value & {
  /** Where in the name the first match begins. */
  index: number;
  matches: RegexExerpt<string>[];
};
