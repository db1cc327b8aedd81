/*
 * Paints landscapes, one function to a scene. A scene lays down its sky first and works from far
 * to near, because what is painted later covers what is already there. Positions and sizes are
 * drawn from `canvas.random` and colours taken from `canvas.tones`; a drawn place that several
 * parts must agree on is kept in a constant. Shapes are path strings in which y grows downwards,
 * and `series` serves both to list them and, with its result dropped, as a loop over layers.
 */
import { type Scene, SIZE } from '../canvas';
import { mix, WHITE } from '../color';
import { box, line, oval, path, type Point, polygon, series, TURN } from '../svg';
import { bird, branches, halo, rays, wanderer } from './figures';

export const peaks: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.deep, tones.body, tones.light, tones.bright);
  canvas.specks(40, 200);
  canvas.orb([random.between(180, 460), random.between(190, 260)], random.between(46, 100));
  canvas.ranges(330, 96, 5);
};

export const volcano: Scene = (canvas) => {
  const { random, tones } = canvas;
  const [x, y] = [random.between(260, 380), random.between(230, 280)];
  canvas.sky(tones.ink, tones.deep, tones.body, tones.bright);
  canvas.glow([x, y], 320, tones.light);
  const wind = random.between(-190, 190);
  // Smoke goes from the crater upwards: from `high` 0 to 1 the puffs rise from 24 to 234 above y,
  // their radius grows from 26 to 82 and their sideways scatter from 24 to 114. `wind` is drawn
  // once, outside the loop, so that the whole plume leans one way.
  series(5, (high) => {
    const puffs = series(7, () =>
      oval(
        [
          x + wind * high + random.between(-1, 1) * (24 + high * 90),
          y - 24 - high * 210 + random.between(-24, 24),
        ],
        26 + high * 56,
      ),
    );
    canvas.fill(puffs, mix(tones.bright, tones.ink, 0.25 + high * 0.7), { opacity: 0.85 });
  });
  canvas.ridge(470, 44, mix(tones.deep, tones.body, 0.5));
  // Runs from the left foot over the rim to the right foot. The middle point lies 8 below y, lower
  // than both its neighbours, which makes the dent of the crater.
  const cone: Point[] = [
    [x - 320, 640],
    [x - 130, y + 170],
    [x - 44, y],
    [x, y + 8],
    [x + 42, y - 4],
    [x + 110, y + 150],
    [x + 330, 640],
  ];
  canvas.fill(polygon(cone), canvas.fade(y, SIZE, tones.deep, tones.ink));
  // Six streams fan out from the crater. Squaring `down` keeps them together near the top: the fan
  // is 50 wide at the rim and 350 at the end, before the jitter of 9 to either side.
  const lava = series(6, (side) =>
    line(
      series(12, (down) => [
        x + (side - 0.5) * (50 + down * down * 300) + random.between(-9, 9),
        y + 6 + down * 330,
      ]),
    ),
  );
  canvas.stroke(lava, canvas.fade(y, 600, tones.light, tones.bright, tones.shade), 5);
  canvas.glow([x, y], 100, WHITE);
  canvas.ridge(570, 26, tones.ink);
  canvas.specks(70, 500);
};

export const meadows: Scene = (canvas) => {
  const { random, tones } = canvas;
  const sun: Point = [random.between(190, 450), random.between(230, 300)];
  canvas.sky(tones.shade, tones.bright, tones.light, tones.light);
  rays(canvas, sun, 520);
  canvas.orb(sun, random.between(50, 92));
  // Hills come nearer from level 345 to 565, with taller waves and a darker tone. The order
  // matters, as a near hill has to cover the foot of the one behind it.
  series(6, (near) => {
    const level = 345 + near * 220;
    const color = mix(tones.bright, tones.deep, near);
    canvas.hills(
      level,
      14 + near * 16,
      canvas.fade(level - 30, level + 90, color, mix(color, tones.ink, 0.5)),
      random.between(0.6, 1.3),
    );
  });
  canvas.fill(
    series(7, () =>
      bird([random.between(90, 550), random.between(120, 280)], random.between(9, 22), 0.3),
    ),
    tones.deep,
  );
};

