import { type DateLike, Dates, type Nil } from '#util';

/** "Jun 02, 2024", or with its weekday "Sun, Jun 02 2024": the same day wherever the reader is. */
export function writeDay(date: DateLike | Nil, locale: string, { weekday = false } = {}): string {
  if (!Dates.ensureDate(date)) return '';
  const part = (format: Intl.DateTimeFormatOptions) => Dates.formatDay(date, format, locale);
  const day = `${part({ month: 'short' })} ${part({ day: '2-digit' })}`;
  const year = part({ year: 'numeric' });
  return weekday ? `${part({ weekday: 'short' })}, ${day} ${year}` : `${day}, ${year}`;
}
