/*
 * Runs HTTP requests against one started backend and checks what the metagame paths answer. The
 * setup asks that backend for its card names and ids, and the search helpers read the resulting
 * map, so they work only after it. The tests share the backend and use new users for what they
 * save; the test of a tiny catalogue starts and stops a backend of its own. Many expected counts
 * and dates are those of the sample data and precons, so a change there shows up here.
 */
import type { Deck } from '#decks/core/pure';
import type { MetagameArchetype, TournamentResult } from '#metagame/core/pure';
import { type PagedResult, Time } from '#util';
import { buildBulkCard } from '../testing/build-bulk-card';
import { SAMPLE_DECK_LISTS } from '../decks/sample-deck-lists';
import { TestBackend } from '../testing';

describe('the metagame paths', () => {
  let backend: TestBackend;
  let oracleIds: Map<string, string>;

  const get = async <Doc = Deck>(path: string) =>
    (await backend.request<{ docs: Doc[] }>(`GET /api/${path}`)).body.docs;
  // The copies condition is encoded because its signs have a meaning of their own in a query:
  // `>=4` is sent as `%3E%3D4` directly after the id.
  const card = (name: string, copies = '') =>
    `oracle_id=${oracleIds.get(name)}${encodeURIComponent(copies)}`;
  // Names are sorted, so the expected lists do not depend on the order in which the path ranks
  // decks.
  const found = async (query: string) =>
    (await get(`metagame/decks?source=sample&${query}`)).map(({ name }) => name).sort();

  beforeAll(async () => {
    backend = await TestBackend.start();
    const names = await get<{ name: string; oracle_id: string }>('cards/quick_search_values');
    oracleIds = new Map(names.map(({ name, oracle_id }) => [name, oracle_id]));
  });
  afterAll(() => backend.stop());

  it('find the published decks that meet every condition', async () => {
    const bolts = card('Lightning Bolt', '>=4');
    expect(await found(bolts)).toEqual(['Boros Burn', 'Izzet Delver', 'Nine Lives']);
    // A deck has one format, so two `format` values are alternatives, while a second `oracle_id`
    // narrows the search further. The mixed case shows that spelling does not matter.
    expect(await found(`${bolts}&format=MODERN&format=pauper`)).toEqual(['Boros Burn']);
    expect(await found(`${bolts}&${card('Pyroblast', '=3')}`)).toEqual(['Izzet Delver']);
    expect(await found(card('Krenko, Mob Boss', '=1'))).toEqual(['The Mob Grows']);
    // Text that is no valid card condition is refused, instead of giving an empty list.
    expect((await backend.request('GET /api/metagame/decks?oracle_id=bolt')).status).toBe(400);
  });

  it("list neither precons nor a user's decks", async () => {
    const { token, user } = await backend.signUp();
    // The user's deck borrows the cards of a listed one, so its cards cannot be the reason why it
    // is missing from the list.
    const [{ main }] = (await get('metagame/decks')) as [Deck];
    const body = { id: crypto.randomUUID(), name: 'Mine', format: 'modern', main };
    const saved = await backend.request(`PUT /api/users/${user.id}/decks/${body.id}`, {
      body,
      token,
    });
    expect(saved.status).toBe(200);

    const decks = await get('metagame/decks?limit=1000');
    // What remains without the event decks must equal the sample lists in number, so a single
    // precon among them would fail this.
    expect(decks.filter(({ source }) => source !== 'paper_tournament')).toHaveLength(
      SAMPLE_DECK_LISTS.length,
    );
    expect(decks.map(({ name }) => name)).not.toContain('Mine');
  });

  it('give each format a field of marked archetypes, whose decks are legal and differ', async () => {
    const all = await get<MetagameArchetype>('metagame/archetypes/all');
    const byFormat = Map.groupBy(all, ({ format }) => format);
    const formats = ['duel commander', 'modern', 'pauper', 'pioneer', 'standard'];
    expect([...byFormat.keys()].sort()).toEqual(formats);
    for (const { length } of byFormat.values()) expect(length >= 8 && length <= 12).toBe(true);
    // Grouping keeps the order of the full list, so this also checks that both paths rank the
    // archetypes of a format alike.
    expect(await get('metagame/archetypes/Duel_Commander')).toEqual(byFormat.get('duel commander'));

    for (const { id, example, instances, decks: listed, sample } of all) {
      const { body } = await backend.request<{ doc: MetagameArchetype }>(
        `GET /api/metagame/archetypes/id/${id}`,
      );
      const decks = body.doc.decks ?? [];
      // The list path leaves the decks out unless a limit is given, while the path by id gives all
      // of them, with the example in front.
      expect([listed, sample, decks.length, decks[0]]).toEqual([[], true, instances, example]);
      // A set of size 1 would mean that all decks are the same. Up to three decks may be equal by
      // chance, so they are not checked.
      if (instances > 3)
        expect(new Set(decks.map(({ main }) => JSON.stringify(main))).size).not.toBe(1);
      // Each deck costs a request, so three stand for the whole archetype.
      for (const deck of decks.slice(0, 3)) {
        const violations = await backend.request('POST /api/v1/decks/validate', { body: deck });
        expect(violations.body, deck.name).toEqual([]);
      }
    }
  });

  it('page through recent results from page 0, each once', async () => {
    const results: TournamentResult[] = [];
    // Page 0 is a valid page, so the loop tests for null and undefined and not for a falsy value.
    for (let page: number | null | undefined = 0; page != null;) {
      const reply: { body: PagedResult<TournamentResult> } = await backend.request(
        `GET /api/metagame/results?page=${page}`,
      );
      results.push(...reply.body.docs);
      page = reply.body.nextPage;
    }
    // A missing date gives NaN, which fails both comparisons below.
    const ages = results.map(({ date }) => (Date.now() - Date.parse(date ?? '')) / Time.DAY);
    expect([results.length, new Set(results.map(({ id }) => id)).size]).toEqual([100, 100]);
    // Ages must not fall from one result to the next, which means newest first. The slack of 0.01
    // days is about 14 minutes; the first result is compared with 0, so it may not lie further
    // than that in the future.
    expect(ages.every((age, at) => age >= (ages[at - 1] ?? 0) - 0.01 && age < 60)).toBe(true);

    const narrowed = await get(
      'metagame/results?format=Modern&format=PAUPER&size=premier&name=champ',
    );
    expect(narrowed).toHaveLength(8);
  });

  it('let everyone read an event deck, and nobody change it', async () => {
    const [result] = await get<TournamentResult>('metagame/results');
    const [deck] = (await get(`metagame/results/${result?.id}/decks`)) as [Deck];
    const { token, user } = await backend.signUp();
    // The path names the user's own account but the id of an event deck, so a valid token alone
    // must not be enough.
    const own = `/api/users/${user.id}/decks/${deck.id}`;
    expect((await backend.request(`PUT ${own}`, { token, body: deck })).status).toBe(403);
    expect((await backend.request(`DELETE ${own}`, { token })).status).toBe(403);
    expect((await backend.request(`GET /api/decks/${deck.id}`)).body).toEqual({ doc: deck });
    expect(deck.details?.prices?.['lowest']?.usd).toBeGreaterThan(0);
  });

  it('answer an unknown format with empty lists, and an unknown id with 404', async () => {
    const none = { top: [], quads: [] };
    const { body } = await backend.request('GET /api/metagame/cards/Chess');
    // The key repeats the format as the path spelled it, with its capital letter.
    expect(body).toEqual({ Chess: { main: none, sb: none } });
    for (const path of ['archetypes/id/x', 'results/x', 'results/x/decks']) {
      expect((await backend.request(`GET /api/metagame/${path}`)).status).toBe(404);
    }
  });

  it('leave out the formats for which the catalogue has too few cards', async () => {
    const small = await TestBackend.start({ cards: [buildBulkCard({ name: 'Shock' })] });
    const { body } = await small.request('GET /api/metagame/allowed_values');
    // Stopping before the expectation keeps a failure from leaving this second backend running.
    await small.stop();
    expect(body).toEqual({ doc: { formats: [], formats_archetypes: [], formats_decks: [] } });
  });

  it('give precons that are legal, dated by their product, and readable by id', async () => {
    const precons = await get('metagame/decks/precons?page=0&limit=999999');
    expect(precons).toHaveLength(30);
    // The first and last dates pin down both ends of the order, from the newest product to the
    // oldest.
    expect(precons[0]?.created).toBe('2025-09-26T12:00:00.000Z');
    expect(precons.at(-1)?.created).toBe('2001-10-01T12:00:00.000Z');
    for (const body of precons) {
      const violations = await backend.request('POST /api/v1/decks/validate', { body });
      expect(violations.body, body.name).toEqual([]);
    }
    const { body } = await backend.request(`GET /api/decks/${precons[0]?.id}`);
    expect(body).toMatchObject({ doc: { name: precons[0]?.name } });
  });
});