export const sea: Scene = (canvas) => {
  const { random, tones } = canvas;
  // Shared by the orb, the water and the rings, so that all three stay in one column.
  const x = random.between(210, 430);
  canvas.sky(tones.ink, tones.shade, tones.bright, tones.body);
  canvas.specks(70, 300);
  canvas.orb([x, random.between(170, 240)], random.between(44, 84));
  canvas.ridge(338, 44, mix(tones.deep, tones.shade, 0.4));
  canvas.water(366, x);
  // The square widens the gaps outwards: the radii start 20, 27 and end 262, 350. Heights grow
  // from 6 to 90, which keeps the rings flat like ripples seen from the shore.
  const rings = series(8, (wide) => oval([x, 462], 20 + wide * wide * 330, 6 + wide * wide * 84));
  canvas.stroke(rings, canvas.radiance([x, 462], 420, tones.light, 1), 3);
};

export const marsh: Scene = (canvas) => {
  const { random, tones } = canvas;
  const [x, y] = [random.between(340, 440), random.between(190, 240)];
  canvas.sky(tones.ink, tones.deep, tones.body, tones.bright);
  canvas.specks(60, 320);
  canvas.glow([x, y], 270, tones.light, 0.6);
  // A crescent of two arcs between the same ends. The outer one goes the long way round, and the
  // inner one returns on the same side with a smaller bulge. The ends are about 161 apart, so SVG
  // widens the radius of 80 slightly to span them.
  canvas.fill(
    path`M${x + 20} ${y - 96}a98 98 0 1 0 76 142a80 80 0 0 1 -76 -142Z`,
    mix(tones.light, WHITE, 0.5),
  );
  canvas.water(470, x);
  branches(canvas, [random.between(480, 580), 480], 56, mix(tones.deep, tones.shade, 0.6));
  branches(canvas, [random.between(150, 250), 580], 118, tones.ink);
  canvas.ridge(570, 14, tones.ink);
};

export const woods: Scene = (canvas) => {
  const { random, tones } = canvas;
  const clearing = random.between(250, 390);
  canvas.sky(tones.bright, tones.light, tones.bright);
  canvas.glow([clearing, 270], 340, WHITE, 1);
  // Five layers with 11, 9, 7, 5 and 3 places for trunks, whose half width grows from 4 to 34.
  series(5, (near, layer) => {
    const color = mix(tones.bright, tones.ink, 0.1 + near * 0.9);
    const half = 4 + near * near * 30;
    const places = series(11 - layer * 2, (across) => across * SIZE + random.between(-30, 30));
    // Keeps the view to the clearing open: the farthest layer loses only a trunk exactly on it,
    // the nearest any within 130. The path goes down the left edge, flares to three times the
    // width at the ground, and on the way up puts out one branch to the right.
    const trunks = places
      .filter((x) => Math.abs(x - clearing) > near * 130)
      .map(
        (x) =>
          path`M${x - half} 0V470Q${x - half} 590 ${x - half * 3} 640H${x + half * 3}Q${x + half} 590 ${x + half} 470V${random.between(220, 300)}l${half * 2 + 40} -130l${-half * 2 - 40} 90V0Z`,
      );
    canvas.fill(trunks, color);
    canvas.hills(450 + near * 130, 12, color);
    // Painted between the layers, so the two nearest ones still come in front of the figure.
    if (layer === 2) canvas.fill(wanderer([clearing, 526], 86), tones.deep);
  });
  canvas.specks(60);
};

export const greatTree: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.shade, tones.body, tones.bright, tones.light);
  canvas.glow([320, 280], 380, WHITE, 0.8);
  canvas.hills(450, 22, mix(tones.body, tones.light, 0.3));
  canvas.hills(495, 18, tones.shade);
  // `branches` also returns the points where the twigs end, and the leaves are hung on these.
  const tips = branches(canvas, [random.between(290, 350), 570], 112, tones.ink);
  // Four coats of leaves, each smaller and higher than the last: the base radius falls from 30 to
  // 8 while the lift grows to 14. The last coat takes the light tone directly, since `lit * 1.3`
  // would exceed 1 there.
  series(4, (lit) => {
    const crown = tips.map(([x, y]) =>
      oval(
        [x + random.between(-26, 26), y + random.between(-22, 22) - lit * 14],
        random.between(0.6, 1.2) * (30 - lit * 22),
      ),
    );
    canvas.fill(crown, lit < 1 ? mix(tones.deep, tones.bright, lit * 1.3) : tones.light, {
      opacity: 0.9,
    });
  });
  canvas.hills(560, 9, tones.ink, 2);
};

