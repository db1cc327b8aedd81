import { formatDate } from '@angular/common';
import { Pipe, type PipeTransform } from '@angular/core';
import { Dates, type Nil } from '#util';

/** A universal-time day. The framework's own pipe would read a bare date as local midnight. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  transform(text: string | Nil, format = 'EEE, MMM dd y'): string {
    const date = Dates.ensureDate(text);
    return date ? formatDate(date, format, 'en-US', 'UTC') : '';
  }
}
