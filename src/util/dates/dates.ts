const ISO_DATE =
  /^(\d{4}|[+-]\d{6})(?:-(\d\d)(?:-(\d\d)(?:[T ]\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:?\d\d)?)?)?)?$/i;

/** A date as it arrives: a date value, its ISO 8601 text out of JSON, or its milliseconds. */
export type DateLike = Date | string | number;

function isValidDate(value: unknown): value is Date {
  return value instanceof Date && !Number.isNaN(value.getTime());
}

function ensureDate(value: unknown, fallback: Date): Date;
function ensureDate(value: unknown, fallback?: Date | null): Date | undefined;
function ensureDate(value: unknown, fallback?: Date | null): Date | undefined {
  let date = value;
  if (typeof value === 'string') date = readIsoText(value.trim());
  else if (typeof value === 'number') date = new Date(value);
  return isValidDate(date) ? date : (fallback ?? undefined);
}

function readIsoText(text: string): Date | undefined {
  const [, year, month, day] = ISO_DATE.exec(text) ?? [];
  if (!year) return undefined;
  // The engine would read the 30th of February as a day in March.
  const lastDay = () => new Date(Date.UTC(Number(year), Number(month), 0)).getUTCDate();
  return Number(day) > 28 && Number(day) > lastDay() ? undefined : new Date(text);
}

/** The day as "2024-03-09"; empty for what is no date. */
function getDateString(date: DateLike | null | undefined): string {
  return ensureDate(date)?.toISOString().split('T')[0] ?? '';
}

/**
 * The user's own day and time, written as universal time, for what is later shown as a day: in the
 * evening in America the universal day is tomorrow's.
 */
function localNow(): Date {
  const now = new Date();
  return new Date(now.getTime() - now.getTimezoneOffset() * 60_000);
}

/** Making a format costs far more than using it, and a chart asks for one with each of its days. */
const dayFormats = new Map<string, Intl.DateTimeFormat>();

function dayFormat(options?: Intl.DateTimeFormatOptions, locale?: string): Intl.DateTimeFormat {
  const key = JSON.stringify([locale, options]);
  const format =
    dayFormats.get(key) ?? new Intl.DateTimeFormat(locale, { ...options, timeZone: 'UTC' });
  dayFormats.set(key, format);
  return format;
}

/** Days are universal-time days, so that a release date is the same date all over the world. */
export const Dates = {
  /** A date value, an ISO 8601 text or milliseconds as a valid date; else the fallback. */
  ensureDate,
  isValidDate,
  getDateString,
  localNow,

  areSameDay(a: DateLike | null | undefined, b: DateLike | null | undefined): boolean {
    const day = getDateString(a);
    return day !== '' && day === getDateString(b);
  },

  /** The day written for the reader. The device's time zone would move "2024-03-09" to the 8th. */
  formatDay(
    date: DateLike | null | undefined,
    options?: Intl.DateTimeFormatOptions,
    locale?: string,
  ): string {
    const day = ensureDate(date);
    return day ? dayFormat(options, locale).format(day) : '';
  },
};
