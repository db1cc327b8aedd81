import type { CardLike } from '#cards/core';

/** A card whose images have its id in their URLs. */
export function picturedCard(id: string, picture = id): CardLike {
  const url = `https://pictures.test/${picture}.jpg`;
  return { id, name: id, card_faces: [{ image_uris: { large: url, art_crop: url } }] };
}
