import { Pipe, type PipeTransform } from '@angular/core';

/** Any value as text. `stripHtml` tidies a text for display; it does not make it safe as markup. */
@Pipe({ name: 'safestring' })
export class SafestringPipe implements PipeTransform {
  transform(value: unknown, options?: { stripHtml?: boolean }): string {
    const text = String(value ?? '');
    return options?.stripHtml ? text.replace(/<[^>]+>/g, '') : text;
  }
}
