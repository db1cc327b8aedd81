import { SeededRandom } from '../random/seeded-random';
import { type ColorCode, PALETTES } from './color';
import { drawEmblem } from './draw-set-symbol';
import { box, element, picture } from './svg';

/** A square logo for a news channel: a light emblem on a ground of a mana colour. */
export function drawChannelLogo(name: string, color: ColorCode): string {
  const { shade, light } = new SeededRandom(name).pick(PALETTES[color]);
  // The margin keeps the emblem whole where a list crops the logo to an oblong or a circle.
  return picture(
    [-70, -70, 340, 340],
    element('path', { d: box(-70, -70, 340, 340), fill: shade }),
    element('g', { fill: light }, drawEmblem(name)),
  );
}
