/*
 * Paints wonders and single objects, one function to a scene, in layers from the sky forwards.
 * Many scenes stack the same shape in ever smaller or brighter copies, so the order of a loop
 * decides what stays visible. Random values drawn before a loop are common to all its copies,
 * while those drawn inside differ from copy to copy. Be careful to keep a draw on its side of the
 * loop when changing a scene.
 */
import { CENTRE, type Scene } from '../canvas';
import { mix, WHITE } from '../color';
import { box, line, oval, path, type Point, polygon, series, toward, TURN } from '../svg';
import { blade, halo, MIRRORED, rays } from './figures';

export const blaze: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.shade);
  canvas.glow([320, 400], 400, tones.body, 1);
  const phase = random.between(0, TURN);
  // From the widest, darkest flames to the white core: 26 tongues fall to 10, the spread to either
  // side from 230 to 46, and the stroke from 15 to 5.
  [tones.shade, tones.body, tones.bright, tones.light, WHITE].forEach((color, heat) => {
    const tongues = series(26 - heat * 4, () => {
      let at: Point = [320 + random.between(-1, 1) * (230 - heat * 46), random.between(480, 640)];
      // Each step starts where the last one ended, 17 units on. The angle is straight up, plus a
      // sway that depends on the place, so that neighbours bend alike, plus a pull to the middle:
      // at x = 90 it is half a radian to the right.
      return line(
        series(
          random.whole(12, 28 - heat * 2),
          () =>
            (at = toward(
              at,
              -TURN / 4 + 0.7 * Math.sin(at[0] / 70 + at[1] / 76 + phase) + (320 - at[0]) / 460,
              17,
            )),
        ),
      );
    });
    canvas.stroke(tongues, color, 15 - heat * 2.5, { opacity: 0.9 });
  });
  canvas.specks(90, 480);
};

export const storm: Scene = (canvas) => {
  const { random, tones } = canvas;
  const x = random.between(250, 390);
  canvas.sky(tones.deep, tones.shade, tones.body);
  canvas.glow([x, 300], 340, tones.bright);
  // Returns the start and then one point for each step, so 16 steps give 17 points. `lean` is the
  // steady drift sideways.
  const bolt = (from: Point, steps: number, lean: number) => {
    let at = from;
    return [
      from,
      ...series(
        steps,
        () => (at = [at[0] + lean + random.between(-28, 28), at[1] + random.between(18, 38)]),
      ),
    ];
  };
  const main = bolt([x, 110], 16, 0);
  // Points 2, 5, 8, 11 and 14 of the main bolt get a fork. The index in `map` counts the forks,
  // not the points, so they lean left and right in turn.
  const forks = main
    .filter((_, i) => i % 3 === 2)
    .map((from, i) => line(bolt(from, 6, i % 2 ? 20 : -20)));
  canvas.stroke([line(main), ...forks], tones.light, 20, { opacity: 0.22 });
  canvas.stroke(forks, tones.light, 3);
  canvas.stroke(line(main), WHITE, 8);
  // The clouds come after the bolt to hide its upper end, which starts at 110, within their
  // height.
  series(3, (near) => {
    const clouds = series(11, (across) =>
      oval([across * 640, 120 - near * 80 + random.between(-30, 30)], random.between(44, 80)),
    );
    canvas.fill(clouds, mix(tones.shade, tones.ink, 0.2 + near * 0.7), { opacity: 0.92 });
  });
  canvas.ranges(510, 30, 2);
};

export const vortex: Scene = (canvas) => {
  const { random, tones } = canvas;
  const eye: Point = [random.between(270, 370), random.between(270, 340)];
  const [twist, flat] = [random.between(3, 6), random.between(0.6, 1)];
  canvas.sky(tones.ink, tones.deep, tones.ink);
  canvas.glow(eye, 400, tones.body, 1);
  [tones.shade, tones.body, tones.bright, tones.light].forEach((color, lit) => {
    const arms = series(12, () => {
      const [start, reach] = [random.between(0, TURN), random.between(0.6, 1) * (520 - lit * 80)];
      return line(
        series(44, (out) => {
          // Worked out around the origin and moved to the eye afterwards, so that `flat` squashes
          // the spiral only and does not shift its centre.
          const [x, y] = toward([0, 0], start + out * twist, 22 + out * out * reach);
          return [eye[0] + x, eye[1] + y * flat];
        }),
      );
    });
    // The width falls from 14 to 2.6 over four tones. A fifth one would make it negative.
    canvas.stroke(arms, color, 14 - lit * 3.8, { opacity: 0.8 });
  });
  canvas.glow(eye, 130, WHITE, 1);
  canvas.specks(80);
};

