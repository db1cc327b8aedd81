import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';

/** Begins each word with a capital and writes the rest of it small. */
@Pipe({ name: 'titlecase' })
export class TitleCasePipe implements PipeTransform {
  transform(text: string | Nil): string {
    return (text ?? '').replace(
      /([\p{L}\d])(\S*)/gu,
      (_word, first: string, rest: string) => first.toUpperCase() + rest.toLowerCase(),
    );
  }
}
