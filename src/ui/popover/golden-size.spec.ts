/*
 * Checks how goldenSize trades the golden ratio against its width limits.
 */
import { goldenSize } from './golden-size';

describe('goldenSize', () => {
  // In the last row the golden box would be 370.8 by 229.2; at a width of 300 its area needs a
  // height of 283.3.
  it.each([
    ['widens a short word to the least width', 40, 30, 200, 123.6],
    ['keeps the sum of the sides', 300, 100, 247.2, 152.8],
    ['keeps the area at the greatest width', 300, 300, 300, 283.3],
  ])('%s', (_, naturalWidth, naturalHeight, width, height) => {
    expect(goldenSize({ width: naturalWidth, height: naturalHeight })).toEqual({
      width: expect.closeTo(width, 1),
      height: expect.closeTo(height, 1),
    });
  });
});
