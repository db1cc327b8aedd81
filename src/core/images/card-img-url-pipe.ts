/*
 * Lets a template turn a card into an image URL through CardImageUrls, with art_crop as the size
 * when none is given.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { ResizeOptions } from '../runtime';
import {
  type CardImageFace,
  type CardImageSize,
  CardImageUrls,
  type PicturedCard,
} from './card-image-urls';

/**
 * The pipe is pure: a card changed in place keeps its old URL until an argument is replaced.
 */
@Pipe({ name: 'cardImgUrl' })
export class CardImgUrlPipe implements PipeTransform {
  transform(
    card: PicturedCard | null | undefined,
    size?: CardImageSize | null,
    face?: CardImageFace,
    options?: ResizeOptions,
  ): string | null {
    return CardImageUrls.getImageURL(card, face, size ?? 'art_crop', options);
  }
}