export const citadel: Scene = (canvas) => {
  const { random, tones } = canvas;
  const sun: Point = [random.between(260, 380), 250];
  canvas.sky(tones.deep, tones.body, tones.bright, tones.light);
  canvas.orb(sun, random.between(90, 124));
  halo(canvas, sun, 146);
  canvas.ridge(430, 40, mix(tones.bright, tones.shade, 0.6));
  // Kept as records because walls and windows both need x and top. The middle tower starts at 200
  // and the outer ones at 390, give or take 36, so the skyline peaks in front of the sun.
  const towers = series(9, (across) => {
    const x = sun[0] - 150 + across * 300;
    return {
      x,
      half: random.between(13, 24),
      top: 200 + Math.abs(across - 0.5) * 380 + random.between(-36, 36),
    };
  });
  const walls = towers.map(
    ({ x, half, top }) =>
      path`M${x - half} 600V${top}h-5L${x} ${top - half * 3.4}L${x + half + 5} ${top}h-5V600Z`,
  );
  canvas.fill(walls, canvas.fade(150, 560, tones.deep, tones.ink));
  canvas.fill(
    towers.flatMap(({ x, top }) =>
      series(3, (low) => (random.chance(0.6) ? box(x - 4, top + 20 + low * 100, 8, 17) : '')),
    ),
    tones.light,
  );
  canvas.ridge(540, 28, tones.ink);
};

export const gateway: Scene = (canvas) => {
  const { random, tones } = canvas;
  const pointed = random.between(0.05, 0.5);
  canvas.sky(tones.ink, tones.deep);
  series(8, (far, i) => {
    // Every arch is 0.78 times as wide as the one before: `half` goes from 340 to about 60. Spring
    // and floor close in with it, which draws the passage towards a point in the distance.
    const half = 340 * 0.78 ** i;
    const [spring, floor] = [330 - half * 0.2, 380 + half * 0.8];
    const color = mix(mix(tones.deep, tones.bright, far * 1.2), WHITE, far ** 3);
    const arch = path`M${320 - half} ${floor}V${spring}Q${320 - half} ${spring - half * 0.9} 320 ${spring - half * (1 + pointed)}Q${320 + half} ${spring - half * 0.9} ${320 + half} ${spring}V${floor}Z`;
    canvas.fill(arch, color, {
      stroke: mix(color, i % 2 ? tones.ink : tones.light, 0.4),
      'stroke-width': 2 + half / 26,
    });
  });
  canvas.glow([320, 330], 260, tones.light);
  // The path of light starts at 428, where the smallest arch stands, and is about as wide. These
  // numbers are fixed, so they must follow a change in the count or the ratio of the arches.
  canvas.fill('M262 428H378L520 640H120Z', canvas.radiance([320, 420], 330, tones.light, 0.9));
  canvas.fill(wanderer([random.between(300, 340), 470], 96), tones.ink);
  canvas.specks(30);
};

export const aurora: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.shade);
  canvas.specks(110, 440);
  series(3, (near) => {
    // One phase for a whole curtain. Drawn anew for each thread, it would break the wave into
    // noise.
    const phase = random.between(0, TURN);
    const threads = series(
      90,
      (across) =>
        path`M${across * SIZE} ${230 + near * 110 + Math.sin(across * 6 + phase) * 64}v${-random.between(60, 170)}`,
    );
    canvas.stroke(threads, mix(tones.body, tones.light, near * 0.8), 6, { opacity: 0.42 });
  });
  canvas.glow([320, 380], 330, tones.bright, 0.6);
  canvas.ranges(460, 56, 3);
};