export const comets: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.body);
  canvas.specks(120, 480);
  // Shared by all comets, so that their tails run parallel, up and to the right.
  const angle = random.between(-1, -0.55);
  series(5, (near) => {
    const head: Point =
      near < 1
        ? [random.between(60, 560), random.between(130, 400)]
        : [random.between(200, 290), 360];
    // The fourth power keeps the others small beside the last: the sizes are about 4, 4.1, 5.5,
    // 11.6 and 28.
    const size = 4 + near ** 4 * 24;
    // A triangle as wide at its base as the head, with its point 22 sizes away. The fill fades
    // over the same length, and the head is painted last to cover the blunt base.
    const tail = polygon([
      toward(head, angle - TURN / 4, size),
      toward(head, angle, size * 22),
      toward(head, angle + TURN / 4, size),
    ]);
    canvas.fill(tail, canvas.radiance(head, size * 22, tones.light, 1));
    canvas.glow(head, size * 7, tones.bright);
    canvas.fill(oval(head, size), WHITE);
  });
  canvas.ranges(490, 40, 2);
};

export const tome: Scene = (canvas) => {
  const { tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.shade);
  canvas.glow([320, 400], 400, tones.bright);
  rays(canvas, [320, 420], 520);
  halo(canvas, [320, 250], canvas.random.between(40, 80));
  canvas.fill(box(0, 470, 640, 170), canvas.fade(470, 640, tones.deep, tones.ink));
  // Pages pile up from the lowest to the highest. A step raises them by about 5 at the spine and
  // 13 at the outer edge, less than their thickness, so only a rim of the page below remains in
  // view. The path is one leaf, from 320 to 540, and the second pass reuses it with MIRRORED.
  series(6, (upper) => {
    const lift = upper * 46;
    const leaf = path`M320 ${490 - lift * 0.5}C380 ${430 - lift} 460 ${424 - lift} ${540 - lift * 0.6} ${456 - lift * 1.4}l-8 28C450 ${456 - lift} 380 ${462 - lift} 320 ${514 - lift * 0.5}Z`;
    for (const side of [{}, MIRRORED]) canvas.fill(leaf, mix(tones.body, WHITE, upper), side);
  });
  canvas.specks(110, 430);
};

export const bloom: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.ink);
  canvas.glow(CENTRE, 380, tones.shade, 1);
  const [count, plump] = [random.whole(7, 15), random.between(0.2, 0.36)];
  series(6, (inner, ring) => {
    const length = 280 - inner * 216;
    // Two ramps that meet at the bright tone: just below 0.5 the first nears its end, and at 0.5
    // the second starts from 0. The innermost ring gets 0.9 of the way to white.
    const color =
      inner < 0.5
        ? mix(tones.shade, tones.bright, inner * 2)
        : mix(tones.bright, WHITE, inner * 1.8 - 0.9);
    // Half a step of turn for each ring puts petals over the gaps of the ring outside. With 8
    // petals, 45 degrees apart, ring 1 is turned by 22.5 degrees and ring 2 is in line with ring 0
    // again.
    const petals = series(count, (_, i) =>
      blade(CENTRE, ((i + ring / 2) / count) * TURN, length, length * plump),
    );
    canvas.fill(petals, color, { stroke: mix(color, tones.ink, 0.5), 'stroke-width': 2.5 });
  });
  canvas.glow(CENTRE, 110, WHITE, 1);
  canvas.specks(50);
};

export const orrery: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep, tones.shade);
  canvas.glow(CENTRE, 360, tones.body);
  canvas.specks(90);
  series(7, (outer, i) => {
    const [across, down] = [70 + outer * 180, (70 + outer * 180) * random.between(0.3, 0.62)];
    // The planet is placed on the level ellipse and gets the same rotation as its orbit. Without
    // it on both, the planet would leave its line.
    const transform = `rotate(${random.whole(0, 180)} ${CENTRE.join(' ')})`;
    canvas.stroke(
      oval(CENTRE, across, down),
      mix(tones.bright, tones.light, outer),
      i % 3 ? 2.5 : 7,
      { transform },
    );
    const angle = random.between(0, TURN);
    const planet: Point = [
      CENTRE[0] + Math.cos(angle) * across,
      CENTRE[1] + Math.sin(angle) * down,
    ];
    canvas.fill(
      oval(planet, random.between(8, 21)),
      canvas.fade(planet[1] - 20, planet[1] + 20, WHITE, tones.shade),
      { transform },
    );
  });
  canvas.orb(CENTRE, 38);
};

