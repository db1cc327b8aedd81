import { formatDate } from '@angular/common';
import { type DateLike, Dates, type Nil } from '#util';

/** A universal-time day, written the same wherever the reader is. */
export function writeDay(date: DateLike | Nil, pattern: string, locale: string): string {
  const day = Dates.ensureDate(date);
  return day ? formatDate(day, pattern, locale, 'UTC') : '';
}
