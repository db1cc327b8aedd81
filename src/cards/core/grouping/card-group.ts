import type { CardLike, CardListCard } from '../records';

/** Says which cards form a group, and how it shows them. */
export interface CardGroupConfig<T extends CardLike = CardListCard> {
  title?: string;
  description?: string;
  /** Only cards of this zone can belong. */
  zone?: string;
  /** `cards` is the whole list that is being grouped. */
  includes?: (card: T, cards: readonly T[]) => unknown;
  excludes?: (card: T, cards: readonly T[]) => unknown;
  /** The copies that a card counts for; its `quantity` unless given. */
  quantity?: (card: T) => number;
  sort?: (cards: T[]) => T[];
}

export interface CardGroup<T extends CardLike = CardListCard> {
  /** Changes whenever the members or their order do. */
  id: string;
  name: string;
  description?: string;
  zone?: string;
  /** Copies of the members, with `cmc` set to the mana value that counts. */
  cards: T[];
  /** The number of entries. */
  length: number;
  /** The number of copies. */
  quantity: number;
}

export type StackedCard<T extends CardLike = CardListCard> = T & {
  /** Which copy of its entry this is, from 0. */
  index: number;
  /** The rotation in degrees. */
  tilt: number;
};

/** A pile of overlapping copies. */
export interface CardStack<T extends CardLike = CardListCard> {
  id: string;
  cards: StackedCard<T>[];
}

export interface CardStackOptions {
  stackSize?: number;
  /** Shows at least this many copies of every entry. */
  minQuantity?: number;
  /** "distinct" begins a new stack for every card. */
  mode?: 'distinct' | (string & {});
}
