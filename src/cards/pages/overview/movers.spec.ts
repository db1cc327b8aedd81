/*
 * Checks that the largest moves are ranked by size regardless of sign, and that missing data gives
 * an empty list.
 */
import { largestMoves } from './movers';

describe('largestMoves', () => {
  it('gives the nine largest changes, whether up or down', () => {
    // Ten changes for nine places: 0 is the smallest and drops out.
    const market = [2, -3, 0, 1, -1, 4, 5, -6, 7, 8].map((difference) => ({
      id: `${difference}`,
      difference,
      current: 10,
      percent: 0,
    }));
    const moves = largestMoves({
      categories: { interests: { weekly: { difference: { market } } } },
    });
    expect(moves.map(({ difference }) => difference)).toEqual([8, 7, -6, 5, 4, -3, 2, 1, -1]);
  });

  it('gives none where the list is missing', () => {
    expect(largestMoves({ categories: { interests: {} } })).toEqual([]);
  });
});
