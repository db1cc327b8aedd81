import { Pipe, type PipeTransform } from '@angular/core';
import { getOwn, type Nil } from '#util';
import { type CardLike, LANGUAGE_NAMES } from '../records';

/** The name of a language, or of a card's language. An unknown code stays as it is. */
@Pipe({ name: 'cardlanguage' })
export class CardLanguagePipe implements PipeTransform {
  transform(source: CardLike | string | Nil): string | undefined {
    const code = typeof source === 'string' ? source : source?.lang;
    // Catalogues say "ja" for what stored entries know as "jp".
    return code && (getOwn(LANGUAGE_NAMES, code === 'ja' ? 'jp' : code) ?? code);
  }
}
