/*
 * Escapes a text for use as one component of a URL; empty or missing text is returned unchanged.
 */
import { Pipe, type PipeTransform } from '@angular/core';

@Pipe({ name: 'urlencode' })
export class UrlencodePipe implements PipeTransform {
  transform<T extends string | null | undefined>(text: T): string | T {
    return text ? encodeURIComponent(text) : text;
  }
}
