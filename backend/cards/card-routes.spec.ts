/*
 * Runs the card routes against a started test backend with the sample catalogue. One printing of
 * Lightning Bolt is fetched up front and shared by the tests, which compare what other routes say
 * with it. The tests only read, so they don't depend on each other's order.
 */
import { TestBackend } from '#backend/testing';
import type { Card, CardSet, PriceTrendPoint } from '#cards/core/pure';
import type { PagedResult } from '#util';
import type { MoverLists } from '../prices/movers';

describe('the sample catalogue', () => {
  let backend: TestBackend;
  let bolt: Card;

  const get = async <Body>(path: string) => (await backend.request<Body>(`GET /api/${path}`)).body;
  const search = async (path: string, ...q: string[]) =>
    (await backend.request<PagedResult<Card>>(`POST /api/cards/${path}`, { body: { q } })).body;

  // The search only finds the id. The card is then fetched by itself, because a list leaves out
  // the price history and the bulky fields that later tests need.
  beforeAll(async () => {
    backend = await TestBackend.start();
    const { docs } = await search('?sort=-prices.tcgplayer.prices.market', 'name=Lightning Bolt');
    bolt = (await get<{ doc: Card }>(`cards/${docs[0]?.id}`)).doc;
  });
  afterAll(() => backend.stop());

  it('loads whole, and pages through every printing once', async () => {
    expect(backend.output()).toContain('skipped 0');
    // Page 0 is answered as page 1, so the walk below goes on from page 2.
    const first = await search('?page=0&limit=250');
    expect(first).toMatchObject({ page: 1, prevPage: null, nextPage: 2, pagingCounter: 1 });
    const ids = first.docs.map(({ id }) => id);
    // The last page has null as its nextPage, which ends the loop.
    for (let page = first.nextPage; page;) {
      const next = await search(`?page=${page}&limit=250`);
      ids.push(...next.docs.map(({ id }) => id));
      page = next.nextPage;
    }
    // The first number shows that no printing is missing, the second that none comes twice.
    expect([ids.length, new Set(ids).size]).toEqual([first.totalDocs, first.totalDocs]);
  });

  it('adds the selected fields to the ordinary ones', async () => {
    const [card] = (await search('?select=rulings&select=all_parts', `id=${bolt.id}`)).docs;
    expect(card).toMatchObject({
      name: bolt.name,
      prices: bolt.prices,
      rulings: bolt.rulings,
      all_parts: bolt.all_parts,
    });
    // An unselected bulky field is set to undefined, which JSON leaves out altogether.
    expect(card).not.toHaveProperty('purchase_uris');
  });

  it('finds a card by set and number, whatever the name', async () => {
    // The name may have encoded slashes, plain ones, or be empty. The set code goes in upper case
    // to show that its case doesn't matter.
    for (const name of ['Fire%20%2F%2F%20Ice', 'Fire%20//%20Ice', '']) {
      expect(
        await get(`cards/${bolt.set_code?.toUpperCase()}/${bolt.collector_number}/${name}`),
      ).toEqual({ doc: expect.objectContaining({ id: bolt.id }) });
    }
    expect(await get('cards/none/1/Nothing')).toEqual({ doc: null });
  });

  it('lists sets, their printings, names, filter values, recent and random cards', async () => {
    const { doc: set } = await get<{ doc: CardSet }>(`cards/sets/${bolt.set_code}`);
    expect((await get<{ docs: CardSet[] }>('cards/sets')).docs).toContainEqual(set);
    const { doc: dictionary } = await get<{ doc: Record<string, object[]> }>(
      `cards/sets/dictionary?codes=${set.code},none`,
    );
    // The unknown code "none" gets no entry at all, so a single list is left, as long as the set's
    // card count.
    expect(Object.values(dictionary).map(({ length }) => length)).toEqual([set.card_count]);
    const { docs: names } = await get<{ docs: Card[] }>('cards/quick_search_values');
    expect(names.filter(({ name }) => name === bolt.name)).toMatchObject([
      { oracle_id: bolt.oracle_id },
    ]);
    const { doc: allowed } = await get<{ doc: Record<string, string[]> }>('cards/allowed_values');
    expect([allowed['legalities'], allowed['mana_cost'], allowed['types']].flat()).toEqual(
      expect.arrayContaining(['modern', 'R', 'Instant']),
    );
    const { docs: recent } = await search('recent?limit=1000&date=2010-01-01');
    // The same choice of day as the server makes: the preview if there is one, else the release.
    const days = recent.map((card) => card.preview?.previewed_at ?? card.released_at ?? '');
    // Equal only if no day lies before 2010 and the days already ascend. The filter makes a new
    // array, so sorting it leaves the days as they came.
    expect(days).toEqual(days.filter((day) => day >= '2010').sort());
    expect(new Set(recent.map(({ oracle_id }) => oracle_id)).size).toBe(recent.length);
    // A shorter page keeps the newest cards, and they stand at the end of the longer one.
    expect((await search('recent?limit=5')).docs).toEqual(recent.slice(-5));
    // Thirty different oracle ids show that cards are drawn without repeats.
    expect(
      new Set((await get<Card[]>('cards/random?sample=30')).map(({ oracle_id }) => oracle_id)).size,
    ).toBe(30);
  });

  it("has a price history that ends at today's price, and movers that agree with it", async () => {
    const daily = bolt.price_motion?.['daily'] as PriceTrendPoint[];
    expect(daily).toHaveLength(91);
    expect(daily.at(-1)?.['market']).toBe(bolt.prices?.tcgplayer?.prices?.market);
    expect(bolt.prices?.cardkingdom?.usd_buy).toBeGreaterThan(0);

    const { doc } = await get<{ doc: { categories: MoverLists } }>('cards/movers');
    // If any of these lists were absent, the mover would be undefined and the last expectation
    // would fail.
    const [mover] = doc.categories['interests']?.['daily']?.['difference']?.['market'] ?? [];
    const { body } = await backend.request<
      PagedResult<{ trends: { daily: { market: number }[] } }>
    >('POST /api/cards/movers/bulk', { body: { ids: [mover?.id] } });
    // The last two daily points are the prices between which the mover's difference is measured.
    const [before = 0, now = 0] =
      body.docs[0]?.trends.daily.slice(-2).map(({ market }) => market) ?? [];
    // Subtracting decimal fractions leaves rounding errors, hence closeTo for the difference.
    expect(mover).toMatchObject({ current: now, difference: expect.closeTo(now - before) });
  });

  it('draws images through the proxy, and set symbols', async () => {
    const { large = '', art_crop = '' } = bolt.card_faces?.[0]?.image_uris ?? {};
    const paths = [large, art_crop].map(
      (url) => `/api/images/resize/?url=${encodeURIComponent(url)}&w=146&fit=cover`,
    );
    const replies = await Promise.all(
      [...paths, '/api/images/sets/lea.svg'].map((path) => backend.request<string>(`GET ${path}`)),
    );
    // Type, caching and the start of the body are joined by commas, so that one pattern checks all
    // three in order.
    for (const { headers, body } of replies) {
      expect([headers.get('content-type'), headers.get('cache-control'), body].join()).toMatch(
        /^image\/svg.*immutable,<svg/,
      );
    }
    // Three different bodies rule out that one placeholder is drawn for everything.
    expect(new Set(replies.map(({ body }) => body)).size).toBe(3);
    expect((await backend.request(`GET ${large.replace('/0/', '/1/')}`)).status).toBe(404);
  });
});
