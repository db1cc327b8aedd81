import { computed, linkedSignal, type Signal } from '@angular/core';
import type { CardLike } from '#cards/core';
import { type CardImageSize, CardImageUrls } from '#core';
import type { Nil } from '#util';

/**
 * The URL of a card's image. Another record of the same printing keeps the image that is
 * shown, unless there is none yet: a partial record often comes before the full one.
 */
export function cardPicture(
  card: Signal<CardLike | Nil>,
  face: Signal<number>,
  size: Signal<CardImageSize>,
): Signal<string | null> {
  const picture = linkedSignal({
    source: () => ({ card: card(), face: face(), size: size() }),
    computation: (wanted, previous?: { value: ChosenPicture }): ChosenPicture => {
      const key = wanted.card?.id && `${wanted.card.id} ${wanted.face} ${wanted.size}`;
      if (key && previous?.value.key === key && previous.value.url) return previous.value;
      const imageOf = (face: number) => CardImageUrls.getImageURL(wanted.card, face, wanted.size);
      // The halves of a split, adventure or flip card are printed in one image.
      return { key, url: imageOf(wanted.face) ?? imageOf(0) };
    },
  });
  return computed(() => picture().url);
}

interface ChosenPicture {
  key: string | undefined;
  url: string | null;
}
