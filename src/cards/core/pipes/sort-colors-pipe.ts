import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import { sortColors } from '../analyzer/card-rules';

/** Colour codes in the order C, W, U, B, R, G. */
@Pipe({ name: 'sortColors' })
export class SortColorsPipe implements PipeTransform {
  transform(codes: readonly string[] | Nil): string[] {
    return sortColors(codes);
  }
}
