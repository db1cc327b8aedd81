/*
 * Checks the card lookups against a prepared store and a fake back end, both set up by setUp.
 * Names show where a card came from: "old" ones were stored or put by the test, "new" ones were
 * served. The helper deliveries turns a lookup into one string per emission, so an expectation
 * shows the cards, their order and how often the lookup answered. Storage, timers and spies are
 * reset after each test, since several tests replace the clock, the console or a query method.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { lastValueFrom, type Observable, of, throwError, toArray } from 'rxjs';
import { ServedCatalogue } from '#core';
import { Time } from '#util';
import type { SearchOptions } from '../query';
import type { Card } from '../records';
import { CardSearchClient } from '../search';
import { buildCard, provideStoredCards } from '../testing';
import { CardPopulater } from './card-populater';

const card = (id: string, fields: Partial<Card> = {}) =>
  buildCard({ id, name: `old ${id}`, oracle_id: `o-${id}`, collector_number: id, ...fields });
const fresh = (id: string) => card(id, { name: `new ${id}` });
/**
 * The date goes through Date.now so that it follows a test's spy on that method; new Date() alone
 * would read the real clock.
 */
const recent = (id: string) => card(id, { queried: new Date(Date.now()) });

function setUp(stored: Card[], served: Card[] = []) {
  const find = (test: (card: Card) => boolean) => of({ doc: served.find(test) ?? null });
  // Only the id list is obeyed; limit, select and further conditions are ignored, so tests check
  // those on the recorded calls.
  const search = (options: SearchOptions) => {
    const ids = String(options['id']).split(',');
    return of(served.filter(({ id }) => ids.includes(id)));
  };
  const client = {
    getAllCards: vi.fn(search),
    requireAllCards: vi.fn(search),
    getCardById: vi.fn((id: string) => find((card) => card.id === id)),
    getCard: vi.fn((_: string, number: string) => find((card) => card.collector_number === number)),
  };
  const handleError = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideStoredCards(stored),
      { provide: CardSearchClient, useValue: client },
      { provide: ErrorHandler, useValue: { handleError } },
    ],
  });
  return { populater: TestBed.inject(CardPopulater), client, handleError };
}

/** The names in each delivery. */
async function deliveries(stream: Observable<Card[] | Card | null>): Promise<string[]> {
  // Waits for the stream to complete, so an old answer followed by a refreshed one gives two
  // strings. An empty list becomes '' and null becomes 'none'.
  const all = await lastValueFrom(stream.pipe(toArray()));
  return all.map((cards) =>
    [cards]
      .flat()
      .map((one) => one?.name ?? 'none')
      .join(),
  );
}

