import type { Deck } from '#decks/core/pure';
import type { MetagameArchetype } from '#metagame/core/pure';
import { SAMPLE_DECK_LISTS } from '../decks/sample-deck-lists';
import { TestBackend } from '../testing';

describe('the metagame paths', () => {
  let backend: TestBackend;
  let oracleIds: Map<string, string>;

  const get = async <Doc = Deck>(path: string) =>
    (await backend.request<{ docs: Doc[] }>(`GET /api/${path}`)).body.docs;
  const card = (name: string, copies = '') =>
    `oracle_id=${oracleIds.get(name)}${encodeURIComponent(copies)}`;
  const found = async (query: string) =>
    (await get(`metagame/decks?${query}`)).map(({ name }) => name).sort();

  beforeAll(async () => {
    backend = await TestBackend.start();
    const names = await get<{ name: string; oracle_id: string }>('cards/quick_search_values');
    oracleIds = new Map(names.map(({ name, oracle_id }) => [name, oracle_id]));
  });
  afterAll(() => backend.stop());

  it('find the published decks that meet every condition', async () => {
    const bolts = card('Lightning Bolt', '>=4');
    expect(await found(bolts)).toEqual(['Boros Burn', 'Izzet Delver', 'Nine Lives']);
    expect(await found(`${bolts}&format=MODERN&format=pauper`)).toEqual(['Boros Burn']);
    expect(await found(`${bolts}&${card('Pyroblast', '=3')}`)).toEqual(['Izzet Delver']);
    expect(await found(card('Krenko, Mob Boss', '=1'))).toEqual(['The Mob Grows']);
    expect((await backend.request('GET /api/metagame/decks?oracle_id=bolt')).status).toBe(400);
  });

  it("list neither precons nor a user's decks", async () => {
    const { token, user } = await backend.signUp();
    const [{ main }] = (await get('metagame/decks')) as [Deck];
    const body = { id: crypto.randomUUID(), name: 'Mine', format: 'modern', main };
    const saved = await backend.request(`PUT /api/users/${user.id}/decks/${body.id}`, {
      body,
      token,
    });
    expect(saved.status).toBe(200);

    const names = await found('');
    expect(names).toHaveLength(SAMPLE_DECK_LISTS.length);
    const archetypes = await get<MetagameArchetype>('metagame/archetypes/all');
    expect(archetypes.map(({ example }) => example?.name).sort()).toEqual(names);
  });

  it('give precons that are legal, dated by their product, and readable by id', async () => {
    const precons = await get('metagame/decks/precons?page=0&limit=999999');
    expect(precons).toHaveLength(30);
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
