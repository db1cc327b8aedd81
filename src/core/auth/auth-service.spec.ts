/*
 * Runs the service through start, renewal, sign-out and session hooks, with a fake clock and
 * mocked HTTP. A test that needs a remembered user writes it to local storage before it calls
 * `start`, because the service reads the storage as soon as it is created. `start` returns while
 * the renewal is still open, so the test chooses its answer and then lets the pending promises
 * run. Sign-ins and sign-outs are collected in `events`, whose order is what many tests compare.
 */
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  forgetUserAfterTest,
  OTHER_USER_ID,
  provideTestCore,
  rememberUser,
  signIn,
  signInReplyOf,
  TEST_USER_ID,
  mockHttp,
  testUser,
} from '../testing';
import { AuthService } from './auth-service';
import { SESSION_HOOKS, type SessionHook } from './session-hooks';

const RENEWAL = 'GET /v1/auth/refresh';
const renewed = { ...signInReplyOf(testUser()), token: 'renewed' };
/**
 * Runs the promise steps that follow a reply without moving the clock, so no token expires by it.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
/**
 * The prefix covers the token, the user and the mark of an expired sign-in.
 */
const rememberedKeys = () => Object.keys(localStorage).filter((key) => key.startsWith('qv_a_t'));

describe('AuthService', () => {
  let events: string[];

  async function start(hook?: SessionHook): Promise<AuthService> {
    const hooks: Provider = hook ? { provide: SESSION_HOOKS, useValue: hook, multi: true } : [];
    TestBed.configureTestingModule({ providers: [provideTestCore(), hooks] });
    const auth = TestBed.inject(AuthService);
    // Subscribed before `ready` is awaited: the restore is announced during the start, and a plain
    // subject does not repeat it for late listeners.
    auth.authenticated$.subscribe(() => events.push('in'));
    auth.deauthenticated$.subscribe(() => events.push('out'));
    await auth.ready();
    return auth;
  }

  beforeEach(() => {
    events = [];
    vi.useFakeTimers();
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    forgetUserAfterTest();
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('restores the remembered user before the renewal, and remembers the new token', async () => {
    rememberUser();
    const auth = await start();
    expect(auth.getUser()?.getFirstName()).toBe('Ada');
    // Taken while the renewal is open, to compare by identity afterwards: renewing the same
    // account must keep the session.
    const session = auth.getSession();

    const request = mockHttp.reply(RENEWAL, renewed);
    await settle();
    expect(request.headers.get('Authorization')).toBe(`JWT token-${TEST_USER_ID}`);
    expect(auth.rememberMeStrategy.get()).toEqual({
      token: 'renewed',
      expires: 37_324_800_000_000,
    });
    // One for the restore, one for the renewal.
    expect(events).toEqual(['in', 'in']);
    expect(auth.getSession()).toBe(session);
  });

  // Only a refusal by the back end ends the sign-in. A server error, a lost connection (0) and a
  // 403 that carries an HTML page leave the user signed in.
  it.each([
    [401, ['in', 'out']],
    [403, ['in', 'out']],
    [500, ['in']],
    [0, ['in']],
    [403, ['in'], '<html>Blocked by your company</html>'],
  ])('after a renewal that fails with %i has announced %j', async (status, expected, page?) => {
    rememberUser();
    const auth = await start();
    mockHttp.fail(RENEWAL, status, page);
    await settle();
    expect(events).toEqual(expected);
    // What warns the user starts later than the renewal.
    const hear = vi.fn();
    auth.expired$.subscribe(hear);
    // The expected events give the count: `['in', 'out']` means one expiry, which is replayed to
    // this late listener, and `['in']` means none.
    expect(hear).toHaveBeenCalledTimes(expected.length - 1);
  });

  // The token ran out a millisecond ago. The forced sign-out finds no user to announce, so no
  // event follows; it clears the memory first and sets the mark of expiry afterwards, which is why
  // that key alone remains. The next sign-in removes it.
  it('forgets an expired token without a request or an event, but not that it has', async () => {
    rememberUser({ token: { token: 'old', expires: Date.now() - 1 } });
    const auth = await start();
    expect([rememberedKeys(), mockHttp.pending(), events]).toEqual([['qv_a_t_expired'], [], []]);
    expect(auth.hasExpired()).toBe(true);
    await signIn();
    expect([auth.hasExpired(), rememberedKeys()]).toEqual([false, ['qv_a_t', 'qv_a_t_user']]);
  });

  it('lets the renewal decide when the remembered user has another token', async () => {
    rememberUser();
    // Now the token key and the token inside the remembered user differ, so the record is not
    // trusted to belong to the token. Nobody is signed in until the renewal says whose token it
    // is.
    localStorage.setItem('qv_a_t', JSON.stringify({ token: 'other', expires: Date.now() + 1000 }));
    const auth = await start();
    expect(auth.getUser()).toBeNull();
    expect(mockHttp.reply(RENEWAL, renewed).headers.get('Authorization')).toBe('JWT other');
    await settle();
    expect(auth.getUserId()).toBe(TEST_USER_ID);
  });

  it.each(['qv_a_t', 'qv_a_t_user'])('starts signed out when %s is garbled', async (key) => {
    rememberUser();
    // A lone brace is not valid JSON. The failure to read it must not make `ready` reject.
    localStorage.setItem(key, '{');
    expect((await start()).getUser()).toBeNull();
  });

  it('never remembers a password, and leaves no token behind after a sign-out', async () => {
    const auth = await start();
    await signIn({ local: { password: 'hunter2' } });
    expect(localStorage.getItem('qv_a_t_user')).not.toContain('hunter2');
    await auth.logout();
    expect([rememberedKeys(), events]).toEqual([[], ['in', 'out']]);
  });

  // The request is still open when the sign-out begins a new session. Its late reply must neither
  // bring the user back nor write to the storage.
  it('drops a renewal that arrives after a sign-out', async () => {
    rememberUser();
    const auth = await start();
    await auth.logout();
    mockHttp.reply(RENEWAL, renewed);
    await settle();
    expect([auth.getUser(), rememberedKeys()]).toEqual([null, []]);
  });

  // Both answers reach a session that has been replaced. For the refusal, `renewWith` compares the
  // session it started in with the current one, and so does not sign out the second account.
  it.each([
    ['renewal', () => mockHttp.reply(RENEWAL, renewed)],
    ['refusal', () => mockHttp.fail(RENEWAL, 401)],
  ])('drops a %s that was meant for the previous account', async (_, answer) => {
    rememberUser();
    const auth = await start();
    await signIn({ id: OTHER_USER_ID });
    answer();
    await settle();
    expect(auth.getUserId()).toBe(OTHER_USER_ID);
  });

  it('does not take over the account that another tab has remembered', async () => {
    const auth = await start();
    await signIn();
    // Writes to the storage as another tab would, while this tab keeps its own user in memory.
    // `refresh` sees two different ids and gives null before it sends anything.
    rememberUser({ id: OTHER_USER_ID });
    expect(await auth.refresh({ await: true })).toBeNull();
    expect([auth.getUserId(), mockHttp.pending()]).toEqual([TEST_USER_ID, []]);
  });

  it('holds no role once the token has expired', async () => {
    const auth = await start();
    await signIn({ role: 'admin', token: { token: 't', expires: Date.now() + 1000 } });
    expect(auth.is('admin')).toBe(true);
    // Exactly at its expiry a token is no longer active, since the comparison is strict. The user
    // record stays, but roles and the authorization header depend on the token.
    vi.advanceTimersByTime(1000);
    expect([auth.is('admin'), auth.getAuthenticatedHttpHeaders().keys()]).toEqual([false, []]);
  });

  describe('session hooks', () => {
    // Makes a hook that takes 100 ms and only then notes its name, so the order of `events` shows
    // whether the service waited for it.
    const slowly = (name: string) => async () => {
      await new Promise((resolve) => setTimeout(resolve, 100));
      events.push(name);
    };

    it('finish before a sign-in is announced', async () => {
      const auth = await start({ beforeAuthenticated: slowly('put back') });
      auth.setAuthenticated(testUser());
      await vi.advanceTimersByTimeAsync(100);
      expect(events).toEqual(['put back', 'in']);
    });

    it('leave a sign-in unannounced that ended while they ran', async () => {
      const auth = await start({ beforeAuthenticated: slowly('put back') });
      auth.setAuthenticated(testUser());
      // Lets the hook begin, so that the sign-out falls into its 100 ms. When it ends, the session
      // it ran for is no longer the current one, and the announcement is dropped.
      await settle();
      await auth.logout();
      await vi.advanceTimersByTimeAsync(100);
      expect(events).not.toContain('in');
    });

    it('finish before a forced sign-out, and do not run for one the user asked for', async () => {
      rememberUser();
      const auth = await start({ beforeForcedSignOut: slowly('set aside') });
      mockHttp.fail(RENEWAL, 401);
      await vi.advanceTimersByTimeAsync(100);
      await signIn();
      await auth.logout();
      // Leaves time for a hook that should not have run to show up in `events`.
      await vi.advanceTimersByTimeAsync(100);
      expect(events).toEqual(['in', 'set aside', 'out', 'in', 'out']);
    });

    it('keep the user, and so the data, when setting it aside fails', async () => {
      rememberUser();
      // The rejection leaves `forceSignOut` before it reaches `logout`; `renewWith` logs it and
      // the user stays.
      const auth = await start({ beforeForcedSignOut: () => Promise.reject(new Error('full')) });
      mockHttp.fail(RENEWAL, 401);
      await settle();
      expect([auth.getUserId(), events]).toEqual([TEST_USER_ID, ['in']]);
    });
  });
});
