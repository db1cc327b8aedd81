/*
 * Tests the tournament routes through real requests to one backend, which is started once and
 * shared with two accounts. The tests build their own tournaments, so what one stores does not
 * disturb the next. Small helpers turn an event and an optional account into a request; without an
 * account it goes out with no token, as from a visitor.
 */
import {
  type Conflicts,
  createTournament,
  setCurrentRoundWins,
  stampChanges,
  startNextRound,
  startTournament,
  type Tournament,
  type TournamentPairing,
  type TournamentPairingSide,
} from '#tournaments/core/pure';
import { type TestAccount, TestBackend } from '../testing';
import { SAMPLE_EVENT_ID } from './sample-event';

let backend: TestBackend;
let host: TestAccount;
let other: TestAccount;
beforeAll(async () => {
  backend = await TestBackend.start();
  [host, other] = [await backend.signUp(), await backend.signUp()];
}, 120_000);
afterAll(() => backend.stop());

const draft = () =>
  createTournament([{ id: 'a', name: 'Ann', email: 'ann@example.org', phone: '555' }]);
/**
 * Without an event the body stays undefined, as a GET needs it.
 */
const send = (line: string, event: object | undefined, user?: TestAccount) =>
  backend.request<{ doc: Tournament } & Conflicts>(line, {
    body: event && { event },
    token: user?.token,
  });
const create = (event: object, user?: TestAccount) =>
  send('POST /api/events/create/custom', event, user);
const save = (event: Tournament, user?: TestAccount) =>
  send(`PUT /api/events/${event.id}`, event, user);
const read = async (id: string, user?: TestAccount) =>
  (await send(`GET /api/events/${id}/custom`, undefined, user)).body.doc;

it('replaces a first try, but nothing that was saved or is of somebody else', async () => {
  const event = draft();
  const { doc } = (await create(event, host)).body;
  expect(doc).toMatchObject({
    id: event.id,
    sourceId: host.user.id,
    code: expect.stringMatching(/^\d{4}$/),
  });
  // The same host may create again under the same id, which replaces the first try. Another
  // account gets a new id for the same record.
  expect((await create({ ...event, name: 'Again' }, host)).body.doc.id).toBe(event.id);
  expect((await create(event, other)).body.doc.id).not.toBe(event.id);
  // From the first save on, a further create no longer replaces: even the host gets a new id, and
  // the saved name stays.
  await save({ ...event, name: 'Played' }, host);
  expect((await create(event, host)).body.doc.id).not.toBe(event.id);
  expect((await read(event.id)).name).toBe('Played');
});

it('lets only the host save, and only the host see contact details', async () => {
  const { doc } = (await create(draft(), host)).body;
  const sample = await read(SAMPLE_EVENT_ID);
  // The order matches the statuses below: two requests without a token, then two from accounts
  // that do not own the record.
  const refused = [
    await create(draft()),
    await save(doc),
    await save(doc, other),
    await save(sample, host),
  ];
  expect(refused.map(({ status }) => status)).toEqual([401, 401, 403, 403]);
  expect(sample).toMatchObject({
    status: 'complete',
    rounds: { length: 3 },
    standings: { length: 8 },
  });

  const extra = { venue: { table: null } };
  // Fields unknown to the backend are kept as they came, even a nested null. The code, owner and
  // date of creation stay those of the backend, and `dirty` is dropped.
  await save({ ...doc, ...extra, code: '0', sourceId: 'x', created: '1999', dirty: true }, host);
  expect(await read(doc.id, host)).toEqual({ ...doc, ...extra, saves: 1 });
  // Another account and a visitor get the same view, without email and phone.
  for (const reader of [other, undefined]) {
    expect((await read(doc.id, reader)).participants).toEqual([{ id: 'a', name: 'Ann' }]);
  }
});

