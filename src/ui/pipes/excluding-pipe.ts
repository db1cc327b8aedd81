import { Pipe, type PipeTransform } from '@angular/core';
import { Arrays } from '#util';

/** A list without the given value or values. */
@Pipe({ name: 'excluding' })
export class ExcludingPipe implements PipeTransform {
  transform<T>(list: readonly T[] | T, leftOut: unknown): T[] {
    const excluded = new Set<unknown>(Arrays.arrayify(leftOut));
    return ([list].flat() as T[]).filter((item) => !excluded.has(item));
  }
}
