import type { CardLike } from '#cards/core';

/** A card whose pictures have its id in their addresses. */
export function picturedCard(id: string, picture = id): CardLike {
  const address = `https://pictures.test/${picture}.jpg`;
  return { id, name: id, card_faces: [{ image_uris: { large: address, art_crop: address } }] };
}
