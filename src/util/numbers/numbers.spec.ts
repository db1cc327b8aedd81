/*
 * Checks the number helpers against tables of edge cases, and the random ones with a replaced
 * source. Fixing the drawn words makes each random result exact, so the ends of a range can be
 * tested without repeated draws. The spies sit on globals, so they are restored after each test.
 */
import { Numbers } from './numbers';
import { rando } from './rando';

describe('Numbers', () => {
  // The integer reading stops at the first character that is no digit, so "1e3" gives 1; 1e21 is
  // no safe integer and is read from its text "1e+21", which also gives 1.
  it.each([
    [' 12.9px', 12, 12.9],
    ['1e3', 1, 1000],
    ['3,5', 3, 3],
    ['.5', 7, 0.5],
    [1e21, 1, 1e21],
    ['Infinity', 7, 7],
    [NaN, 7, 7],
    [null, 7, 7],
    [true, 7, 7],
    [{ toString: 'a tag' }, 7, 7],
  ])('reads %o leniently', (value, integer, float) => {
    expect([Numbers.ensureInteger(value, 7), Numbers.ensureFloat(value, 7)]).toEqual([
      integer,
      float,
    ]);
  });

  it('rounds halves up', () => {
    expect([Numbers.round(2.5), Numbers.round(-2.5), Numbers.round(1.2345, 2)]).toEqual([
      3, -2, 1.23,
    ]);
  });

  // 5 of 0 divides to infinity, which the cap turns into 100; 0 of 0 would be NaN but for the
  // early return.
  it.each([
    [1, 3, {}, 33],
    [1, 3, { round: 'ceil' }, 34],
    [1, 8, { round: false }, 12.5],
    [-5, 4, {}, -100],
    [5, 4, { bound: false }, 125],
    [5, 0, {}, 100],
    [0, 0, {}, 0],
  ] as const)('gives %i of %i with %o as %f percent', (part, whole, options, expected) => {
    expect(Numbers.percent(part, whole, options)).toBe(expected);
  });

  it('writes ordinals, the teens of every hundred included', () => {
    expect(
      [0, 1, 2, 3, 4, 11, 13, 22, 101, 111, 212, -1].map(Numbers.formatOrdinal).join(' '),
    ).toBe('0 1st 2nd 3rd 4th 11th 13th 22nd 101st 111th 212th -1th');
  });

  it('reads lower-case number words only', () => {
    expect([' seven ', 'twenty', 'Seven', 'constructor', null].map(Numbers.parse)).toEqual([
      7, 20, 0, 0, 0,
    ]);
  });
});

describe('random values', () => {
  afterEach(() => vi.restoreAllMocks());

  // Draws one value of each shape while every random word is the same.
  const drawAll = (word: number) => {
    vi.spyOn(crypto, 'getRandomValues').mockImplementation(
      (words) => (words as Uint32Array).fill(word) as never,
    );
    return [
      Numbers.getRandomIntInclusive(6, 1),
      Numbers.getRandomInt(1, 6),
      rando(-3),
      rando('abc'),
      rando(['x', 'y']),
      rando({ a: 1, b: 2 }),
      rando(true, false),
    ];
  };

  it('reaches both ends of a range, and never goes beyond', () => {
    expect(drawAll(0)).toEqual([
      1,
      2,
      -3,
      'a',
      { index: 0, value: 'x' },
      { key: 'a', value: 1 },
      true,
    ]);
    // Words of all ones give (2^53 - 1) / 2^53, the largest fraction below 1, so a range from 1 to
    // 6 ends at 6.
    expect(drawAll(2 ** 32 - 1)).toEqual([
      6,
      5,
      0,
      'c',
      { index: 1, value: 'y' },
      { key: 'b', value: 2 },
      false,
    ]);
  });

  it('falls back to the ordinary generator', () => {
    vi.spyOn(crypto, 'getRandomValues').mockImplementation(() => {
      throw new Error('No entropy');
    });
    vi.spyOn(Math, 'random').mockReturnValue(0.25);
    // A quarter of the way from 2 to 4 is 2.5, and from -2 to 0 it is -1.5: the bounds may come in
    // either order.
    expect([rando(), rando(4, 2, 'float'), rando(-2, 'float')]).toEqual([0.25, 2.5, -1.5]);
  });

  it('gives false for what fits no shape', () => {
    expect([rando([]), rando({}), rando(''), rando(null), rando(1, 2, 'x')]).toEqual(
      Array(5).fill(false),
    );
  });
});
