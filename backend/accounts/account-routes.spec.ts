/*
 * Drives a running backend over HTTP and checks what it promises about accounts: signing in, who
 * may touch whose record, changing and resetting passwords, administrator rights, deletion and
 * survival of a restart. One `TestBackend` serves the tests in turn, so its data builds up and
 * they sign up fresh accounts instead of sharing one. The usual path is to take a user and token
 * from `signUp`, change something, then ask `refresh` or `signIn` whether the old token or
 * password still works.
 */
import { createHmac } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { request } from 'node:http';
import { buildBulkCard, type TestAccount, TestBackend } from '#backend/testing';
import type { SignInReply } from './sessions';
import { readSigningKey } from './signing-key';
import type { User } from './users';

describe('accounts', () => {
  const ADMIN = 'chief@example.org';
  let backend: TestBackend;

  const statusOf = async (line: string, options?: { body?: unknown; token?: string }) =>
    (await backend.request(line, options)).status;
  const signIn = (email: string, password: string) =>
    backend.request<SignInReply>('POST /api/v1/auth/local/authenticate', {
      body: { email, password },
    });
  const refresh = ({ token }: { token: string }) =>
    backend.request<SignInReply>('GET /api/v1/auth/refresh', { token });
  const save = ({ user, token }: TestAccount, body: object) =>
    backend.request<User>(`PUT /api/v1/users/${user.id}`, { token, body });
  const askForReset = async (email: string) => {
    await backend.request('POST /api/v1/auth/local/reset_password', { body: { email } });
    return backend.mailLink(email, 'reset');
  };

  beforeAll(async () => {
    // The setting spells the address with a capital while `ADMIN` is in lower case, so the
    // administrator test passes only if case is ignored when the two are compared.
    backend = await TestBackend.start({
      cards: [buildBulkCard({ name: 'Bear' })],
      settings: { ADMIN_EMAILS: 'Chief@example.org' },
    });
  });
  afterAll(() => backend.stop());

  it('signs up and in, whatever the case of the address, and keeps no password', async () => {
    const { password } = await backend.signUp('Ada@example.org');
    const { body } = await signIn('ADA@example.org', password);
    // Signing up counts as the first login and this sign-in as the second. The address comes back
    // in lower case however it was typed.
    expect(body.user).toMatchObject({
      logins: 2,
      role: 'user',
      local: { email: 'ada@example.org', verified: false },
    });
    // Stored hashes start with `scrypt$`, so finding that word in the reply would mean that the
    // hash went out with the user record.
    expect(JSON.stringify(body)).not.toContain('scrypt');
    expect((await signIn('ada@example.org', 'a wrong password')).status).toBe(401);
    expect((await signIn('nobody@example.org', password)).status).toBe(401);
    await expect(backend.signUp('ada@EXAMPLE.org')).rejects.toThrow('exists already');
    await expect(backend.signUp('short@example.org', 'short')).rejects.toThrow('password');
    await expect(backend.signUp('a@b\nMail to c@d')).rejects.toThrow('email');
    expect(
      (await backend.request('POST /api/signup/status', { body: { email: 'ada@example.org' } }))
        .body,
    ).toMatchObject({ doc: { account: true, password: true } });
    for (const file of readdirSync(backend.dataDir))
      expect(readFileSync(`${backend.dataDir}/${file}`).includes(password)).toBe(false);
  });

  it('takes any HS256 token under its key, as earlier versions gave out, until it expires', async () => {
    const [, claims = ''] = (await backend.signUp()).token.split('.');
    const { sub, sid } = JSON.parse(Buffer.from(claims, 'base64url').toString());
    const statusWithin = async (seconds: number) => {
      // `exp` counts whole seconds, so the milliseconds are divided by 1000: 600 makes a token
      // good for ten more minutes, -1 one that ran out a second ago.
      const exp = Math.floor(Date.now() / 1000) + seconds;
      const content = [
        { alg: 'HS256', typ: 'JWT' },
        { sub, sid, exp },
      ]
        .map((record) => Buffer.from(JSON.stringify(record)).toString('base64url'))
        .join('.');
      const signature = createHmac('sha256', readSigningKey(backend.dataDir)).update(content);
      return (await refresh({ token: `${content}.${signature.digest('base64url')}` })).status;
    };
    expect([await statusWithin(600), await statusWithin(-1)]).toEqual([200, 401]);
  });

  it("refuses forged tokens and another user's paths", async () => {
    const [owner, other] = [await backend.signUp(), await backend.signUp()];
    const [head, claims] = owner.token.split('.');
    const unsigned = Buffer.from('{"alg":"none"}').toString('base64url');
    // In turn: the owner's claims under the signature of another token, the same claims under a
    // header that asks for no signature, and a string that isn't a token at all.
    for (const token of [
      `${head}.${claims}.${other.token.split('.')[2]}`,
      `${unsigned}.${claims}.`,
      'x',
    ]) {
      expect((await refresh({ token })).status).toBe(401);
    }
    const { id } = owner.user;
    // No request here carries a body, so where a route requires one, 401 and 403 must come before
    // validation. `%61` is an encoded `a`: the guard goes by the path of the matched route, not by
    // the text that was sent, and so still sees `admin`.
    for (const line of [
      `PUT /api/v1/users/${id}`,
      `DELETE /api/v1/users/${id}`,
      `GET /api/v1/users/${id}/preferences`,
      `PUT /api/v1/users/${id}/preferences`,
      `GET /api/v1/users/${id}/pairings`,
      `POST /api/v1/users/${id}/send_verification`,
      `POST /api/users/${id}/tags`,
      `POST /api/social/discord/${id}?verify=1`,
      `POST /api/cards/synergy/query?userId=${id}`,
      'POST /api/v1/admin/auth/impersonate',
      'POST /api/v1/%61dmin/auth/set_password',
      'GET /api/v1/users/',
    ]) {
      expect([line, await statusOf(line), await statusOf(line, { token: other.token })]).toEqual([
        line,
        401,
        403,
      ]);
    }
  });

  it('takes only profile, address and password from a user record, all or nothing', async () => {
    const [account, other] = [await backend.signUp(), await backend.signUp()];
    const local = { ...account.user.local, verified: true };
    const saved = await save(account, {
      ...account.user,
      id: 'x',
      role: 'admin',
      tags: ['x'],
      local,
      profile: { name: 'Ada', x: 1 },
    });
    expect(saved.body).toEqual({ ...account.user, profile: { name: 'Ada' } });

    // `changeAccount` sets the profile and password before it comes to the address, which is taken
    // and yields 409. The transaction must then undo the first two, so the old password still
    // signs in and the name is still Ada.
    expect(
      (
        await save(account, {
          profile: { name: 'Eve' },
          local: { email: other.email, password: 'never in force' },
        })
      ).status,
    ).toBe(409);
    expect((await signIn(account.email, account.password)).body.user.profile.name).toBe('Ada');
  });

  it('signs the other devices out when the password changes', async () => {
    const account = await backend.signUp();
    const otherDevice = (await signIn(account.email, account.password)).body;
    await save(account, { local: { password: 'a newer password' } });
    expect((await refresh(account)).status).toBe(200);
    expect((await refresh(otherDevice)).status).toBe(401);
    expect((await signIn(account.email, 'a newer password')).status).toBe(200);
  });

  it('lets nobody who is signed in wait until many others have signed in', async () => {
    const account = await backend.signUp();
    let signedIn = 0;
    // The 20 password checks pass through the three queues of `passwords.ts`, which leaves a
    // thread for the token check in `refresh`. Were they all handed to the thread pool at once,
    // `refresh` would line up behind them and the count would go past 12.
    const others = Array.from({ length: 20 }, async () => {
      await signIn(account.email, account.password);
      signedIn++;
    });
    await Promise.race(others);
    await refresh(account);
    expect(signedIn).toBeLessThan(12);
    await Promise.all(others);
  });

  it('resets a password by a link that works once', async () => {
    const account = await backend.signUp();
    const link = await askForReset(account.email);
    const submit = async (password: string) =>
      (await fetch(link, { method: 'POST', body: new URLSearchParams({ password }) })).status;
    expect(await (await fetch(link)).text()).toContain('new-password');
    // Five characters fail the schema before the handler runs, so this attempt leaves the link
    // usable for the next one.
    expect(await submit('short')).toBe(400);
    // Both submissions hash first, then check and use up the link without a pause, so exactly one
    // finds it. The statuses are sorted because either may win.
    expect(
      (await Promise.all([submit('a newer password'), submit('a newer password')])).sort(),
    ).toEqual([200, 410]);
    // A reset names no session to spare, so even the device that signed up is out.
    expect((await refresh(account)).status).toBe(401);
    expect((await signIn(account.email, 'a newer password')).status).toBe(200);
  });

  it('makes an administrator only of someone who has confirmed that very address', async () => {
    const account = await backend.signUp();
    // Both links belong to the first address and are fetched before it changes. Left valid, they
    // could still act on an account that has since moved to another address.
    const formerLinks = [
      await backend.mailLink(account.email, 'verify'),
      await askForReset(account.email),
    ];
    expect((await save(account, { local: { email: ADMIN } })).body.role).toBe('user');
    for (const link of formerLinks) expect((await fetch(link)).status).toBe(410);

    const link = await backend.mailLink(ADMIN, 'verify');
    // For a listed address the link shows a password form instead of confirming at once, so merely
    // opening it leaves the role as it was.
    expect(await (await fetch(link)).text()).toContain('new-password');
    expect((await refresh(account)).body.user.role).toBe('user');
    const password = 'only the owner knows';
    await fetch(link, { method: 'POST', body: new URLSearchParams({ password }) });
    expect([(await refresh(account)).status, (await fetch(link)).status]).toEqual([401, 410]);
    const { token } = (await signIn(ADMIN, password)).body;
    // The search turns dots into spaces, so this address reads `de la cruz example org`: it
    // contains the phrase `de la` and lacks `smith`.
    const { user } = await backend.signUp('de.la.cruz@example.org');
    const body = { id: user.id };
    expect(
      (await backend.request('GET /api/v1/users/?term="de la" -smith', { token })).body,
    ).toMatchObject([body]);
    expect(
      (await backend.request('POST /api/v1/admin/auth/impersonate', { token, body })).body,
    ).toMatchObject({ user: body });
    const set = await backend.request<{ password: string }>(
      'POST /api/v1/admin/auth/set_password',
      { token, body },
    );
    expect((await signIn(user.local.email, set.body.password)).status).toBe(200);

    // Moving to an address that is neither listed nor confirmed takes the role away again.
    expect(
      (await save({ ...account, token }, { local: { email: account.email } })).body,
    ).toMatchObject({
      role: 'user',
      local: { verified: false },
    });
  });

  it('loses no answered write when it is killed, and forgets a deleted account', async () => {
    const account = await backend.signUp();
    const { token, user } = account;
    // Each write is awaited, and so answered, before the restart. Afterwards the data must be
    // there, and so must the session and signing key that the old token depends on.
    await backend.request(`PUT /api/v1/users/${user.id}/preferences`, {
      token,
      body: { version: 32 },
    });
    await backend.request(`POST /api/users/${user.id}/tags`, {
      token,
      body: { names: ['a', 'a', 'b'] },
    });
    await backend.request(`POST /api/social/discord/${user.id}?verify=1`, {
      token,
      body: { user_id: '7' },
    });
    const push = await backend.request('POST /api/v1/push/tokens', {
      token,
      body: { token: 'a:b' },
    });
    expect(push.body).toEqual({ token: 'a:b', userId: user.id });
    await backend.restart();
    expect((await refresh(account)).body.user).toMatchObject({
      tags: ['a', 'b'],
      preferences: { version: 32, social: { discord: { user_id: '7' } } },
    });
    expect(await statusOf(`DELETE /api/v1/users/${user.id}`, { token })).toBe(200);
    expect((await refresh(account)).status).toBe(401);
  });

  it('takes all that a deleted account shared away from the others', async () => {
    const { user, token } = await backend.signUp();
    const shared = ['decks/a', 'binders/a', 'events/a/custom'];
    // Reads without a token, as any visitor would, and keeps the order of `shared`, with null for
    // a document that is gone.
    const docs = async () =>
      Promise.all(
        shared.map(async (path) => {
          const { body } = await backend.request<{ doc: object | null }>(`GET /api/${path}`);
          return body.doc;
        }),
      );
    const record = { id: 'a' };
    for (const kind of ['decks', 'binders']) {
      await backend.request(`PUT /api/users/${user.id}/${kind}/a`, { token, body: record });
    }
    const event = { ...record, participants: [], rounds: [] };
    await backend.request('PUT /api/events/a', { token, body: { event } });
    expect(await docs()).toMatchObject([record, record, record]);
    await backend.request(`DELETE /api/v1/users/${user.id}`, { token });
    expect(await docs()).toEqual([null, null, null]);
  });

  it('lets no browser keep a token in its cache', async () => {
    const { headers } = await refresh(await backend.signUp());
    expect(headers.get('cache-control')).toBe('no-store');
  });

  it('refuses a request whose session ends while its body is held back', async () => {
    const account = await backend.signUp();
    const stolen = (await signIn(account.email, account.password)).body.token;
    const held = request(`${backend.legacyApi}/users/${account.user.id}/preferences`, {
      method: 'PUT',
      headers: { authorization: `JWT ${stolen}`, 'content-type': 'application/json' },
    });
    const answered = once(held, 'response');
    // The headers go out with the `{`, so the first guard can admit the token while its session is
    // open. The password change then ends that session, and the guard that runs again once `}` has
    // completed the body must answer 401.
    await new Promise((sent) => held.write('{', sent));
    await save(account, { local: { password: 'the owner is back' } });
    held.end('}');
    expect(await answered).toMatchObject([{ statusCode: 401 }]);
  });
});
