import { PlatformService, type ResizeOptions } from '../runtime';

export const CARD_IMAGE_SIZES = [
  'tiny',
  'small',
  'medium',
  'normal',
  'large',
  'art_crop',
  'border_crop',
  'png',
  'avatar',
  'thumb',
  'panel',
] as const;

export type CardImageSize = (typeof CARD_IMAGE_SIZES)[number];

/** A face by its number, or "front" or "back". */
export type CardImageFace = number | string | null | undefined;

/** As much of a card as its images need. */
export interface PicturedCard {
  card_faces?: readonly { image_uris?: Partial<Record<CardImageSize, string>> }[] | null;
}

interface Rendition {
  /** The images to scale down, best first, before the one of the size's own name. */
  from: CardImageSize[];
  resize: ResizeOptions;
}

const WHOLE_CARD: CardImageSize[] = ['large', 'normal'];
const ART: CardImageSize[] = ['art_crop'];

const RENDITIONS: Partial<Record<CardImageSize, Rendition>> = {
  tiny: { from: WHOLE_CARD, resize: { width: 81, height: 114 } },
  small: { from: WHOLE_CARD, resize: { width: 146, height: 204 } },
  medium: { from: WHOLE_CARD, resize: { width: 292, height: 412 } },
  normal: { from: WHOLE_CARD, resize: { width: 488, height: 680, quality: 85 } },
  large: { from: WHOLE_CARD, resize: { width: 672, height: 936, quality: 70 } },
  avatar: { from: ART, resize: { width: 60, height: 45 } },
  thumb: { from: ART, resize: { width: 90, height: 67.5 } },
  panel: { from: ART, resize: { width: 200, height: 150 } },
};

export class CardImageUrls {
  static ensureSize<Size extends string>(
    size: string | null | undefined,
    allowed: readonly Size[],
    fallback: Size,
  ): Size {
    return allowed.find((known) => known === size) ?? fallback;
  }

  static getFaceIndex(face: CardImageFace): number {
    const name = String(face).trim().toLowerCase();
    return name === 'back' ? 1 : Math.max(0, parseInt(name, 10) || 0);
  }

  /** The proxy's URL for a face at a named size; null when the card has no such image. */
  static getImageURL(
    card: PicturedCard | null | undefined,
    face: CardImageFace,
    size: CardImageSize,
    options: ResizeOptions = {},
  ): string | null {
    const faces = card?.card_faces ?? [];
    const pictures = faces[faces.length === 1 ? 0 : CardImageUrls.getFaceIndex(face)]?.image_uris;
    const { from = [], resize } = RENDITIONS[size] ?? {};
    const source = [...from, size].map((name) => pictures?.[name]).find(Boolean);
    return source ? PlatformService.getResizedURL(source, { ...options, ...resize }) : null;
  }
}
