import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';

/** A number with its thousands grouped and no more decimals than given. */
@Pipe({ name: 'rounded' })
export class RoundedPipe implements PipeTransform {
  transform(value: number | Nil, maximumFractionDigits = 0): string {
    if (value == null || Number.isNaN(value)) return '';
    return value.toLocaleString('en-US', { maximumFractionDigits, signDisplay: 'negative' });
  }
}
