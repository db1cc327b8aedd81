import { DEFAULT_SORT_PROPERTIES } from '../prices/price-sort-properties';

/** The modes on offer in every list. */
export const CARD_SORT_MODES = [
  'color: a-z',
  'date: recent first',
  'date: oldest first',
  'mv: high to low',
  'mv: low to high',
  'name',
  'price: high to low',
  'price: low to high',
  'set: a-z',
  'set: collector number',
  'type: a-z',
  'type: color',
] as const;

/** The sort modes. Only decks and binders can sort by when a card was added. */
export type CardSortMode = (typeof CARD_SORT_MODES)[number] | 'date: added';

export interface SortConfigurationOptions {
  prices?: { getPriceSortPropertiesFn?: () => readonly string[] };
}

/** The keys by which the back end sorts a search; "-" means descending, and none its own order. */
export function getSortConfiguration(
  mode?: string | null,
  options?: SortConfigurationOptions,
): string[] {
  const prices = () => options?.prices?.getPriceSortPropertiesFn?.() ?? DEFAULT_SORT_PROPERTIES;
  switch (mode) {
    case 'color: a-z':
      return ['colors', 'name', 'set_name'];
    case 'date: oldest first':
      return ['released_at', 'name'];
    case 'date: recent first':
      return ['-released_at', 'name'];
    case 'mv: low to high':
      return ['cmc', 'name'];
    case 'mv: high to low':
      return ['-cmc', 'name'];
    case 'price: high to low':
      return [...prices().map((path) => `-${path}`), 'name'];
    case 'price: low to high':
      return [...prices(), 'name'];
    case 'set: a-z':
      return ['set_name', 'name'];
    case 'set: collector number':
      return ['released_at', 'set_name', 'collector_number', 'name'];
    default:
      return [];
  }
}