export const lantern: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.deep);
  // The arches share the centre 320, 330 and shrink from a half width of 300 to 100, so the outer
  // ones must be painted first.
  series(6, (inner) => {
    const half = 300 - inner * 200;
    canvas.fill(
      path`M${320 - half} 640V330a${half} ${half} 0 0 1 ${half * 2} 0V640Z`,
      mix(tones.deep, tones.body, inner),
      { stroke: tones.body },
    );
  });
  canvas.glow([320, 330], 330, tones.light);
  rays(canvas, [320, 330], 330);
  const [top, foot] = [random.between(40, 62), random.between(44, 70)];
  const glass = polygon([
    [320 - top, 246],
    [320 + top, 246],
    [320 + foot, 400],
    [320 - foot, 400],
  ]);
  canvas.fill(glass, canvas.fade(246, 400, tones.bright, WHITE, tones.light));
  canvas.stroke([glass, 'M320 0V216M302 246V400M338 246V400'], tones.ink, 7);
  // Roof and base as two closed shapes in one path. The roof juts out 8 beyond the glass on either
  // side, the base 10.
  canvas.fill(
    path`M${312 - top} 248L320 204L${328 + top} 248ZM${310 - foot} 398H${330 + foot}l-16 28H${326 - foot}Z`,
    tones.ink,
  );
  canvas.glow([320, 335], 100, WHITE, 0.8);
};

export const crystals: Scene = (canvas) => {
  const { random, tones } = canvas;
  const root: Point = [320, 540];
  canvas.sky(tones.ink, tones.deep, tones.shade);
  canvas.glow([320, 340], 360, tones.bright);
  // Goes from the outside in, so that the upright crystal, also the longest before the random
  // factor, ends up in front.
  for (const lean of [-0.95, 0.9, -0.6, 0.55, -0.3, 0.28, 0]) {
    const angle = -TURN / 4 + lean + random.between(-0.07, 0.07);
    const length = (410 - Math.abs(lean) * 200) * random.between(0.85, 1.05);
    const [tip, neck] = [toward(root, angle, length), toward(root, angle, length * 0.8)];
    // A crystal is two halves that share the line from root to tip, one light and one dark. For a
    // length of 400 the neck lies 320 along the axis and 48 to the side.
    for (const side of [-1, 1]) {
      const edge = (at: Point, width: number) => toward(at, angle + (side * TURN) / 4, width);
      const paint =
        side < 0
          ? canvas.fade(tip[1], 540, WHITE, tones.bright, tones.shade)
          : canvas.fade(tip[1], 540, tones.bright, tones.deep);
      canvas.fill(polygon([root, edge(root, 22), edge(neck, length * 0.12), tip]), paint);
    }
  }
  canvas.ridge(530, 20, tones.ink);
  canvas.specks(70, 520);
};

export const sword: Scene = (canvas) => {
  const { random, tones } = canvas;
  canvas.sky(tones.ink, tones.shade, tones.bright);
  rays(canvas, [320, 240], 500);
  halo(canvas, [320, 240], random.between(90, 130));
  canvas.ranges(460, 44, 2);
  canvas.fill('M320 236H298V520L320 570Z', WHITE);
  canvas.fill('M320 236H342V520L320 570Z', tones.bright);
  // The tilt is drawn once for both arms, which keeps the guard symmetrical. It starts 8 left of
  // the middle, so that the arms overlap there and leave no gap.
  const guard = blade([312, 232], random.between(-0.35, 0.35), 104, 24);
  for (const side of [{}, MIRRORED]) canvas.fill(guard, tones.ink, side);
  canvas.fill([box(309, 146, 22, 92), oval([320, 138], 19)], tones.ink);
  canvas.fill(oval([320, 230], 9), tones.light);
  canvas.ridge(530, 16, tones.ink);
};
