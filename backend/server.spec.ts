/*
 * Starts a back end on a temporary folder, with a tiny build of the application and a catalogue of
 * one card, and checks its answers over HTTP. The tests share this server and cover the
 * application's files, refused bodies, other origins, pictures, the form bridge and announcements,
 * then the start-up messages. The last two restart it with other settings, so a test added after
 * them can't count on those of `beforeAll`.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { tmpdir } from 'node:os';
import { brotliCompressSync } from 'node:zlib';
import { buildBulkCard, TestBackend } from '#backend/testing';
import { formBridgeCheck } from '#util';

describe('the server', () => {
  const folder = mkdtempSync(`${tmpdir()}/quivane-`);
  // The query at the end belongs to the address: the redirect below must return it unchanged.
  const picture = 'https://pictures.example/bear.jpg?1';
  const bear = buildBulkCard({
    name: 'Bear',
    prices: { usd: '1' },
    image_uris: { large: picture },
  });
  let backend: TestBackend;

  beforeAll(async () => {
    mkdirSync(`${folder}/app`);
    // Lies beside `app`, not in it, so a path that climbs out of the build would reach it.
    writeFileSync(`${folder}/secret.txt`, 'secret');
    writeFileSync(`${folder}/app/index.html`, 'the application');
    for (const name of ['main-AB12CD34.js', 'offline-fallback.js'])
      writeFileSync(`${folder}/app/${name}`, 'run();'.repeat(500));
    writeFileSync(`${folder}/app/chunk-AB12CD34.js`, 'plain');
    // The copy holds another text than the file itself, so that a reply shows which of the two was
    // sent.
    writeFileSync(`${folder}/app/chunk-AB12CD34.js.br`, brotliCompressSync('compressed ahead'));
    backend = await TestBackend.start({
      cards: [bear],
      settings: { APP_DIR: `${folder}/app`, PICTURES: 'remote' },
    });
  });
  afterAll(async () => {
    await backend.stop();
    rmSync(folder, { recursive: true });
  });

  // Paths of the application's own pages get index.html, even with a dot in a name or ".js" in the
  // query. A missing script or API path must get a 404 instead, since a page in its place would be
  // read as code or data. Refusals carry a JSON message.
  it.each([
    ['GET /', 200],
    ['GET /cards/tst/1/Dr.%20Bear', 200],
    ['GET /decks(detail:cards/x)?a=b.js', 200],
    ['GET /decks(detail:cards/x//tools:tools/life)', 200],
    ['GET /cards(detail:cards/details/tst/2/Fire%20%2F%2F%20Ice)', 200],
    ['GET /missing.js', 404],
    ['GET /api/missing', 404],
    ['GET /api/cards/missing', 404],
    ['GET /api/v1/missing', 404],
    ['POST /cards', 404],
    ['POST /api/v1/auth/google/authenticate', 501],
  ])('answers %s with %i', async (line, status) => {
    const reply = await backend.request(line);
    expect(reply).toMatchObject({
      status,
      body: status === 200 ? 'the application' : { message: expect.any(String) },
    });
  });

  it.each(['/../secret.txt', '/%2e%2e/secret.txt', '/..%2fsecret.txt', '/%00.txt', '/%'])(
    'refuses the path %s',
    async (path) => {
      // Unlike fetch, this sends the path as it stands.
      const status = await new Promise((resolve) =>
        get(backend.url, { path }, (reply) => resolve(reply.resume().statusCode)),
      );
      // Which refusal comes depends on the path: "/%" is malformed, while others are well formed
      // but lead outside.
      expect([400, 403, 404]).toContain(status);
    },
  );

  // A name with a hash changes with its content, so it may be kept for good. A fixed name must be
  // asked for again, or an old copy would outlive a new build.
  it('compresses files, and says of each how it may be kept', async () => {
    const { headers } = await backend.request('GET /main-AB12CD34.js');
    expect(headers.get('content-encoding')).toMatch(/gzip|br/);
    expect(headers.get('cache-control')).toContain('immutable');
    const cachingOf = async (path: string) =>
      (await backend.request(`GET ${path}`)).headers.get('cache-control');
    expect(await cachingOf('/offline-fallback.js')).toBe('no-cache');
    expect(await cachingOf('/decks')).toBe('no-store');
  });

  // `fetch` unpacks the reply itself, so the texts can be compared directly. The type must be that
  // of the script, not of the ".br" file, and `vary` keeps a cache from giving the compressed copy
  // to a client that can't read it.
  it.each([
    ['gzip, br', 'compressed ahead'],
    ['gzip', 'plain'],
  ])("sends the build's compressed copy if %s includes it", async (encodings, text) => {
    const reply = await fetch(`${backend.url}/chunk-AB12CD34.js`, {
      headers: { 'accept-encoding': encodings },
    });
    expect(await reply.text()).toBe(text);
    expect(Object.fromEntries(reply.headers)).toMatchObject({
      'content-type': expect.stringContaining('javascript'),
      'cache-control': expect.stringContaining('immutable'),
      vary: expect.stringContaining('accept-encoding'),
    });
  });

  // The nested body is valid JSON and far below the size limit, so only its depth can be the
  // reason for the refusal.
  it.each([
    ['cut off', '{"q": [', 400],
    ['of the wrong form', '{"q": [{}]}', 400],
    ['poisoned', '{"__proto__": {}}', 400],
    ['nested without end', `{"x": ${'['.repeat(50_000)}${']'.repeat(50_000)}}`, 400],
  ])('explains why it refuses a body that is %s', async (_, body, status) => {
    const reply = await fetch(`${backend.api}/cards/`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body,
    });
    expect([reply.status, await reply.json()]).toEqual([status, { message: expect.any(String) }]);
  });

  // Announces 1 GiB but sends no body, so the 413 has to come from the header alone. A server that
  // waited for the bytes would leave this test hanging.
  it('refuses an oversized body before it is sent', async () => {
    const headers = { 'content-type': 'application/json', 'content-length': 2 ** 30 };
    const status = await new Promise((resolve) =>
      get(`${backend.api}/cards/`, { method: 'POST', headers }, (reply) =>
        resolve(reply.resume().statusCode),
      ),
    );
    expect(status).toBe(413);
  });

  // Here 32 MiB really are sent, against a limit of 4 MiB. If the server cut the connection before
  // its reply was read, `fetch` would reject and there would be no status to compare.
  it('refuses an oversized body also while it is being sent, without breaking the line', async () => {
    const headers = { 'content-type': 'application/json' };
    const body = JSON.stringify('x'.repeat(2 ** 25));
    const { status } = await fetch(`${backend.api}/cards/`, { method: 'POST', headers, body });
    expect(status).toBe(413);
  });

  it('admits other origins only on this machine', async () => {
    const admitted = async (origin: string) =>
      (
        await fetch(`${backend.api}/cards/`, { method: 'OPTIONS', headers: { origin } })
      ).headers.get('access-control-allow-origin');
    expect(await admitted('http://localhost:4200')).toBe('http://localhost:4200');
    // This host only begins with "localhost", so comparing beginnings would wrongly admit it.
    expect(await admitted('http://localhost.example.org')).toBeNull();
  });

  it('redirects to remote images only on the hosts of the catalogue', async () => {
    const resize = (url: string) =>
      backend.request(`GET /api/images/resize/?url=${encodeURIComponent(url)}&q=95&we`);
    expect((await resize(picture)).headers.get('location')).toBe(picture);
    // The first only begins like the catalogue's host, the second has that host as a user name
    // before the "@", and the third has no scheme.
    for (const url of [
      'https://pictures.example.org/a.jpg',
      'https://pictures.example@evil.example/',
      '//evil.example',
    ]) {
      expect((await resize(url)).status).toBe(404);
    }
  });

  it('invents no price history for real cards', async () => {
    const card = await backend.request<{ doc: object }>(`GET /api/cards/${bear.id}`);
    // The card was given its picture at the top level, but is served with it on its single face.
    expect(card.body.doc).toMatchObject({ card_faces: [{ image_uris: { large: picture } }] });
    expect(card.body.doc).not.toHaveProperty('price_motion');
    expect((await backend.request('GET /api/cards/movers')).body).toHaveProperty(
      'doc.categories',
      {},
    );
    expect(
      (await backend.request('POST /api/cards/movers/bulk', { body: { ids: [bear.id] } })).body,
    ).toHaveProperty('docs', []);
  });

  it('turns a URL into a posted form, with everything escaped', async () => {
    let f = JSON.stringify({ list: '1 "Bear"><script>' });
    // The default for `k` is worked out at each call from the current `f`. After `f` changes
    // below, the check still fits, so the refusal there is due to the content alone. The same
    // holds for the "javascript:" address.
    const submit = (a: string, k = formBridgeCheck(a, f, '123456')) =>
      backend.request<string>(
        `GET /api/forms/submit?${new URLSearchParams({ a, k, n: '123456', f })}`,
      );
    expect((await submit('https://shop.example/cart')).body).toContain(
      'action="https://shop.example/cart"><input type="hidden" name="list" value="1 &#34;Bear&#34;&#62;&#60;script&#62;">',
    );
    expect((await submit('https://shop.example/cart', 'wrong')).status).toBe(400);
    expect((await submit('javascript:alert(1)')).status).toBe(400);
    expect((await submit('https://shop.example/cart')).body).not.toContain('<script');
    expect((await submit('https://www.cardkingdom.com/builder')).body).toContain('<script');
    // The value is an object whose `toString` is no function, so turning it into text would throw.
    // That must end in a 400, not in a server error.
    f = '{"a":{"toString":1}}';
    expect((await submit('https://shop.example/cart')).status).toBe(400);
  });

  it('announces what stands in the data folder, to the versions that it names', async () => {
    const announced = async (version: string) =>
      (
        await backend.request(
          `GET /api/v1/content/announcements?version=${version}&platform=unified`,
        )
      ).body;
    expect(await announced('1.0')).toBeNull();
    writeFileSync(
      `${backend.dataDir}/announcement.json`,
      JSON.stringify({ id: 'a', versions: ['1.0'] }),
    );
    // The file is noticed without a restart. The list of versions serves only to choose, and isn't
    // part of the answer.
    expect([await announced('1.0'), await announced('1.1')]).toEqual([
      { id: 'a', unified: true },
      null,
    ]);
    // The comma before the brace makes this invalid JSON. Two requests meet it, but the log may
    // mention it only once.
    writeFileSync(`${backend.dataDir}/announcement.json`, '{ "id": "a", }');
    expect([await announced('1.0'), await announced('1.0')]).toEqual([null, null]);
    expect(backend.output().match(/announcement\.json is not shown/g)).toHaveLength(1);
  });

  it('says in one line that its port is in use', async () => {
    const second = TestBackend.start({
      cards: [bear],
      settings: { PORT: new URL(backend.url).port },
    });
    // Without the "m" flag, "$" is the end of the whole output, so no stack trace may follow the
    // line.
    await expect(second).rejects.toThrow(/\nPort \d+ is in use[^\n]*\n$/);
  });

  it('leads people to PUBLIC_URL, whatever host a request names', async () => {
    await backend.restart({ PUBLIC_URL: 'https://cards.example.org/' });
    const { email } = await backend.signUp();
    const link = await backend.mailLink(email, 'verify');
    // PUBLIC_URL was given with a slash at its end, which must not be doubled in the link.
    expect(link).toMatch(/^https:\/\/cards\.example\.org\/api\//);
    const { body } = await backend.request('GET /api/v1/content/articles/all');
    expect(JSON.stringify(body)).toContain('https://cards.example.org/');
    expect(JSON.stringify(body)).not.toContain('localhost');
    await expect(TestBackend.start({ settings: { PUBLIC_URL: 'cards' } })).rejects.toThrow(
      'PUBLIC_URL must be',
    );
  }, 60_000);

  // A folder can't be made below secret.txt, which is a file, so this start fails. A missing
  // build, by contrast, is only reported, and the server still starts.
  it('names a data folder that it cannot write to, and a missing build', async () => {
    await expect(
      TestBackend.start({ settings: { DATA_DIR: `${folder}/secret.txt/data` } }),
    ).rejects.toThrow('Choose another folder with DATA_DIR.');
    await backend.restart({ APP_DIR: `${folder}/none` });
    expect(backend.output()).toContain(`There is no build in ${folder}/none`);
  }, 60_000);
});
