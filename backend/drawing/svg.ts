/**
 * Builds SVG markup and path data as plain strings. `line`, `oval` and `box` write their numbers
 * through `path`, and `polygon` closes a `line`; the resulting strings can go into an element's
 * attributes. Angles are in radians and, with y growing downwards, turn clockwise.
 */
export type Point = readonly [x: number, y: number];
export type Attributes = Record<string, string | number | undefined>;

export const TURN = Math.PI * 2;

function written(value: string | number): string {
  return typeof value === 'number' ? String(Math.round(value * 100) / 100) : value;
}

/** One element. Values are ours alone: words of a card enter an image only as outlines. */
export function element(name: string, attributes: Attributes, ...children: string[]): string {
  const list = Object.entries(attributes)
    .flatMap(([key, value]) => (value === undefined ? [] : ` ${key}="${written(value)}"`))
    .join('');
  return children.length ? `<${name}${list}>${children.join('')}</${name}>` : `<${name}${list}/>`;
}

export function picture(
  viewBox: readonly [number, number, number, number],
  ...children: string[]
): string {
  const [, , width, height] = viewBox;
  return element(
    'svg',
    { xmlns: 'http://www.w3.org/2000/svg', viewBox: viewBox.join(' '), width, height },
    ...children,
  );
}

/** Path data with its numbers rounded to whole units. */
export function path(pieces: TemplateStringsArray, ...values: number[]): string {
  // An offset below half a unit is lost here, so small details have to be drawn larger.
  return String.raw({ raw: pieces }, ...values.map(Math.round));
}

export function line(points: readonly Point[]): string {
  return points.map(([x, y], i) => (i ? path`L${x} ${y}` : path`M${x} ${y}`)).join('');
}

export function polygon(points: readonly Point[]): string {
  return `${line(points)}Z`;
}

export function oval([x, y]: Point, across: number, down = across): string {
  // Rounded before doubling, so that both half arcs fit their radius: 10.5 becomes 11 and 22, not
  // 11 and 21. Two arcs are needed, as SVG omits one that ends where it starts.
  const [a, b] = [Math.round(across), Math.round(down)];
  return path`M${x - a} ${y}a${a} ${b} 0 1 0 ${2 * a} 0a${a} ${b} 0 1 0 ${-2 * a} 0Z`;
}

export function box(x: number, y: number, width: number, height: number): string {
  return path`M${x} ${y}h${width}v${height}h${-width}Z`;
}

export function toward([x, y]: Point, angle: number, distance: number): Point {
  return [x + Math.cos(angle) * distance, y + Math.sin(angle) * distance];
}

/** Makes `count` things; `share` runs from 0 for the first to 1 for the last. */
export function series<T>(count: number, make: (share: number, index: number) => T): T[] {
  // The lower bound of 1 gives a single thing the share 0 instead of NaN.
  return Array.from({ length: count }, (_, index) => make(index / Math.max(1, count - 1), index));
}
