const WIN_POINTS = 3;
const DRAW_POINTS = 1;

/** What a match brings to the player who has won and lost so many games in it. */
export function matchPoints(won: number, lost: number): number {
  if (won === lost) return DRAW_POINTS;
  return won > lost ? WIN_POINTS : 0;
}
