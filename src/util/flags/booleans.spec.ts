/*
 * Checks both readings of a flag side by side: the text "1" is neither true nor false, while the
 * number 1 is true.
 */
import { Booleans } from './booleans';

it.each([
  ['', true, false],
  [' Yes ', true, false],
  [' OFF ', false, true],
  ['1', false, false],
  [1, true, false],
  [null, false, true],
])('reads the flag %j', (value, isTrue, isFalse) => {
  expect(Booleans.isTrueProperty(value)).toBe(isTrue);
  expect(Booleans.isFalseProperty(value)).toBe(isFalse);
});
