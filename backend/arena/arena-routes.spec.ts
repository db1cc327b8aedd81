/*
 * Runs the Arena routes over HTTP against one started backend, signed in as one user unless a test
 * passes somebody else. The tests follow saves through to the reads that combine them: repeated
 * and reordered saves become one event, a whole deck list replaces the one before, malformed
 * records are refused, and each user sees their own data. The backend lives through the whole
 * suite, so what one test saves is still stored when the next one runs.
 */
import { buildBulkCard, type TestAccount, TestBackend } from '#backend/testing';

/**
 * `%23` is an encoded `#`, so the routes see the account `Ada#1`. A bare `#` would begin the
 * fragment of the URL and cut the path short.
 */
const ACCOUNT = '/api/arena/users/Ada%231';

describe('Arena data', () => {
  let backend: TestBackend;
  let ada: TestAccount;
  // Pass `null` for a visitor. With `undefined` the default would step in and the request would be
  // Ada's.
  const post = async (path: string, body: object, who: TestAccount | null = ada) =>
    (await backend.request(`POST ${ACCOUNT}/${path}`, { token: who?.token, body })).body;
  const get = async (url: string, who = ada) =>
    (await backend.request(`GET ${url}`, { token: who.token })).body;

  beforeAll(async () => {
    backend = await TestBackend.start({ cards: [buildBulkCard({ name: 'Forest' })] });
    ada = await backend.signUp();
  });

  afterAll(() => backend.stop());

  it('puts an event together from saves that come twice and in any order', async () => {
    const match = (rank: string) => ({
      id: 'm',
      player: { name: 'Ada#1', rank, deck: { id: 'd' } },
    });
    const deck = { format: 'draft', main: [{ arena_id: 1 }] };
    // The second round repeats each save with the rank `unknown`, so the counts below must not
    // double and `Gold` must stay. The games arrive before their match, and the match before its
    // event.
    for (const rank of ['Gold', 'unknown']) {
      await post('events/e/match/m/games', { game: { number: 1, winner: 'Ada#1', duration: 60 } });
      await post('events/e/match/m/games', { game: { number: 2 } });
      await post('events/e/match', { match: match(rank) });
      await post('events/e', { event: { deck } });
      // An event without cards must not displace the deck saved just before, from which the format
      // `draft` comes.
      await post('events/e', { event: { deck: { main: [] } } });
      await post('events/e/draft-pick', { pick: { recorded: '1', pickedCard: { arena_id: 1 } } });
      await post('inventory/delta', { deltas: [{ gold: 1 }, { gold: 2 }] });
    }
    const event = {
      format: 'draft',
      sourceId: 'Ada#1',
      players: [{ details: { arenaUserId: 'Ada#1', rank: 'Gold' } }],
      games: [{ matchId: 'm', details: { winnerArenaId: 'Ada#1' } }, { number: 2 }],
    };
    expect(await get(`${ACCOUNT}/events`)).toMatchObject({ docs: [event] });
    expect(await get('/api/events/e')).toMatchObject({ doc: event });
    expect(await get('/api/events/e/draft-picks')).toMatchObject({ totalDocs: 1 });
    expect(await get(`${ACCOUNT}/inventory/delta/?page=1`)).toMatchObject({ totalDocs: 2 });
    // Game 1 names the account as its winner and game 2 names nobody, so there is 1 win, 1 draw
    // and 2 - 1 - 1 = 0 losses.
    expect(await get('/api/decks/d/arena-winrate')).toEqual({
      doc: { wins: 1, losses: 0, draws: 1 },
    });
    expect(await get(`/api/users/${ada.user.id}/arena/accounts`)).toMatchObject({
      docs: [{ arenaUserId: 'Ada#1' }],
    });
  });

  it('forgets the decks that a whole list lacks, unless that list is empty', async () => {
    const lists = [['a', 'b'], ['c', 'b'], []];
    for (const ids of lists) await post('decks', { decks: ids.map((id) => ({ id })) });
    // `b` keeps its row from the first list and so comes before `c`, although the second list
    // names `c` first.
    expect(await get(`${ACCOUNT}/decks`)).toMatchObject({ docs: [{ id: 'b' }, { id: 'c' }] });
  });

  it.each([
    ['events/e/match', { match: { id: null } }],
    ['decks', { decks: [{ id: null }] }],
    // Sorting the picks would fail from then on.
    ['events/e/draft-pick', { pick: { recorded: { toString: 1 } } }],
  ])('refuses at %s the record %j', async (path, body) => {
    const reply = await backend.request(`POST ${ACCOUNT}/${path}`, { token: ada.token, body });
    expect(reply.status).toBe(400);
  });

  it("keeps no visitor's save, and shows nobody another user's", async () => {
    const bob = await backend.signUp();
    await post('events/private', { event: {} });
    await post('rank', { tier: 1 });
    expect(await post('rank', { tier: 2 }, null)).toEqual({ doc: null });
    expect(await get(`${ACCOUNT}/rank`)).toEqual({ doc: { tier: 1 } });
    for (const url of [`${ACCOUNT}/rank`, '/api/events/private', '/api/decks/d/arena-winrate']) {
      expect(await get(url, bob)).toEqual({ doc: null });
    }
  });
});
