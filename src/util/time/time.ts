import { type DateLike, Dates } from '../dates';
import { Numbers } from '../numbers';

const DURATIONS = {
  ms: 1,
  second: 1000,
  minute: 60_000,
  hour: 3_600_000,
  day: 86_400_000,
  week: 604_800_000,
  month: 2_592_000_000,
  year: 31_536_000_000,
};

export class Time {
  /** Milliseconds by unit; a month has 30 days and a year 365. */
  static readonly DURATIONS: Readonly<typeof DURATIONS> = DURATIONS;
  static readonly MS = DURATIONS.ms;
  static readonly SECOND = DURATIONS.second;
  static readonly MINUTE = DURATIONS.minute;
  static readonly HOUR = DURATIONS.hour;
  static readonly DAY = DURATIONS.day;
  static readonly WEEK = DURATIONS.week;
  static readonly MONTH = DURATIONS.month;
  static readonly YEAR = DURATIONS.year;

  static now(): Date {
    return new Date();
  }

  static epoch(): Date {
    return new Date(0);
  }

  static offset(ms?: number | null, date = Time.now()): Date {
    return new Date(date.getTime() + (ms ?? 0));
  }

  static ago(ms?: number | null, date = Time.now()): Date {
    return Time.offset(-(ms ?? 0), date);
  }

  static before(date: Date, reference = Time.now()): boolean {
    return date.getTime() < reference.getTime();
  }

  static after(date: Date, reference = Time.now()): boolean {
    return date.getTime() > reference.getTime();
  }

  /**
   * How many milliseconds ago this device noted a time. Infinite if it has none, or one that is yet
   * to come: it was noted while the clock was fast, and would pass for recent until then.
   */
  static ageOf(noted: DateLike | null | undefined): number {
    const age = Date.now() - (Dates.ensureDate(noted)?.getTime() ?? -Infinity);
    return age < 0 ? Infinity : age;
  }

  /** The time of a change: now, but always after the changes it replaces, however slow the clock. */
  static stampAfter(...replaced: (DateLike | null | undefined)[]): Date {
    const times = replaced.map((date) => (Dates.ensureDate(date)?.getTime() ?? -Infinity) + 1);
    return new Date(Math.max(Date.now(), ...times));
  }

  static getElapsedMs(a: Date, b: Date): number {
    return a.getTime() - b.getTime();
  }

  static getElapsedSeconds(a: Date, b: Date): number {
    return Math.round(Time.getElapsedMs(a, b) / 1000);
  }

  static getElapsedSecondsAbs(a: Date, b: Date): number {
    return Math.round(Math.abs(Time.getElapsedMs(a, b)) / 1000);
  }

  /** "3 days ago" when `a` is the later date, else "3 days". */
  static getElapsedTime(a: Date, b: Date): string {
    const span = describeSpan(Time.getElapsedSecondsAbs(a, b));
    return Time.getElapsedSeconds(a, b) > 0 ? `${span} ago` : span;
  }

  static paddingLeft(value: string | number, pad: string): string {
    const padded = pad + value;
    return padded.slice(padded.length - pad.length);
  }

  /** Seconds as "1d 2h 3:04", without the days and hours that are 0. */
  static dhms(seconds: number): string {
    const total = Math.floor(Math.abs(seconds));
    const days = Math.floor(total / 86_400);
    const hours = Math.floor(total / 3600) % 24;
    const clock = `${Math.floor(total / 60) % 60}:${Time.paddingLeft(total % 60, '00')}`;
    return [days && `${days}d`, hours && `${hours}h`, clock].filter(Boolean).join(' ');
  }

  /** Milliseconds for a text such as "5 minutes". Mind that "m" stands for milliseconds. */
  static parseDuration(value: string | number | null | undefined, fallback?: number): number {
    if (typeof value === 'number') return value;
    const [, amount = '', word = ''] = /^([\d.,]+)\s?(\w+)$/.exec(value ?? '') ?? [];
    const unit = word
      .toLowerCase()
      .replace(/s$/, '')
      .replace(/^(m|millisecond)$/, 'ms');
    if (Object.hasOwn(DURATIONS, unit)) {
      return (parseFloat(amount) || 1) * DURATIONS[unit as keyof typeof DURATIONS];
    }
    if (fallback != null) return fallback;
    throw new Error(`Cannot parse duration, and no default was provided. Invalid value: ${value}`);
  }

  /** A cache lifetime in seconds, from a duration text, milliseconds or the date of its end. */
  static ttl(value: string | number | Date | null | undefined): number {
    if (typeof value === 'string') return Time.parseDuration(value) / 1000;
    if (Number.isFinite(value)) return Math.round(Numbers.ensureInteger(value) / 1000);
    if (Dates.isValidDate(value)) return Time.getElapsedSeconds(value, Time.now());
    throw new Error('Must provide date or number to calculate TTL.');
  }
}

function describeSpan(seconds: number): string {
  const minutes = Math.round(seconds / 60);
  const hours = Math.round(minutes / 60);
  const days = Math.round(hours / 24);
  if (seconds <= 45) return 'moments';
  if (seconds <= 90) return 'one minute';
  if (minutes <= 45) return `${minutes} minutes`;
  if (minutes <= 90) return 'one hour';
  if (hours <= 22) return `${hours} hours`;
  if (hours <= 36) return 'one day';
  if (days <= 25) return `${days} days`;
  if (days <= 45) return 'one month';
  if (days <= 345) return `${Math.round(days / 30.416)} months`;
  if (days <= 545) return 'one year';
  return `${Math.round(days / 365)} years`;
}
