import { type BoxSize, reshapeBox } from '../geometry';

const ASPECT_RATIO = 1.212;
const MIN_WIDTH = 200;
const MAX_WIDTH = 400;

/** Reshapes a box of plain text to the aspect ratio, as far as the limits of its width allow. */
export function tourBoxSize(natural: BoxSize): BoxSize {
  return reshapeBox(natural, { ratio: ASPECT_RATIO, minWidth: MIN_WIDTH, maxWidth: MAX_WIDTH });
}
