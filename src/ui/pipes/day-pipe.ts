import { Pipe, type PipeTransform } from '@angular/core';
import { type DateLike, Dates, type Nil } from '#util';

const FIELDS: Record<string, Intl.DateTimeFormatOptions> = {
  EEEE: { weekday: 'long' },
  EEE: { weekday: 'short' },
  MMMM: { month: 'long' },
  MMM: { month: 'short' },
  MM: { month: '2-digit' },
  M: { month: 'numeric' },
  dd: { day: '2-digit' },
  d: { day: 'numeric' },
  yyyy: { year: 'numeric' },
  yy: { year: '2-digit' },
  y: { year: 'numeric' },
};

/** Writes a universal-time day by a pattern of the Unicode letters for weekday, month, day and year. */
export function formatDayAs(date: DateLike | Nil, pattern = 'EEE, MMM dd y'): string {
  if (!Dates.ensureDate(date)) return '';
  return pattern.replace(/([a-z])\1*/gi, (field) =>
    FIELDS[field] ? Dates.formatDay(date, FIELDS[field], 'en-US') : field,
  );
}

/** A universal-time day. Angular's own pipe would read a bare date as local midnight. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  transform(date: DateLike | Nil, pattern?: string): string {
    return formatDayAs(date, pattern);
  }
}
