/*
 * Formats a number with grouped thousands, or replaces it with a word once it reaches the limit.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { Numbers } from '#util';

const DEFAULT_LIMIT = 999999;

/** A number, or "Unlimited" from a limit on. */
@Pipe({ name: 'unlimited' })
export class UnlimitedPipe implements PipeTransform {
  transform(value: number | string | null | undefined, limit?: number | string): string {
    const number = Numbers.ensureFloat(value, 0);
    // The limit itself counts as reached, and Infinity does so whatever the limit is.
    const reached = number >= Numbers.ensureInteger(limit, DEFAULT_LIMIT) || value === Infinity;
    return reached ? 'Unlimited' : number.toLocaleString('en-US');
  }
}
