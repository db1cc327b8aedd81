/*
 * Hands a card or a plain string to `getName` for display in templates. The pipe is pure, so
 * Angular runs it again only when an argument changes identity; a card renamed in place keeps its
 * old text.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import { type CardNameOptions, getName } from '../analyzer/card-names';
import type { CardLike } from '../records';

/** The name under which a card is shown. */
@Pipe({ name: 'cardname' })
export class CardNamePipe implements PipeTransform {
  /**
   * With a `default` string the result is typed as never null, which spares templates a check.
   */
  transform(
    card: CardLike | string | Nil,
    options?: CardNameOptions & { default?: string },
  ): string;
  transform(card: CardLike | string | Nil, options?: CardNameOptions): string | null;
  transform(card: CardLike | string | Nil, options?: CardNameOptions): string | null {
    return getName(card, options);
  }
}
