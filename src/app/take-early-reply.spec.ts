/*
 * Puts an early request on `window`, as the page would, and tells by the body of the answer
 * whether it came from there or from the next handler.
 */
import { HttpHeaders, HttpRequest, HttpResponse } from '@angular/common/http';
import { firstValueFrom, of } from 'rxjs';
import { type EarlyRequest, takeEarlyReply } from './take-early-reply';

describe('takeEarlyReply', () => {
  const search = new HttpRequest<unknown>('POST', '/api/cards/?page=1', { q: [] });
  const sendEarly = (reply: Promise<unknown>) => {
    // The body is the text that `{ q: [] }` serializes to, since the two requests are compared as
    // strings.
    const early: EarlyRequest = { url: search.url, body: '{"q":[]}', reply, confirm: vi.fn() };
    vi.stubGlobal('earlyRequest', early);
  };
  const answerTo = async (request: HttpRequest<unknown>) => {
    const event = takeEarlyReply(request, () => of(new HttpResponse({ body: 'fresh' })));
    return ((await firstValueFrom(event)) as HttpResponse<unknown>).body;
  };
  afterEach(() => vi.unstubAllGlobals());

  it('answers only the very same request, and only once', async () => {
    sendEarly(Promise.resolve('early'));
    for (const change of [
      { url: '/api/cards/?page=2' },
      { body: { q: ['name=bear'] } },
      { headers: new HttpHeaders({ Authorization: 'JWT x' }) },
    ]) {
      expect(await answerTo(search.clone(change))).toBe('fresh');
    }
    // The three changed requests have not used the reply up. The first equal one takes it, and the
    // second has to go on to the server.
    expect([await answerTo(search), await answerTo(search)]).toEqual(['early', 'fresh']);
  });

  it('asks again when the early request has failed', async () => {
    sendEarly(Promise.reject(new Error('offline')));
    expect(await answerTo(search)).toBe('fresh');
  });
});
