/*
 * Tests how any thrown value becomes an error, and what the release handler logs and sends. The
 * handler is started with or without an address, under fake timers and with a fetch that always
 * fails, so every report here is a failed one. Console output is silenced but recorded, which lets
 * the tests count what was logged.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Environment } from '../config';
import { provideTestCore, signIn, TEST_USER_ID, testUser } from '../testing';
import { AlreadyOpenError } from './already-open-error';
import { CrashReportErrorHandler } from './crash-report-error-handler';
import { unwrapError } from './unwrap-error';

describe('unwrapError', () => {
  const loop = new Error('loop');
  // The two errors point at each other, so unwrapping has to notice the circle and end. The table
  // expects the outer one back.
  Object.assign(loop, { inner: Object.assign(new Error('back'), { originalError: loop }) });

  it.each<[unknown, string, string | undefined]>([
    [null, 'Null error', 'Thrown error was null.'],
    ['USER_CANCELLED', 'UnknownError', 'USER_CANCELLED'],
    [{ message: 'bare' }, 'UnknownError', 'bare'],
    [{ status: 500 }, 'UnknownError', undefined],
    [{ originalError: new TypeError('inside') }, 'TypeError', 'inside'],
    [loop, 'Error', 'loop'],
  ])('makes of %o the error %s: %s', (thrown, name, message) => {
    const error = unwrapError(thrown);
    expect([error.name, error.message, typeof error.stack]).toEqual([name, message, 'string']);
  });
});

describe('CrashReportErrorHandler', () => {
  const post = vi.fn();

  function start(address: string): ErrorHandler {
    // Must come before the inject below, since the handler reads the address once, when it is
    // created.
    Environment.CRASH_REPORT_KEY = address;
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        { provide: ErrorHandler, useExisting: CrashReportErrorHandler },
      ],
    });
    return TestBed.inject(ErrorHandler);
  }

  beforeEach(() => {
    vi.useFakeTimers();
    vi.stubGlobal('fetch', post.mockReset().mockRejectedValue(new Error('offline')));
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
  });

  afterEach(() => {
    // The environment is static and local storage outlives a test, so both are put back by hand.
    Environment.CRASH_REPORT_KEY = '';
    localStorage.removeItem('ClientIdService_CLIENT_ID');
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });

  it('only logs without a URL', () => {
    start('').handleError('boom');
    expect(console.error).toHaveBeenCalledWith('boom');
    expect(post).not.toHaveBeenCalled();
  });

  it('takes the second tap on a button that opens a dialog for no error', () => {
    // AlreadyOpenError is turned away before the log, so not even the console hears of it.
    start('').handleError(new AlreadyOpenError('Card picker modal already active.'));
    expect(console.error).not.toHaveBeenCalled();
  });

  it('reports an error once while it keeps coming, and again after 15 quiet seconds', async () => {
    const handler = start('https://key@crashes.test/7');
    const counts = [];
    // The errors come at 0, 14,999, 29,998 and 44,998 ms. The third is almost 30 seconds after the
    // first and still a repeat, because each one starts the quiet period again; only the last
    // follows a full 15,000 ms.
    for (const pause of [0, 14_999, 14_999, 15_000]) {
      await vi.advanceTimersByTimeAsync(pause);
      handler.handleError(new Error('boom'));
      // Counted right after the call, so the report has to reach fetch without waiting for
      // anything first.
      counts.push(post.mock.calls.length);
    }
    expect(counts).toEqual([1, 1, 1, 2]);
  });

  it('reports user, build and wrapper, but no token', async () => {
    const handler = start('https://key@crashes.test/7');
    await signIn();
    // Fires the zero timer in which the handler fetches the auth and client id services; before
    // that a report names no user.
    await vi.advanceTimersByTimeAsync(0);
    const thrown = { originalError: new Error('inside'), user: testUser(), self: {} };
    // The record now contains itself, which JSON.stringify alone would refuse, so the reporter has
    // to cope with circles.
    handler.handleError(Object.assign(thrown, { self: thrown }));

    const [address, { body }] = post.mock.calls[0] as [string, { body: string }];
    // The key moves from the front of the address into the query.
    expect(address).toBe('https://crashes.test/7?key=key');
    expect(body).not.toContain('token-');
    expect(JSON.parse(body)).toMatchObject({
      error: { name: 'Error', message: 'inside' },
      extra: { originalException: { user: { id: TEST_USER_ID } } },
      user: { id: TEST_USER_ID, email: 'ada@example.test', username: 'Ada Quill', segment: 'user' },
      contexts: { 'build.info': { built: '1970-01-01T00:00:00.000Z', version: 'DEV-__hash__' } },
      tags: { client_version: 'DEV-__hash__', client_id: expect.any(String) },
    });
  });
});
