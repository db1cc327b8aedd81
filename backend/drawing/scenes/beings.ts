/*
 * Paints scenes built around a living figure on a canvas of 640 by 640 units. Each scene takes its
 * random numbers and tones from the canvas and works from back to front: sky and light first, then
 * any land or water, then the figure and its details. The order of calls is therefore the order of
 * stacking, and also the order in which random numbers are used up. Symmetrical figures are drawn
 * as a right half and repeated with MIRRORED.
 */
import { CENTRE, type Scene } from '../canvas';
import { mix, WHITE } from '../color';
import { line, oval, path, type Point, polygon, series, toward, TURN } from '../svg';
import { bird, blade, halo, MIRRORED, rays, wanderer } from './figures';

/**
 * A cloaked figure with a staff on a rock before a low sun. Sun, rock, figure and staff are all
 * placed from x, so they shift together.
 */
export const sentinel: Scene = (canvas) => {
  const { random, tones } = canvas;
  const x = random.between(280, 360);
  const sun: Point = [x + random.between(-50, 50), 250];
  canvas.sky(tones.deep, tones.body, tones.bright, tones.light);
  if (random.chance(0.5)) rays(canvas, sun, 480);
  else halo(canvas, sun, 158);
  canvas.orb(sun, random.between(96, 138));
  canvas.ranges(420, 48, 3);
  canvas.fill(
    polygon([
      [x - 190, 640],
      [x - 90, 500],
      [x - 60, 486],
      [x + 96, 490],
      [x + 210, 640],
    ]),
    tones.ink,
  );
  canvas.fill(wanderer([x, 494], 280), tones.ink);
  // The staff stands left of the cloak, and the short second line is the arm that reaches it.
  const staff = x - random.between(78, 96);
  canvas.stroke(path`M${staff} 500V170M${x - 24} 300L${staff} 322`, tones.ink, 8);
  const wind = random.between(-30, 50);
  // The wind moves the banner's free end but cancels out at the staff: wind + 22 + 30 + 4 - wind =
  // 56, so the lower corner is at 228 whatever the wind.
  const banner = path`M${staff} 172q-40 ${wind - 20} -112 ${wind}l34 22l-26 30q60 -18 104 ${4 - wind}Z`;
  // The other choice is a spearhead pointing up from 190 to 106, which overlaps the top of the
  // staff at 170.
  canvas.fill(random.chance(0.5) ? banner : blade([staff, 190], -TURN / 4, 84, 22), tones.ink);
};

export const seraph: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.deep, tones.shade, tones.bright);
  rays(canvas, [320, 250], 520);
  canvas.glow([320, 260], 320, tones.light);
  const raised = random.between(-1.15, -0.7);
  // Three layers of feathers, the longest first so that the shorter ones lie on top: the upper
  // feather is 290 long at inner 0 and 140 at inner 1. Within a layer the feathers fan downwards
  // and shorten as low grows.
  series(3, (inner) => {
    const feathers = series(11, (low) =>
      blade(
        [334, 300],
        raised + low * 1.55,
        (290 - inner * 150) * (1 - low * 0.45),
        30 - inner * 8,
      ),
    );
    const color = mix(tones.bright, WHITE, 0.3 + inner * 0.7);
    const edge = { stroke: tones.body, 'stroke-width': 2 };
    canvas.fill(feathers, color, edge);
    canvas.fill(feathers, color, { ...edge, ...MIRRORED });
  });
  // The ring spans 186 to 278 in height and frames the head of the figure painted next, which
  // reaches from about 212 to 272.
  canvas.stroke(oval([320, 232], 46), WHITE, 6);
  canvas.fill(wanderer([320, 520], 310), canvas.fade(220, 520, tones.deep, tones.ink));
  canvas.hills(530, 16, tones.ink);
};

export const flock: Scene = (canvas) => {
  const { random, tones } = canvas;
  const x = random.between(170, 470);
  canvas.sky(tones.deep, tones.body, tones.bright, tones.light);
  canvas.orb([x, 400], random.between(50, 90));
  const clouds = series(
    11,
    (low) => path`M${random.between(-80, 460)} ${120 + low * 280}h${random.between(120, 340)}`,
  );
  canvas.stroke(clouds, tones.light, 11, { opacity: 0.25 });
  // The water is given the sun's x so that the two line up.
  canvas.water(456, x);
  // Birds follow an arc that starts at a height of 390 and peaks near 190. The cube keeps the
  // majority small: the span is 7 at near 0, 13.5 at 0.5 and 59 at 1, and the larger birds come
  // later, in front.
  const birds = series(24, (near) =>
    bird(
      [
        90 + near * 420 + random.between(-40, 40),
        390 - Math.sin(near * 2.3) * 200 + random.between(-56, 56),
      ],
      7 + near ** 3 * 52,
      random.between(-0.1, 0.6),
    ),
  );
  canvas.fill(birds, tones.ink);
};

