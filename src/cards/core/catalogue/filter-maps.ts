import { type Nil, Objects } from '#util';
import type { SearchFilters, SearchOptions } from '../query';

/** These filters stay the same everywhere, also while a deck or binder keeps its own. */
export const GLOBAL_FILTER_KEYS: readonly string[] = ['name', 'unique'];

/** Lays the changes over the filters; a change to null removes its filter. */
export function mergeFilters(filters: SearchFilters | Nil, changes: SearchFilters): SearchFilters {
  return Objects.deleteNils({ ...filters, ...changes });
}

export function globalFiltersOf(filters: SearchFilters): SearchFilters {
  return Objects.filter(filters, { filter: (key) => GLOBAL_FILTER_KEYS.includes(key) });
}

export function scopedFiltersOf(filters: SearchFilters): SearchFilters {
  return Objects.filter(filters, { filter: (key) => !GLOBAL_FILTER_KEYS.includes(key) });
}

/** Keys that begin with "_" only say how other conditions combine. */
export function holdsCondition(options: SearchOptions): boolean {
  return Object.entries(options).some(([key, value]) => !key.startsWith('_') && !!value);
}
