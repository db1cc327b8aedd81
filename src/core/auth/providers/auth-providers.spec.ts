/*
 * Runs the sign-in providers against a fake identity service and a mocked back end. A typical test
 * starts the core, with or without that service, triggers a sign-in, answers the pending request
 * through `mockHttp` and checks which user `AuthService` holds. Fake timers let the providers'
 * pauses pass on command. The shared `identity` and `auth` are made anew for the tests, so a
 * failure set in one does not reach the next.
 */
import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IDENTITY_ERRORS, ONE_TAP, type OneTapApi } from '#platform';
import { TestIdentity } from '#platform/testing';
import { Environment } from '../../config';
import { ScriptLoaderService } from '../../runtime';
import {
  forgetUserAfterTest,
  OTHER_USER_ID,
  provideTestCore,
  provideTestPlatform,
  signIn,
  signInReplyOf,
  TEST_USER_ID,
  mockHttp,
  testUser,
} from '../../testing';
import { AuthService } from '../auth-service';
import { PopupBlockedError } from './auth-errors';
import { IDENTITY_LOADER } from './identity-loader';

/**
 * Sign-ins that nobody asked for post here, whereas an explicit one posts to a path with its
 * provider's name.
 */
const SILENT = 'POST /v1/auth/firebase/authenticate';
const ada = signInReplyOf(testUser());
const other = signInReplyOf(testUser({ id: OTHER_USER_ID }));
/**
 * Advancing by 0 ms lets waiting promise callbacks run, but leaves the pauses of 10 and 2000 ms
 * unfinished.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

let identity: TestIdentity;
let auth: AuthService;

/**
 * Providers passed in come after the test core's own and so override them. The closing `settle`
 * lets a sign-in at startup send its request, ready for the test to answer.
 */
async function start(...providers: Provider[]): Promise<void> {
  TestBed.configureTestingModule({ providers: [provideTestCore(), providers] });
  auth = TestBed.inject(AuthService);
  await auth.ready();
  await settle();
}

/**
 * Whatever startup reads from the fake, such as `user` or `redirectedUser`, must be set before
 * this call.
 */
const startWithIdentity = (...providers: Provider[]) =>
  start({ provide: IDENTITY_LOADER, useValue: async () => identity }, providers);

// The fake clock has to be in place before `start` creates the services, or their first timers
// would run in real time.
beforeEach(() => {
  identity = new TestIdentity();
  vi.useFakeTimers();
  forgetUserAfterTest();
});

afterEach(() => vi.useRealTimers());

describe('signing in by e-mail', () => {
  const AUTHENTICATE = 'POST /v1/auth/local/authenticate';

  beforeEach(() => start());

  it('takes no reply without a token', async () => {
    const login = auth.getProvider('local').login('ada@example.test', 'secret');
    mockHttp.reply(AUTHENTICATE, { user: ada.user });
    await expect(login).rejects.toThrow('Response did not contain user data or JSON web token.');
    expect(auth.getUser()).toBeNull();
  });

  // The reply holds the other user, so signing it in by mistake would show as a changed id.
  it('verifies a password without changing the user', async () => {
    await signIn();
    const verified = auth.getProvider('local').verify('bo@example.test', 'secret');
    mockHttp.reply(AUTHENTICATE, other);
    expect([await verified, auth.getUserId()]).toEqual([true, TEST_USER_ID]);
  });

  // The pause is pinned from both sides: at 1999 ms only the administrator and the sign-out have
  // been seen, and 1 ms later the other user arrives.
  it('impersonates by signing out first, and the other user in 2000 ms later', async () => {
    await signIn({ role: 'admin' });
    const seen: (string | undefined)[] = [];
    auth.rawAuthenticatedUser$.subscribe((user) => seen.push(user?.id));
    void auth.getProvider('local').impersonate(OTHER_USER_ID);
    mockHttp.reply('POST /v1/admin/auth/impersonate', other);
    await vi.advanceTimersByTimeAsync(1999);
    expect(seen).toEqual([TEST_USER_ID, undefined]);
    await vi.advanceTimersByTimeAsync(1);
    expect(seen).toEqual([TEST_USER_ID, undefined, OTHER_USER_ID]);
  });
});

