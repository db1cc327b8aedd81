import type { ArchetypeStats } from '#metagame/core/pure';
import { Arrays, Numbers } from '#util';
import type { FullCard } from '../catalogue/full-card';

/** A card with its mean number of copies over all of an archetype's main decks. */
export interface AverageCard {
  card: FullCard;
  copies: number;
}

/** A card counts once, by the last type of its front: an artifact creature is a creature. */
export function archetypeStats(cards: readonly AverageCard[]): ArchetypeStats {
  const typeOf = (card: FullCard) => card.card_faces[0]?.types?.at(-1) ?? 'Other';
  const spells = cards.filter(({ card }) => typeOf(card).toLowerCase() !== 'land');
  const colors = sumBy(spells, (card) => (card.colors.length ? card.colors : ['C']));
  return {
    cmc: scaled(
      sumBy(spells, ({ cmc }) => [String(cmc)]),
      1,
    ),
    colors: scaled(colors, 100 / Arrays.sum([...colors.values()])),
    types: scaled(
      sumBy(cards, (card) => [typeOf(card)]),
      1,
    ),
  };
}

function sumBy(cards: readonly AverageCard[], keysOf: (card: FullCard) => readonly string[]) {
  const sums = new Map<string, number>();
  for (const { card, copies } of cards) {
    for (const key of keysOf(card)) sums.set(key, (sums.get(key) ?? 0) + copies);
  }
  return sums;
}

function scaled(sums: Map<string, number>, factor: number): Record<string, number> {
  return Object.fromEntries([...sums].map(([key, sum]) => [key, Numbers.round(sum * factor, 2)]));
}
