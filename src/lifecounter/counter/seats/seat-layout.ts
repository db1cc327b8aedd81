import type { LifeCounterModes } from '../../game/records';

export type Edge = 'bottom' | 'left' | 'top' | 'right';
export type Orientation = 'portrait' | 'landscape';

/** A rectangle in percent of the screen, and the edge of the device at which its player sits. */
export interface Seat {
  x: number;
  y: number;
  width: number;
  height: number;
  edge: Edge;
}

/** Where the gear stands, in percent of the screen, and by how many degrees its row is turned. */
export interface Centre {
  x: number;
  y: number;
  turn: number;
}

export interface Seating {
  seats: readonly Seat[];
  centre: Centre;
}

type SeatRow = [x: number, y: number, width: number, height: number, edge: Edge];

const THIRD = 100 / 3;
/** Clockwise, which is also the order of the turns that make a seat read upright: 0°, 90°, … */
const EDGES: readonly Edge[] = ['bottom', 'left', 'top', 'right'];

function seating([x, y, turn = 0]: [number, number, number?], ...rows: SeatRow[]): Seating {
  const seats = rows.map(([x, y, width, height, edge]) => ({ x, y, width, height, edge }));
  return { seats, centre: { x, y, turn } };
}

/** A left and a right seat for each of the rows that begin at `tops`. */
function facingPairs(height: number, tops: number[]): SeatRow[] {
  return tops.flatMap((y): SeatRow[] => [
    [0, y, 50, height, 'left'],
    [50, y, 50, height, 'right'],
  ]);
}

const ALONE = seating([50, 25], [0, 0, 100, 100, 'bottom']);

// prettier-ignore
const SEATINGS: Record<Orientation, readonly Seating[]> = {
  portrait: [
    ALONE,
    seating([50, 50], [0, 0, 100, 50, 'top'], [0, 50, 100, 50, 'bottom']),
    seating([50, 64], ...facingPairs(64, [0]).reverse(), [0, 64, 100, 36, 'bottom']),
    seating([50, 50], ...facingPairs(50, [0, 50])),
    seating([50, 34], ...facingPairs(34, [0, 34]), [0, 68, 100, 32, 'bottom']),
    seating([50, THIRD, 90], ...facingPairs(THIRD, [0, THIRD, 2 * THIRD])),
  ],
  landscape: [
    ALONE,
    seating([50, 50, -90], [0, 0, 50, 100, 'left'], [50, 0, 50, 100, 'right']),
    seating([64, 50, -90],
      [0, 0, 64, 50, 'top'], [0, 50, 64, 50, 'bottom'], [64, 0, 36, 100, 'right']),
    seating([30, 50, -90],
      [0, 0, 30, 100, 'left'], [30, 0, 40, 50, 'top'], [30, 50, 40, 50, 'bottom'],
      [70, 0, 30, 100, 'right']),
    seating([34, 50],
      [0, 50, 34, 50, 'bottom'], [0, 0, 34, 50, 'top'], [34, 50, 34, 50, 'bottom'],
      [34, 0, 34, 50, 'top'], [68, 0, 32, 100, 'right']),
    seating([50, 50],
      [0, 0, 23, 100, 'left'], [50, 0, 27, 50, 'top'], [50, 50, 27, 50, 'bottom'],
      [23, 0, 27, 50, 'top'], [23, 50, 27, 50, 'bottom'], [77, 0, 23, 100, 'right']),
  ],
};

/** The seats of one to six players, in the order of the game's players. */
export function seatingOf(players: number, orientation: Orientation): Seating {
  return SEATINGS[orientation][players - 1] ?? ALONE;
}

/** By how many degrees, clockwise, a seat's content is turned to face its player. */
export function turnOf(edge: Edge): number {
  return EDGES.indexOf(edge) * 90;
}

/**
 * The half of a seat, as seen on the screen, that adds life: the one far from the player, or on
 * their right. A lone player in landscape adds on the left.
 */
export function addingHalf(
  edge: Edge,
  layout: LifeCounterModes['controlLayout'],
  isAloneInLandscape = false,
): Edge {
  const horizontalSteps = isAloneInLandscape ? 1 : 3;
  return EDGES[(EDGES.indexOf(edge) + (layout === 'vertical' ? 2 : horizontalSteps)) % 4] ?? edge;
}
