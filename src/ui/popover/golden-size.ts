import type { BoxSize } from '../geometry';

const GOLDEN_RATIO = 1.618;
const MIN_WIDTH = 200;
export const POPOVER_TEXT_WIDTH = 300;

/** Reshapes a box of plain text to the golden ratio, as far as the limits of its width allow. */
export function goldenSize(natural: BoxSize): BoxSize {
  const height = (natural.width + natural.height) / (1 + GOLDEN_RATIO);
  const width = GOLDEN_RATIO * height;
  if (width > POPOVER_TEXT_WIDTH) {
    return { width: POPOVER_TEXT_WIDTH, height: (width * height) / POPOVER_TEXT_WIDTH };
  }
  return width < MIN_WIDTH
    ? { width: MIN_WIDTH, height: MIN_WIDTH / GOLDEN_RATIO }
    : { width, height };
}
