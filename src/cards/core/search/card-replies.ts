import type { DocResult, PagedResult } from '#core';
import type { Card, PriceTrendPoint } from '../records';

/** A page of a search. In place of one that could not be loaded comes an empty one, so marked. */
export interface SearchPage<T = Card> extends PagedResult<T> {
  failed?: true;
  error?: unknown;
}

/** One card. A request that failed is marked, to tell it from a card that doesn't exist. */
export interface CardReply extends DocResult<Card> {
  failed?: true;
}

export interface CardSearchRequest {
  /** The conditions, each as "key=value". */
  q: string[];
  /** For recommendations: the oracle ids of the cards to go with. */
  w?: readonly string[];
  formats?: readonly string[];
}

/** One card name of the quick search. */
export interface QuickSearchValue {
  oracle_id: string;
  name: string;
  id?: string;
}

/** The printings of each set, by its code. */
export type CardSetDictionary = Record<string, (Pick<Card, 'id'> & Partial<Card>)[]>;

/** A user's rating of how well some cards go together. */
export interface CardSynergy {
  oracle_ids: string[];
  /** The rating from -5 to 5. Saving a 0 withdraws it. */
  score: number;
  cards?: Card[];
  updated?: string;
}

export interface SynergySearchOptions {
  withIds?: readonly string[];
  withoutIds?: readonly string[];
  requiredIds?: readonly string[];
  orderBy?: string;
  userId?: string;
  page?: string | number;
  limit?: string | number;
  /** Whether to fill in the cards' fields. Defaults to true, like `strict`. */
  populate?: boolean;
  strict?: boolean;
}

export interface PowerSynergyScores {
  power?: { score: number; explanation?: { oracleId: string; score: number }[] };
  synergy?: { score: number; explanation?: { oracleIds: string[]; score: number }[] };
}

/** A printing whose price has moved; the amounts are in US dollars. */
export interface PriceMover {
  id: string;
  difference: number;
  current: number;
  percent: number;
}

/** The price movers by category, period, metric and price point. */
export type PriceMoverCategories = Record<
  string,
  Record<string, Record<string, Record<string, PriceMover[]>>>
>;

export interface MoversAndShakers {
  categories?: PriceMoverCategories;
  population?: Card[];
  queried?: string;
}

export interface CardPriceTrends {
  id: string;
  trends: Partial<Record<'daily' | 'weekly' | 'monthly', PriceTrendPoint[]>>;
}
