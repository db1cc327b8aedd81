/*
 * Turns colour codes into a title and a CSS conic gradient. The codes are stripped of braces and
 * upper-cased, then matched against the wedges, the pairs and the single colours in turn, and what
 * matches none of them is drawn as M. Slices follow the order of the matching table entry, while
 * the title keeps the order of the input unless a wedge supplies its own names.
 */
import { manaFill } from '#cards/components';
import { COLOR_DEFINITION_LIST } from '#cards/core';
import type { Nil } from '#util';

export interface ColorIndicator {
  title: string;
  background: string;
}

const WEDGES = [
  { codes: 'WUBRG', names: 'All' },
  { codes: 'WRG', names: 'White, Red, Green' },
  { codes: 'UBR', names: 'Blue, Black, Red' },
];

/** The first of a pair fills the upper left half. */
const PAIRS = ['WU', 'UB', 'BR', 'RG', 'GW', 'WB', 'UR', 'BG', 'RW', 'GU'];

/** The dot that gives the colours of a face without a mana cost. */
export function colorIndicatorOf(
  colors: string | readonly (string | Nil)[] | Nil,
): ColorIndicator | null {
  const codes = [colors]
    .flat()
    .join('')
    .replace(/[^a-z\d]/gi, '')
    .toUpperCase();
  if (!codes) return null;
  const holdsAll = (wanted: string) => [...wanted].every((code) => codes.includes(code));
  // WUBRG has to be the first entry, since all five colours also hold every code of the two wedges
  // after it.
  const wedge = WEDGES.find((entry) => holdsAll(entry.codes));
  // Without the length check, three colours such as WUB would match the pair WU instead of falling
  // through to M.
  const pair = codes.length === 2 ? PAIRS.find(holdsAll) : undefined;
  const drawn = wedge?.codes ?? pair ?? (/^[WUBRG]$/.test(codes) ? codes : 'M');
  return {
    title: `Color Indicator: ${wedge?.names ?? [...codes].map(titleOf).join(', ')}`,
    background: slicesOf([...drawn]),
  };
}

function titleOf(code: string): string {
  return COLOR_DEFINITION_LIST.find((definition) => definition.code === code)?.title ?? code;
}

/** Equal slices, clockwise from the lower left. */
function slicesOf(codes: readonly string[]): string {
  // Two codes give 180 degrees each, so the slices end at 180deg and 360deg. The 0 before each end
  // makes a slice start sharply where the last one stopped.
  const angle = 360 / codes.length;
  const slices = codes.map((code, index) => `${manaFill(code)} 0 ${angle * (index + 1)}deg`);
  return `conic-gradient(from 225deg, ${slices.join(', ')})`;
}
