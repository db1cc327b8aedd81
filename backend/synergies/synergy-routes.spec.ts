/*
 * Runs the rating, recommendation and deck scoring routes against a test backend, first with four
 * made-up cards and then with the sample catalogue. Each suite starts one backend that its tests
 * share. The ratings of the first are set up once, and its last test leaves decks behind, so the
 * order of the tests matters.
 */
import { randomUUID } from 'node:crypto';
import { buildBulkCard, SAMPLE_DECK_IDS, type TestAccount, TestBackend } from '#backend/testing';
import type { Card } from '#cards/core/pure';
import { createEmptyDeck, type Deck } from '#decks/core/pure';
import type { PagedResult } from '#util';
import type { DeckScores } from './score-deck';
import { recommend } from './synergy-rules';

describe('synergies', () => {
  const cards = ['A', 'B', 'C', 'D'].map((name) =>
    buildBulkCard({ name, legalities: { modern: name === 'C' ? 'banned' : 'legal' } }),
  );
  // Takes one letter per card, and gives the ids in the order of the cards, not of the letters.
  const idsOf = (names: string) =>
    cards.filter(({ name }) => names.includes(name)).map(({ oracle_id }) => oracle_id);
  const [subject] = idsOf('A');
  let backend: TestBackend;
  let ada: TestAccount;

  const rate = (token: string | undefined, oracle_ids: unknown[], score: number) =>
    backend.request('POST /api/cards/synergy', { token, body: { oracle_ids, score } });

  // Gives each synergy as its card names and score, such as "AB 2.5". The names are sorted because
  // the cards may come in any order. The path must already contain a "?", since another parameter
  // is appended with "&".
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
    // The reversed ids must count as the same pair, so that its mean is (1 + 4) / 2 = 2.5.
    await rate(bob.token, idsOf('AB').reverse(), 4);
    await rate(bob.token, idsOf('AC'), 5);
    await rate(bob.token, idsOf('BCD'), -2);
    await rate(ada.token, idsOf('AD'), 3);
    // A score of 0 withdraws the 3 given just before, so no result below may contain AD.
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
    // With strict, all cards of a synergy must be among the given ones: AC and BCD drop out
    // because C is not.
    expect(await query('synergy/query?strict=true', { w: idsOf('ABD') })).toEqual(['AB 2.5']);
    expect(await query('synergy/query?strict=true', { w: [] })).toEqual([]);
    // BCD contains the required C too, but goes because of the excluded D.
    expect(await query('synergy/query?', { r: idsOf('C'), we: idsOf('D') })).toEqual(['AC 5']);
    expect(await query(`${subject}/synergy/query?strict=true`, { w: idsOf('C') })).toEqual([
      'AC 5',
    ]);
    // Without a list, strict limits nothing, whereas the empty list above matches nothing. The
    // score is Ada's own 1, not the mean.
    expect(await query(`${subject}/synergy/query?strict=true&userId=${ada.user.id}`, {})).toEqual([
      'AB 1',
    ]);
  });

  it('recommends the best partners that the format allows, then kindred cards', async () => {
    const recommended = async (formats?: string[]) =>
      (
        await backend.request<PagedResult<{ name: string }>>('POST /api/cards/recommendation', {
          body: { w: [subject], formats },
        })
      ).body.docs.map(({ name }) => name);
    // C leads with 5 before B with 2.5. D has no rating with A left and follows as a kindred card.
    // Modern bans C, so it disappears there.
    expect([await recommended(), await recommended(['modern'])]).toEqual([
      ['C', 'B', 'D'],
      ['B', 'D'],
    ]);
  });

  it('counts stored decks for recommendations', () => {
    // Each string becomes a set of its letters. Beside a, c is played twice, b and d once each,
    // and the negative rating then removes d.
    const decks = ['abc', 'ac', 'ad', 'e'].map((ids) => new Set(ids));
    const synergies = [{ oracle_ids: ['a', 'd'], score: -2, updated: '' }];
    expect(recommend(['a'], decks, synergies)).toEqual(['c', 'b']);
  });

  it('scores a deck against the public decks as they are saved, hidden and deleted', async () => {
    const eve = await backend.signUp();
    const entriesOf = (names: string) =>
      cards
        .filter(({ name }) => names.includes(name))
        .map(({ id, oracle_id = '' }) => ({ id, oracle_id, quantity: 1 }));
    const pathOf = (id: string) => `/api/users/${eve.user.id}/decks/${id}`;
    const save = (id: string, names: string, fields?: Partial<Deck>) =>
      backend.request(`PUT ${pathOf(id)}`, {
        token: eve.token,
        body: createEmptyDeck({ id, format: 'modern', main: entriesOf(names), ...fields }),
      });
    const scores = async (format = 'modern') => {
      const { body } = await backend.request<{ doc: DeckScores }>('POST /api/cards/synergy-power', {
        body: { cards: entriesOf('AB'), formats: [format] },
      });
      return [body.doc.power.score, body.doc.synergy.score];
    };
    // More decks than one word of the bit sets holds.
    const ids = Array.from({ length: 39 }, () => randomUUID());
    expect(await scores()).toEqual([0, 0]);
    for (const [index, id] of ids.entries()) await save(id, index < 26 ? 'AB' : 'AC');
    // All 39 decks play A and 26 play B, so power is the mean of 1000 and 666.7. Synergy is 500 ×
    // 26 / (39 + 1) = 325.
    expect(await scores()).toEqual([833, 325]);
    // No public deck has this format, so the deck is measured against all of them.
    expect(await scores('pauper')).toEqual([833, 325]);

    // The decks from index 26 on are those with AC. Six are hidden and seven deleted, which leaves
    // the 26 with AB.
    for (const id of ids.slice(26, 32)) await save(id, 'AC', { private: true, version: 1 });
    for (const id of ids.slice(32)) await backend.request(`DELETE ${pathOf(id)}`, eve);
    await save(randomUUID(), 'CD', { format: 'legacy' });
    // Both cards are now in every modern deck, and the pair scores 500 × 26 / 27, rounded to 481.
    // Measured against all formats, the legacy deck would pull power down to 963.
    expect(await scores()).toEqual([1000, 481]);
    // Legacy now has a pool of its own, whose single deck plays neither A nor B.
    expect(await scores('legacy')).toEqual([0, 0]);
  });
});

