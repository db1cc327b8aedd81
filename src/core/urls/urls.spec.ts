/*
 * Checks the query helpers and the in-app URL filter against tables of awkward input.
 */
import { inAppUrl } from './in-app-url';
import { getQueryParam, getQueryParams } from './page-url';

describe('query parameters', () => {
  // The text is split at each `?` and only the second piece is read: `/?a=x?y&b=1` leaves `a=x`,
  // hence "x" for `a` and null for `b`.
  it.each([
    ['/', 'a', undefined],
    ['/?a=x?y&b=1', 'a', 'x'],
    ['/?a=x?y&b=1', 'b', null],
    ['/?a=1%202=3&a=4', 'a', '1 2=3'],
    ['/?x=100%', 'x', '100%'],
    ['/?embedded', 'embedded', ''],
    ['/?a=1', 'constructor', null],
  ])('in %s, %s is %j', (href, name, value) => {
    expect(getQueryParam(name, href)).toBe(value);
  });

  // `Object.fromEntries` defines own keys, so `__proto__` stays an entry instead of setting the
  // prototype.
  it('are ordinary keys, whatever their names', () => {
    expect(Object.entries(getQueryParams('/?__proto__=1&b=2&b=3&'))).toEqual([
      ['__proto__', '1'],
      ['b', '2'],
    ]);
  });
});

describe('inAppUrl', () => {
  it.each(['/decks?from=https://a.test', 'decks/1', 'tourneys(detail:tourneys/host)'])(
    'takes %s',
    (url) => expect(inAppUrl(` ${url} `)).toBe(url),
  );

  it.each([
    'https://evil.test',
    'JavaScript:alert(1)',
    'java\nscript:alert(1)',
    '\u0001 //evil.test',
    ' //evil.test',
    '/\\evil.test',
    '/\t/evil.test',
    '\\evil.test',
    ' ',
    null,
  ])('refuses %j', (url) => expect(inAppUrl(url)).toBeUndefined());
});
