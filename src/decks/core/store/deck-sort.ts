/*
 * Orders a copy of a deck list by a named mode, for which `criteriaOf` picks the criteria from a
 * table.
 */
import { getOwn, type Nil, Numbers, Sort, type SortCriterion } from '#util';
import type { DeckLike } from '../records';
import { getDeckName } from '../rules';
import { updatedTimeOf } from '../stored-lists';

export const DECK_SORT_MODES = [
  'format: a-z',
  'name: a-z',
  'name: z-a',
  'oldest',
  'rating',
  'recent',
] as const;
export type DeckSortMode = (typeof DECK_SORT_MODES)[number];

export const DeckSort = {
  /** A new list. An unknown mode sorts as "recent". */
  sort<D extends DeckLike>(decks: readonly D[] | Nil, mode: string | Nil): D[] {
    return Sort.by([...(decks ?? [])], criteriaOf<D>(mode));
  },
} as const;

function criteriaOf<D extends DeckLike>(mode: string | Nil): SortCriterion<D> {
  // Ignores case and accents and compares digits as numbers, so "Deck 9" comes before "deck 10".
  const comparer = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;
  // Breaks ties between decks of one format or rating. A deck without a name counts as an empty
  // one here and comes first among its equals.
  const byName = { asc: (deck: D) => deck.name ?? '', comparer };
  const rules: Record<DeckSortMode, SortCriterion<D>> = {
    'format: a-z': [{ asc: (deck) => deck.format || 'Unknown', comparer }, byName],
    'name: a-z': { asc: [getDeckName, (deck) => deck.id ?? ''], comparer },
    'name: z-a': { desc: getDeckName, comparer },
    oldest: { asc: updatedTimeOf },
    rating: [{ desc: (deck) => Numbers.ensureFloat(deck.details?.rating) }, byName],
    recent: { desc: updatedTimeOf },
  };
  return getOwn(rules, mode) ?? rules.recent;
}
