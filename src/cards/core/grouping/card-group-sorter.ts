/*
 * Orders the cards of a group by lists of criteria, where a later criterion decides only between
 * cards equal on those before. Each order ends with name and then id, so printings that share a
 * name still have a fixed order.
 */
import { Numbers, Sort, type SortCriterion } from '#util';
import type { CardLike } from '../records';
import { getShownFace } from './shown-face';

type Direction = 'asc' | 'desc';
type Criteria = Extract<SortCriterion<CardLike>, readonly unknown[]>;

const BY_NAME: Criteria = [{ asc: 'name' }, { asc: 'id' }];

/**
 * A card takes its place by the first listed type it has, so an artifact creature stands with the
 * creatures. Land is tested before Artifact: unlisted types come next, then artifacts, and lands
 * last, artifact lands included.
 */
const BY_TYPE: Criteria = [
  ...['Creature', 'Instant', 'Sorcery', 'Enchantment', 'Planeswalker'].map((type) => ({
    desc: typeRank(type),
  })),
  { asc: typeRank('Land') },
  { asc: typeRank('Artifact') },
  { asc: 'cmc' },
];

/** 1 for a card of the type, -1 for one of another, and 0 where its faces are unknown. */
function typeRank(type: string): (card: CardLike) => number {
  return (card) => {
    const face = getShownFace(card);
    if (!face) return 0;
    return face.types?.includes(type) ? 1 : -1;
  };
}

function quantityOf(card: CardLike): number {
  return Numbers.ensureInteger(card.quantity);
}

function thenByName(...criteria: Criteria) {
  return <T extends CardLike>(cards: readonly T[]) =>
    Sort.by<CardLike>(cards, [...criteria, ...BY_NAME]) as T[];
}

/** The orders within a group. Each gives a new list. */
export const CardGroupSorter = {
  sortType: thenByName(...BY_TYPE),
  sortAlpha: thenByName(),
  sortQuantityAlpha: thenByName({ desc: 'quantity' }),
  sortAbsQuantityAlpha: thenByName({ desc: (card) => Math.abs(quantityOf(card)) }),
  /** Additions before removals. */
  sortSignQuantityAlpha: thenByName({ asc: (card) => quantityOf(card) < 0 }),

  // The two directions are independent, while id always ascends.
  sortCMCAlpha<T extends CardLike>(
    cards: readonly T[],
    { cmc = 'asc', name = 'asc' }: { cmc?: Direction; name?: Direction } = {},
  ): T[] {
    return Sort.by<CardLike>(cards, [{ [cmc]: 'cmc' }, { [name]: 'name' }, { asc: 'id' }]) as T[];
  },
} as const;
