/*
 * Gives a template a run of indexes to loop over; a missing count gives an empty list.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { Numbers } from '#util';

/** The list 0, 1, ..., n - 1. */
@Pipe({ name: 'iterate' })
export class IteratePipe implements PipeTransform {
  transform(count: number | string | null | undefined): number[] {
    return Array.from({ length: Numbers.ensureInteger(count, 0) }, (_, index) => index);
  }
}
