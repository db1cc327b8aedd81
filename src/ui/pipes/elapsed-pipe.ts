import { ChangeDetectorRef, inject, Pipe, type PipeTransform } from '@angular/core';
import { Dates, Time } from '#util';
import { ScopedTimer } from '../events';
import { formatDayAs } from './day-pipe';

export interface ElapsedOptions {
  /** The text for a value that is no date. */
  default?: string;
  /** Older dates are written out: an age in ms, or true for a week. */
  cutoff?: number | boolean;
  /** A pattern of `formatDayAs`. */
  format?: string;
}

/** How long ago a date was ("3 hours ago"), kept current while it is shown. */
@Pipe({ name: 'elapsed', pure: false })
export class ElapsedPipe implements PipeTransform {
  private readonly view = inject(ChangeDetectorRef);
  private readonly timer = new ScopedTimer();
  private last?: { value: unknown; options?: ElapsedOptions; text: string };

  transform(value: Date | string | number | null | undefined, options?: ElapsedOptions): string {
    const { last } = this;
    // Angular asks at every check of the page, and a list has hundreds of dates.
    if (last && this.timer.pending && last.value === value && last.options === options) {
      return last.text;
    }
    const text = this.write(value, options);
    this.last = { value, options, text };
    return text;
  }

  private write(
    value: Date | string | number | null | undefined,
    options?: ElapsedOptions,
  ): string {
    this.timer.cancel();
    const date = Dates.ensureDate(typeof value === 'number' ? new Date(value) : value);
    if (!date) return options?.default ?? 'a while ago';

    const age = Date.now() - date.getTime();
    const cutoff = options?.cutoff === true ? 7 * Time.DAY : options?.cutoff;
    if (cutoff && age > cutoff) return formatDayAs(date, options?.format);
    const seconds = Math.round(Math.abs(age) / 1000);
    this.timer.start(refreshSeconds(seconds) * 1000, () => this.view.markForCheck());
    return describe(seconds);
  }
}

function refreshSeconds(age: number): number {
  if (age >= 86400) return 3600;
  if (age >= 3600) return 300;
  return age >= 60 ? 30 : 1;
}

function describe(seconds: number): string {
  const minutes = Math.round(seconds / 60);
  const hours = Math.round(minutes / 60);
  const days = Math.round(hours / 24);
  if (Number.isNaN(seconds)) return '';
  if (seconds <= 45) return 'a few seconds ago';
  if (seconds <= 90) return 'a minute ago';
  if (minutes <= 45) return `${minutes} minutes ago`;
  if (minutes <= 90) return 'an hour ago';
  if (hours <= 22) return `${hours} hours ago`;
  if (hours <= 36) return 'a day ago';
  if (days <= 25) return `${days} days ago`;
  if (days <= 45) return 'a month ago';
  if (days <= 345) return `${Math.round(days / 30.416)} months ago`;
  if (days <= 545) return 'a year ago';
  return `${Math.round(days / 365)} years ago`;
}