afterEach(() => {
  localStorage.clear();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('populate', () => {
  it('asks once for what is missing, and never again', async () => {
    const { populater, client } = setUp([card('c')], [fresh('a'), fresh('b')]);
    // The duplicate a and the null are dropped before the store is read. It has only c, so c comes
    // first and the fetched a and b follow; the second time memory answers all three in the order
    // asked.
    const ids = ['a', 'b', 'a', null, 'c'];
    expect(await deliveries(populater.populate(ids))).toEqual(['old c,new a,new b']);
    const findById = vi.spyOn(populater.query, 'findById');
    expect(await deliveries(populater.populate(ids))).toEqual(['new a,new b,old c']);
    expect(await deliveries(populater.populate([null]))).toEqual(['']);

    expect(client.getAllCards.mock.calls).toEqual([
      [{ id: 'a,b', limit: 2, unique: 'id', select: CardPopulater.SELECTED_FIELDS }],
    ]);
    expect(findById).not.toHaveBeenCalled();
    expect(await populater.query.findOneById('a')).toMatchObject({ queried: expect.any(Date) });
  });

  it('gives stale cards at once, then fresh ones where there are any', async () => {
    // Queried just now, yet expected to be refreshed, for lack of a field that a full record has.
    const outdated = { ...recent('b'), finishes: undefined };
    const ofFastClock = card('d', { queried: new Date(Date.now() + 1e9) });
    const { populater } = setUp(
      [card('a'), outdated, recent('c'), ofFastClock],
      ['b', 'c', 'd'].map(fresh),
    );
    const cards$ = populater.populate(['a', 'b', 'c', 'd'], { maxAgeMillis: 1e6 });
    // The second answer puts the fresh c first, then the stale cards in their old order, each
    // replaced if served; a is not served and stays old.
    expect(await deliveries(cards$)).toEqual([
      'old a,old b,old c,old d',
      'old c,old a,new b,new d',
    ]);
  });

  it('takes even a card of this moment for stale at an age of -1, and keeps it offline', async () => {
    const { populater } = setUp([]);
    await populater.put([card('a')]);
    // The age of a card put just now is about 0, which is above -1. Nothing is served, so the
    // refresh repeats the old card.
    expect(await deliveries(populater.get('a', { maxAgeMillis: -1 }))).toEqual(['old a', 'old a']);
  });

  it('takes the cards of another catalogue for stale at any age, and those fetched since for fresh', async () => {
    const before = { queried: Time.ago(Time.SECOND) };
    const { populater, client } = setUp([card('a', before), card('b', before)], [fresh('a')]);
    const ask = (maxAgeMillis?: number) =>
      deliveries(populater.populate(['a', 'b'], { maxAgeMillis }));
    const served = TestBed.inject(ServedCatalogue);
    served.note('sample');
    expect(await ask()).toEqual(['old a,old b']);

    served.note('cards');
    client.getAllCards.mockReturnValueOnce(of([]));
    expect(await ask()).toEqual(['old a,old b']);
    // A day is far more than the cards' age, but the lower limit set by the change of catalogue
    // still makes them stale. Unlike the call before, this one names an age, so the old cards are
    // given first.
    expect(await ask(Time.DAY)).toEqual(['old a,old b', 'new a,old b']);
    served.note('cards');
    expect(await deliveries(populater.populate(['a']))).toEqual(['new a']);
    expect(client.getAllCards).toHaveBeenCalledTimes(2);
  });

  it('fails a strict lookup whose request fails, but not one that needs none', async () => {
    const { populater, client } = setUp([card('a')]);
    client.requireAllCards.mockReturnValue(throwError(() => new Error('offline')));
    expect(await deliveries(populater.populate(['a'], { strict: true }))).toEqual(['old a']);
    await expect(deliveries(populater.populate(['a', 'b'], { strict: true }))).rejects.toThrow(
      'offline',
    );
  });

  it('leaves the back end alone when told to', async () => {
    const { populater } = setUp([card('a')], [fresh('a'), fresh('b')]);
    // localOnly is checked before the age, so -1 causes neither a request nor a second answer.
    const options = { localOnly: true, maxAgeMillis: -1 };
    expect(await deliveries(populater.populate(['a', 'b'], options))).toEqual(['old a']);
    expect(await deliveries(populater.getId('b', options))).toEqual(['none']);
  });

  it('fetches what does not meet the search options, whatever it remembers', async () => {
    const { populater, client } = setUp([], [fresh('a')]);
    await populater.put([card('a')]);
    const searchOptions = { games: 'paper' };
    expect(await deliveries(populater.populate(['a'], { searchOptions }))).toEqual(['new a']);
    expect(client.getAllCards.mock.lastCall?.[0]).toMatchObject(searchOptions);
  });

  it('fetches many cards page by page, once for all who ask, and keeps them when a page fails', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const ids = Array.from({ length: 1200 }, (_, number) => `${number}`);
    const { populater, client } = setUp([], ids.map(fresh));
    const request = client.requireAllCards;
    const failed = () => throwError(() => new Error('offline'));
    // The first page is served as usual, the second fails, and later calls fall back to the
    // default. Of the pages of 500, 500 and 200, only the first is kept.
    request.mockImplementationOnce(request.getMockImplementation()!).mockImplementationOnce(failed);
    expect(await lastValueFrom(populater.populate(ids))).toHaveLength(500);

    request.mockClear();
    // Each list still lacks 700 cards. Reversed, its first page spans 1199 to 700 and overlaps the
    // other's 500 to 999, so the skipping must work card by card and not page by page.
    const lists = [ids, ids.toReversed()].map((wanted) =>
      lastValueFrom(populater.populate(wanted)),
    );
    for (const cards of await Promise.all(lists)) {
      expect(new Set(cards.map(({ id }) => id))).toEqual(new Set(ids));
    }
    const asked = request.mock.calls.map(([options]) => String(options['id']).split(','));
    expect(asked.flat().sort()).toEqual(ids.slice(500).sort());
    expect(Math.max(...asked.map(({ length }) => length))).toBeLessThanOrEqual(500);
  });

  it('reports a broken database and turns to the back end', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { populater, handleError } = setUp([], [fresh('a'), fresh('b')]);
    for (const operation of ['findById', 'findOneById', 'put'] as const) {
      vi.spyOn(populater.query, operation).mockRejectedValue(new Error(operation));
    }
    expect(await deliveries(populater.populate(['a']))).toEqual(['new a']);
    expect(await deliveries(populater.getId('b'))).toEqual(['new b']);
    await populater.put([card('c')]);
    // Populating a fails to read and to store, as does getId for b, which makes four; the plain
    // put is the fifth.
    expect(handleError).toHaveBeenCalledTimes(5);
  });

  it('gathers a growing list with each card once', async () => {
    const { populater } = setUp([card('a'), card('b')], [fresh('b')]);
    const context = populater.context();
    await deliveries(context.populate(['a']));
    expect(await deliveries(context.populate(['a']))).toEqual([]);
    // Only b is passed on, as a was already delivered; so even at -1 a stays old, while the new b
    // replaces the old one under its id.
    expect(await deliveries(context.populate(['a', 'b'], { maxAgeMillis: -1 }))).toEqual([
      'old a,old b',
      'old a,new b',
    ]);
  });
});

