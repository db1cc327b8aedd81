/*
 * Covers the way of a request from raw values to its reply: building the URL, choosing the address
 * of the back end, reading options and handling failures. The pure functions are called directly,
 * while `RestApi` and the addresses come from a test bed with a mocked back end. No test needs a
 * network.
 */
import { TestBed } from '@angular/core/testing';
import { catchError, firstValueFrom, lastValueFrom, throwError, toArray } from 'rxjs';
import { Environment } from '../config';
import { provideTestCore, mockHttp } from '../testing';
import { ApiUtil } from './api-util';
import { httpStatusOf } from './http-request-error';
import { buildQueryParam, getLimit, getPage, paging } from './request-params';
import { type RequestPath, type RequestQuery, requestUrl } from './request-url';
import { RestApi } from './rest-api';
import { backEndArea, QvApiModule, SERVICE_ADDRESSES } from './service-address';

afterEach(() => vi.restoreAllMocks());

describe('requestUrl', () => {
  // Segments are encoded exactly once, so a ready-made `%2e%2e` has its percent signs encoded
  // again and cannot turn into two dots. The lone surrogate in the last row becomes the
  // replacement character, because `encodeURIComponent` would throw on it.
  it.each<[RequestPath, RequestQuery, string]>([
    [['cards', 'Fire // Ice?#'], {}, '/cards/Fire%20%2F%2F%20Ice%3F%23'],
    [["Æther's 100%"], {}, "/%C3%86ther's%20100%25"],
    [['%2e%2e', '..\\'], {}, '/%252e%252e/..%5C'],
    [['decks', 7], paging(), '/decks/7?page=0&limit=50'],
    [['a'], { q: 'r+d&admin=1', verify: false }, '/a?q=r%2Bd%26admin%3D1&verify=false'],
    [['a'], { sort: ['-name', 'set:id,cmc'] }, '/a?sort=-name&sort=set:id,cmc'],
    [['a'], { none: null, absent: undefined, empty: '', list: [] }, '/a'],
    [['\ud800'], {}, '/%EF%BF%BD'],
  ])('encodes %j with %j', (path, query, expected) => {
    expect(requestUrl('https://api.test', path, query)).toBe(`https://api.test${expected}`);
  });

  it.each(['.', '..'])('fails the reply, and sends nothing, for the segment "%s"', async (id) => {
    TestBed.configureTestingModule({ providers: provideTestCore() });
    const api = TestBed.runInInjectionContext(() => new RestApi(backEndArea('Decks').address));
    // The call itself must not throw: the bad segment has to surface as an error of the stream,
    // where callers handle their failures.
    const reply = api.delete(['decks', id]);
    await expect(firstValueFrom(reply)).rejects.toThrow('cannot be part of a path');
    expect(mockHttp.pending()).toEqual([]);
  });
});

it('takes a page in place of a plain answer for a lost connection', async () => {
  TestBed.configureTestingModule({ providers: provideTestCore() });
  const api = TestBed.runInInjectionContext(() => new RestApi(backEndArea('Users').address));
  // The page starts with a line break, so it must be recognised despite leading white space.
  const replies = ['Saved.', '\n<!DOCTYPE html><title>Blocked</title>'].map((body) => {
    const reply = firstValueFrom(api.text('PUT', ['preferences']));
    mockHttp.reply('PUT /preferences', body);
    // Turns a failure into its status, so the list shows 0, the status of a lost connection, next
    // to the plain answer.
    return reply.catch(httpStatusOf);
  });
  expect(await Promise.all(replies)).toEqual(['Saved.', 0]);
});

describe('area addresses', () => {
  it('are the area’s own, else the default of its back end, and are all listed', () => {
    // The first two areas belong to the default back end and the third to the legacy one. Only the
    // first gets an address of its own; the blank text given to the second counts as none, so it
    // falls back to the main address.
    const [own, blank, legacy] = [backEndArea('A'), backEndArea('B'), backEndArea('C', 'legacy')];
    TestBed.configureTestingModule({
      providers: [
        QvApiModule.forRoot({ serviceUrl: 'https://main.test' }),
        own.forRoot({ serviceUrl: 'https://own.test' }),
        blank.forRoot({ serviceUrl: '' }),
      ],
    });
    const addresses = [own, blank, legacy].map(({ address }) => TestBed.inject(address));
    expect(addresses).toEqual([
      'https://own.test',
      'https://main.test',
      Environment.API_URL_LEGACY,
    ]);
    expect(TestBed.inject(SERVICE_ADDRESSES)).toEqual(addresses);
  });
});

describe('request options', () => {
  it('count false-ish values as unset, and can be taken out of their record', () => {
    const options = { page: 3, limit: 0, term: 'elf' };
    // The page is set, so it is returned and removed. The limit of 0 counts as unset, which gives
    // the default of 50 and leaves the entry in the record.
    expect([getPage(options, { remove: true }), getLimit(options, { remove: true })]).toEqual([
      3, 50,
    ]);
    expect(options).toEqual({ limit: 0, term: 'elf' });
  });

  it('become query text', () => {
    expect(buildQueryParam('sort', false, { sort: ['a', 'b c'] })).toBe('sort=a&sort=b%20c');
    // An unset option gives the fallback, and a false-ish fallback comes back unchanged instead of
    // as text.
    expect(buildQueryParam('sort', false, {})).toBe(false);
    // Drops the 0 as well, which `queryText` alone would send.
    expect(ApiUtil.toQueryParam('size', [null, 'big', '', 0])).toBe('size=big');
    expect(() => ApiUtil.toQueryParam(' ', 1)).toThrow('must not be nil or empty');
  });
});

describe('ApiUtil.handleError', () => {
  it('logs, then gives the fallback or tells a function and gives nothing', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const failure = new Error('offline');
    // `toArray` makes a stream that ends without a value visible as an empty list; `lastValueFrom`
    // alone would reject it.
    const outcome = (fallback: unknown) =>
      lastValueFrom(
        throwError(() => failure).pipe(
          catchError(ApiUtil.handleError('read', fallback)),
          toArray(),
        ),
      );
    const told = vi.fn();
    expect([await outcome(false), await outcome(told)]).toEqual([[false], []]);
    expect(told).toHaveBeenCalledWith(failure);
    // Both kinds of fallback log the failure, once each.
    expect(log).toHaveBeenCalledTimes(2);
  });
});
