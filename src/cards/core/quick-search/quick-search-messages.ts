import type { Nil, RegexExerpt } from '#util';
import type { QuickSearchValue } from '../search/card-replies';

export interface QuickSearchOptions<Value extends QuickSearchValue = QuickSearchValue> {
  /** The names to search. Defaults to all card names. */
  population?: readonly Value[] | Nil;
  /** Whether each `id` is found only once. Defaults to true. */
  unique?: boolean;
  /** Whether each hit has its `matches`. Defaults to true. */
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

/**
 * The worker's answer, hit by hit. It names places in the population, which both sides have:
 * copying thousands of values between them would take longer than finding them.
 */
export interface QuickSearchReply {
  places: Uint32Array;
  indexes: Uint32Array;
  /** Missing without excerpts. */
  matches?: RegexExerpt<string>[][];
}
