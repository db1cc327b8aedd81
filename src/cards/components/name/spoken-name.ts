import { type CardLike, getName } from '#cards/core';
import type { Nil } from '#util';

/** Such as " (foil)". Nothing else may tell two entries of one printing apart. */
export function finishNote(card: CardLike | Nil): string {
  const finish = card?.details?.finish;
  return finish && finish !== 'nonfoil' ? ` (${finish})` : '';
}

/** A card's name in labels and messages that are only heard. */
export function spokenName(card: CardLike | string | Nil): string {
  return getName(card).trim() + (typeof card === 'string' ? '' : finishNote(card));
}
