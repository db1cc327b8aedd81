/*
 * Checks the window arithmetic against worked cases and generated geometries. computeWindow is
 * tested for the bounds and offset of the live items. growWindow is run step by step, each result
 * fed back as what is already built, until it agrees with computeWindow.
 */
import * as fc from 'fast-check';
import { computeWindow, growWindow, type WindowGeometry } from './virtual-window';

const LIST = {
  count: 100,
  itemsPerRow: 1,
  rowHeight: 60,
  scrolled: 0,
  viewportHeight: 600,
  bufferLength: 1,
};

describe('computeWindow', () => {
  // In the middle, a buffer of one viewport stretches the live part from 2400 to 4200 pixels,
  // which is rows 40 to 70. Bounds are clamped to the list, and an empty one gives -1 twice.
  it.each<[string, Partial<WindowGeometry>, number, number, number]>([
    ['at the top', {}, 0, 20, 0],
    ['in the middle', { scrolled: 3000 }, 40, 70, 2400],
    ['at the end', { scrolled: 5400 }, 80, 99, 4800],
    ['with a larger buffer', { scrolled: 3000, bufferLength: 2 }, 30, 80, 1800],
    ['below other content', { scrolled: -200 }, 0, 17, 0],
    ['far below the viewport', { scrolled: -5000 }, 0, 0, 0],
    ['in a grid', { count: 23, itemsPerRow: 5, rowHeight: 300 }, 0, 20, 0],
    ['without items', { count: 0 }, -1, -1, 0],
  ])('finds the live items %s', (_, geometry, minIndex, maxIndex, top) => {
    expect(computeWindow({ ...LIST, ...geometry })).toMatchObject({ minIndex, maxIndex, top });
  });

  it('holds every item that can be seen, from the start of a row', async () => {
    const geometries = fc.record({
      count: fc.integer({ min: 1, max: 300 }),
      itemsPerRow: fc.integer({ min: 1, max: 7 }),
      rowHeight: fc.integer({ min: 20, max: 400 }),
      scrolled: fc.integer({ min: -2000, max: 20_000 }),
      viewportHeight: fc.integer({ min: 1, max: 1200 }),
      bufferLength: fc.constantFrom(0, 0.5, 1),
    });
    await fc.assert(
      fc.property(geometries, (geometry) => {
        const { count, itemsPerRow, rowHeight, scrolled, viewportHeight } = geometry;
        const { minIndex, maxIndex } = computeWindow(geometry);
        return Array.from({ length: count }).every((_, index) => {
          const top = Math.floor(index / itemsPerRow) * rowHeight;
          const seen = top + rowHeight > scrolled && top < scrolled + viewportHeight;
          // The row rule applies only to seen items: scrolled past the end, minIndex is clamped to
          // the last item, which may stand mid-row.
          return !seen || (index >= minIndex && index <= maxIndex && minIndex % itemsPerRow === 0);
        });
      }),
    );
  });
});

describe('growWindow', () => {
  const GRID = { ...LIST, itemsPerRow: 5, rowHeight: 300, scrolled: 1500 };

  // The 11 items in view overspend the budget of 4, so the first step adds nothing more. Later
  // steps add up to four items below but whole rows above: a row of 5 may start while any budget
  // is left.
  it.each([
    [false, ['25-35', '25-39', '25-43', '20-45', '15-45']],
    [true, ['25-35', '20-35', '15-35', '15-39', '15-43', '15-45']],
  ])('builds what is in view first and keeps what it has (upwards: %s)', (upwards, expected) => {
    const steps: string[] = [];
    let built = { minIndex: -1, maxIndex: -1, isWhole: false };
    // The cap ends the loop should the window stop growing.
    while (!built.isWhole && steps.length < 20) {
      const { minIndex, maxIndex } = built;
      const isBuilt = (index: number) => index >= minIndex && index <= maxIndex;
      built = growWindow(GRID, { budget: 4, isBuilt, upwards });
      steps.push(`${built.minIndex}-${built.maxIndex}`);
    }
    expect(steps).toEqual(expected);
    expect(built).toMatchObject(computeWindow(GRID));
  });
});