describe('social sign-in', () => {
  // One tap and sign-out ask first whether the service is available and end quietly, while `login`
  // goes on to load it and fails there.
  it('is off without a cloud project: no script, no request, no failure at sign-out', async () => {
    await start();
    const scripts = document.scripts.length;
    expect(await auth.getProvider('google').loginOneTap()).toBeNull();
    await auth.getProvider('firebase').logout();
    await expect(auth.getProvider('apple').login()).rejects.toThrow('not set up');
    expect([document.scripts.length, mockHttp.pending()]).toEqual([scripts, []]);
  });

  it('exchanges the ID token once, and signs out of the identity service too', async () => {
    await startWithIdentity();
    const login = auth.getProvider('google').login();
    // Unlike the e-mail provider, this one awaits the identity service before it posts, so the
    // request exists only after this.
    await settle();
    const { body } = mockHttp.reply('POST /v1/auth/google/authenticate', ada);
    expect(body).toMatchObject({
      idToken: 'id-ada',
      profile: { photoURL: 'https://photos.test/ada' },
    });
    // The fake clock has not moved since the reply, so the expiry can be compared exactly.
    expect((await login).token?.expires).toBe(Date.now() + 2_592_000_000_000);

    // The state event of this login would start a silent sign-in after 10 + 2000 ms; 3000 ms shows
    // that it was dropped because the user is already signed in.
    await vi.advanceTimersByTimeAsync(3000);
    expect(mockHttp.pending()).toEqual([]);
    await expect(auth.getProvider('google').login()).rejects.toThrow('Already logged in.');
    await auth.logout();
    await settle();
    expect(identity.user).toBeNull();
  });

  // The provider throws the string itself and no `Error`, so callers compare it by value.
  it('reports a closed pop-up as the text USER_CANCELLED', async () => {
    await startWithIdentity();
    identity.signInFailure = { code: IDENTITY_ERRORS.popupClosed };
    await expect(auth.getProvider('apple').login()).rejects.toBe('USER_CANCELLED');
  });

  // A redirect gives no proof to the page that starts it, so this login fails; the account is
  // picked up from the redirect result at a later start.
  it('meets a blocked pop-up with a redirect in a browser', async () => {
    await startWithIdentity();
    identity.signInFailure = { code: IDENTITY_ERRORS.popupBlocked };
    await expect(auth.getProvider('apple').login()).rejects.toThrow('Could not log in');
    expect(identity.redirects).toEqual([{ provider: 'apple', scopes: ['name', 'email'] }]);
  });

  // The first block makes `login` try again with a method set, and the second one reaches the
  // caller, hence two attempts and no redirect.
  it('meets a blocked pop-up with one more attempt in the phone app', async () => {
    await startWithIdentity(provideTestPlatform('ios', 'mobile', 'capacitor'));
    identity.signInFailure = { code: IDENTITY_ERRORS.popupBlocked };
    await expect(auth.getProvider('apple').login()).rejects.toThrow(PopupBlockedError);
    expect([identity.signIns, identity.redirects]).toEqual([['apple', 'apple'], []]);
  });

  // The conflict shows only in the redirect that follows the blocked pop-up. Its error carries the
  // credential along, from which the access token is taken.
  it('falls back to the Facebook access token when the address has another credential', async () => {
    await startWithIdentity();
    identity.signInFailure = { code: IDENTITY_ERRORS.popupBlocked };
    identity.redirectFailure = {
      code: IDENTITY_ERRORS.otherCredential,
      credential: { accessToken: 'fb' },
    };
    const login = auth.getProvider('facebook').login({ email: 'a@b.test' });
    await settle();
    const { body } = mockHttp.reply('POST /v1/auth/facebook-native/authenticate', ada);
    expect(body).toEqual({ access_token: 'fb', email: 'a@b.test' });
    expect((await login).id).toBe(TEST_USER_ID);
  });

  it('refuses to link the identity of another account', async () => {
    await startWithIdentity();
    await signIn();
    const linking = auth.getProvider('google').connect();
    await settle();
    mockHttp.reply('POST /v1/auth/connect/google', other);
    await expect(linking).rejects.toMatchObject({
      message: 'User account already exists',
      user: { id: OTHER_USER_ID },
    });
    // The sign-out from the identity service is not awaited by `connect`, so it needs this turn to
    // finish.
    await settle();
    expect([auth.getUserId(), identity.user]).toEqual([TEST_USER_ID, null]);
  });

  // A present user is resumed directly, a redirected one through the redirect result; both end in
  // the same silent request.
  it.each(['user', 'redirectedUser'] as const)('resumes at start from the %s', async (source) => {
    identity[source] = { uid: 'ada' };
    await startWithIdentity();
    expect(mockHttp.reply(SILENT, ada).body.idToken).toBe('id-ada');
    await settle();
    expect(auth.getUserId()).toBe(TEST_USER_ID);
  });

  // The user signs in while the silent request is under way. The linked identities decide only
  // whether the identity service is signed out as well, not whether the account is admitted.
  it.each([{}, { 'google.com': ['1'] }])(
    'never puts the account of a redirect over a user with the identities %j',
    async (identities) => {
      identity.redirectedUser = { uid: 'bo' };
      await startWithIdentity();
      await signIn({ firebase: { identities } });
      mockHttp.reply(SILENT, other);
      await settle();
      expect(auth.getUserId()).toBe(TEST_USER_ID);
    },
  );

  // No user is present before or after the sign-out, so only the changed session tells that the
  // reply has come too late.
  it('does not resume after a sign-out that came first', async () => {
    identity.user = { uid: 'ada' };
    await startWithIdentity();
    await auth.logout();
    mockHttp.reply(SILENT, ada);
    await settle();
    expect(auth.getUser()).toBeNull();
  });

  it('signs in with one tap, and then hides the prompt', async () => {
    Environment.firebase.clientId = 'client';
    // `Environment` is shared by the tests, so the client id has to be taken out again.
    onTestFinished(() => void (Environment.firebase.clientId = ''));
    let tap: (result: { credential: string }) => void;
    const oneTap: OneTapApi = {
      initialize: ({ callback }) => (tap = callback),
      // The listener gets a moment without `isDisplayed`, which counts as the end of the prompt
      // and lets `loginOneTap` return.
      prompt: (listener) => [tap({ credential: 'tapped' }), listener({})],
      cancel: vi.fn(),
    };
    await startWithIdentity(
      { provide: ONE_TAP, useValue: () => oneTap },
      { provide: ScriptLoaderService, useValue: { loadScripts: async () => true } },
    );
    await auth.getProvider('google').loginOneTap();
    // 10 ms of debounce and 2000 ms of head start pass before the tapped credential is exchanged.
    await vi.advanceTimersByTimeAsync(2010);
    expect(mockHttp.reply(SILENT, ada).body.idToken).toBe('id-tapped');
    await settle();
    expect(oneTap.cancel).toHaveBeenCalled();
  });
});
