const ISO_DATE =
  /^(\d{4}|[+-]\d{6})(?:-(\d\d)(?:-(\d\d)(?:[T ]\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:?\d\d)?)?)?)?$/i;

/** A date as it arrives: a date value or, once it has been through JSON, its ISO 8601 text. */
export type DateLike = Date | string;

function isValidDate(value: unknown): value is Date {
  return value instanceof Date && !Number.isNaN(value.getTime());
}

function ensureDate(value: unknown, fallback: Date): Date;
function ensureDate(value: unknown, fallback?: Date | null): Date | undefined;
function ensureDate(value: unknown, fallback?: Date | null): Date | undefined {
  const date = typeof value === 'string' ? readIsoText(value.trim()) : value;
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

/** Days are universal-time days, so that a release date is the same date all over the world. */
export const Dates = {
  /** A date value or an ISO 8601 text as a valid date; the fallback for anything else. */
  ensureDate,
  isValidDate,
  getDateString,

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
    return ensureDate(date)?.toLocaleDateString(locale, { ...options, timeZone: 'UTC' }) ?? '';
  },
};
