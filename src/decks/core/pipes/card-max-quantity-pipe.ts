import { Pipe, type PipeTransform } from '@angular/core';
import type { CardLike } from '#cards/core';
import type { Nil } from '#util';
import { getMaxQuantity } from '../rules';

/** How many copies of a card a format allows; negative for any number. */
@Pipe({ name: 'cardMaxQuantity' })
export class CardMaxQuantityPipe implements PipeTransform {
  transform(card: CardLike | Nil, format: string | Nil): number {
    return getMaxQuantity({ format: format ?? undefined }, card);
  }
}
