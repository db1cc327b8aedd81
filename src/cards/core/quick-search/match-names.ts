import { MOD_GROUPS, MOD_ONLY, type Nil, type RegexExerpt, Strings } from '#util';
import type { QuickSearchValue } from '../search/card-replies';
import type { QuickSearchOptions, QuickSearchResult } from './quick-search-messages';

const EXCERPTS = { limit: 10, location: 'name', window: 10 };

/** The entries whose names hold the words of the term in the typed order. */
export function matchNames<Value extends QuickSearchValue>(
  term: string | Nil,
  { population, unique, excerpt, limit, sort }: QuickSearchOptions<Value>,
): QuickSearchResult<Value>[] {
  if (!term?.trim() || !population) return [];
  const pattern = Strings.generateFuzzyRegex(term, MOD_ONLY, MOD_GROUPS);
  const hits: QuickSearchResult<Value>[] = [];
  const seen = new Set<string>();

  for (const value of population) {
    pattern.lastIndex = 0;
    const match = pattern.exec(value.name ?? '');
    if (!match?.[0]) continue;
    if (value.id && unique !== false) {
      if (seen.has(value.id)) continue;
      seen.add(value.id);
    }
    const matches = excerpt === false ? [] : Strings.getRegexExerpts(pattern, value.name, EXCERPTS);
    hits.push(toHit(value, match.index, matches));
    if (limit && hits.length >= limit) break;
  }
  return sort === 'position' ? hits.sort((a, b) => a.index - b.index) : hits;
}

export function toHit<Value extends QuickSearchValue>(
  value: Value,
  index: number,
  matches: RegexExerpt<string>[],
): QuickSearchResult<Value> {
  // One letter has thousands of hits. The build turns a spread into a slow helper, and filling an
  // empty object is slow too once thousands of records with ids for keys have started from one.
  return Object.assign({ index, matches }, value, { index, matches });
}
