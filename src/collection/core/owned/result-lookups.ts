// Every tile of a page asks the same result about its own card. Each list is therefore grouped by
// card when it is first asked, and answers from then on with a lookup.

import { type CardLike, underOracleIds } from '#cards/core';
import type { Nil } from '#util';
import { sumQuantities } from '../rules';
import {
  byBucket,
  type CollectionIndexResult,
  type CollectionIndexTotals,
  filterIndexResult,
  type IndexFilterOptions,
  type NeedsResult,
} from './collection-index-result';

export interface MatchOptions {
  /** Whether only the card's own printing counts, rather than all its printings. */
  exact?: boolean;
}

type Groups = WeakMap<readonly CardLike[], Map<string | undefined, CardLike[]>>;

const GROUPS: Record<'id' | 'oracle_id', Groups> = { id: new WeakMap(), oracle_id: new WeakMap() };

export function entriesOfCard<T extends CardLike>(
  list: readonly T[] | Nil,
  card: CardLike | Nil,
  { exact }: MatchOptions = {},
): T[] {
  const key = exact ? 'id' : 'oracle_id';
  if (!list?.length || !card?.[key]) return [];
  let groups = GROUPS[key].get(list);
  if (!groups) GROUPS[key].set(list, (groups = Map.groupBy(list, (entry) => entry[key])));
  const find = (id?: string) => (groups.get(id) ?? []) as T[];
  return exact ? find(card.id) : underOracleIds(card.oracle_id, find);
}

/** The totals form of what a result holds of one card. */
export function filterResultToCard(
  result: Partial<CollectionIndexResult> | Nil,
  card: CardLike | Nil,
  options: IndexFilterOptions & MatchOptions = {},
): CollectionIndexTotals {
  return filterIndexResult(
    byBucket((bucket) => entriesOfCard(result?.[bucket], card, options)),
    options,
  );
}

/** The copies among the haves of all the results; of the very printing unless told otherwise. */
export function getCollectedQuantity(
  card: CardLike | Nil,
  results: readonly (Partial<CollectionIndexResult> | Nil)[] | Nil,
  { exact = true }: MatchOptions = {},
): number {
  let total = 0;
  for (const result of results ?? []) {
    total += sumQuantities(entriesOfCard(result?.haves, card, { exact }));
  }
  return total;
}

/** The card's quantity in one list of the needs; without a list, what is missing and wanted. */
export function getNeededQuantity(
  needs: Partial<NeedsResult> | Nil,
  card: CardLike | Nil,
  list?: keyof NeedsResult | Nil,
): number {
  if (list) return sumQuantities(entriesOfCard(needs?.[list], card));
  return getNeededQuantity(needs, card, 'missing') + getNeededQuantity(needs, card, 'wanted');
}
