import { type CardLike, sortColors } from '#cards/core';

/** By the text of the colour identity ("W" before "U,B"), and then planeswalkers first. */
export function sortCommanders<Card extends CardLike>(commanders: readonly Card[]): Card[] {
  const identity = (card: Card) => sortColors(card.color_identity ?? []).join();
  const walks = (card: Card) =>
    Number(card.card_faces?.some(({ types }) => types?.includes('Planeswalker')) ?? -1);
  return commanders.toSorted((a, b) =>
    identity(a) === identity(b) ? walks(b) - walks(a) : identity(a) < identity(b) ? 1 : -1,
  );
}
