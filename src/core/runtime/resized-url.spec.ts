/*
 * Pins down the exact text of proxy addresses, including the order of their keys, and checks that
 * the original image is found again in addresses that are already wrapped or malformed.
 */
import { resizedUrl, type ResizeOptions } from './resized-url';

const PROXY = 'https://proxy.test/?url=';
const PICTURE = 'https://cards.test/a.jpg?1';
const resize = (source: string, options: ResizeOptions = {}) =>
  resizedUrl(PROXY, source, options, 2);
/**
 * Reads the source back as a proxy would, with the encoding undone.
 */
const sourceOf = (source: string) => new URL(resize(source)).searchParams.get('url');

describe('resizedUrl', () => {
  // Zero and empty values leave their key out, and without a fit "we" is dropped too. The default
  // image is encoded, so its own "&w=9" cannot pass for a width.
  it.each<[ResizeOptions, string]>([
    [{}, '&q=95&l=6&fit=cover&dpr=2'],
    [{ quality: 0, fit: '', enlargement: false }, '&l=6&dpr=2'],
    [
      { defaultImage: 'https://a.test/?x&w=9' },
      '&q=95&l=6&fit=cover&dpr=2&default=https%3A%2F%2Fa.test%2F%3Fx%26w%3D9',
    ],
    [
      {
        width: 90,
        height: 67.5,
        blur: 3,
        background: '000000',
        brightness: 2,
        saturation: 4,
        enlargement: false,
        interlacing: true,
      },
      '&q=95&l=6&bg=000000&blur=3&mod=2&sat=4&h=67.5&w=90&fit=cover&we&li&dpr=2',
    ],
  ])('writes %j', (options, query) => {
    expect(resize(PICTURE, options)).toBe(PROXY + encodeURIComponent(PICTURE) + query);
  });

  // The first source is wrapped twice and must be unwrapped twice. In the third only the first
  // "http" counts, and the stray "%" of the fourth must not make decoding fail.
  it.each([
    [PROXY + encodeURIComponent(resize(PICTURE)) + '&w=1', PICTURE],
    [`url(${PICTURE}`, PICTURE],
    ['https://a.test/?from=http://b.test', 'https://a.test/?from=http://b.test'],
    [`${PROXY}https://a.test/100%`, 'https://a.test/100%'],
    ['/pictures/a.jpg', '/pictures/a.jpg'],
  ])('finds the image in %s', (source, picture) => expect(sourceOf(source)).toBe(picture));
});
