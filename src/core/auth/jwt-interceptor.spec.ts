/*
 * Sends requests through the real `HttpClient` and checks what the interceptor makes of them: the
 * headers that go out, and the errors that come back. A test signs in before it sends, because the
 * headers are settled by the time the request is open.
 */
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { HttpRequestError, httpStatusOf, SERVICE_ADDRESSES } from '../api';
import { mockHttp, provideTestCore, signIn, TEST_USER_ID } from '../testing';
import { AuthService } from './auth-service';

describe('JwtInterceptor', () => {
  function send(url: string, headers = {}) {
    // The error becomes the resolved value, so a test can flush the failure first and look at it
    // later without an unhandled rejection.
    const failure = firstValueFrom(TestBed.inject(HttpClient).get(url, { headers })).catch(
      (error: unknown) => error,
    );
    return { failure, open: TestBed.inject(HttpTestingController).expectOne(url) };
  }

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: provideTestCore() });
    // One address without a path, one with a path, and an empty one, which must select nothing,
    // not even the page's own assets.
    TestBed.inject(SERVICE_ADDRESSES).push('https://api.example', 'https://old.example/v1', '');
  });

  afterEach(() => vi.restoreAllMocks());

  // The look-alikes differ after parsing: what stands before an `@` is user info, so that host is
  // `evil.test`, and `/v1/../elsewhere` becomes `/elsewhere`, outside `/v1`.
  it.each([
    ['https://api.example/decks', true],
    ['https://old.example/v1?page=1', true],
    ['https://old.example/v1/users', true],
    ['https://api.example.evil.test/decks', false],
    ['https://api.example@evil.test/decks', false],
    ['https://api.example:8443/decks', false],
    ['http://api.example/decks', false],
    ['https://old.example/v10/users', false],
    ['https://old.example/v1/../elsewhere', false],
    ['/assets/icon.svg', false],
  ])('to %s the token goes: %s', async (url, signed) => {
    await signIn();
    const token = send(url).open.request.headers.get('Authorization');
    expect(token).toBe(signed ? `JWT token-${TEST_USER_ID}` : null);
  });

  it('keeps a request’s own content type, and asks for JSON', async () => {
    await signIn();
    const own = { 'Content-Type': 'text/csv', Accept: 'text/csv' };
    const { headers } = send('https://api.example/a', own).open.request;
    expect([headers.get('content-type'), headers.get('accept')]).toEqual([
      'text/csv',
      'application/json',
    ]);
  });

  it('learns from a refused request that the sign-in has ended, but not from a wrong password', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    await signIn();
    const auth = TestBed.inject(AuthService);
    const login = auth.getProvider('local').verify('ada@example.test', 'wrong');
    mockHttp.fail('POST /v1/auth/local/authenticate', 401);
    await expect(login).rejects.toThrow('401');
    // The wrong password has started no renewal.
    expect(mockHttp.pending()).toEqual([]);

    // Two refusals need only one renewal, as `renewAfterRefusal` ignores further calls within a
    // minute.
    for (const path of ['a', 'b']) {
      const { failure, open } = send(`https://api.example/${path}`);
      open.flush({ message: 'Please sign in.' }, { status: 401, statusText: 'Unauthorized' });
      await failure;
    }
    mockHttp.fail('GET /v1/auth/refresh', 401);
    // Polled, since the forced sign-out takes several promise steps after the reply.
    await vi.waitFor(() => expect(auth.hasExpired()).toBe(true));
  });

  it('wraps and logs the failures of a signed-in user only', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const refuse = () => {
      const { failure, open } = send('https://api.example/a');
      open.flush(null, { status: 401, statusText: 'Unauthorized' });
      return failure;
    };
    expect(await refuse()).toBeInstanceOf(HttpErrorResponse);

    await signIn();
    const failure = await refuse();
    expect(failure).toBeInstanceOf(HttpRequestError);
    expect(httpStatusOf(failure)).toBe(401);
    // The spy was there for both refusals, so this single entry also shows that the visitor's was
    // not logged.
    expect(log.mock.calls.map(([text]) => text)).toEqual([
      'NOT AUTHENTICATED http -->>> GET https://api.example/a -- Status: 401 Unauthorized',
    ]);
  });
});
