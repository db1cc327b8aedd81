/*
 * Supplies the parts that scenes share. Some functions only build path data, which the caller
 * fills with a colour of its choice; others take the canvas, draw on its random numbers and paint
 * at once, so where they are called decides both what they cover and which numbers follow. Angles
 * are in radians, and a negative quarter turn points up.
 */
import type { Canvas } from '../canvas';
import { line, oval, path, type Point, polygon, series, toward, TURN } from '../svg';

/** Mirrors a shape about the middle of the canvas. */
export const MIRRORED = { transform: 'matrix(-1 0 0 1 640 0)' };

/** Someone in a cloak, standing on the point. */
export function wanderer([x, y]: Point, height: number): string {
  // The cloak ends at 8.6 units and the head begins at 8, so they overlap. Both outlines run the
  // same way round, which keeps the overlap filled under SVG's default rule.
  const unit = height / 10;
  const cloak = path`M${x - 2 * unit} ${y}C${x - 1.7 * unit} ${y - 4 * unit} ${x - 2 * unit} ${y - 7.4 * unit} ${x} ${y - 8.6 * unit}C${x + 2 * unit} ${y - 7.4 * unit} ${x + 1.6 * unit} ${y - 4 * unit} ${x + 2.6 * unit} ${y}Z`;
  const head = path`M${x - 0.8 * unit} ${y - 8 * unit}C${x - 1.2 * unit} ${y - 10.6 * unit} ${x + 1.2 * unit} ${y - 10.6 * unit} ${x + 0.8 * unit} ${y - 8 * unit}Z`;
  return cloak + head;
}

/**
 * The span is the reach of one wing, so the bird is twice as wide. A lift of 0.4 with a span of 50
 * puts the tips 20 above the body; a negative lift lets them droop.
 */
export function bird([x, y]: Point, span: number, lift: number): string {
  const tip = y - span * lift;
  return path`M${x} ${y}Q${x - span * 0.4} ${tip - span * 0.25} ${x - span} ${tip}Q${x - span * 0.4} ${tip + span * 0.1} ${x} ${y + span * 0.28}Q${x + span * 0.4} ${tip + span * 0.1} ${x + span} ${tip}Q${x + span * 0.4} ${tip - span * 0.25} ${x} ${y}Z`;
}

/** A leaf, feather or petal that grows from `root`. */
export function blade(root: Point, angle: number, length: number, width: number): string {
  // A quadratic curve goes only half way to its control point, so each side bulges by half the
  // width and the whole blade is as broad as `width`, a little past the middle.
  const middle = toward(root, angle, length * 0.6);
  const [left, right] = [
    toward(middle, angle - TURN / 4, width),
    toward(middle, angle + TURN / 4, width),
  ];
  const tip = toward(root, angle, length);
  return path`M${root[0]} ${root[1]}Q${left[0]} ${left[1]} ${tip[0]} ${tip[1]}Q${right[0]} ${right[1]} ${root[0]} ${root[1]}Z`;
}

export function rays(canvas: Canvas, centre: Point, reach: number): void {
  const { random, tones } = canvas;
  const count = random.whole(14, 26);
  const wedges = series(count, (_, i) => {
    // Dividing by the count keeps the last ray off the first. With 26 rays the even spacing is
    // about 0.24, which the jitter of 0.08 either way disturbs.
    const angle = (i / count) * TURN + random.between(-0.08, 0.08);
    const spread = random.between(0.015, 0.06);
    return polygon([
      centre,
      toward(centre, angle - spread, reach),
      toward(centre, angle + spread, reach),
    ]);
  });
  canvas.fill(wedges, canvas.radiance(centre, reach, tones.light, 0.9));
}

/**
 * Two thin rings 44 apart, with a broad dashed one midway between them.
 */
export function halo(canvas: Canvas, centre: Point, radius: number): void {
  const { light } = canvas.tones;
  canvas.stroke([oval(centre, radius), oval(centre, radius + 44)], light, 2.5, { opacity: 0.6 });
  const dashes = `2 ${canvas.random.whole(14, 34)}`;
  canvas.stroke(oval(centre, radius + 22), light, 9, { opacity: 0.7, 'stroke-dasharray': dashes });
}

/** Paints a forking tree and gives the tips of its twigs. */
export function branches(canvas: Canvas, root: Point, trunk: number, color: string): Point[] {
  const { random } = canvas;
  let shoots = [{ from: root, angle: -TURN / 4 + random.between(-0.1, 0.1) }];
  // Seven levels of forking turn 1 shoot into 128. Each level is painted as one stroke, since its
  // twigs share a thickness: a trunk of 100 starts 24 thick and ends about 2 thick.
  for (let level = 0; level < 7; level++) {
    const grown = shoots.map((shoot) => ({
      ...shoot,
      to: toward(shoot.from, shoot.angle, trunk * 0.78 ** level * random.between(0.8, 1.15)),
    }));
    canvas.stroke(
      grown.map(({ from, to }) => line([from, to])),
      color,
      trunk * 0.24 * 0.66 ** level,
    );
    shoots = grown.flatMap(({ to, angle }) =>
      [-1, 1].map((side) => ({ from: to, angle: angle + side * random.between(0.2, 0.62) })),
    );
  }
  // The shoots left over are never painted. Both of a pair start at the same twig tip, so taking
  // every second one gives each of the 64 tips once.
  return shoots.filter((_, i) => i % 2).map(({ from }) => from);
}
