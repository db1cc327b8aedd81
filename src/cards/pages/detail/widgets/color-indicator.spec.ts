/*
 * Checks the title and the slice order of the dot that colorIndicatorOf draws, reading the colours
 * back out of the gradient, and that input without a colour gives null.
 */
import { colorIndicatorOf } from './color-indicator';

it.each([
  ['{g}', 'Green', 'g'],
  [['B', '', 'W'], 'Black, White', 'wb'],
  [['W', 'G'], 'White, Green', 'gw'],
  [['U', 'R', 'B'], 'Blue, Black, Red', 'ubr'],
  [[...'GRBUW'], 'All', 'wubrg'],
  [[...'WUB'], 'White, Blue, Black', 'm'],
])('the colours %j are titled "%s" and drawn as %s', (colors, names, slices) => {
  const indicator = colorIndicatorOf(colors);
  expect(indicator?.title).toBe(`Color Indicator: ${names}`);
  expect(indicator?.background.match(/(?<=mana-)\w/g)?.join('')).toBe(slices);
});

it('has no dot without a colour', () => {
  expect([undefined, [], ['']].map(colorIndicatorOf)).toEqual([null, null, null]);
});
