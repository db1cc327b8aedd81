/*
 * Starts a real back end and drives it as players do, over the live socket with the RES client
 * library and over HTTP. One back end and one set of accounts serve the whole block, so tables
 * pile up; a test therefore opens its own under a random id and compares just what it knows.
 * Sockets are closed after each test. The test that restarts the back end without beta testers has
 * to stay last, because the others need those rights.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { createRequire } from 'node:module';
import { connect as connectTcp } from 'node:net';
import type ResClient from 'resclient';
import { Database } from '../database';
import { type TestAccount, TestBackend } from '../testing';
import type { Simulation } from './simulations';

/**
 * `require` hands over the module's exports object, whose `default` member is the client class.
 * The type import above vanishes at run time and supplies the type alone.
 */
const { default: Client } = createRequire(import.meta.url)('resclient') as {
  default: typeof ResClient;
};

/**
 * The part of the client library's models and collections that the tests touch. Results of `get`
 * are cast to it.
 */
interface Model {
  props: Record<string, unknown>;
  on(event: string, handler: (data: unknown) => void): void;
}

const ROOT = 'simulator.state';
/**
 * The first four become ben, cy, di and ed. The fifth and sixth are left for tests that delete the
 * account again, which would spoil a shared one.
 */
const BETAS = [1, 2, 3, 4, 5, 6].map((n) => `beta${n}@example.org`);
const deck = { name: 'Burn', main: [{ name: 'Shock' }] };

