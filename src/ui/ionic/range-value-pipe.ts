/*
 * Reads one bound of a range's current value, or gives the fallback when that value is missing or
 * a plain number. Being impure, it notices changes inside the same control object.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { RangeValue } from '@ionic/core/components';

/** One end of a range control with two knobs. */
@Pipe({ name: 'ionRangeValue', pure: false })
export class RangeValuePipe implements PipeTransform {
  transform<T = undefined>(
    range: { value?: RangeValue | null } | null | undefined,
    field: 'lower' | 'upper',
    fallback?: T,
  ): number | T {
    const value = range?.value;
    return (typeof value === 'object' ? value?.[field] : undefined) ?? (fallback as T);
  }
}
