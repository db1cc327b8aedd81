import { TestBed } from '@angular/core/testing';
import { buildCard } from '../testing';
import type { CardCacheRequest } from './card-cache-messages';
import { CardCacheQuery, type CardCacheWorker, START_CARD_CACHE_WORKER } from './card-cache-query';
import { CardCacheServer } from './card-cache-server';
import { CardDatabase } from './card-database';

/** The worker's real code, on this thread. */
class LocalWorker implements CardCacheWorker {
  onerror = null;
  onmessageerror = null;
  onmessage: ((event: MessageEvent) => void) | null = null;
  ended = false;
  readonly requests: CardCacheRequest[] = [];
  private readonly server = new CardCacheServer((data) =>
    this.onmessage?.(new MessageEvent('message', { data })),
  );

  postMessage(request: CardCacheRequest): void {
    this.requests.push(request);
    // A silent worker records the request and gives no answer, as a browser with broken storage
    // would.
    if (!silent) void this.server.handle(request);
  }

  /** Leaves the connection open, so that dropping the database shows whether it gives way. */
  terminate(): void {
    this.ended = true;
  }
}

let workers: LocalWorker[];
let silent: boolean;
let query: CardCacheQuery;

/**
 * The collector number equals the id, so a lookup by either can name the same card.
 */
const printing = (id: string, oracle_id: string, lang = 'en') =>
  buildCard({ id, oracle_id, lang, collector_number: id });

beforeEach(async () => {
  workers = [];
  silent = false;
  // push() returns the new length, so one less is the index of the worker just added.
  const start = () => workers[workers.push(new LocalWorker()) - 1];
  TestBed.configureTestingModule({
    providers: [{ provide: START_CARD_CACHE_WORKER, useValue: start }],
  });
  query = TestBed.inject(CardCacheQuery);
  await query.ready();
});

afterEach(async () => {
  vi.useRealTimers();
  await TestBed.inject(CardDatabase).drop();
});

it('finds cards by every index of the database that the page made', async () => {
  const [a, b, c] = [printing('1', 'x'), printing('2', 'x', 'ja'), printing('3', 'y')];
  await query.put([a, b, c]);
  // Cards come back in the order of the ids asked for, and the unknown "9" leaves no gap.
  expect(await query.findById(['3', '9', '1'])).toEqual([c, a]);
  expect(await query.findById(['x', 'z'], 'oracle_id', { lang: 'ja' })).toEqual([b]);
  expect(await query.findOneById('y', 'oracle_id')).toEqual(c);
  expect(await query.findOneBySetcodeCollectorNumber('tst', '2')).toEqual(b);
  expect(await query.findOneById('9')).toBeUndefined();
  // The error arises in the server and crosses over as a failure message, which the query throws
  // again.
  await expect(query.findOneById('en', 'lang')).rejects.toThrow('not indexed');
  expect(workers.every((worker) => worker.ended)).toBe(true);
});

it('lists each name once, however many printings are stored', async () => {
  const names = ['Shock', 'Opt', 'Shock'];
  await query.put(names.map((name, at) => buildCard({ id: `${at}`, oracle_id: name, name })));
  expect(await query.findNames()).toEqual([
    { oracle_id: 'Opt', name: 'Opt' },
    { oracle_id: 'Shock', name: 'Shock' },
  ]);
});

it('writes in batches through one worker, and reads them all back', async () => {
  // One card more than a message may carry, which makes two requests, of 500 and 1.
  const ids = Array.from({ length: 501 }, (_, index) => String(index));
  expect(await query.put(ids.map((id) => ({ id, oracle_id: id, name: id })))).toBe(501);
  expect(workers).toMatchObject([
    { requests: [{ cards: { length: 500 } }, { cards: { length: 1 } }] },
  ]);
  expect(await query.findById(ids)).toHaveLength(501);
}, 60_000);

it('runs only a few workers at once, and gives up on those that never answer', async () => {
  vi.useFakeTimers();
  silent = true;
  // Four calls take the free places and two wait in line.
  const outcomes = Promise.allSettled([...'abcdef'].map((id) => query.findOneById(id)));
  await vi.advanceTimersByTimeAsync(0);
  expect(workers).toHaveLength(4);
  // When the first four time out, their places go to the two in line, which then time out as well.
  // A place that was not handed on would leave the outcomes unsettled.
  await vi.runAllTimersAsync();
  expect((await outcomes).map(({ status }) => status)).toEqual(Array(6).fill('rejected'));
});
