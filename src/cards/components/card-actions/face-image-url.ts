import type { CardLike } from '#cards/core';
import { PlatformService } from '#core';
import type { CardImageOptions } from './card-actions-options';

export const NO_IMAGE_MESSAGE = 'This card has no such image.';

export function faceImageSource(
  card: CardLike,
  { face = 0, size = 'large' }: CardImageOptions = {},
) {
  return card.card_faces?.[face]?.image_uris?.[size];
}

/** Where an image of a face is served as it is, without the scaling that images on a page get. */
export function faceImageUrl(card: CardLike, options?: CardImageOptions) {
  return PlatformService.getResizedURL(faceImageSource(card, options));
}
