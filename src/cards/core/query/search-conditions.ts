import type { SearchOptions } from './search-options';

/** The `q` of a search request: "key=value" for each value of each key. */
export function searchConditions(conditions: SearchOptions): string[] {
  return Object.entries(conditions).flatMap(([key, value]) =>
    key && value != null ? [value].flat().map((single) => `${key}=${single}`) : [],
  );
}
