/*
 * Gives templates either the faces of a card or, when a property is named, one flat list of that
 * property's values over the faces. Missing values are dropped before duplicates, so a property
 * that no face has gives an empty list.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { Arrays, type Nil } from '#util';
import {
  type FaceOption,
  type FaceValue,
  getFacePropertyArray,
  getFaces,
} from '../analyzer/card-faces';
import type { CardFace, CardLike } from '../records';

/** A card's faces, or the distinct values that they have for a property. */
@Pipe({ name: 'cardFaces' })
export class CardFacesPipe implements PipeTransform {
  transform<P extends keyof CardFace>(
    card: CardLike | Nil,
    options: FaceOption & { property: P },
  ): FaceValue<P>[];
  transform(card: CardLike | Nil, options?: FaceOption): CardFace[];
  transform(card: CardLike | Nil, options?: FaceOption & { property?: keyof CardFace }): unknown[] {
    if (!options?.property) return getFaces(card, options);
    return Arrays.uniqueValues(
      Arrays.nonNullValues(getFacePropertyArray(card, options.property, options)),
    );
  }
}
