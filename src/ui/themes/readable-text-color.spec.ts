/*
 * Checks that a readable or unmeasurable colour is kept, and that another gives way to black or
 * white.
 */
import { readableTextColor } from './readable-text-color';

it.each([
  ['#F2F2F2', '#333333', '#F2F2F2'],
  ['#F2F2F2', '#a4d53f', '#000000'],
  ['#F2F2F2', '#dc2054', '#ffffff'],
  ['var(--ion-color-light)', '#333333', 'var(--ion-color-light)'],
])('draws %s on %s as %s', (color, background, drawn) => {
  expect(readableTextColor(color, background)).toBe(drawn);
});
