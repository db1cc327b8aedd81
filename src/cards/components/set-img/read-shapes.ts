const SVG = 'http://www.w3.org/2000/svg';

const SHAPES = new Set('svg g path circle ellipse rect line polygon polyline'.split(' '));
const GEOMETRY =
  'viewBox transform d points x y width height cx cy r rx ry x1 y1 x2 y2 fill-rule'.split(' ');

/**
 * The outlines of a vector image from outside. They are copied into new elements, so scripts,
 * handlers, links, styles and foreign objects have no way into the page.
 */
export function readShapes(source: string): Element {
  const root = new DOMParser().parseFromString(source, 'image/svg+xml').documentElement;
  if (root.localName !== 'svg' || root.querySelector('parsererror')) {
    throw new Error('Not a vector picture.');
  }
  const picture = copyOf(root);
  const [width, height] = ['width', 'height'].map((side) => parseFloat(root.getAttribute(side)!));
  if (!root.hasAttribute('viewBox') && width && height) {
    picture.setAttribute('viewBox', `0 0 ${width} ${height}`);
  }
  picture.setAttribute('width', '100%');
  picture.setAttribute('height', '100%');
  picture.setAttribute('fill', 'none');
  return picture;
}

function copyOf(shape: Element): Element {
  const copy = document.createElementNS(SVG, shape.localName);
  for (const name of GEOMETRY) {
    const value = shape.getAttribute(name);
    if (value !== null) copy.setAttribute(name, value);
  }
  for (const child of Array.from(shape.children)) {
    if (SHAPES.has(child.localName)) copy.append(copyOf(child));
  }
  return copy;
}
