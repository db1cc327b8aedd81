import { type BoxSize, reshapeBox } from '../geometry';

export const POPOVER_TEXT_WIDTH = 300;

/** Reshapes a box of plain text to the golden ratio, as far as the limits of its width allow. */
export function goldenSize(natural: BoxSize): BoxSize {
  return reshapeBox(natural, { ratio: 1.618, minWidth: 200, maxWidth: POPOVER_TEXT_WIDTH });
}
