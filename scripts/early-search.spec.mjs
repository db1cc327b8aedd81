/*
 * Checks that the early search in the real `index.html` goes to the back end that a build names.
 * The page's script is cut out of the HTML, run against stubs, and judged by the URL it fetches.
 */
import { readFileSync } from 'node:fs';
import { addressEarlySearch } from './early-search.mjs';

describe('the first search that index.html sends ahead', () => {
  const source = readFileSync(new URL('../src/index.html', import.meta.url), 'utf8');

  /** Runs the page's script as on a first visit to the cards page, and gives the requested URL. */
  function requestedUrl(html) {
    // Takes the first `try` block up to the first closing brace after its `catch`, so the script
    // must keep that shape.
    const [script] = /try \{[^]*?catch \{[^]*?\}/.exec(html);
    const fetch = vi.fn(async () => ({ ok: true, json: () => ({}) }));
    const stubs = {
      window: {},
      location: { origin: 'https://app.example', pathname: '/cards', search: '' },
      localStorage: { getItem: () => null, setItem: () => {}, removeItem: () => {} },
      setTimeout: () => {},
      fetch,
    };
    // The stubs become the function's parameters and so hide the globals of the same names.
    new Function(...Object.keys(stubs), script)(...Object.values(stubs));
    return fetch.mock.calls[0][0].replace(/\?.*/, '');
  }

  it.each([
    [undefined, 'https://app.example/api/cards/'],
    ['/backend/', 'https://app.example/backend/cards/'],
    ['https://cards.example/v2', 'https://cards.example/v2/cards/'],
  ])('goes to the back end of the build (%s)', (apiUrl, url) => {
    expect(requestedUrl(addressEarlySearch(source, apiUrl))).toBe(url);
  });
});
