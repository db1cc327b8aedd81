/*
 * Checks how `Time` turns spans, durations and dates into words, numbers and stamps, with most
 * rows placed at a rounding step or an odd input.
 */
import { Time } from './time';

const { SECOND, MINUTE, HOUR, DAY } = Time;

describe('Time', () => {
  it.each([
    [400, 'moments'],
    [45 * SECOND, 'moments ago'],
    [90 * SECOND, 'one minute ago'],
    [100 * SECOND, '2 minutes ago'],
    [46 * MINUTE, 'one hour ago'],
    [-2 * HOUR, '2 hours'],
    [23 * HOUR, 'one day ago'],
    [25 * DAY, '25 days ago'],
    [45 * DAY, 'one month ago'],
    [345 * DAY, '11 months ago'],
    [400 * DAY, 'one year ago'],
    [600 * DAY, '2 years ago'],
  ])('calls %d ms "%s"', (ms, text) => {
    // Counting from the epoch keeps the real clock out. 400 ms round to 0 seconds, which is why
    // that row lacks "ago".
    expect(Time.getElapsedTime(Time.epoch(), Time.ago(ms, Time.epoch()))).toBe(text);
  });

  it('writes seconds as a clock', () => {
    const texts = ['0:00', '1:05', '1h 2:05', '1d 1h 1:01', '1d 0:00'];
    expect([0, -65, 3725, 90_061, 86_400].map(Time.dhms)).toEqual(texts);
  });

  it.each([
    ['1 ms', 1],
    ['1 m', 1],
    ['2 milliseconds', 2],
    ['1.5 hours', 5_400_000],
    ['1,5 Days', DAY],
    ['2weeks', 14 * DAY],
    ['0 days', DAY],
    ['10 min', -1],
    ['1 constructor', -1],
  ])('reads the duration "%s"', (text, ms) => {
    // `parseFloat` stops at the comma, so `1,5 Days` is one day, and an amount of 0 falls back to
    // 1. `constructor` is no own key of the table and gets the fallback.
    expect(Time.parseDuration(text, -1)).toBe(ms);
  });

  it('counts what a fast clock noted neither as recent nor as later than a change of today', () => {
    const [past, future] = [Time.ago(MINUTE), Time.offset(DAY)];
    const ages = [past, past.toISOString(), future, null].map(Time.ageOf);
    expect(ages.map((age) => age < HOUR)).toEqual([true, true, false, false]);
    expect(Time.stampAfter(past, undefined).getTime()).toBeGreaterThan(Date.now() - MINUTE);
    // The stamp lies 1 ms after the future date, as the present would sort before it.
    expect(Time.stampAfter(past, future.toISOString())).toEqual(Time.offset(1, future));
  });

  it('gives lifetimes in seconds, and fails on what is none', () => {
    expect(['1 day', 3 * HOUR, 1500].map(Time.ttl)).toEqual([86_400, 10_800, 2]);
    // The clock may advance between the two readings, so the result can fall below -3600.
    expect(Time.ttl(Time.ago(HOUR))).toBeLessThanOrEqual(-3600);
    expect(() => Time.ttl('soon')).toThrow('Invalid value: soon');
    expect(() => Time.ttl(null)).toThrow('Must provide date or number');
  });
});
