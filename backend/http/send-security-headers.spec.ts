/*
 * Checks the headers of the application's page and of a page that the back end builds itself, then
 * the script hosts that the settings refuse. The header tests share one back end, which serves a
 * throwaway build folder and is started once before them.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { buildBulkCard, TestBackend } from '#backend/testing';
import { readSettings } from '../settings';

describe('the security headers', () => {
  const folder = mkdtempSync(`${tmpdir()}/quivane-`);
  let backend: TestBackend;
  const headersOf = async (path: string) =>
    Object.fromEntries((await backend.request(`GET ${path}`)).headers);

  beforeAll(async () => {
    // Only the inline script gets a hash; the other has no content and is covered by 'self'.
    // Changing a character of the inline one changes the hash expected below.
    const page = `<script>alert('Hello, world.');</script><script src="main.js"></script>`;
    writeFileSync(`${folder}/index.html`, page);
    writeFileSync(`${folder}/.script-origins.json`, '["https://chat.example"]');
    backend = await TestBackend.start({
      cards: [buildBulkCard({ name: 'Bear' })],
      settings: { APP_DIR: folder, SCRIPT_HOSTS: 'a.example, https://*.b.example' },
    });
  });
  afterAll(async () => {
    await backend.stop();
    rmSync(folder, { recursive: true });
  });

  // The last path matches no file, so it gets `index.html` as a route, with the same policy.
  it.each(['/', '/index.html', '/decks/x'])(
    'limit the scripts of %s, and no more',
    async (path) => {
      const headers = await headersOf(path);
      expect(headers).toMatchObject({
        'x-content-type-options': 'nosniff',
        'referrer-policy': 'strict-origin-when-cross-origin',
        'content-security-policy':
          "object-src 'none'; base-uri 'self'; script-src 'self' " +
          "'sha256-qznLcsROx4GACP2dm0UCKCzCG+HiZ1guq6ZZDob/Tng=' " +
          'https://chat.example a.example https://*.b.example',
      });
      // Tests names alone, so "cross-origin" in the value of `referrer-policy` doesn't count.
      const further = /frame-options|strict-transport|cross-origin/;
      expect(Object.keys(headers).filter((name) => further.test(name))).toEqual([]);
    },
  );

  // `sendHtmlPage` replaces the general `referrer-policy`, while `nosniff` stays from the hook
  // that runs on every request.
  it("leave the back end's own pages their policy", async () => {
    const { email } = await backend.signUp();
    const { headers } = await fetch(await backend.mailLink(email, 'verify'));
    expect(Object.fromEntries(headers)).toMatchObject({
      'x-content-type-options': 'nosniff',
      'referrer-policy': 'no-referrer',
      'content-security-policy': expect.stringMatching(/^default-src 'none'/),
    });
  });

  // A semicolon would end the `script-src` directive early, and `*` would admit scripts from any
  // host.
  it.each(["'unsafe-inline'", 'a.example;', '*'])('take %s for no host', (host) => {
    expect(() => readSettings({ SCRIPT_HOSTS: host })).toThrow('SCRIPT_HOSTS');
  });
});
