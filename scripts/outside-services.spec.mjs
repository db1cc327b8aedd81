/*
 * Checks what the settings switch on: the script origins that the page's policy admits, and the
 * Firebase files that the offline copy leaves out.
 */
import { scriptOriginsOf, switchedOffFiles } from './outside-services.mjs';

describe('scriptOriginsOf', () => {
  // An address without its ID adds nothing, nor does a path such as `/own/tag.js`, which has no
  // origin. One that begins with `//` is read as https and keeps its port.
  it.each([
    [{ SUPPORT_CHAT_SCRIPT_URL: 'https://chat.example/w/', ANALYTICS_ID: '' }, []],
    [{ ANALYTICS_ID: 'a', ANALYTICS_SCRIPT_URL: '/own/tag.js' }, []],
    [
      { SUPPORT_CHAT_ID: 'a', SUPPORT_CHAT_SCRIPT_URL: '//chat.example:8443/w/' },
      ['https://chat.example:8443'],
    ],
    [{ FIREBASE_API_KEY: 'a' }, ['https://accounts.google.com', 'https://apis.google.com']],
    [{ ANALYTICS_ID: 'a' }, expect.arrayContaining(['https://*.google-analytics.com'])],
  ])('admits only what %j switches on', (settings, origins) => {
    expect(scriptOriginsOf(settings)).toEqual(origins);
  });
});

it('leaves Firebase out of the offline copy unless it is set up', () => {
  const holding = (bytesInOutput) => ({
    inputs: { 'node_modules/@firebase/auth/index.js': { bytesInOutput } },
  });
  // Both files list Firebase among their inputs, but none of its bytes ended up in `main.js`.
  const stats = { outputs: { 'auth.js': holding(90), 'main.js': holding(0) } };
  expect(switchedOffFiles(stats, {})).toEqual(['auth.js']);
  expect(switchedOffFiles(stats, { FIREBASE_API_KEY: 'a' })).toEqual([]);
});
