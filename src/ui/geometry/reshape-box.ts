import type { BoxSize } from './place-box';

export interface BoxShape {
  /** Width to height. */
  ratio: number;
  minWidth: number;
  maxWidth: number;
}

/** Gives a box the ratio at the same perimeter. One that gets too wide keeps its area instead. */
export function reshapeBox(natural: BoxSize, { ratio, minWidth, maxWidth }: BoxShape): BoxSize {
  const height = (natural.width + natural.height) / (1 + ratio);
  const width = ratio * height;
  if (width > maxWidth) return { width: maxWidth, height: (width * height) / maxWidth };
  return width < minWidth ? { width: minWidth, height: minWidth / ratio } : { width, height };
}
