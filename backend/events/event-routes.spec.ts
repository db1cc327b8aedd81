import { createTournament, type Tournament } from '#tournaments/core/pure';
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
const send = (line: string, event: object | undefined, user?: TestAccount) =>
  backend.request<{ doc: Tournament }>(line, { body: event && { event }, token: user?.token });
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
  expect((await create({ ...event, name: 'Again' }, host)).body.doc.id).toBe(event.id);
  expect((await create(event, other)).body.doc.id).not.toBe(event.id);
  await save({ ...event, name: 'Played' }, host);
  expect((await create(event, host)).body.doc.id).not.toBe(event.id);
  expect((await read(event.id)).name).toBe('Played');
});

it('lets only the host save, and only the host see contact details', async () => {
  const { doc } = (await create(draft(), host)).body;
  const sample = await read(SAMPLE_EVENT_ID);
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
  await save({ ...doc, ...extra, code: '0', sourceId: 'x', created: '1999', dirty: true }, host);
  expect(await read(doc.id, host)).toEqual({ ...doc, ...extra, saves: 1 });
  for (const reader of [other, undefined]) {
    expect((await read(doc.id, reader)).participants).toEqual([{ id: 'a', name: 'Ann' }]);
  }
});

it('refuses a copy that is behind another save, unless it brings back a deleted tournament', async () => {
  const first = (await create(draft(), host)).body.doc;
  const second = (await save(first, host)).body.doc;
  expect([first.saves, second.saves, (await save(second, host)).body.doc.saves]).toEqual([0, 1, 2]);
  expect((await save({ ...second, name: 'Old' }, host)).status).toBe(409);
  expect(await read(first.id, host)).toEqual({ ...second, saves: 2 });

  const { saves: _saves, ...uncounted } = second;
  expect((await save(uncounted, host)).body.doc.saves).toBe(3);
  // As after the back end's data came from an older backup.
  expect((await save({ ...second, saves: 9 }, host)).body.doc.saves).toBe(10);
  // The count is right, but the copy that this one was made of isn't there any more.
  const present = { ...second, saves: 10, updated: '2026-01-02' };
  expect((await save(present, host)).body.doc.saves).toBe(11);
  const madeOf = (base: string) => save({ ...present, saves: 11, base } as Tournament, host);
  expect([(await madeOf('2026-01-01')).status, (await madeOf('2026-01-02')).status]).toEqual([
    409, 200,
  ]);
  expect(await read(first.id, host)).not.toHaveProperty('base');
  await save({ ...second, saves: 12, deleted: true }, host);
  expect((await save(second, host)).body.doc.saves).toBe(14);
});

it('hides a deleted tournament, and brings it back to its place in the list', async () => {
  const user = await backend.signUp();
  const list = (reader = user) =>
    backend.request<{ docs: Tournament[] }>(`GET /api/users/${user.user.id}/events?page=0`, {
      token: reader.token,
    });
  const ids = async () => (await list()).body.docs.map(({ id }) => id);
  const [first, second] = [draft(), draft()];
  for (const event of [first, second, { ...first, deleted: true }]) await save(event, user);
  expect([await ids(), await read(first.id, user)]).toEqual([[second.id], null]);
  await save(first, user);
  expect(await ids()).toEqual([first.id, second.id]);
  expect((await list(other)).status).toBe(403);
});

it.each([
  { id: 7 },
  { participants: null },
  { participants: [null] },
  { rounds: {} },
  { rounds: [{}] },
  { rounds: [{ pairings: [{ home: {} }] }] },
  { saves: '1' },
  { saves: -1 },
])('refuses %j', async (fields) => {
  expect((await create({ ...draft(), ...fields }, host)).status).toBe(400);
});
