import { fold } from '../search/fold';
import type { FullCard } from './full-card';

export interface OrderKey {
  name: string;
  /** The higher, the less this printing stands for its card. */
  oddness: number;
  released: string;
}

const NOT_FOR_DECKS = new Set(['art_series', 'token', 'double_faced_token', 'emblem']);

export function orderKeyOf(card: FullCard, today: string): OrderKey {
  const released = card.released_at ?? '';
  // Each trait outweighs all that follow it.
  const traits = [
    NOT_FOR_DECKS.has(card.layout),
    card.lang !== 'en',
    card.digital || card.oversized || card.border_color === 'gold',
    released > today,
    // Its picture bears another name, by which nobody knows the card.
    !!card.flavor_name,
    card.promo || card.variation || !card.nonfoil,
    card.border_color === 'borderless' || !card.booster,
  ];
  const oddness = traits.reduce<number>((sum, trait) => sum * 2 + (trait ? 1 : 0), 0);
  return { name: fold(card.name), oddness, released };
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/** Sorts printings by name; within a name, ordinary printings come first, newest first. */
export function defaultOrder(keys: OrderKey[]): number[] {
  return keys
    .map((key, row) => ({ ...key, row }))
    .sort(
      (a, b) => compare(a.name, b.name) || a.oddness - b.oddness || compare(b.released, a.released),
    )
    .map(({ row }) => row);
}
