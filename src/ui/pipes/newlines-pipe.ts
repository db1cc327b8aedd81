import { Pipe, type PipeTransform } from '@angular/core';

/** Puts exactly one empty line between the lines of a text. */
@Pipe({ name: 'newlines' })
export class NewlinesPipe implements PipeTransform {
  transform(text: string | null | undefined): string | undefined {
    return text ? text.replace(/[\r\n]+/g, '\n\n') : undefined;
  }
}
