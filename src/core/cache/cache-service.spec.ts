/*
 * Exercises the cache through its public methods, on test storage and a clock that the tests move
 * by hand. Expiry depends on the current time, the time of saving and the last change of
 * catalogue, so most cases save something, shift one of these and read again. Loads start with an
 * asynchronous read of the cache, which is why timers are advanced before a source is expected to
 * have been asked.
 */
import { HttpHeaders, HttpRequest, HttpResponse } from '@angular/common/http';
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { defer, firstValueFrom, lastValueFrom, map, of, Subject, throwError, toArray } from 'rxjs';
import { provideTestStorage } from '#platform/testing';
import { CacheService } from './cache-service';
import { noteCatalogue, ServedCatalogue } from './served-catalogue';

describe('CacheService', () => {
  let cache: CacheService;
  const handleError = vi.fn();
  // Lists expired entries too, and works while the cache is disabled, as `getRawItems` checks
  // neither.
  const keys = async () => (await cache.getRawItems()).map(({ key }) => key);

  beforeEach(() => {
    // Fakes `Date` as well as the timers, so `saved` and `expires` follow the same clock.
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [provideTestStorage(), { provide: ErrorHandler, useValue: { handleError } }],
    });
    cache = TestBed.inject(CacheService);
  });

  afterEach(() => {
    localStorage.clear();
    vi.useRealTimers();
  });

  it('stores JSON unless raw, and rebuilds responses and blobs', async () => {
    // A date tells the two formats apart: JSON turns it into a string, while a raw value keeps it.
    const value = { day: new Date(0) };
    await cache.saveItem('json', value);
    expect(await cache.getItem('json')).toEqual({ day: '1970-01-01T00:00:00.000Z' });

    const factory = vi.fn(() => value);
    await cache.getOrSetItem('raw', factory, { raw: true });
    expect(await cache.getOrSetItem('raw', factory, { raw: true })).toEqual(value);
    expect(factory).toHaveBeenCalledOnce();

    const headers = new HttpHeaders({ etag: '7' });
    await cache.saveItem('reply', new HttpResponse({ status: 201, body: [1], headers }));
    const reply = await cache.getItem<HttpResponse<unknown>>('reply');
    expect([reply.status, reply.body, reply.headers.get('etag')]).toEqual([201, [1], '7']);

    // "Æ" takes more than one byte in UTF-8, so it shows whether the data URL keeps the bytes
    // intact.
    await cache.saveBlobItem('blob', new Blob(['Æther'], { type: 'text/plain' }));
    const blob = await cache.getBlobItem('blob');
    expect([await blob.text(), blob.type]).toEqual(['Æther', 'text/plain']);
  });

  it('stores no answer of a request that was made before it was emptied', async () => {
    const answer = new Subject<string>();
    // Zero here. `clearAll` raises the count to 1, and `write` drops any value whose `since` no
    // longer matches.
    const since = cache.getClearings();
    const loads = [
      cache.getOrSetItem('a', () => firstValueFrom(answer)),
      lastValueFrom(cache.loadFromObservable('b', answer)),
      lastValueFrom(cache.loadFromDelayedObservable('c', answer)),
      lastValueFrom(
        cache.loadFromBlobObservable('d', answer.pipe(map((text) => new Blob([text])))),
      ),
    ];
    // The loads subscribe only after their cache reads have missed. Clearing earlier would let
    // them note the new count, and their answers would be stored.
    await vi.waitUntil(() => answer.observed);
    await vi.advanceTimersByTimeAsync(100);
    await cache.clearAll();
    answer.next('private');
    answer.complete();
    // Callers still get their answers; only the saving is skipped.
    expect(await Promise.all(loads)).toEqual(['private', 'private', 'private', expect.any(Blob)]);
    await cache.saveItem('e', 'private', { since });
    await cache.saveItem('f', 'new');
    await vi.advanceTimersByTimeAsync(100);
    expect(await keys()).toEqual(['f']);
  });

  it('refuses what was saved while the clock was fast, unless it never expires', async () => {
    const now = Date.now();
    // Thirty days ahead. With the default hour, the entry expires long after the clock is set
    // back, so only its save time, then in the future, can get it refused.
    vi.setSystemTime(now + 30 * 86_400_000);
    await cache.saveItem('price', 1);
    // Times 1000, this is beyond the safe integers, which `isExpired` takes to mean that the entry
    // never expires.
    await cache.saveItem('dismissed', true, { ttl: Number.MAX_SAFE_INTEGER });
    expect(await cache.getItem('price')).toBe(1);
    vi.setSystemTime(now);
    await expect(cache.getItem('price')).rejects.toThrow('expired');
    expect(await cache.getItem('dismissed')).toBe(true);
  });

  it('refuses what was saved before the back end served other cards', async () => {
    const answerFrom = (name: string) => {
      const headers = new HttpHeaders({ 'quivane-catalogue': name });
      const next = () => of(new HttpResponse({ headers }));
      const request = new HttpRequest('GET', '/api');
      TestBed.runInInjectionContext(() => noteCatalogue(request, next)).subscribe();
    };
    answerFrom('sample');
    await cache.saveItem('names', 1);
    await cache.saveItem('dismissed', true, { ttl: Number.MAX_SAFE_INTEGER });
    // Makes the entry a second older than the coming change. Hearing the same name again doesn't
    // count as a change.
    vi.advanceTimersByTime(1000);
    answerFrom('sample');
    expect(await cache.getItem('names')).toBe(1);
    // Built directly, since injecting it would return the instance that the cache uses. It must
    // exist before the change to have something to notice.
    const otherTab = TestBed.runInInjectionContext(() => new ServedCatalogue());
    const renew = vi.fn();
    otherTab.changed$.subscribe(renew);
    answerFrom('cards');
    otherTab.note('cards');
    expect(renew).toHaveBeenCalledOnce();
    await expect(cache.getItem('names')).rejects.toThrow('expired');
    expect(await cache.getItem('dismissed')).toBe(true);
    // Saved in the same millisecond as the change. Only a copy older than the catalogue is
    // refused, so equal ages pass.
    await cache.saveItem('names', 2);
    expect(await cache.getItem('names')).toBe(2);
  });

  it('refuses what is missing, mismatching or expired, the last offline only if told to', async () => {
    await cache.saveItem('a', 1, { ttl: 30 });
    await expect(cache.getItem('b')).rejects.toThrow('No such key: b');
    await expect(cache.getItem('a', { checksum: 'x' })).rejects.toThrow('checksum invalid:a');
    // Now `expires` equals the current time, which still counts as valid; one millisecond more
    // does not.
    vi.advanceTimersByTime(30_000);
    expect(await cache.getItem('a')).toBe(1);
    vi.advanceTimersByTime(1);
    await expect(cache.getItem('a')).rejects.toThrow('Cache entry already expired: a');

    window.dispatchEvent(new Event('offline'));
    expect(await cache.getItem('a')).toBe(1);
    // False means that expired entries are not served, even offline.
    cache.setOfflineInvalidate(false);
    await expect(cache.getItem('a')).rejects.toThrow('expired');
    await expect(cache.clearExpired()).rejects.toThrow('browser is offline');
    await cache.clearExpired(true);
    expect(await keys()).toEqual([]);
    window.dispatchEvent(new Event('online'));
  });

  it('asks a source once for all callers, and fills the cache even when they have left', async () => {
    const answers = new Subject<number>();
    const ask = vi.fn(() => answers);
    const loaded$ = cache.loadFromObservable('a', defer(ask));
    const callers = [loaded$.subscribe(), loaded$.subscribe()];
    // Lets both reads miss and join the one shared request before the callers leave.
    await vi.advanceTimersByTimeAsync(0);
    for (const caller of callers) caller.unsubscribe();
    answers.next(7);
    // A new load of the same key finds the 7 in the cache, so `ask` isn't called again.
    expect(await firstValueFrom(cache.loadFromObservable('a', defer(ask)))).toBe(7);
    expect(ask).toHaveBeenCalledOnce();
  });

  it('hands a failure of the source to the caller and to the error handler', async () => {
    const failure = new Error('Offline');
    const source = throwError(() => failure);
    await expect(firstValueFrom(cache.loadFromObservable('a', source))).rejects.toBe(failure);
    expect(handleError).toHaveBeenCalledWith(failure);
  });

  // A ttl of 10 leaves the old value valid, -1 stores it already expired, and null stores nothing.
  it.each([
    { ttl: 10, delayType: 'expired', expected: ['old, cached'] },
    { ttl: 10, delayType: 'all', expected: ['old, cached', 'new'] },
    { ttl: -1, delayType: 'expired', expected: ['old, cached', 'new'] },
    { ttl: null, delayType: 'expired', expected: ['new'] },
  ] as const)('delivers $expected for a delayed load of $delayType, ttl $ttl', async (row) => {
    if (row.ttl) await cache.saveItem('a', { text: 'old' }, { ttl: row.ttl });
    const source = of<{ text: string; meta?: { fromCache: boolean } }>({ text: 'new' });
    const options = { delayType: row.delayType, metaKey: 'meta' };
    const loaded$ = cache.loadFromDelayedObservable('a', source, options);
    // The load began with the call, before anyone subscribed. Its values are replayed to the late
    // subscriber.
    await vi.advanceTimersByTimeAsync(0);
    const values = await lastValueFrom(loaded$.pipe(toArray()));
    expect(values.map(({ text, meta }) => text + (meta?.fromCache ? ', cached' : ''))).toEqual(
      row.expected,
    );
    // The `fromCache` mark goes on the decoded copy and never reaches the stored entry.
    expect(await cache.getItem('a')).toEqual({ text: values.at(-1)?.text });
  });

  it('removes by pattern and by group, and only while enabled', async () => {
    for (const key of ['decks_1', 'decks', 'my_decks_1']) await cache.saveItem(key, 1);
    await cache.saveItem('sets', 1, { groupKey: 'cards' });
    // Becomes `^(?:decks_.*)$`, so "decks" lacks the underscore and "my_decks_1" doesn't start
    // with the pattern.
    await cache.removeItems('decks_*');
    await cache.clearGroup('cards');
    cache.enableCache(false);
    await expect(cache.clearAll()).rejects.toThrow('Cache is not enabled.');
    expect(await keys()).toEqual(['decks', 'my_decks_1']);
  });
});