export const moth: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.ink);
  canvas.glow(CENTRE, 340, tones.body, 1);
  halo(canvas, CENTRE, 216);
  const [rise, tail] = [random.between(120, 190), random.between(160, 230)];
  // Wing shapes start at x 322, so each pair leaves a gap of 4 units in the middle, which the body
  // covers later.
  const both = (shapes: string | string[], color: string) => {
    canvas.fill(shapes, color);
    canvas.fill(shapes, color, MIRRORED);
  };
  [tones.shade, tones.body, tones.bright, tones.light, tones.shade].forEach((color, i) => {
    // The layers shrink from 1 to 0.44. Only the starting point is absolute and the curves are
    // relative, so every layer stays rooted at the body.
    const s = 1 - i * 0.14;
    both(
      path`M322 312c${100 * s} ${10 * s} ${180 * s} ${70 * s} ${140 * s} ${tail * s}c${-60 * s} ${30 * s} ${-130 * s} ${-60 * s} ${-140 * s} ${-tail * s}Z`,
      mix(color, tones.ink, 0.25),
    );
    both(
      path`M322 300c${50 * s} ${-130 * s} ${170 * s} ${-(rise + 50) * s} ${236 * s} ${-rise * s}c${24 * s} ${90 * s} ${-70 * s} ${(rise + 40) * s} ${-236 * s} ${(rise + 24) * s}Z`,
      color,
    );
  });
  // The wing spot depends on rise so that it moves with the wing: its height is about 237 for a
  // rise of 120 and 191 for 190.
  const eye: Point = [472, 316 - rise * 0.66];
  [tones.ink, tones.light, tones.deep].forEach((color, i) => both(oval(eye, 29 - i * 9), color));
  canvas.stroke('M324 250q16 -56 62 -72M316 250q-16 -56 -62 -72', tones.light, 4);
  canvas.fill(oval([320, 330], 17, 92), canvas.fade(240, 420, tones.light, tones.body, tones.ink));
  canvas.specks(60);
};

export const wyrm: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.deep, tones.shade, tones.body, tones.bright);
  canvas.orb([random.between(280, 380), 270], random.between(110, 146));
  canvas.ranges(470, 40, 3);
  const coil = random.between(70, 104);
  // The line of the body, from the tail at 0 to the head at 1. Body, back spines, markings, wing
  // and head all read it, so a change here moves them together. The coils flatten to half their
  // swing at the head.
  const spine = (along: number): Point => [
    70 + along * 400,
    470 - along * 250 + Math.sin(along * 9.4 + 0.4) * coil * (1 - along * 0.5),
  ];
  // Half the thickness: 4 at the tail, 32 near 0.63 and about 21 at the head. The shoulder at 0.66
  // sits close to the thickest part.
  const girth = (along: number) => 4 + Math.sin(along * 2.5) * 28;
  const shoulder = spine(0.66);
  const fingers = series(4, (low) => toward(shoulder, -1.85 - low * 0.95, 250 - low * 50));
  // Each curve's control point lies about halfway back to the shoulder, so the edge of the wing
  // sags inwards between the finger tips.
  const web = fingers.map(([x, y], i) =>
    i
      ? path`Q${(x + shoulder[0]) / 2 - 10} ${(y + shoulder[1]) / 2 - 50} ${x} ${y}`
      : path`L${x} ${y}`,
  );
  canvas.fill(`${line([shoulder])}${web.join('')}Z`, canvas.fade(80, 380, tones.shade, tones.ink));
  canvas.stroke(
    fingers.map((tip) => line([shoulder, tip])),
    tones.ink,
    5,
  );
  // Each spine is 22 longer than the body's radius there. They go before the body, which hides
  // their roots.
  canvas.fill(
    series(26, (along) => blade(spine(along), -2, girth(along) + 22, 13)),
    tones.ink,
  );
  canvas.fill(
    series(90, (along) => oval(spine(along), girth(along))),
    canvas.fade(180, 540, tones.deep, tones.ink),
  );
  canvas.stroke(line(series(60, spine)), tones.body, 7, { 'stroke-dasharray': '1 15' });
  const [x, y] = spine(1);
  canvas.fill(
    path`M${x - 26} ${y - 10}l-34 -50l52 32l-10 -46l34 44q36 4 76 34l-50 4l36 24q-60 14 -100 -10Z`,
    tones.ink,
  );
  canvas.fill(blade([x + 18, y - 12], 0.4, 22, 7), tones.light);
};

