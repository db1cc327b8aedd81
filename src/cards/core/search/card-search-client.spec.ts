/*
 * Checks which requests the client sends and what it makes of the replies, with a mock in place of
 * the network. A test subscribes first, mostly through `firstValueFrom`, then answers or fails the
 * request by its exact line, and only then awaits the result. When a call reads several pages, the
 * answers must be given in page order, since the next request goes out only after the reply before
 * it.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of } from 'rxjs';
import { pageOf, provideTestCore, type RequestLine, mockHttp } from '#core/testing';
import { buildCard } from '../testing';
import { CardSearchClient } from './card-search-client';

/**
 * The reference tests count on the ids "bolt" and "shock" and on the rarity "common", which the
 * builder fills in.
 */
const [bolt, shock] = [buildCard({ name: 'Bolt' }), buildCard({ name: 'Shock' })];
let client: CardSearchClient;

beforeEach(() => {
  // Failures are provoked on purpose below, and their log entries would clutter the test output.
  vi.spyOn(console, 'error').mockReturnValue();
  client = TestBed.configureTestingModule({ providers: provideTestCore() }).inject(
    CardSearchClient,
  );
});
// Also undoes the spy on `console.warn` that one of the tests sets up.
afterEach(() => vi.restoreAllMocks());

describe('requests', () => {
  // Each row holds the request line, the call and the body. The first row's options are frozen, so
  // a client that changed its caller's object would throw. Its row also shows that the URL follows
  // the client's order and not the caller's, that false stays a condition and that null is
  // dropped. In the later rows a limit of 0 becomes 50, `sort` turns into a condition for
  // recommendations, and recent cards drop `reprint: false`.
  it.each<[RequestLine, () => Observable<unknown>, unknown]>([
    [
      'POST /cards/?page=2&limit=100&unique=true&select=all_parts&select=prices&sort=-released_at',
      () =>
        client.getCardsPost(
          2,
          Object.freeze({
            sort: ['-released_at'],
            select: ['all_parts', 'prices'],
            limit: 100,
            unique: true,
            '~name': 'bolt',
            colors: ['R', 'G'],
            reprint: false,
            lang: null,
          }),
        ),
      { q: ['~name=bolt', 'colors=R', 'colors=G', 'reprint=false'] },
    ],
    [
      'POST /cards/?page=1&limit=50',
      () => client.getCardsPost(1, { limit: 0, unique: false }),
      { q: [] },
    ],
    [
      'POST /cards/recommendation?page=1&limit=50&date=2024',
      () => client.getRecommendedCards(['a'], [], 1, { date: '2024', sort: 'name' }),
      { q: ['sort=name'], w: ['a'] },
    ],
    [
      'POST /cards/recent?page=1&limit=50',
      () => client.getRecentlyAddedCards(1, { reprint: false, lang: 'en' }),
      { q: ['lang=en'] },
    ],
    [
      'POST /cards/abc/synergy/query?orderBy=score&userId=u%261&strict=true&cache=no',
      () =>
        client.getCardSynergies(' ABC', {
          orderBy: 'score ',
          userId: 'u&1',
          populate: false,
          withIds: ['w'],
        }),
      { w: ['w'] },
    ],
    [
      'POST /cards/movers/bulk?page=1&limit=9',
      () => client.getPriceTrends(['a', 'a'], { limit: 9 }),
      { ids: ['a'] },
    ],
    [
      'GET /cards/apc/128/Fire%20%2F%2F%20Ice',
      () => client.getCard('apc', '128', 'Fire // Ice'),
      null,
    ],
    ['GET /cards/sets/m21%3Fx', () => client.getSetByCode(' M21?x'), null],
    ['GET /cards/movers', () => client.getMoversAndShakers(), null],
  ])('sends %s', (line, request, body) => {
    // Nothing is sent before the subscription. The request stays unanswered, as only its line and
    // body matter here.
    request().subscribe();
    expect(mockHttp.expect(line).request.body).toEqual(body);
  });

  it('asks for nothing when there is nothing to ask for', async () => {
    // None of these gets a mock reply, so a call that did send a request would leave its promise
    // open and the test would time out.
    const replies = [
      client.getCardById('../sets'),
      client.getAllCardsById([]),
      client.getCardsRandom(0),
      client.getSetDictionary(['']),
    ].map((reply) => firstValueFrom<unknown>(reply));
    expect(await Promise.all(replies)).toEqual([{ doc: null }, [], [], {}]);
    // The missing limit throws during the call itself, not through the stream, hence the wrapping
    // function.
    expect(() => client.getAllCards()).toThrow('Must specify page limit to get all cards.');
  });

  it('marks the empty page that stands for a failed one', async () => {
    const page = firstValueFrom(client.getCardsPost());
    mockHttp.fail('POST /cards/?page=1&limit=50');
    // The mark is what tells this page from a search that found nothing.
    expect(await page).toMatchObject({ docs: [], failed: true });
  });

  it('asks for the set dictionary in runs, one after another', async () => {
    // One code more than fits in a run of 50, so the last one needs a request of its own.
    const codes = Array.from({ length: 51 }, (_, index) => `s${index}`);
    const dictionary = firstValueFrom(client.getSetDictionary(codes));
    // Were the runs sent side by side, two requests would be waiting here.
    expect(mockHttp.pending()).toHaveLength(1);
    mockHttp.reply(`GET /cards/sets/dictionary?codes=${codes.slice(0, 50)}`, {
      doc: { s0: [] },
    });
    mockHttp.reply('GET /cards/sets/dictionary?codes=s50', { doc: { s50: [] } });
    expect(await dictionary).toEqual({ s0: [], s50: [] });
  });
});

