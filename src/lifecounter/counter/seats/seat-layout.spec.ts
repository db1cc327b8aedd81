/*
 * Checks that the seats for one to six players tile a screen of 100 by 100 without overlapping,
 * and that the adding half follows the player's edge and the layout.
 */
import { addingHalf, type Orientation, type Seat, seatingOf } from './seat-layout';

/**
 * Each side is held at zero before multiplying, since two negative sides would give a positive
 * area for seats that lie apart diagonally.
 */
const overlap = (a: Seat, b: Seat) =>
  Math.max(0, Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)) *
  Math.max(0, Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y));

describe.each<Orientation>(['portrait', 'landscape'])('seats in %s', (orientation) => {
  it.each([1, 2, 3, 4, 5, 6])('%i fill the screen, each at its own edge', (count) => {
    const { seats } = seatingOf(count, orientation);
    expect(seats).toHaveLength(count);
    // The areas must add up to 100 times 100. The comparison is approximate because shares such as
    // a third are not exact.
    expect(seats.reduce((sum, seat) => sum + seat.width * seat.height, 0)).toBeCloseTo(10_000);
    for (const [i, seat] of seats.entries()) {
      for (const other of seats.slice(i + 1)) expect(overlap(seat, other)).toBeCloseTo(0);
      const { x, y, width, height, edge } = seat;
      // A seat at the right edge with x 50 and width 50 has a distance of 100 - 50 - 50 = 0.
      const distances = { left: x, top: y, right: 100 - x - width, bottom: 100 - y - height };
      expect(distances[edge]).toBeCloseTo(0);
    }
  });
});

it.each([
  ['top', 'vertical', false, 'bottom'],
  ['top', 'horizontal', false, 'left'],
  ['left', 'horizontal', false, 'bottom'],
  ['left', 'vertical', false, 'right'],
  ['bottom', 'horizontal', false, 'right'],
  ['bottom', 'horizontal', true, 'left'],
] as const)('a player at the %s edge, %s, alone in landscape %s, adds at the %s', (...row) => {
  expect(addingHalf(row[0], row[1], row[2])).toBe(row[3]);
});
