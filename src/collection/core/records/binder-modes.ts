import { CARD_SORT_MODES } from '#cards/core/pure';

/** Whether any printing of a card counts as that card, or only the very one. */
export const INVENTORY_MATCH_MODES = ['any', 'exact'] as const;
export type InventoryMatchMode = (typeof INVENTORY_MATCH_MODES)[number];

export const BINDER_SORT_MODES = [
  'name: a-z',
  'name: z-a',
  'oldest',
  'recent',
  'price: low to high',
  'price: high to low',
] as const;
export type BinderSortMode = (typeof BINDER_SORT_MODES)[number];

export type BinderCardSortMode = (typeof CARD_SORT_MODES)[number] | 'date: added';
export const BINDER_CARD_SORT_MODES: readonly BinderCardSortMode[] = [
  ...CARD_SORT_MODES,
  'date: added' as const,
].sort();