export const drifter: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.body, tones.deep, tones.ink);
  rays(canvas, [random.between(120, 520), -60], 720);
  // The largest bell is last, so it floats in front of the two at the sides.
  const bells: [Point, number][] = [
    [[110, random.between(180, 420)], 36],
    [[530, random.between(160, 400)], 48],
    [[random.between(290, 350), 250], 126],
  ];
  for (const [[x, y], size] of bells) {
    canvas.glow([x, y], size * 2.4, tones.bright);
    // The sway is multiplied by down, so a thread is still where it leaves the bell and swings
    // widest at its end. The bell is painted afterwards, over the upper ends.
    const threads = series(11, (across) => {
      const phase = random.between(0, TURN);
      return line(
        series(20, (down) => [
          x + (across - 0.5) * size * 1.5 + Math.sin(down * 7 + phase) * down * size * 0.22,
          y + down * size * 2.5,
        ]),
      );
    });
    canvas.stroke(threads, canvas.fade(y, y + size * 2.6, tones.light, tones.shade), size / 34);
    const bell = path`M${x - size} ${y}a${size} ${size * 0.9} 0 0 1 ${size * 2} 0q${-size} ${size * 0.4} ${-size * 2} 0Z`;
    canvas.fill(bell, canvas.fade(y - size, y + size * 0.3, WHITE, tones.bright, tones.body), {
      opacity: 0.92,
    });
  }
  canvas.specks(70);
};

export const eye: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.ink);
  canvas.glow(CENTRE, 380, tones.body, 1);
  // Rings of scales, the longest first. Each ring is turned a little against the one before so
  // that the scales don't line up.
  series(4, (inner) => {
    const scales = series(26, (_, i) =>
      blade(CENTRE, ((i + inner * 1.5) / 26) * TURN, 400 - inner * 170, 50),
    );
    canvas.fill(scales, mix(tones.ink, tones.shade, 0.3 + inner * 0.7), {
      stroke: tones.ink,
      'stroke-width': 2,
      opacity: 0.8,
    });
  });
  // The control points at 70 and 550 pull the lids only half way, to 190 and 430, which is the
  // range of the fade.
  canvas.fill(
    'M90 310Q320 70 550 310Q320 550 90 310Z',
    canvas.fade(190, 430, tones.bright, WHITE, tones.bright),
    { stroke: tones.ink, 'stroke-width': 12 },
  );
  const iris: Point = [320 + random.between(-24, 24), 310];
  canvas.fill(oval(iris, 106), canvas.fade(200, 420, tones.shade, tones.bright), {
    stroke: tones.ink,
    'stroke-width': 7,
  });
  // These streaks start 30 from the centre, so a wide pupil covers their inner ends.
  canvas.stroke(
    series(60, (round) =>
      line([toward(iris, round * TURN, 30), toward(iris, round * TURN, random.between(66, 100))]),
    ),
    tones.light,
    2,
    { opacity: 0.7 },
  );
  canvas.fill(oval(iris, random.between(16, 50), 80), tones.ink);
  canvas.fill(oval([iris[0] + 36, 266], 14), WHITE);
};

export const stag: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.deep, tones.shade, tones.bright);
  canvas.specks(50, 360);
  canvas.orb([320, 250], random.between(120, 160));
  canvas.ranges(470, 36, 2);
  const spread = random.between(110, 190);
  // The curve of one antler, from the head at (344, 316) up to a height of 106. The tines are
  // rooted on the same curve, so they stay attached for any spread.
  const beam = (up: number): Point => [
    344 + Math.sin(up * 1.9) * spread,
    316 - up * up * 90 - up * 120,
  ];
  // Drawn once, outside the loop, so that both antlers get the same tines.
  const tines = series(random.whole(3, 5), (up) =>
    blade(beam(0.2 + up * 0.7), random.between(-2.1, -1.5), random.between(60, 100), 11),
  );
  // The inner edge is at 319, one unit past the middle, so the two halves overlap and show no
  // seam.
  const half =
    'M319 300q44 0 50 44q-2 50 -26 96q40 70 112 200H319Z' + blade([356, 344], -0.3, 96, 30);
  for (const side of [{}, MIRRORED]) {
    canvas.stroke(line(series(14, beam)), tones.ink, 11, side);
    canvas.fill(tines, tones.ink, side);
    canvas.fill(half, tones.ink, side);
    canvas.fill(blade([334, 372], -0.6, 26, 8), tones.light, side);
  }
};