describe('synergies of the sample catalogue', () => {
  let backend: TestBackend;
  let oracleIds: string[];
  const post = async <T>(path: string, body: object) =>
    (await backend.request<T>(`POST /api/${path}`, { body })).body;

  beforeAll(async () => {
    backend = await TestBackend.start();
    const { body } = await backend.request<{ doc: Deck }>(
      `GET /api/decks/${SAMPLE_DECK_IDS.elves}`,
    );
    oracleIds = body.doc.main.map(({ oracle_id }) => oracle_id);
  });
  afterAll(() => backend.stop());

  it('has ratings of both signs among the cards of a sample deck', async () => {
    const { docs } = await post<PagedResult<{ score: number }>>('cards/synergy/query?strict=true', {
      w: oracleIds,
    });
    // Strict keeps out ratings that name a card outside the deck, even where they share one with
    // it.
    expect(docs.map(({ score }) => score)).toEqual([5, 4, 3, -1]);
  });

  it('recommends kindred cards in a format without public decks, and none for no cards', async () => {
    const recommended = async (w: string[]) => {
      // The query restricts the recommendations to cards of mana value 1, which the check below
      // relies on.
      const body = { w, formats: ['vintage'], q: ['cmc=1'] };
      return (await post<PagedResult<Card>>('cards/recommendation?unique=true', body)).docs;
    };
    const cards = await recommended(oracleIds);
    expect(cards[0]?.card_faces?.[0]?.subtypes).toContain('Elf');
    // Collects the offenders instead of testing a flag, so that a failure shows which cards broke
    // the rule.
    expect(
      cards.filter(({ cmc, oracle_id }) => cmc !== 1 || oracleIds.includes(oracle_id)),
    ).toEqual([]);
    expect(await recommended([])).toEqual([]);
  });
});
