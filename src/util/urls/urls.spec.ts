import { Urls } from './urls';

it.each([
  ['  Jace, the Mind Sculptor ', 'jace-the-mind-sculptor'],
  ['Æther Vial!', '-ther-vial-'],
])('writes "%s" for an address', (name, segment) => {
  expect(Urls.urlify(name)).toBe(segment);
});

it.each([
  [' a// ', '//b', 'a/b'],
  ['a/', '', 'a/'],
  [null, 'b', '/b'],
])('joins %j and %j', (base, path, address) => {
  expect(Urls.appendURI(base, path)).toBe(address);
});
