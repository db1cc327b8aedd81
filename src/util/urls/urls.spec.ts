/*
 * Pins the exact strings that names and joined paths turn into.
 */
import { Urls } from './urls';

// Only whitespace is trimmed, so hyphens can stay at the ends.
it.each([
  ['  Jace, the Mind Sculptor ', 'jace-the-mind-sculptor'],
  ['Æther Vial!', '-ther-vial-'],
])('writes "%s" for a URL', (name, segment) => {
  expect(Urls.urlify(name)).toBe(segment);
});

it.each([
  [' a// ', '//b', 'a/b'],
  ['a/', '', 'a/'],
  [null, 'b', '/b'],
])('joins %j and %j', (base, path, url) => {
  expect(Urls.appendURI(base, path)).toBe(url);
});
