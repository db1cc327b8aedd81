import { Pipe, type PipeTransform } from '@angular/core';
import { Urls } from '#util';

/** A text in the form that it takes in our URLs. */
@Pipe({ name: 'urlify' })
export class UrlifyPipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    return Urls.urlify(text ?? '');
  }
}
