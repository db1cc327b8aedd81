import { SeededRandom } from '../random/seeded-random';
import { Canvas, type Scene, SIZE } from './canvas';
import { type ColorCode, PALETTES } from './color';
import { citadel } from './scenes/places';
import { orrery } from './scenes/wonders';
import { picture } from './svg';

const SCENES = new Map<string, [Scene, ColorCode]>([
  ['featured-deck', [citadel, 'W']],
  ['metagame', [orrery, 'U']],
]);

/** Art that belongs to no card, and so exists with every catalogue. Nothing for an unknown name. */
export function drawScene(name: string): string | undefined {
  const [scene, color] = SCENES.get(name) ?? [];
  if (!scene || !color) return undefined;
  const random = new SeededRandom(name);
  const canvas = new Canvas(random, random.pick(PALETTES[color]), 'a');
  scene(canvas);
  canvas.vignette();
  return picture([0, 86, SIZE, 468], canvas.toString());
}
