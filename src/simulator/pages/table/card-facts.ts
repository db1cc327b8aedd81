// What the tap rules, the sheets and the pickers read from a card.

import { type CardLike, cardIsType, getPlaneswalkerAbilities } from '#cards/core';
import { defaultRole, type PopulatedSimulatorCard, type SimulatorRole } from '#simulator/core';

/** The face that is up, as an option for the rules of `#cards/core`. */
export function upFace({ flipped }: { flipped?: boolean }): { face: number } {
  return { face: flipped ? 1 : 0 };
}

/** Whether it is a planeswalker with an ability that would leave it some loyalty. */
export function canActivateLoyalty(card: PopulatedSimulatorCard): boolean {
  return (
    cardIsType(card, 'Planeswalker', upFace(card)) &&
    getPlaneswalkerAbilities(card, upFace(card)).some(({ cost }) => (card.counters ?? 0) + cost > 0)
  );
}

/**
 * The battlefield row of a card that is put there without a choice of row. A face-down card counts
 * as a creature, and its row must not tell what it is.
 */
export function rowOf(card: PopulatedSimulatorCard, faceDown = card.faceDown): SimulatorRole {
  return faceDown ? 'interactive' : defaultRole(card);
}

/** "2/3" for a creature, and nothing for any other card. */
export function powerAndToughness(card: CardLike): string | undefined {
  const { power, toughness } = card.card_faces?.[0] ?? {};
  return cardIsType(card, 'Creature') && power != null ? `${power}/${toughness}` : undefined;
}