it('does not wait for a slow database, unless the back end has no answer', async () => {
  vi.useFakeTimers();
  const { populater, client } = setUp([], [fresh('a')]);
  vi.spyOn(populater.query, 'findOneById').mockImplementation(
    (id) => new Promise((resolve) => setTimeout(() => resolve(card(id)), 15_000)),
  );
  const names: unknown[] = [];
  const lookUp = (id: string, localOnly = false) =>
    populater.getId(id, { localOnly }).subscribe((found) => names.push(found?.name));
  lookUp('a');
  lookUp('b');
  lookUp('c', true);
  await vi.advanceTimersByTimeAsync(500);
  expect(names).toEqual(['new a']);
  await vi.advanceTimersByTimeAsync(15_000);
  // The back end has no b, so its empty answer is held back and the store's card is awaited; c is
  // local only and never turns to the back end.
  expect(names).toEqual(['new a', 'old b', 'old c']);
  expect(client.getCardById.mock.calls).toEqual([['a'], ['b']]);
});

it('finds single cards by place and by game card', async () => {
  const { populater } = setUp([card('a')], [fresh('b')]);
  const at = (collector_number?: string) =>
    populater.getCoord({ set_code: 'tst', collector_number });
  const lookups = [
    at('a'),
    at('b'),
    at('c'),
    at(),
    populater.get('o-a', { property: 'oracle_id' }),
  ];
  const found = await Promise.all(lookups.map(deliveries));
  expect(found.flat()).toEqual(['old a', 'new b', 'none', 'none', 'old a']);
});

describe('what is kept', () => {
  it('stores only full records, which keep their price motion', async () => {
    const { populater } = setUp([]);
    const price_motion = { daily: [] };
    await populater.put([card('a', { price_motion }), card('b', { rulings: undefined }), null]);
    // The new a takes over the price motion remembered from the first put, and the empty name of c
    // counts as a missing field.
    await populater.put([fresh('a'), card('c', { name: '' })]);
    expect(await populater.query.findById(['a', 'b', 'c'])).toMatchObject([
      { name: 'new a', price_motion },
    ]);
  });

  it('forgets the cards used longest ago, or the old ones', async () => {
    const now = vi.spyOn(Date, 'now').mockReturnValue(1);
    const { populater } = setUp([card('a'), card('b'), recent('c')]);
    await deliveries(populater.populate(['a', 'b', 'c']));
    now.mockReturnValue(2);
    await deliveries(populater.populate(['a', 'c']));
    // With the store silenced, only memory can answer; otherwise forgotten cards would be read
    // back.
    vi.spyOn(populater.query, 'findById').mockResolvedValue([]);
    const remembered = () => deliveries(populater.populate(['a', 'o-b', 'c'], { localOnly: true }));

    // Three cards hold nine keys. Six keys keep a and c, used at 2, and drop b, used at 1, under
    // its oracle id as well.
    populater.clearInMemoryCacheLRU(6);
    expect(await remembered()).toEqual(['old a,old c']);
    populater.clearInMemoryCache({ maxAgeMillis: 1000 });
    expect(await remembered()).toEqual(['old c']);
    populater.clearInMemoryCache();
    expect(await remembered()).toEqual(['']);
  });
});
