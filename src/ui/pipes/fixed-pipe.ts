import { Pipe, type PipeTransform } from '@angular/core';
import { Numbers } from '#util';

export interface FixedOptions {
  precision?: number | string;
  /** Write decimals for a whole number too. */
  required?: boolean;
  /** Write no more decimals than the fraction has. */
  auto?: boolean;
}

/** A number with decimals only where it has a fraction. */
@Pipe({ name: 'fixed' })
export class FixedPipe implements PipeTransform {
  transform(value: number | string | null | undefined, options?: FixedOptions): string {
    const number = Numbers.ensureFloat(value, 0);
    const fraction = Math.abs(number - Math.round(number));
    if (!fraction && !options?.required) return number.toFixed(0);
    const precision = Numbers.ensureInteger(options?.precision, 2);
    const needed = fraction ? String(fraction).length - '0.'.length : 1;
    return number.toFixed(options?.auto ? Math.min(precision, needed) : precision);
  }
}
