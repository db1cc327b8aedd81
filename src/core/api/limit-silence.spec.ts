/*
 * Checks under fake time how long a request may stay silent before it fails with status 0, as if
 * offline. Requests are sent through `RestApi` and left unanswered, or fed with parts of a reply,
 * while the clock moves on.
 */
import { type HttpErrorResponse, HttpEventType } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { mockHttp, provideTestCore } from '../testing';
import { httpStatusOf } from './http-request-error';
import { uploadContext } from './limit-silence';
import { RestApi } from './rest-api';
import { backEndArea } from './service-address';

describe('limitSilence', () => {
  let api: RestApi;
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

  function send(reply: Observable<unknown>) {
    // Both fields stay undefined for as long as the request is pending.
    const outcome = { value: undefined as unknown, status: undefined as number | undefined };
    reply.subscribe({
      next: (value) => (outcome.value = value),
      error: (error: HttpErrorResponse) => (outcome.status = httpStatusOf(error)),
    });
    return outcome;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: provideTestCore() });
    api = TestBed.runInInjectionContext(() => new RestApi(backEndArea('Cards').address));
  });

  afterEach(() => void vi.useRealTimers());

  it('fails what is never answered as if offline, and an upload much later', async () => {
    // The first two may be silent for 30 seconds. The other two have 300 seconds, the PUT by its
    // method and the second POST by its context.
    const page = send(api.get(['cards']));
    const search = send(api.post(['cards'], {}));
    const upload = send(api.put(['binders'], {}));
    const conversion = send(api.post(['decks'], {}, { context: uploadContext() }));
    // The clock stands at 20, 40, 220 and 400 seconds at the four checks, on either side of both
    // limits.
    await pass(20);
    expect([page.status, search.status]).toEqual([undefined, undefined]);
    await pass(20);
    expect([page.status, search.status]).toEqual([0, 0]);
    await pass(180);
    expect([upload.status, conversion.status]).toEqual([undefined, undefined]);
    await pass(180);
    expect([upload.status, conversion.status]).toEqual([0, 0]);
  });

  it('waits for a reply for as long as parts of it arrive', async () => {
    const page = send(api.get(['cards']));
    const open = mockHttp.expect('GET /cards');
    // Nine parts 20 seconds apart take 180 seconds, far beyond the limit of 30, but no single gap
    // reaches it.
    for (let loaded = 1; loaded < 10; loaded++) {
      await pass(20);
      open.event({ type: HttpEventType.DownloadProgress, loaded });
    }
    open.flush('all');
    expect(page.value).toBe('all');
  });
});
