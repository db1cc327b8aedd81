/*
 * Tests the administrators' routes against one running back end that all the cases share: access,
 * acting for a user, notices, counts, cache clearing and the end of debugging sessions. Four
 * accounts are made first, and the expected numbers depend on them. The order matters too: the
 * last case adds a fifth account and takes the role from the administrator whose token `ask`
 * sends.
 */
import { DatabaseSync } from 'node:sqlite';
import { type TestAccount, TestBackend } from './testing';

describe('administration', () => {
  const NOTICE = { title: 'Hello', message: 'There is news.' };
  // About 27 km, or 17 miles, from the other place. A radius of 18 reaches it and one of 16 does
  // not, so the radius counts in miles.
  const BERLIN = { latitude: 52.52, longitude: 13.405 };
  const POTSDAM = { lat: 52.39, long: 13.065 };
  let backend: TestBackend;
  let admin: TestAccount, ada: TestAccount, quiet: TestAccount;

  // Sends a request with the first administrator's token.
  const ask = <Body>(line: string, body?: object) =>
    backend.request<Body>(line, { token: admin.token, body });
  const notify = (to: string, body: object) =>
    ask(`POST /api/v1/admin/notify/${to}`, { ...NOTICE, ...body });
  // Takes any value, so that a malformed setting can be stored as well.
  const channels = (quivaneUpdates: unknown) => ({
    notifications: { settings: { quivaneUpdates } },
  });

  async function signUpWith(email: string, body: object): Promise<TestAccount> {
    const account = await backend.signUp(email);
    const { user, token } = account;
    await backend.request(`PUT /api/v1/users/${user.id}/preferences`, { token, body });
    return account;
  }

  beforeAll(async () => {
    backend = await TestBackend.start({
      settings: { ADMIN_EMAILS: 'chief@example.org deputy@example.org' },
    });
    // The address must be confirmed, as a listed one gives no role before that. This account
    // stores no preferences and so stands for the defaults.
    admin = await backend.signUpConfirmed('chief@example.org');
    // Gets general notices by push only. Her two locations differ, to show which one counts.
    ada = await signUpWith('ada@example.org', {
      ...channels(['Mobile']),
      location: { lastKnown: { latitude: 0, longitude: 0 }, selfReported: BERLIN },
    });
    // Has switched off both channels, and has only a last known location.
    quiet = await signUpWith('quiet@example.org', {
      ...channels([]),
      location: { lastKnown: BERLIN },
    });
    // Neither the 7 nor the null is a usable value. This account must still get notices on both
    // channels, and must be near no place.
    await signUpWith('odd@example.org', { ...channels(7), location: { lastKnown: null } });
  });
  afterAll(() => backend.stop());

  // HEAD is listed too, because Fastify by default serves it with the handler of the GET route,
  // which here would clear the cache.
  it.each([
    'POST /api/v1/admin/auth/impersonate',
    'POST /api/v1/admin/auth/set_password',
    'POST /api/v1/admin/notify/all',
    'POST /api/v1/admin/notify/users',
    'POST /api/v1/admin/notify/location',
    'GET /api/v1/admin/users/count',
    'GET /api/v1/users/count',
    'GET /api/v1/users/creation-rate',
    'GET /api/cache/groups',
    'GET /api/cache/index',
    'GET /api/cache/clear',
    'HEAD /api/cache/clear',
  ])('refuses %s to a visitor and to an ordinary user', async (line) => {
    const [method, path] = line.split(' ');
    const statusWith = async (headers: Record<string, string>) =>
      (await fetch(`${backend.url}${path}`, { method, headers })).status;
    expect(await statusWith({})).toBe(401);
    expect(await statusWith({ authorization: `JWT ${ada.token}` })).toBe(403);
  });

  it('answers the health check of a visitor, and lets nobody keep the answer', async () => {
    const { status, headers } = await backend.request('GET /api');
    expect([status, headers.get('cache-control')]).toEqual([200, 'no-store']);
  });

  it('finds the account to act on by its e-mail address', async () => {
    // The leading space and the capitals check that the address is normalised before the search.
    const body = { id: ' Odd@Example.org', password: 'set by the chief' };
    expect((await ask('POST /api/v1/admin/auth/impersonate', body)).body).toMatchObject({
      user: { local: { email: 'odd@example.org' } },
    });
    await ask('POST /api/v1/admin/auth/set_password', body);
    // Signing in with the new password proves that it was stored.
    const login = { email: 'odd@example.org', password: body.password };
    expect((await ask('POST /api/v1/auth/local/authenticate', login)).status).toBe(200);
    expect((await ask('POST /api/v1/admin/auth/impersonate', { id: 'no@x.org' })).status).toBe(404);
  });

  it('counts each recipient once in a dry run, and sends nothing', async () => {
    // The first two entries are one account, by id and by address, and the last is nobody's. That
    // leaves two recipients, of whom only `ada` takes general notices.
    const users = [ada.user.id.toUpperCase(), 'ADA@example.org', quiet.email, 'no@example.org'];
    // A critical notice also reaches `quiet`, so `all` gives 3 and 4. Without push, `ada` drops
    // out of the general count, which gives 2, but not out of the critical one. The last row finds
    // nobody at 0, 0: the location that `ada` reported herself goes before her last known one.
    const cases: [string, object, general: number, critical: number][] = [
      ['all', {}, 3, 4],
      ['all', { nopush: true }, 2, 4],
      ['users', { users }, 1, 2],
      ['users', { users: [] }, 0, 0],
      ['location', { ...POTSDAM, radius: 18 }, 1, 2],
      ['location', { ...POTSDAM, radius: 16 }, 0, 0],
      ['location', { lat: 0, long: 0, radius: 100 }, 0, 0],
    ];
    for (const [to, audience, ...counts] of cases) {
      const count = async (type?: string) =>
        (await notify(to, { ...audience, type, pretend: true })).body;
      expect([to, audience, await count(), await count('critical')]).toEqual([
        to,
        audience,
        ...counts,
      ]);
    }
    // Holds only while no earlier case sends a notice with this title for real.
    expect(backend.output()).not.toContain(NOTICE.title);
  });

  it('stores and prints a notice, on the channels that each user has left on', async () => {
    // `quiet` gets nothing of this one, `ada` a push, and the other two a push and a mail: five
    // lines.
    await notify('all', { title: 'First', payload: { target: '/decks' } });
    await notify('users', {
      title: 'Second',
      users: [quiet.email],
      type: 'critical',
      nomail: true,
    });
    // Printing may go on after the reply, so the test waits for the later notice.
    await vi.waitFor(() => expect(backend.output()).toContain(': "Second"'));
    // Sorted, since the order in which the lines are printed does not matter.
    expect(
      backend
        .output()
        .match(/^\w+ to .*"$/gm)
        ?.sort(),
    ).toEqual([
      'Mail to chief@example.org: "First"',
      'Mail to odd@example.org: "First"',
      'Push to ada@example.org: "First"',
      'Push to chief@example.org: "First"',
      'Push to odd@example.org: "First"',
      'Push to quiet@example.org: "Second"',
    ]);

    // A second connection, which only reads, looks at the stored rows while the back end runs.
    const database = new DatabaseSync(`${backend.dataDir}/quivane.sqlite`, { readOnly: true });
    onTestFinished(() => database.close());
    // A notice without a payload gives null here. Sorting by recipients puts the second notice,
    // with 1, before the first, with 3.
    const stored = database.prepare(`SELECT notice ->> 'payload' AS payload, count(*) AS recipients
      FROM notices JOIN notice_recipients ON notice_id = id GROUP BY id ORDER BY recipients`);
    expect(stored.all()).toEqual([
      { payload: null, recipients: 1 },
      { payload: '{"target":"/decks"}', recipients: 3 },
    ]);
  });

  it('counts the accounts: all, those near a place, and by day', async () => {
    // The accounts from `beforeAll` are still the only ones.
    expect((await ask('GET /api/v1/admin/users/count')).body).toBe(4);
    // Unlike the notices, this count leaves the channels aside, so `quiet` is in it beside `ada`.
    expect((await ask('GET /api/v1/users/count?lat=52.39&long=13.065&radius=18')).body).toBe(2);
    const { body } = await ask<{ day: string; count: number }[]>('GET /api/v1/users/creation-rate');
    // The administrator signed up first, so the oldest day is theirs. Adding up the days keeps the
    // test right when the sign-ups fall on both sides of midnight.
    expect(body[0]?.day).toBe(admin.user.created.slice(0, 10));
    expect(body.reduce((sum, { count }) => sum + count, 0)).toBe(4);
  });

  it('drops one cache group or all, and none for an unknown key', async () => {
    const index = async () => (await ask<Record<string, string[]>>('GET /api/cache/index')).body;
    const { body: sets } = await ask<{ docs: { code: string }[] }>('GET /api/cards/sets');
    const code = sets.docs[0]?.code;
    // These requests fill the caches. The code `?` belongs to no set, and the index below must not
    // list it.
    for (const path of ['allowed_values', 'quick_search_values', `sets/dictionary?codes=${code},?`])
      await ask(`GET /api/cards/${path}`);
    const full = {
      allowed_values: ['all'],
      quick_search_values: ['all'],
      sets: ['all'],
      set_dictionary: [code],
    };

    // An empty key must not count as a missing one, which clears everything. `constructor` is a
    // name that every plain object inherits, so a careless lookup would find it.
    for (const key of ['cards%231', '', 'constructor'])
      expect((await ask(`GET /api/cache/clear?key=${key}`)).status).toBe(404);
    expect(await index()).toEqual(full);
    await ask('GET /api/cache/clear?key=sets');
    expect(await index()).toEqual({ ...full, sets: [] });
    await ask('GET /api/cache/clear');
    expect(Object.values(await index()).flat()).toEqual([]);
    // Groups are still listed when they are empty; sets make the comparison ignore their order.
    expect(new Set((await ask<string[]>('GET /api/cache/groups')).body)).toEqual(
      new Set(Object.keys(full)),
    );
    // After clearing, the list of sets is built anew and must come out the same.
    expect((await ask('GET /api/cards/sets')).body).toEqual(sets);
  });

  it('ends all that a former administrator began by "Debug user"', async () => {
    const deputy = await backend.signUpConfirmed('deputy@example.org');
    const debug = async (token: string, { user }: TestAccount) =>
      (
        await backend.request<TestAccount>('POST /api/v1/admin/auth/impersonate', {
          token,
          body: { id: user.id },
        })
      ).body.token;
    // The first administrator, signed in as the second one.
    const asDeputy = await debug(admin.token, deputy);
    // The third token is got through the deputy's account, yet belongs to the first administrator.
    // Only the fourth was begun by the deputy in person.
    const tokens = [
      await debug(admin.token, ada),
      asDeputy,
      await debug(asDeputy, ada),
      await debug(deputy.token, ada),
    ];
    const statuses = () =>
      Promise.all(
        tokens.map(
          async (token) => (await backend.request('GET /api/v1/auth/refresh', { token })).status,
        ),
      );
    expect(await statuses()).toEqual([200, 200, 200, 200]);
    // Sessions outlast the restart, but the first administrator's role does not. The three
    // sessions begun by them end, and the deputy's own goes on.
    await backend.restart({ ADMIN_EMAILS: deputy.email });
    expect(await statuses()).toEqual([401, 401, 401, 200]);
    // With the account gone, `isAdmin` is false for its id, which ends the fourth session too.
    await backend.request(`DELETE /api/v1/users/${deputy.user.id}`, { token: deputy.token });
    expect(await statuses()).toEqual([401, 401, 401, 401]);
  });
});
