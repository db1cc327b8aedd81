/*
 * Draws a cost symbol as an SVG group: a coloured disc, or two halves of one, with a small drawing
 * or bold lettering on top. Everything is laid out on a disc of radius 100 about the origin, and
 * the outer group alone moves and scales it into place.
 */
import { BOLD } from './lettering';
import { element, oval, path } from './svg';

/** Ground, ink and drawing, on a grid of 24: star, wave, crescent, peak, leaf, facet, turning arrow. */
const SIGNS = new Map<string, [string, string, string]>([
  ['W', ['#f4ead0', '#5d4a1c', 'M12 4l2 6 6 2-6 2-2 6-2-6-6-2 6-2z']],
  [
    'U',
    [
      '#a9d3f3',
      '#12406b',
      'M5 9q3.5-3.6 7 0t7 0v2.4q-3.5 3.6-7 0t-7 0zM5 13.6q3.5-3.6 7 0t7 0V16q-3.5 3.6-7 0t-7 0z',
    ],
  ],
  ['B', ['#b9aec6', '#2a2036', 'M14.8 5.1a7.3 7.3 0 1 0 4.3 9.6 5.9 5.9 0 0 1-4.3-9.6z']],
  ['R', ['#f4b09a', '#74200f', 'M12 4.6l7 12.6h-4.3L12 12.3l-2.7 4.9H5z']],
  ['G', ['#b4d9a3', '#1d4a1c', 'M5.4 18.7C4 9.8 9.3 4.8 19 5c.3 9.3-4.3 14.7-11.5 13.2l5-6.9z']],
  ['C', ['#d3d6dc', '#2b303b', 'M12 4.6l7.4 7.4-7.4 7.4L4.6 12zM12 8.3L8.3 12l3.7 3.7 3.7-3.7z']],
  [
    'T',
    ['#d3d6dc', '#2b303b', 'M6 17V13a6 6 0 0 1 6-6h2V4l6 4.7-6 4.7v-3h-2A2.6 2.6 0 0 0 9.4 13v4z'],
  ],
]);
const PLAIN = ['#d3d6dc', '#2b303b', ''] as const;

/** One symbol of a cost, such as "R", "3" or "G/W", around the point. */
export function manaSign(symbol: string, x: number, y: number, radius: number): string {
  // Dropping the P makes "W/P" a whole W sign, while "G/W" keeps two halves.
  const halves = symbol
    .split('/')
    .filter((half) => half !== 'P')
    .slice(0, 2);
  const split = halves.length > 1;
  const parts = halves.map((half, i) => {
    const [ground, ink, drawing] = SIGNS.get(half) ?? PLAIN;
    // The first ground is a full disc and the second covers just its lower right half, so the
    // second has to be painted later.
    const disc = i ? path`M${71} ${-71}A100 100 0 0 1 ${-71} ${71}Z` : oval([0, 0], 100);
    // A lone mark is 180 units wide about the middle; in a split sign each is 100 wide, moved 38
    // units towards the upper left or the lower right.
    const [shift, size] = split ? [i ? 38 : -38, 100] : [0, 180];
    const mark = drawing
      ? element('path', {
          d: drawing,
          fill: ink,
          transform: `translate(${shift - size / 2} ${shift - size / 2}) scale(${(size / 24).toFixed(2)})`,
        })
      : BOLD.write(half, {
          x: shift,
          y: shift + size * 0.24,
          size: size * 0.95,
          fill: ink,
          maxWidth: size * 0.8,
          centred: true,
        });
    return element('path', { d: disc, fill: ground }) + mark;
  });
  return element(
    'g',
    { transform: `translate(${x.toFixed(1)} ${y.toFixed(1)}) scale(${(radius / 100).toFixed(3)})` },
    ...parts,
  );
}
