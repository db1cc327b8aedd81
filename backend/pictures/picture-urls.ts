import type { CardFace } from '#cards/core/pure';
import type { FullCard } from '../catalogue/full-card';
import type { Settings } from '../settings';

/**
 * The path of the drawn images. It has no host, so cached records stay right when the port changes.
 */
export const DRAWN_PICTURES = '/api/images/cards';

const SIZES = ['small', 'normal', 'large', 'png', 'art_crop', 'border_crop'];
const DRAWN_URL = new RegExp(`${DRAWN_PICTURES}/([^/]+)/(\\d)/(${SIZES.join('|')})\\.svg$`);

/** The layouts with an image for each face. In all others only the first face has one. */
const TWO_SIDED = new Set([
  'art_series',
  'battle',
  'double_faced_token',
  'modal_dfc',
  'reversible_card',
  'transform',
]);

export interface DrawnPicture {
  id: string;
  face: number;
  artCrop: boolean;
}

/** Parses the URL of a drawn image. Returns nothing for any other URL. */
export function readDrawnUrl(url: string): DrawnPicture | undefined {
  const [, id, face, size] = DRAWN_URL.exec(url) ?? [];
  return id ? { id, face: Number(face), artCrop: size === 'art_crop' } : undefined;
}

function drawnUrls(id: string, face: number): CardFace['image_uris'] {
  return Object.fromEntries(
    SIZES.map((size) => [size, `${DRAWN_PICTURES}/${id}/${face}/${size}.svg`]),
  );
}

/** Gives each side of a card its drawn images, unless it has its own and may keep them. */
export function withPictures(card: FullCard, pictures: Settings['pictures']): FullCard {
  const card_faces = card.card_faces.map((face, index) => {
    const isSide = index === 0 || face.image_uris || TWO_SIDED.has(card.layout);
    if (!isSide || (face.image_uris && pictures === 'remote')) return face;
    return { ...face, image_uris: drawnUrls(card.id, index) };
  });
  return { ...card, card_faces };
}
