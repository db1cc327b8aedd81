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

/** The URL of a face's image at its original size, without the proxy's scaling. */
export function faceImageUrl(card: CardLike, options?: CardImageOptions) {
  return PlatformService.getResizedURL(faceImageSource(card, options));
}
