import type { CardLike } from '#cards/core/pure';
import { countZone, hyperGeometric } from '#decks/core/pure';

/** All chances are percentages. */
export interface OpeningOdds {
  /** Of at least one of the cards in the opening hand. */
  chance: number;
  /** For each wanted number of copies, the chances after the further draws; null past the library. */
  table: { wanted: number; orMore: boolean; chances: (number | null)[] }[];
  cards: { name?: string; quantity: number; chance: number }[];
}

export const FURTHER_DRAWS = [1, 2, 3];
const WANTED_COPIES = [1, 2, 3, 4];
const OPENING_HAND = 7;

/** The odds of drawing some cards from a main deck. A deck under seven cards is drawn whole. */
export function openingOdds(cards: readonly CardLike[], deckSize: number): OpeningOdds {
  const chanceOf = (copies: number, successes = 1, draws = OPENING_HAND) =>
    100 * hyperGeometric(copies, { populationTotal: deckSize, successes, draws }).gte;
  const total = countZone(cards);
  return {
    chance: chanceOf(total),
    table: WANTED_COPIES.filter((wanted) => wanted <= total).map((wanted) => ({
      wanted,
      orMore: total > wanted,
      chances: FURTHER_DRAWS.map((further) => OPENING_HAND + further).map((draws) =>
        draws > deckSize ? null : chanceOf(total, wanted, draws),
      ),
    })),
    cards: cards.map(({ name, quantity = 0 }) => ({ name, quantity, chance: chanceOf(quantity) })),
  };
}
