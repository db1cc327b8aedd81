import type { Nil } from '#util';

/** The text and background colour of a tag or a player, such as "#F2F2F2" on "#333333". */
export interface ColorPair {
  color: string;
  bgcolor: string;
  /** Set where the pair was drawn by "Random". */
  random?: boolean;
}

const [LIGHT, DARK] = ['#F2F2F2', '#333333'];

/** The palette. Stored colours are compared with it as texts, so the case of each digit matters. */
export const TAG_COLORS: readonly ColorPair[] = [
  { color: LIGHT, bgcolor: DARK },
  { color: LIGHT, bgcolor: '#dc2054' },
  { color: LIGHT, bgcolor: '#f0583b' },
  { color: LIGHT, bgcolor: '#f29a2c' },
  { color: DARK, bgcolor: '#e6c72f' },
  { color: LIGHT, bgcolor: '#a4d53f' },
  { color: LIGHT, bgcolor: '#6fd872' },
  { color: LIGHT, bgcolor: '#56c9ab' },
  { color: LIGHT, bgcolor: '#51a8e7' },
  { color: LIGHT, bgcolor: '#597fdd' },
  { color: LIGHT, bgcolor: '#8260ed' },
  { color: LIGHT, bgcolor: '#aa4ee0' },
  { color: LIGHT, bgcolor: '#dd48e1' },
  { color: LIGHT, bgcolor: '#e0379d' },
  { color: DARK, bgcolor: '#f38aae' },
  { color: DARK, bgcolor: LIGHT },
];

export function isSameColor(a: Partial<ColorPair> | Nil, b: Partial<ColorPair> | Nil): boolean {
  return !!a && !!b && a.color === b.color && a.bgcolor === b.bgcolor;
}

export function isValidColor(pair: Partial<ColorPair> | Nil): pair is ColorPair {
  return !!pair?.color && !!pair.bgcolor;
}
