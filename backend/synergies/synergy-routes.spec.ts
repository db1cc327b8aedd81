import { buildBulkCard, type TestAccount, TestBackend } from '#backend/testing';
import type { PagedResult } from '#util';
import { recommend, scoreDeck } from './synergy-rules';

describe('synergies', () => {
  const cards = ['A', 'B', 'C', 'D'].map((name) =>
    buildBulkCard({ name, legalities: { modern: name === 'C' ? 'banned' : 'legal' } }),
  );
  const idsOf = (names: string) =>
    cards.filter(({ name }) => names.includes(name)).map(({ oracle_id }) => oracle_id);
  const [subject] = idsOf('A');
  let backend: TestBackend;
  let ada: TestAccount;

  const rate = (token: string | undefined, oracle_ids: unknown[], score: number) =>
    backend.request('POST /api/cards/synergy', { token, body: { oracle_ids, score } });

  async function query(path: string, body: object): Promise<string[]> {
    const reply = await backend.request<PagedResult<{ cards: { name: string }[]; score: number }>>(
      `POST /api/cards/${path}&populate=true`,
      { body, token: ada.token },
    );
    return reply.body.docs.map(
      ({ cards, score }) =>
        `${cards
          .map(({ name }) => name)
          .sort()
          .join('')} ${score}`,
    );
  }

  beforeAll(async () => {
    backend = await TestBackend.start({ cards });
    ada = await backend.signUp();
    const bob = await backend.signUp();
    await rate(ada.token, idsOf('AB'), 1);
    await rate(bob.token, idsOf('AB').reverse(), 4);
    await rate(bob.token, idsOf('AC'), 5);
    await rate(bob.token, idsOf('BCD'), -2);
    await rate(ada.token, idsOf('AD'), 3);
    await rate(ada.token, idsOf('AD'), 0);
  });
  afterAll(() => backend.stop());

  it('takes ratings only from users, and only of known cards', async () => {
    expect((await rate(undefined, idsOf('AB'), 1)).status).toBe(401);
    expect((await rate(ada.token, [subject, 'unknown'], 1)).status).toBe(400);
    expect((await rate(ada.token, idsOf('AB'), 6)).status).toBe(400);
  });

  it("gives the means of all ratings, or a user's own", async () => {
    expect(await query('synergy/query?orderBy=score', { w: [] })).toEqual([
      'AC 5',
      'AB 2.5',
      'BCD -2',
    ]);
    expect(await query('synergy/query?strict=true', { w: idsOf('ABD') })).toEqual(['AB 2.5']);
    expect(await query('synergy/query?strict=true', { w: [] })).toEqual([]);
    expect(await query('synergy/query?', { r: idsOf('C'), we: idsOf('D') })).toEqual(['AC 5']);
    expect(await query(`${subject}/synergy/query?strict=true`, { w: idsOf('C') })).toEqual([
      'AC 5',
    ]);
    expect(await query(`${subject}/synergy/query?strict=true&userId=${ada.user.id}`, {})).toEqual([
      'AB 1',
    ]);
  });

  it('recommends the best partners that the format allows', async () => {
    const recommended = async (formats?: string[]) =>
      (
        await backend.request<PagedResult<{ name: string }>>('POST /api/cards/recommendation', {
          body: { w: [subject], formats },
        })
      ).body.docs.map(({ name }) => name);
    expect([await recommended(), await recommended(['modern'])]).toEqual([['C', 'B'], ['B']]);
  });

  it('counts stored decks for recommendations and power', () => {
    const decks = ['abc', 'ac', 'ad', 'e'].map((ids) => ({
      format: 'modern',
      oracleIds: new Set(ids),
    }));
    const synergies = [{ oracle_ids: ['a', 'd'], score: -2, updated: '' }];
    expect(recommend(['a'], decks, synergies)).toEqual(['c', 'b']);
    expect(
      scoreDeck(
        [
          { oracle_id: 'a', quantity: 3 },
          { oracle_id: 'd', quantity: 1 },
        ],
        decks,
        synergies,
      ),
    ).toMatchObject({
      power: { score: 625 },
      synergy: { score: -2 },
    });
  });
});
