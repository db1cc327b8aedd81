/*
 * Joins a list for display, with a comma and a space by default; a missing list stays undefined.
 */
import { Pipe, type PipeTransform } from '@angular/core';

@Pipe({ name: 'join' })
export class JoinPipe implements PipeTransform {
  transform(
    list: readonly unknown[] | null | undefined,
    options?: { separator?: string },
  ): string | undefined {
    return list?.join(options?.separator ?? ', ');
  }
}
