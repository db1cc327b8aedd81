import type { GraphicPiles } from './graphic-piles';

// The measures of the style sheets, rounded up.
const AROUND_THE_CARDS = 40;
const ROW_OF_PILES = 27;
const CARD = 18;
const SIDEBOARD_STEP = 3.5;

/** At least the height of the deck graphic, in the unit of which its width is 95. */
export function graphicHeight({ main, sideboard }: GraphicPiles, isCommander: boolean): number {
  // The commanders take the place of two piles.
  const rows = Math.ceil(isCommander ? (main.length + 2) / 6 : main.length / 5);
  return AROUND_THE_CARDS + Math.max(rows * ROW_OF_PILES, CARD + sideboard.length * SIDEBOARD_STEP);
}
