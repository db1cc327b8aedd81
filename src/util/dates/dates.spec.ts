/*
 * Checks how dates are read, compared and written. The expectations are in universal time, so they
 * hold in whatever zone the tests run.
 */
import { CachedDateTransform } from './cached-date-transform';
import { Dates } from './dates';

describe('Dates', () => {
  it.each([
    ['2024-02-29', '2024-02-29T00:00:00.000Z'],
    ['2024-03-09T23:30:00-02:00', '2024-03-10T01:30:00.000Z'],
    [new Date(5), '1970-01-01T00:00:00.005Z'],
    [5, '1970-01-01T00:00:00.005Z'],
    ['2023-02-29', undefined],
    ['2024-13-01', undefined],
    ['Deck 1', undefined],
    [new Date(NaN), undefined],
    [null, undefined],
  ])('reads %j', (value, iso) => {
    const fallback = new Date(0);
    expect(Dates.ensureDate(value)?.toISOString()).toBe(iso);
    // Identity, not equality, shows that the fallback object itself comes back, and only for
    // unreadable values.
    expect(Dates.ensureDate(value, fallback) === fallback).toBe(!iso);
  });

  it('counts days in universal time', () => {
    expect(Dates.getDateString('2024-03-09T23:30:00-02:00')).toBe('2024-03-10');
    expect(Dates.areSameDay('2024-03-09', '2024-03-09T23:59:59Z')).toBe(true);
    expect(Dates.areSameDay('2024-03-09', '2024-03-10T00:00:00Z')).toBe(false);
    expect(Dates.areSameDay(null, null)).toBe(false);
    // The format overrides the given zone with UTC; midnight UTC in Denver would still be
    // 3/8/2024.
    expect(Dates.formatDay('2024-03-09', { timeZone: 'America/Denver' }, 'en-US')).toBe('3/9/2024');
  });

  // 05:30 less 420 minutes is 22:30 on the 9th; 22:30 plus 660 minutes is 09:30 on the 10th.
  it.each([
    ['2024-03-10T05:30:00Z', 420, '2024-03-09'],
    ['2024-03-09T22:30:00Z', -660, '2024-03-10'],
  ])("gives at %s, with the clock %d minutes behind, the user's day %s", (now, offset, day) => {
    vi.useFakeTimers({ now: new Date(now) });
    const zone = vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(offset);
    expect(Dates.getDateString(Dates.localNow())).toBe(day);
    zone.mockRestore();
    vi.useRealTimers();
  });

  it('transforms each date once', () => {
    const transform = vi.fn((date?: Date) => date?.getUTCFullYear());
    const years = new CachedDateTransform({ transform });
    const dates = ['2024-03-09', '2024-03-09', new Date(0), new Date(0), null];
    expect(dates.map((date) => years.transform(date))).toEqual([2024, 2024, 1970, 1970, undefined]);
    // Five calls make three keys: the text, the ISO form shared by both epoch dates, and undefined
    // for null.
    expect(transform).toHaveBeenCalledTimes(3);
  });
});
