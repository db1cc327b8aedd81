import type { Nil } from '#util';
import type { CardFace, CardLike } from '../records';

/** The face that an entry shows: the first, unless its details choose another that exists. */
export function getShownFace(card: CardLike | Nil): CardFace | undefined {
  const index = card?.details?.face;
  return (
    (typeof index === 'number' ? card?.card_faces?.[index] : undefined) ?? card?.card_faces?.[0]
  );
}

export function isLand(card: CardLike | Nil): boolean {
  return /land/i.test(getShownFace(card)?.type_line ?? '');
}

export function isToken(card: CardLike | Nil): boolean {
  return (
    card?.layout === 'token' ||
    !!card?.card_faces?.some((face) => /token|attraction/i.test(face.type_line ?? ''))
  );
}
