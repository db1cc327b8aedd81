import { SeededRandom } from '../random/seeded-random';
import { element, oval, picture, type Point, polygon, series, toward, TURN } from './svg';

const MIDDLE: Point = [100, 100];

function star(points: number, outer: number, inner: number, twist = 0): string {
  return polygon(
    series(points * 2, (_, i) =>
      toward(MIDDLE, ((i + (i % 2) * twist) / points / 2 - 0.25) * TURN, i % 2 ? inner : outer),
    ),
  );
}

/** An emblem for a set code: one shape without a colour, so that a page can tint it by rarity. */
export function drawSetSymbol(code: string): string {
  return picture([0, 0, 200, 200], drawEmblem(code.toLowerCase()));
}

/** A path of 200 by 200 units, the same for the same seed. */
export function drawEmblem(seed: string): string {
  const random = new SeededRandom(seed);
  const points = random.whole(3, 8);
  const waist = random.between(52, 84);
  const outline = random.chance(0.2)
    ? oval(MIDDLE, 92)
    : star(points, 98, waist, random.pick([0, 0, 0.6]));
  const cut = random.pick([
    oval(MIDDLE, waist * 0.5),
    star(points, waist * 0.8, waist * 0.3),
    star(2, waist * 0.8, waist * 0.45),
    oval(MIDDLE, waist * 0.7) + oval(MIDDLE, waist * 0.35),
  ]);
  return element('path', { d: outline + cut, 'fill-rule': 'evenodd' });
}
