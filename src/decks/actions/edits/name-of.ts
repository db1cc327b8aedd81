import { type CardLike, getName } from '#cards/core';

/** A card's name in menus and toasts. */
export function nameOf(card: CardLike): string {
  return getName(card, { mode: 'disambiguate' }).trim();
}