it('joins what two devices save, and names the matches that both have changed', async () => {
  const players = [...'ABCD'].map((name) => ({ id: name, name }));
  const { doc } = (await create(startTournament(createTournament(players)), host)).body;
  // Four players make two matches in the first round. This `other` is a match and hides the
  // account of that name.
  const [one, other] = doc.rounds[0]!.pairings as [TournamentPairing, TournamentPairing];
  const score = ({ id }: TournamentPairingSide, wins: number, updated: string, copy = doc) => ({
    ...stampChanges(copy, setCurrentRoundWins(copy, id, wins), updated),
    updated,
  });
  const put = async (event: Tournament) => (await save(event, host)).body;

  const first = await put(score(one.home, 2, '2026-01-03'));
  expect(first).toEqual({ doc: expect.objectContaining({ saves: 1 }), contested: [] });
  // Made on a second device, and at the same time: both follow on a change of a clock that is ahead.
  const second = score(other.home, 2, '2026-01-03');
  // This copy knows nothing of the first save and changes both matches. Only the one changed twice
  // is contested, where the score saved first stands, 2 to 0; the other match is joined in.
  const late = await put(score(one.away, 1, '2026-01-03', second));
  expect(late.contested).toEqual([one.id]);
  expect(late.doc.rounds[0]?.pairings).toMatchObject([
    { home: { points: 2 }, away: { points: 0 } },
    { home: { points: 2 } },
  ]);
  // Both saves carry the same time, yet the stored one has to move on, or a device could not tell
  // the later state from the earlier.
  expect(late.doc.updated! > first.doc.updated!).toBe(true);
  // Sending back the current state changes nothing but the count of saves, and no match is
  // contested.
  expect(await put(late.doc)).toEqual({ doc: { ...late.doc, saves: 3 }, contested: [] });

  const paired = startNextRound(late.doc);
  await put(paired);
  // Pairing the same state on two devices gives equal rounds, so this is no conflict.
  const alike = await put(startNextRound(late.doc));
  expect([alike.pairedTwice, alike.doc.rounds[1]]).toEqual([undefined, paired.rounds[1]]);
  const [match, ...others] = paired.rounds[1]!.pairings;
  // A second round that differs in a match id and lacks a match. The stored round stays, and
  // `pairedTwice` names it by its number counted from one.
  const apart = { ...paired.rounds[1]!, pairings: [{ ...match!, id: 'x' }, ...others.slice(1)] };
  const again = await put({ ...paired, rounds: [paired.rounds[0]!, apart] });
  expect([again.pairedTwice, again.doc.rounds[1]]).toEqual([2, paired.rounds[1]]);
});

// To be removed with the next version.
it('refuses a copy from a tab of the version before if it is behind', async () => {
  const { doc } = (await create({ ...draft(), updated: '2026-01-01' }, host)).body;
  // `base` is the time of the state that the tab started from. It must equal the stored time, and
  // `saves` the stored count: one of them alone is not enough.
  const put = (fields: object) => save({ ...doc, ...fields }, host);
  expect((await put({ base: '2026-01-01', updated: '2026-01-02' })).body.doc.saves).toBe(1);
  // One is behind in time, as after an older backup was restored, and one in the count.
  expect((await put({ base: '2026-01-01', saves: 1 })).status).toBe(409);
  expect((await put({ base: '2026-01-02', saves: 0 })).status).toBe(409);
  expect((await put({ base: '2026-01-02', saves: 1, name: 'New' })).status).toBe(200);
  expect(await read(doc.id, host)).toEqual({ ...doc, saves: 2, name: 'New' });
});

it('hides a deleted tournament, and brings it back to its place in the list', async () => {
  // A fresh account, so that the list holds only what this test saves.
  const user = await backend.signUp();
  const list = (reader = user) =>
    backend.request<{ docs: Tournament[] }>(`GET /api/users/${user.user.id}/events?page=0`, {
      token: reader.token,
    });
  const ids = async () => (await list()).body.docs.map(({ id }) => id);
  const [first, second] = [draft(), draft()];
  // Saved one after another, because the order in the list is part of the test. The last save
  // marks the first tournament as deleted, after which even its owner reads null.
  for (const event of [first, second, { ...first, deleted: true }]) await save(event, user);
  expect([await ids(), await read(first.id, user)]).toEqual([[second.id], null]);
  await save(first, user);
  expect(await ids()).toEqual([first.id, second.id]);
  expect((await list(other)).status).toBe(403);
});

// Each row spoils one field of a valid draft, so the refusal can only come from that field. A
// count sent as text is refused too, not converted.
it.each([
  { id: 7 },
  { participants: null },
  { participants: [null] },
  { rounds: {} },
  { rounds: [{}] },
  { rounds: [{ pairings: [{ home: {} }] }] },
  { saves: '1' },
  { saves: -1 },
  { rounds: [{ pairings: [{ home: {}, away: {}, replaced: 'x' }] }] },
])('refuses %j', async (fields) => {
  expect((await create({ ...draft(), ...fields }, host)).status).toBe(400);
});