describe('shared tables', () => {
  let backend: TestBackend;
  let host: TestAccount, rival: TestAccount, plain: TestAccount;
  let ben: TestAccount, cy: TestAccount, di: TestAccount, ed: TestAccount;
  const clients: ResClient[] = [];

  beforeAll(async () => {
    const settings = {
      ADMIN_EMAILS: 'host@example.org rival@example.org leaver@example.org',
      BETA_EMAILS: BETAS.join(),
    };
    backend = await TestBackend.start({ settings });
    // The order must match the destructuring below, since `Promise.all` keeps it.
    const confirmed = ['host@example.org', 'rival@example.org', ...BETAS.slice(0, 4)].map((email) =>
      backend.signUpConfirmed(email),
    );
    [host, rival, ben, cy, di, ed] = (await Promise.all(confirmed)) as [
      TestAccount,
      TestAccount,
      TestAccount,
      TestAccount,
      TestAccount,
      TestAccount,
    ];
    // Its address is on neither list, so this account is signed in but may neither read nor join a
    // table.
    plain = await backend.signUp();
  }, 120_000);
  // `splice(0)` empties the list while handing it over, so the next test doesn't disconnect these
  // clients again.
  afterEach(() => clients.splice(0).forEach((client) => client.disconnect()));
  afterAll(() => backend.stop());

  const liveUrl = () => `${backend.api.replace('http', 'ws')}/live`;
  function as({ token }: { token: string }): ResClient {
    const client = new Client(liveUrl());
    // Runs again on each reconnect. A refused token is swallowed here, so that the refusal shows
    // up in the call under test instead.
    client.setOnConnect(() => client.authenticate('account', 'token', { token }).catch(() => null));
    clients.push(client);
    return client;
  }
  // Leaves out `turn`, so that the server has to choose one when the player joins.
  const seat = ({ user }: TestAccount) => ({
    id: user.id,
    controllers: [user.id],
    deck,
    state: null,
  });
  const tableOf = (account: TestAccount, id: string = randomUUID()) => ({
    id,
    code: null,
    source: 'user',
    sourceId: account.user.id,
    metadata: {},
    participants: [seat(account)],
  });
  // The host takes the first seat. The guests join one after another, as seats are listed in order
  // of arrival.
  async function open(...guests: TestAccount[]) {
    const table = tableOf(host);
    const rid = `${ROOT}.${table.id}`;
    await as(host).call(ROOT, 'new', table);
    for (const guest of guests) await as(guest).call(rid, 'join', seat(guest));
    return {
      id: table.id,
      rid,
      seatRid: ({ user }: TestAccount) => `${rid}.participants.${user.id}`,
    };
  }
  const listed = async ({ user, token }: TestAccount) =>
    (
      await backend.request<{ docs: Simulation[] }>(`GET /api/users/${user.id}/simulation?page=0`, {
        token,
      })
    ).body.docs;

  it('refuses what a user may not do, and changes nothing', async () => {
    const { id, rid, seatRid } = await open(ben, cy);
    // With the host this makes four seats, and ed's attempt to take a fifth is refused.
    const full = await open(ben, cy, di);
    const before = await listed(host);
    // Same length and same beginning as a real token, but with another ending.
    const forged = { token: `${host.token.slice(0, -6)}AAAAAA` };
    const state = { id: 'deal' };
    // User, resource, operation, parameters and, unless it is accessDenied, the expected code. The
    // id "a.participants" shows why ids hold no point: its resource id would be
    // "simulator.state.a.participants", which `parseRid` reads as the seats of table "a".
    const refused: [{ token: string }, string, string, object, string?][] = [
      [ben, ROOT, 'new', tableOf(ben)],
      [rival, ROOT, 'new', tableOf(host)],
      [rival, ROOT, 'new', tableOf(rival, id)],
      [host, ROOT, 'new', { ...tableOf(host), participants: [seat(host), seat(ben)] }],
      [host, ROOT, 'new', { ...tableOf(host), participants: [seat(ben)] }],
      [plain, rid, 'join', seat(plain)],
      [di, rid, 'join', seat(ed)],
      [ed, full.rid, 'join', seat(ed)],
      [host, seatRid(ben), 'set', { state }],
      [di, seatRid(di), 'set', { state }],
      [forged, seatRid(host), 'set', { state }],
      [ben, rid, 'leave', { id: cy.user.id }],
      [host, rid, 'leave', { id: host.user.id }],
      [rival, ROOT, 'delete', { id }],
      [host, ROOT, 'new', tableOf(host, 'a.participants'), 'invalidParams'],
      [ben, seatRid(ben), 'set', { state: { hand: [7] } }, 'invalidParams'],
      [ben, seatRid(ben), 'set', { state: { hand: null } }, 'invalidParams'],
      [di, rid, 'join', { id: di.user.id }, 'invalidParams'],
      [di, `${ROOT}.nowhere`, 'join', seat(di), 'notFound'],
    ];
    for (const [user, resource, operation, params, code = 'accessDenied'] of refused) {
      // A call that wrongly succeeds resolves to its payload rather than to a code, and so fails
      // the comparison too.
      const outcome = as(user)
        .call(resource, operation, params)
        .catch((error: { code: string }) => error.code);
      expect(await outcome, `${operation} ${JSON.stringify(params)}`).toBe(`system.${code}`);
    }
    for (const stranger of [forged, plain])
      for (const resource of [rid, `${rid}.participants`, seatRid(host)])
        await expect(as(stranger).get(resource)).rejects.toMatchObject({
          code: 'system.accessDenied',
        });
    // The records include `updated`, which every write to a seat renews, so a refused call that
    // still wrote something would be noticed.
    expect(await listed(host)).toEqual(before);
  }, 30_000);

  it('tells subscribers of joins, changes and the end', async () => {
    const { id, rid, seatRid } = await open();
    const watcher = as(host);
    const table = (await watcher.get(rid)) as unknown as Model;
    const seats = (await watcher.get(`${rid}.participants`)) as unknown as Model & {
      toArray(): Model[];
    };
    const tableChanges = vi.fn();
    table.on('change', tableChanges);
    // The client library lets go of a resource to which nobody listens, so an empty handler keeps
    // the collection current.
    seats.on('add', () => undefined);

    const guest = as(ben);
    await guest.call(rid, 'join', seat(ben));
    // Joining twice must neither fail nor add a seat; the single change event and the two
    // participants below show it.
    await guest.call(rid, 'join', seat(ben));
    // `id` and `controllers` aren't among the parameters of `set`, so they are dropped and the
    // seat keeps its own.
    await guest.call(seatRid(ben), 'set', { id: 'x', controllers: ['x'], state: { id: 'deal' } });
    await vi.waitFor(() => {
      // The turn is copied from the host, who began at 0. A `set` without a clock is counted under
      // `other`; the clock also holds the random entry made on joining, hence the partial match.
      expect(seats.toArray()[1]?.props).toEqual({
        ...seat(ben),
        state: { id: 'deal' },
        turn: { num: 0 },
        clock: expect.objectContaining({ other: 1 }),
      });
      expect(tableChanges).toHaveBeenCalledTimes(1);
    });
    expect(table.props['participants']).toHaveLength(2);

    await watcher.call(ROOT, 'delete', { id });
    // There is no waiting here: the removals have to reach the watcher before the answer to its
    // own call.
    expect(seats.toArray()).toEqual([]);
    await expect(guest.get(rid)).rejects.toMatchObject({ code: 'system.notFound' });
  });

  async function watchSeats(account: TestAccount, rid: string) {
    const client = as(account);
    const seats = (await client.get(`${rid}.participants`)) as unknown as Model & {
      toArray(): Model[];
    };
    seats.on('remove', () => undefined);
    // Reads the live collection anew at each call, so it can be polled.
    return { client, ids: () => seats.toArray().map(({ props }) => props['id']) };
  }
  const deleteAccount = ({ user, token }: TestAccount) =>
    backend.request(`DELETE /api/v1/users/${user.id}`, { token });

  it('tells the others when an account is deleted, be it a guest or the host', async () => {
    const [guest, owner] = [
      await backend.signUpConfirmed(BETAS[4]!),
      await backend.signUpConfirmed('leaver@example.org'),
    ];
    const table = tableOf(owner);
    const rid = `${ROOT}.${table.id}`;
    await as(owner).call(ROOT, 'new', table);
    // The seats are now owner, guest, ben. Deleting the guest's account must leave the other two
    // in order, and deleting the owner's ends the table.
    for (const player of [guest, ben]) await as(player).call(rid, 'join', seat(player));
    const { ids } = await watchSeats(ben, rid);

    await deleteAccount(guest);
    await vi.waitFor(() => expect(ids()).toEqual([owner.user.id, ben.user.id]), 10_000);
    await deleteAccount(owner);
    await vi.waitFor(() => expect(ids()).toEqual([]), 10_000);
  }, 60_000);

  it('starts a newcomer at the turn of the player who has had the fewest', async () => {
    const { rid, seatRid } = await open(ben);
    await as(host).call(seatRid(host), 'set', { turn: { num: 4 } });
    await as(ben).call(seatRid(ben), 'set', { turn: { num: 3, start: 2 } });
    await as(cy).call(rid, 'join', seat(cy));
    const { props } = (await as(di).get(seatRid(cy))) as unknown as Model;
    // The host has had 4 turns and ben 3, so cy receives ben's whole record, `start` included.
    expect(props['turn']).toEqual({ num: 3, start: 2 });
  });

  it('refuses a seat from a device that has missed what another one did', async () => {
    const { seatRid } = await open();
    const seatOf = async () => (await as(host).get(seatRid(host))) as unknown as Model;
    // The random entry from joining. Each clock sent below repeats it, or it would lack a change
    // that the seat has already taken in.
    const joined = (await seatOf()).props['clock'] as object;
    // A clock is accepted if it covers the stored one. After the laptop's move that is phone 1,
    // laptop 1. Phone 2 alone lacks the laptop's entry and phone 1 is older still, so both are
    // refused; phone 3 with laptop 1 covers everything.
    const states = [
      ['phone sends', { phone: 1 }],
      ['laptop plays on', { phone: 1, laptop: 1 }],
      ['phone comes back', { phone: 2 }],
      ['phone sends again', { phone: 1 }],
      ['phone plays on', { phone: 3, laptop: 1 }],
    ] as const;
    const refused: string[] = [];
    for (const [id, moves] of states) {
      const clock = { ...joined, ...moves };
      const sent = as(host).call(seatRid(host), 'set', { state: { id }, clock });
      await sent.catch(({ code }: { code: string }) => refused.push(`${id}: ${code}`));
    }
    expect(refused).toEqual([
      'phone comes back: system.outdated',
      'phone sends again: system.outdated',
    ]);
    const { props } = await seatOf();
    expect(props).toMatchObject({ state: { id: 'phone plays on' }, clock: states[4][1] });
  });

  it('tells nothing more to a socket whose session has ended', async () => {
    const watcher = await backend.signUpConfirmed(BETAS[5]!);
    const { rid } = await open();
    const { client, ids } = await watchSeats(watcher, rid);
    // Listens before the session ends. Ben's join then makes the server close the socket, and the
    // client's new subscription is refused because its token no longer counts.
    const refused = new Promise((resolve) => client.on('error', resolve));

    await deleteAccount(watcher);
    await as(ben).call(rid, 'join', seat(ben));
    expect(await refused).toMatchObject({ code: 'system.accessDenied' });
    // The stale list still shows the host alone, so ben's join was not passed on.
    expect(ids()).toEqual([host.user.id]);
  }, 30_000);

  it('outlives rubbish on the socket', async () => {
    const socket = new WebSocket(liveUrl());
    await new Promise((resolve) => (socket.onopen = resolve));
    // Only the last one has an id that can be answered. As requests are answered in order, a first
    // message with id 1 shows that the four before it were dropped silently.
    for (const rubbish of [randomBytes(999), 'null', '[', '{"id":{}}', '{"id":1,"method":7}'])
      socket.send(rubbish);
    const { data } = await new Promise<MessageEvent>((resolve) => (socket.onmessage = resolve));
    expect(JSON.parse(data as string)).toMatchObject({
      id: 1,
      error: { code: 'system.invalidRequest' },
    });
    socket.close();

    // The handshake is written by hand because a WebSocket client wouldn't send a malformed frame.
    // The byte 0xff sets reserved bits and an undefined opcode.
    const raw = connectTcp(Number(new URL(backend.url).port), '127.0.0.1');
    raw.write(
      'GET /api/live HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n',
    );
    raw.write(`Sec-WebSocket-Key: ${randomBytes(16).toString('base64')}\r\n\r\n`);
    raw.once('data', () => raw.end(Buffer.concat([Buffer.from([0xff]), randomBytes(999)])));
    // Either ending will do. Without the error listener, a reset connection would throw.
    await new Promise((resolve) => raw.on('close', resolve).on('error', resolve));
    // Opening another table shows that the server is still running.
    await open();
  });

  it('finds tables by code after a restart, for those who may join or sit there', async () => {
    const { id } = await open(ed);
    // The process must be gone before its database file is altered.
    await backend.end('SIGTERM');
    // As in a file of the first version.
    const database = new Database(`${backend.dataDir}/quivane.sqlite`);
    database.exec('ALTER TABLE simulation_participants DROP COLUMN clock');
    database.close();
    // The start has to add the missing column. With no beta testers left, ed may read the table
    // only because he sits there, and di no longer may.
    await backend.restart({ BETA_EMAILS: '' });
    const table = (await listed(ed)).find((one) => one.id === id);
    expect(table?.code).toMatch(/^\d{4}$/);
    const { token } = plain;
    const find = async (reader: TestAccount, code = table?.code) =>
      (await backend.request(`GET /api/simulation/${code}`, { token: reader.token })).body;
    expect([await find(rival), await find(ed)]).toEqual([{ doc: table }, { doc: table }]);
    // Codes start at 1000, so "1" matches no table. Di gets the same answer for a table that
    // exists.
    expect([await find(di), await find(rival, '1')]).toEqual([{ doc: null }, { doc: null }]);
    expect((await backend.request(`GET /api/simulation/${table?.code}`)).status).toBe(401);

    const body = { sessionId: 'a', cards: [], mulligan: 0, kept: true };
    const post = (token?: string) =>
      backend.request('POST /api/stats/starting-hands/simulator', { body, token });
    // A starting hand needs a session but no further rights, so the plain account may post one.
    expect([(await post()).status, (await post(token)).status]).toEqual([401, 200]);
  }, 60_000);
});
