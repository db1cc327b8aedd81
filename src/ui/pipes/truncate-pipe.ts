/*
 * Cuts a text that is longer than a limit, 20 characters by default.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { Numbers } from '#util';

@Pipe({ name: 'truncate' })
export class TruncatePipe implements PipeTransform {
  transform<T extends string | null | undefined>(
    text: T,
    [length, suffix = '...']: readonly (number | string)[] = [],
  ): string | T {
    const limit = Numbers.ensureInteger(length, 20);
    // The suffix comes on top of the limit: "abcd" cut at 3 gives "abc...", six characters long.
    return text && text.length > limit ? text.slice(0, limit) + suffix : text;
  }
}