describe('getAllCards', () => {
  // A page of 500 cards, the largest size the client asks for, that announces another one after
  // it.
  const fullPage = (nextPage: number) => pageOf(Array(500).fill(bolt), { nextPage });

  it('reads pages until it has enough, or to the end when forced', async () => {
    // For 600 cards the page size is 500, so two pages are needed. All 1000 cards come back,
    // uncut, and the third page that the second one announces is not requested.
    const enough = firstValueFrom(client.getAllCards({ limit: 600 }));
    mockHttp.reply('POST /cards/?page=1&limit=500', fullPage(2));
    mockHttp.reply('POST /cards/?page=2&limit=500', fullPage(3));
    expect(await enough).toHaveLength(1000);

    // The limit of 1 now sets only the page size. Reading ends at the page that names no next one.
    const all = firstValueFrom(client.getAllCards({ limit: 1, force: true }));
    mockHttp.reply('POST /cards/?page=1&limit=1', pageOf([bolt], { nextPage: 2 }));
    // The empty conditions show that neither `limit` nor `force` leaks into the search.
    expect(mockHttp.reply('POST /cards/?page=2&limit=1', pageOf([shock])).body).toEqual({
      q: [],
    });
    expect(await all).toEqual([bolt, shock]);
  });

  // The 500 cards of the first page are dropped, since a partial list would look complete.
  it('gives nothing rather than a part when a later page fails', async () => {
    const cards = firstValueFrom(client.getAllCards({ limit: 600 }));
    mockHttp.reply('POST /cards/?page=1&limit=500', fullPage(2));
    mockHttp.fail('POST /cards/?page=2&limit=500', 0);
    expect(await cards).toEqual([]);
  });
});

describe('references', () => {
  it('lays cards over references, keeps what is asked for and leaves the unknown out', () => {
    const refs = [
      { card: 'bolt', name: 'Mine', quantity: 4 },
      null,
      { card: 'shock' },
      { card: 'x' },
    ];
    // The references name their card under "card" while the cards carry it as "id", which
    // `targetProp` bridges.
    const populated = client.populateCards('id', refs, {
      population: [bolt, shock],
      targetProp: 'card',
      filterKeys: ['name', 'rarity'],
      retainRefKeys: ['name'],
    });
    // The first reference keeps its own name. The second has none to retain, so the card's name
    // shows. The null and the unknown "x" are gone.
    expect(populated).toEqual([
      { card: 'bolt', name: 'Mine', quantity: 4, rarity: 'common' },
      { card: 'shock', name: 'Shock', rarity: 'common' },
    ]);
    const onInvalidRef = () => ({ name: 'Unknown' });
    expect(client.populateCard('id', { id: 'x' }, { onInvalidRef })).toEqual({
      id: 'x',
      name: 'Unknown',
    });
  });

  it('fetches one printing of each game card', async () => {
    // Both references hold the same key, so the request asks for one card (limit=1), which then
    // fills both.
    const refs = [{ oracle_id: bolt.oracle_id }, { oracle_id: bolt.oracle_id }];
    const cards = firstValueFrom(
      client.populateCards$('oracle_id', refs, { selectKeys: ['prices'] }),
    );
    mockHttp.reply(
      'POST /cards/?page=1&limit=1&unique=oracle_id&select=prices&select=oracle_id',
      pageOf([bolt]),
    );
    expect(await cards).toEqual(Array(2).fill({ ...bolt, queried: expect.any(Date) }));
  });

  it('fetches what a given population lacks, and reports what nobody has', async () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    // "bolt" comes from the given population, so the second pass asks only for "shock" and "gone".
    const refs = [{ id: 'shock' }, { id: 'bolt' }, { id: 'gone' }];
    const options = { population: of([bolt]), loadMissing: true };
    const cards = firstValueFrom(client.populateCardsById$(refs, options));
    const { body } = mockHttp.reply('POST /cards/?page=1&limit=2&select=id', pageOf([shock]));
    expect(body).toEqual({ q: ['id=shock,gone'] });
    // Bolt comes first although "shock" was listed first, because fetched cards are appended.
    expect((await cards).map((card) => card.name)).toEqual(['Bolt', 'Shock']);
    // Only the last pass reports, so "shock", missing just at first, is not named.
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.any(String), '["gone"]', options);
  });
});
