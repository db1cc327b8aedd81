/*
 * Checks which picture and which measures end up in the proxy's URL for a face and a size. Each
 * row is traced through a card of up to two faces, of which the back has only a normal image.
 */
import { type CardImageFace, type CardImageSize, CardImageUrls } from './card-image-urls';

const front = {
  image_uris: { large: 'front-large', normal: 'front-normal', art_crop: 'front-art' },
};
const back = { image_uris: { normal: 'back-normal' } };

describe('CardImageUrls', () => {
  it.each<[number, CardImageFace, CardImageSize, string | null]>([
    [1, 'back', 'small', 'front-large 146 204 50'],
    [2, undefined, 'normal', 'front-large 488 680 85'],
    [2, 'Back ', 'tiny', 'back-normal 81 114 50'],
    [2, '1.5', 'large', 'back-normal 672 936 70'],
    [2, -1, 'thumb', 'front-art 90 67.5 50'],
    [2, 'side', 'art_crop', 'front-art 10  50'],
    [2, 1, 'thumb', null],
    [2, 2, 'small', null],
    [0, 0, 'small', null],
  ])('of %i faces, %j at the size %s is %s', (faces, face, size, expected) => {
    const card = { card_faces: [front, back].slice(0, faces) };
    // A size's own measures win over these options: normal gives 488 and 85, while small names no
    // quality and keeps 50.
    const href = CardImageUrls.getImageURL(card, face, size, { quality: 50, width: 10 });
    const query = href ? new URL(href).searchParams : null;
    // A missing parameter is null and joins as empty text, hence the two spaces in the art_crop
    // row, which has no height.
    expect(query && ['url', 'w', 'h', 'q'].map((key) => query.get(key)).join(' ')).toBe(expected);
  });
});
