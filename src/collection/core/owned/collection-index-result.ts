import type { CardLike } from '#cards/core';
import { type Nil } from '#util';
import type { BinderEntry, BinderType, Listed } from '../records';
import { sumQuantities } from '../rules';

/** An owned entry, with the binder or the deck that holds it. */
export type CollectedEntry = CardLike &
  Listed<BinderEntry> & {
    binderId?: string;
    binderName?: string;
    deckId?: string;
    deckName?: string;
    deckZone?: string;
  };

/** Owned entries by bucket. Its lists are shared and indexed, and must not be changed in place. */
export type CollectionIndexResult = Record<BinderType, CollectedEntry[]>;

export type CollectionIndexTotals = CollectionIndexResult &
  Record<`${BinderType}Total` | 'total', number>;

/** What a list of cards lacks. Each card stands once in a list, with the quantity in question. */
export interface NeedsResult<Card extends CardLike = CardLike> {
  /** Neither owned nor on a list of wants. */
  missing: Card[];
  /** The cards that are not owned, but are in a wants binder. */
  wanted: Card[];
  /** The cards that are not owned in Arena. */
  arena: Card[];
}

export interface IndexFilterOptions {
  predicate?: (entry: CollectedEntry) => unknown;
}

export const COLLECTED_TYPES: readonly BinderType[] = ['haves', 'wants', 'custom', 'trades'];

/** A record with one value for each bucket. */
export function byBucket<T>(make: (bucket: BinderType) => T): Record<BinderType, T> {
  return {
    haves: make('haves'),
    wants: make('wants'),
    custom: make('custom'),
    trades: make('trades'),
  };
}

export function createIndexResult(): CollectionIndexResult {
  return byBucket(() => []);
}

export function createIndexResultTotals(): CollectionIndexTotals {
  return filterIndexResult(null);
}

export function createNeedsResult<Card extends CardLike = CardLike>(): NeedsResult<Card> {
  return { missing: [], wanted: [], arena: [] };
}

export function filterIndexResult(
  result: Partial<CollectionIndexResult> | Nil,
  { predicate = () => true }: IndexFilterOptions = {},
): CollectionIndexTotals {
  const lists = byBucket((bucket) => result?.[bucket]?.filter((entry) => predicate(entry)) ?? []);
  const { haves, wants, custom, trades } = byBucket((bucket) => sumQuantities(lists[bucket]));
  return {
    ...lists,
    havesTotal: haves,
    wantsTotal: wants,
    customTotal: custom,
    tradesTotal: trades,
    total: haves + wants + custom + trades,
  };
}

export function mergeIndexResult(
  ...results: (Partial<CollectionIndexResult> | Nil)[]
): CollectionIndexResult {
  return byBucket((bucket) =>
    ([] as CollectedEntry[]).concat(...results.map((result) => result?.[bucket] ?? [])),
  );
}
