/*
 * Turns a query in a template into a stream of whether it matches. The argument takes precedence
 * over the piped value; if both are empty, transform throws.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import type { Observable } from 'rxjs';
import { MediaService } from './media-service';

@Pipe({ name: 'whenmedia' })
export class WhenmediaPipe implements PipeTransform {
  private readonly media = inject(MediaService);

  transform(value: unknown, query?: string): Observable<boolean> {
    if (!value && !query) {
      throw new Error(
        `'whenmedia' pipe requires syntax: "'<md' | whenmedia" or "true | whenmedia: '<md'"` +
          `  - received: ${value}`,
      );
    }
    return this.media.whenMedia(query || String(value));
  }
}
