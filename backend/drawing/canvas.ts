import type { SeededRandom } from '../random/seeded-random';
import { mix, type Palette, WHITE } from './color';
import {
  type Attributes,
  box,
  element,
  oval,
  path,
  type Point,
  polygon,
  series,
  TURN,
} from './svg';

export const SIZE = 640;
export const CENTRE: Point = [320, 310];

type Stop = [offset: number, color: string, opacity?: number];
type Shapes = string | string[];

export type Scene = (canvas: Canvas) => void;

/**
 * A square on which a scene is painted from back to front. Shapes of one paint share one element,
 * since a browser pays for every element of every image in a grid.
 */
export class Canvas {
  private readonly parts: string[] = [];
  private gradients = 0;

  constructor(
    readonly random: SeededRandom,
    readonly tones: Palette,
    /** Keeps the gradients of two scenes in one image apart. */
    private readonly prefix: string,
  ) {}

  toString(): string {
    return this.parts.join('');
  }

  fill(shapes: Shapes, fill: string, more: Attributes = {}): void {
    this.parts.push(element('path', { d: [shapes].flat().join(''), fill, ...more }));
  }

  stroke(shapes: Shapes, stroke: string, width: number, more: Attributes = {}): void {
    const round = { 'stroke-linecap': 'round', 'stroke-linejoin': 'round' };
    this.fill(shapes, 'none', { stroke, 'stroke-width': width, ...round, ...more });
  }

  /** A paint that runs through the colours from `top` to `bottom`. */
  fade(top: number, bottom: number, ...colors: string[]): string {
    const stops = colors.map((color, i): Stop => [i / (colors.length - 1), color]);
    return this.gradient('linearGradient', { x2: 0, y1: top, y2: bottom }, stops);
  }

  /** A paint that is strongest at one point and thins out to nothing. */
  radiance([cx, cy]: Point, r: number, color: string, opacity: number): string {
    const stops: Stop[] = [
      [0, color, opacity],
      [0.4, color, opacity * 0.42],
      [1, color, 0],
    ];
    return this.gradient('radialGradient', { cx, cy, r }, stops);
  }

  sky(...colors: string[]): void {
    this.fill(box(0, 0, SIZE, SIZE), this.fade(0, SIZE, ...colors));
  }

  glow(centre: Point, radius: number, color: string, opacity = 0.85): void {
    this.fill(oval(centre, radius), this.radiance(centre, radius, color, opacity));
  }

  /** A sun or a moon, with its halo. */
  orb(centre: Point, radius: number): void {
    const { light } = this.tones;
    this.glow(centre, 180 + radius * 1.5, light, 0.8);
    this.fill(
      oval(centre, radius),
      this.fade(centre[1] - radius, centre[1] + radius, WHITE, light),
    );
  }

  /** Stars, sparks or dust, in three sizes, down to the height `bottom`. */
  specks(count: number, bottom = SIZE): void {
    const { random, tones } = this;
    for (const size of [2, 3.5, 6]) {
      const dots = series(
        Math.ceil(count / size),
        () => path`M${random.between(0, SIZE)} ${random.between(0, bottom)}h0`,
      );
      this.stroke(dots, tones.light, size, { opacity: 0.5 + size / 16 });
    }
  }

  /** Jagged land from about the height `level` down. */
  ridge(level: number, height: number, paint: string): void {
    let heights = series(4, () => level + this.random.between(-height, height));
    for (let reach = height * 0.55; heights.length < 40; reach *= 0.52) {
      heights = heights.flatMap((y, i, all) => {
        const next = all[i + 1];
        return next === undefined ? y : [y, (y + next) / 2 + this.random.between(-reach, reach)];
      });
    }
    this.land(heights, paint);
  }

  /** Rolling land, or water, from about the height `level` down. */
  hills(level: number, height: number, paint: string, waves = 1.2): void {
    const phase = this.random.between(0, TURN);
    const rise = (angle: number) =>
      0.7 * Math.sin(angle + phase) + 0.3 * Math.sin(angle * 2.3 + phase * 3);
    this.land(
      series(48, (share) => level + height * rise(share * TURN * waves)),
      paint,
    );
  }

  /** Ranges one before the other, the nearest darkest. */
  ranges(level: number, height: number, count: number): void {
    const { bright, body, ink } = this.tones;
    series(count, (near) => {
      const top = level + near * (590 - level);
      const color = mix(body, ink, 0.2 + near * 0.8);
      this.ridge(
        top,
        height * (1 - near * 0.55),
        this.fade(top - height, top + 170, color, mix(color, bright, 0.45 * (1 - near))),
      );
    });
  }

  /** Still water from `level` down, with the broken mirror image of a light above `x`. */
  water(level: number, x: number): void {
    const { random, tones } = this;
    this.fill(
      box(0, level, SIZE, SIZE - level),
      this.fade(level, SIZE, tones.body, tones.deep, tones.ink),
    );
    const glints = series(26, (near) => {
      const width = random.between(24, 70 + near * 130);
      return path`M${x - width / 2 + random.between(-24, 24)} ${level + 6 + near * (620 - level)}h${width}`;
    });
    this.stroke(glints, this.fade(level, SIZE + 60, WHITE, tones.bright, tones.deep), 3);
  }

  vignette(): void {
    const stops: Stop[] = [
      [0.5, this.tones.ink, 0],
      [1, this.tones.ink, 0.55],
    ];
    this.fill(
      box(0, 0, SIZE, SIZE),
      this.gradient('radialGradient', { cx: 320, cy: 310, r: 470 }, stops),
    );
  }

  private land(heights: number[], paint: string): void {
    const crest = heights.map((y, i): Point => [(i / (heights.length - 1)) * SIZE, y]);
    this.fill(polygon([...crest, [SIZE, SIZE], [0, SIZE]]), paint);
  }

  private gradient(kind: string, place: Attributes, stops: Stop[]): string {
    const id = this.prefix + this.gradients++;
    const children = stops.map(([offset, color, opacity]) =>
      element('stop', { offset, 'stop-color': color, 'stop-opacity': opacity }),
    );
    this.parts.push(element(kind, { id, gradientUnits: 'userSpaceOnUse', ...place }, ...children));
    return `url(#${id})`;
  }
}
