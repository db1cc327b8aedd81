/*
 * Runs the tournaments service in whole applications against a test back end, and checks that the
 * copies on several devices and tabs end up alike. Each `Device` is an application of its own
 * whose requests pass a `Line`, which a test swaps as it goes to cut the connection, lose answers
 * or slip in a change. Devices that get the same `TestDisk` act as tabs of one browser, or as a
 * page opened again. Results are read in two places: with `copyOf` on a device, and with
 * `savedWins` from the back end, which no line disturbs.
 */
import type { DatabaseSync } from 'node:sqlite';
import { FetchBackend, HttpBackend, type HttpRequest, HttpResponse } from '@angular/common/http';
import { type ApplicationRef, inject } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import * as fc from 'fast-check';
import { defer, firstValueFrom, lastValueFrom } from 'rxjs';
import { type TestAccount, TestBackend } from '#backend/testing';
import { AuthService, RememberMeStrategy, StorageService, UnsentItems } from '#core';
import { provideLocalBackend, provideTestPlatform } from '#core/testing';
import { TestDisk } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import {
  dropPlayer,
  getCurrentPlayerPairing,
  getPlayerPairings,
  setCurrentRoundWins,
  startNextRound,
  updateRoundEndTime,
  withoutMarks,
} from '../rules';
import { EARLIER_COPIES, played } from '../testing';
import type { Tournament } from '../tournament';
import { TournamentsService } from './tournaments-service';

vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

let backend: TestBackend;
let host: TestAccount;
beforeAll(async () => void (backend = await TestBackend.start()));
afterAll(() => backend.stop());
// The back end and its data last for the whole file, so a new account gives each test a host
// without tournaments.
beforeEach(async () => void (host = await backend.signUp()));

/**
 * Decides the fate of one request. The request goes out only if the line calls `send`, and what
 * the line returns or throws is what the application gets as the answer.
 */
type Line = (request: HttpRequest<unknown>, send: () => Promise<unknown>) => Promise<unknown>;
const online: Line = (_request, send) => send();
const offline: Line = () => Promise.reject(new Error('offline'));
/**
 * The back end has done the work when this fails, so the device must cope with a change that was
 * saved without its knowing.
 */
const losingAnswers: Line = (request, send) => send().then(() => offline(request, send));
/**
 * Other methods pass undisturbed. With 'PUT', for example, a sync can still read the list while
 * its saves fail.
 */
const onlyFor =
  (method: string, line: Line): Line =>
  (request, send) =>
    (request.method === method ? line : online)(request, send);
const passTime = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
/** Does something after the back end has dealt with the request, and before its answer is in. */
const meanwhile =
  (work: () => unknown): Line =>
  async (_request, send) => {
    // The order matters: the answer is fixed before the work starts, so it cannot contain what the
    // work changes on the device.
    const answer = await send();
    await work();
    return answer;
  };

/** One running application, whose requests pass a line that the test can disturb. */
class Device {
  private static count = 0;
  line = online;
  app!: ApplicationRef;
  auth!: AuthService;
  service!: TournamentsService;
  readonly overlays = new FakeOverlays();

  static async start(user?: TestAccount, disk = new TestDisk()): Promise<Device> {
    const device = new Device();
    // `defer` looks up `device.line` anew for each request, so a line set in the middle of a test
    // holds from the next request on.
    const useFactory = (real = inject(FetchBackend)) => ({
      handle: (request: HttpRequest<unknown>) =>
        defer(() => device.line(request, () => lastValueFrom(real.handle(request)))),
    });
    const providers = [
      provideLocalBackend(backend, disk),
      provideTestPlatform(),
      device.overlays.provider,
    ];
    device.app = await createApplication({
      providers: [providers, FetchBackend, { provide: HttpBackend, useFactory }],
    });
    // Tests that reload a page have destroyed the application already, so it is destroyed here
    // only if it still runs.
    onTestFinished(() => {
      if (!device.app.destroyed) device.app.destroy();
    });
    device.auth = device.app.injector.get(AuthService);
    // The count goes up before it is used, so the names run t1, t2, t3 and no two devices of this
    // file have the same one.
    Object.assign(device.auth, {
      rememberMeStrategy: new RememberMeStrategy(`t${++Device.count}`),
    });
    device.service = device.app.injector.get(TournamentsService);
    // Signing in waits until the stored state has been read, so that the two do not overlap.
    await Promise.all([device.auth.ready(), device.app.injector.get(StorageService).ready()]);
    if (user) await device.signIn(user);
    return device;
  }

  async signIn({ email, password }: TestAccount): Promise<void> {
    await this.auth.getProvider('local').login(email, password);
    await this.auth.settled();
  }

  /**
   * The tournament exists on the back end first, and the copy kept here is the one from its
   * answer. It therefore starts without unsent changes. By default A meets B and no game is won
   * yet.
   */
  async create(event = played('AB', 'AB00')): Promise<Tournament> {
    const { doc } = await firstValueFrom(this.service.createTournamentRemote(event));
    this.service.saveTournamentLocal(doc!, { silent: true });
    return doc!;
  }

  copyOf({ id }: Tournament): Tournament | undefined {
    return this.service.query.getEntity(id);
  }

  /**
   * `shown` is the copy that the host was looking at, which may be older than the stored one. The
   * operation is applied to the stored one.
   */
  score(shown: Tournament, wins: number): void {
    this.service.change(shown, (stored) => setCurrentRoundWins(stored, 'A', wins));
  }

  flush(): Promise<void> {
    return this.app.injector.get(StorageService).flush();
  }
}

/** Puts back what the back end stores of a tournament now, as an older backup does. */
function backUp({ id }: Tournament, { isEmpty = false } = {}): () => void {
  const inDatabase = <T>(work: (database: DatabaseSync) => T): T => {
    // The import at the top brings in types only, so the module itself is fetched here at run
    // time.
    const { DatabaseSync } = process.getBuiltinModule('node:sqlite');
    // The running back end has the same file open, so this connection waits up to 5000 ms for a
    // lock to clear.
    const database = new DatabaseSync(`${backend.dataDir}/quivane.sqlite`, { timeout: 5000 });
    try {
      return work(database);
    } finally {
      database.close();
    }
  };
  const row = inDatabase(
    (database) => !isEmpty && database.prepare('SELECT * FROM events WHERE id = ?').get(id),
  );
  return () =>
    inDatabase((database) => {
      // Deleting first keeps the insert from clashing with the present row of this id.
      database.prepare('DELETE FROM events WHERE id = ?').run(id);
      if (!row) return;
      // The values go in by position, in the column order of `SELECT *`. The number of
      // placeholders has to match the columns of the table.
      database.prepare('INSERT INTO events VALUES (?, ?, ?, ?, ?)').run(...Object.values(row));
    });
}

/** Stores a copy with unsent changes as the application does, and every version before it did. */
function store({ main }: TestDisk, copy: Tournament): void {
  const { id } = copy;
  // The path becomes part of the key as JSON, so the list of ids is stored under
  // `state:["tournaments","ids"]`.
  const write = (path: string[], value: unknown) =>
    main.values.set(`state:${JSON.stringify(path)}`, value);
  write(['tournaments', 'ids'], [id]);
  write(['tournaments', 'entities', id], copy);
  write(['UI/tournaments', 'ids'], [id]);
  write(['UI/tournaments', 'entities', id, 'id'], id);
  write(['UI/tournaments', 'entities', id, 'syncState'], 'DIRTY');
}

/**
 * Looks only at the home player of the first match in round 1, which is A in these tests.
 * Undefined means that there is no such tournament.
 */
const winsIn = (tourney: Tournament | null | undefined) =>
  tourney?.rounds[0]?.pairings[0]?.home.points;
/**
 * Asks the back end directly and not through a device, so it also works while a device is offline.
 */
const savedWins = async ({ id }: Tournament) =>
  winsIn(
    (await backend.request<{ doc: Tournament | null }>(`GET /api/events/${id}/custom`)).body.doc,
  );

it('saves only a real change of the round that was shown, and is clean once that is taken', async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  // A has 0 games already, so nothing changes and the very same object must stay in the store.
  device.score(tourney, 0);
  expect(device.copyOf(tourney)).toBe(tourney);
  expect(tourney.updated).toMatch(/^\d{4}-.*Z$/);

  device.score(tourney, 1);
  // An answer without a `doc` confirms nothing. The save has to fail, and the change has to stay
  // marked as unsent.
  device.line = async () => new HttpResponse({ body: {} });
  await expect(device.service.saveTournamentRemote(tourney)).rejects.toThrow();
  expect(device.copyOf(tourney)?.dirty).toBe(true);
  // The save carries 1 and the host enters 2 before the answer is in. The answer must not clear
  // the mark, or the 2 would never be sent.
  device.line = meanwhile(() => device.score(tourney, 2));
  await device.service.saveTournamentRemote(tourney);
  expect(device.copyOf(tourney)?.dirty).toBe(true);
  device.line = online;
  // The copy is still unsent, so this refresh pushes it instead of only fetching.
  await device.service.refreshTournament(tourney);
  expect([device.copyOf(tourney)?.dirty, await savedWins(tourney)]).toEqual([undefined, 2]);

  const second = device.service.change(tourney, startNextRound);
  // The host still looks at round 1 here while round 2 is running. The score must not land in
  // round 2.
  device.score(tourney, 1);
  expect(device.copyOf(tourney)?.rounds).toEqual(second?.rounds);
});

it('keeps unsent rounds in a list of 120, and pushes on after a failure', async () => {
  const device = await Device.start(host);
  const all: Tournament[] = [];
  while (all.length < 120) all.push(await device.create());
  const [first, last] = [all[0]!, all[119]!];
  for (const tourney of [first, last]) device.score(tourney, 2);
  // Only the save has a path that ends with the id, so reading the list works and just the first
  // tournament fails to be sent.
  device.line = (request, send) =>
    (request.url.endsWith(first.id) ? offline : online)(request, send);
  await expect(device.service.sync()).rejects.toThrow();
  expect(device.service.query.getCount()).toBe(120);
  // The first stays at 0 on the back end but at 2 on the device, and its failure does not hold up
  // the last one.
  expect([await savedWins(first), await savedWins(last)]).toEqual([0, 2]);
  expect(winsIn(device.copyOf(first))).toBe(2);
});

it('lets no late answer undo a change or outlive a sign-out', async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  // The fetched answer still says 0. The stored copy is no longer the one from before the request,
  // so the answer has to give way.
  device.line = meanwhile(() => device.score(tourney, 1));
  await device.service.refreshTournament(tourney);
  expect(winsIn(device.copyOf(tourney))).toBe(1);

  // The sign-out empties the store while the list is on its way. The late list must not fill it
  // again.
  device.line = meanwhile(() => device.auth.removeAuthenticated());
  await expect(device.service.sync()).rejects.toThrow();
  expect(device.service.query.getCount()).toBe(0);
});

it.each(['before', 'after', 'without'])('undoes a deletion %s its answer', async (when) => {
  const device = await Device.start(host);
  const tourney = await device.create();
  const undo = () => device.service.unDeleteTournament(tourney);
  device.service.deleteTournament(tourney);
  // The case 'after' has no entry and falls back to `online`. In the other two, reading still
  // works, and only the answer to the deletion is delayed or lost.
  device.line = onlyFor('PUT', { before: meanwhile(undo), without: losingAnswers }[when] ?? online);
  await device.service.sync().catch(() => undefined);
  // The back end has carried out the deletion in all three cases, whatever the device has heard of
  // it.
  expect(await savedWins(tourney)).toBeUndefined();
  // In the case 'before' the line has already undone the deletion while the answer was pending.
  if (when !== 'before') undo();
  device.line = online;
  await device.service.sync();
  expect([winsIn(device.copyOf(tourney)), await savedWins(tourney)]).toEqual([0, 0]);
});

it("never pushes a viewer's changes, also when the viewer turns out to be the host", async () => {
  const tourney = await (await Device.start(host)).create();
  for (const user of [await backend.signUp(), host]) {
    const viewer = await Device.start();
    // The copy is fetched before anyone signs in, so it counts as a visitor's copy even if the
    // host signs in later.
    await firstValueFrom(viewer.service.loadTournamentById(tourney.id));
    viewer.score(tourney, 2);
    await viewer.signIn(user);
    await viewer.service.sync();
    // For the host the back end's 0 replaces the 2 entered as a visitor. Another user does not
    // have the tournament listed and ends without a copy.
    expect(winsIn(viewer.copyOf(tourney))).toBe(user === host ? 0 : undefined);
  }
  expect(await savedWins(tourney)).toBe(0);
});

it("leaves a viewer's own timer as it is while the host enters results", async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  const viewer = await Device.start();
  await firstValueFrom(viewer.service.loadTournamentById(tourney.id));
  const ends = new Date('2031-01-01');
  viewer.service.change(tourney, (stored) => updateRoundEndTime(stored, ends));
  device.score(tourney, 2);
  await device.service.saveTournamentRemote(tourney);
  await viewer.service.refreshTournament(tourney);
  // The refresh has to bring the host's 2 and yet leave the end time that the viewer set, so the
  // fetched copy cannot simply replace the stored one.
  expect(winsIn(viewer.copyOf(tourney))).toBe(2);
  expect(viewer.copyOf(tourney)?.rounds[0]?.ends).toBe(ends.toISOString());
});

it('keeps unsent rounds over a refused token', async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  device.score(tourney, 2);
  // This has to come first: the next two steps take the copy out of the store and off the disk,
  // and only what was set aside here can return at sign-in.
  await device.app.injector.get(UnsentItems).beforeForcedSignOut(host.user);
  device.auth.removeAuthenticated();
  await device.app.injector.get(StorageService).clear();
  expect(device.copyOf(tourney)).toBeUndefined();
  await device.signIn(host);
  await device.service.sync();
  expect(await savedWins(tourney)).toBe(2);
});

it('keeps the scores of two tabs that are closed right after, the later one of a match', async () => {
  const disk = new TestDisk();
  const [one, other] = [await Device.start(host, disk), await Device.start(host, disk)];
  const tourney = await one.create();
  // The second tab learns of the tournament a moment after the first has stored it, and can score
  // only then.
  await vi.waitFor(() => expect(other.copyOf(tourney)).toBeDefined());
  const score = (tab: Device, player: string, wins: number) =>
    tab.service.change(tourney, (stored) => setCurrentRoundWins(stored, player, wins));
  score(one, 'A', 2);
  // The pauses give each change a later time than the one before. B gets 1 in one tab and 0 in the
  // other 5 ms later, so the 0 must win.
  await passTime(5);
  score(other, 'B', 1);
  await passTime(5);
  score(one, 'B', 0);
  for (const tab of [one, other]) await tab.flush();
  // No user is signed in and nothing is synced here, so the scores have to come from the disk.
  const reopened = await Device.start(undefined, disk);
  expect(reopened.copyOf(tourney)?.rounds[0]?.pairings).toMatchObject([
    { home: { points: 2 }, away: { points: 0 } },
  ]);
});

it("shares unsent rounds with a second tab, and keeps them from that tab's older copy", async () => {
  const disk = new TestDisk();
  const [one, other] = [await Device.start(host, disk), await Device.start(host, disk)];
  const tourney = await one.create(played('ABCD', 'AB00 CD00'));
  // A third tab is still of the version before.
  const { id } = tourney;
  const item = { ...tourney, ...EARLIER_COPIES['with the rounds as they were'] };
  // The base equals the copy that the first tab holds, so nothing there prevails over the posted
  // item, and its 2 games for A are taken.
  const posted = { id, base: tourney, item, ui: { id, syncState: 'DIRTY' } };
  await one.flush();
  disk
    .openChannel()
    .post({ userId: host.user.id, store: 'tournaments', items: [posted], fields: {} });
  await vi.waitFor(() => expect(winsIn(one.copyOf(tourney))).toBe(2));
  one.score(tourney, 1);
  await one.flush();
  await vi.waitFor(() => expect(winsIn(other.copyOf(tourney))).toBe(1));

  one.score(tourney, 2);
  // The second tab may not have heard of the 2 yet and may send its copy with 1. Clearing the mark
  // on that older copy must not undo the first tab's newer change.
  await other.service.sync();
  await other.flush();
  await vi.waitFor(() => expect(winsIn(other.copyOf(tourney))).toBe(2));
  await one.service.sync();
  expect(await savedWins(tourney)).toBe(2);
  expect([one, other].flatMap(({ overlays }) => overlays.created)).toEqual([]);
});

it.each(Object.entries(EARLIER_COPIES))('joins copies, one stored earlier %s', async (_, copy) => {
  const desktop = await Device.start(host);
  const tourney = await desktop.create({ ...played('ABCD', 'AB00 CD00'), ...copy.known });
  // The disk is filled before the phone starts on it, so the application finds the earlier copy as
  // if it had stored it itself.
  const disk = new TestDisk();
  store(disk, { ...tourney, ...copy });
  const phone = await Device.start(host, disk);
  await desktop.service.sync();
  const change = async (device: Device, operation: (stored: Tournament) => Tournament) => {
    // Changes are told apart by their time, so two of them must not fall into the same
    // millisecond.
    await passTime(2);
    device.service.change(device.copyOf(tourney)!, operation);
  };
  const push = async (...devices: Device[]) => {
    // The desktop saves last and gets both copies in the answer. The phone saved before it, and
    // has to fetch once more to catch up.
    for (const one of devices) await one.service.saveTournamentRemote(tourney);
    await phone.service.refreshTournament(tourney);
    expect(withoutMarks(phone.copyOf(tourney)!)).toEqual(desktop.copyOf(tourney));
  };
  // `splice` empties the lists as it reads them, so each check sees only the messages since the
  // last one.
  const messages = () =>
    [phone, desktop].map(({ overlays }) =>
      overlays.created.splice(0).map(({ options }) => `${options.message}`),
    );

  // The phone and the desktop change different things here, a drop of D against a score for C and
  // a drop of B. All three must survive without a message.
  await change(phone, (stored) => dropPlayer(stored, 'D', true));
  await change(desktop, (stored) => setCurrentRoundWins(stored, 'C', 1));
  await change(desktop, (stored) => dropPlayer(stored, 'B', true));
  await push(phone, desktop);
  expect(desktop.copyOf(tourney)?.rounds[0]?.pairings).toMatchObject([
    { home: { points: 2 }, away: { droppedOut: true } },
    { home: { points: 1 }, away: { droppedOut: true } },
  ]);
  expect(messages()).toEqual([[], []]);

  // A late result counts in the standings of a round that was closed without it.
  await change(phone, (stored) => setCurrentRoundWins(stored, 'D', 2));
  await change(desktop, startNextRound);
  await push(phone, desktop);
  expect(desktop.copyOf(tourney)).toMatchObject({ rounds: { length: 2 } });
  // D's 2 games against C's 1 make the one win expected here, although the desktop closed the
  // round before it knew of them.
  expect(desktop.copyOf(tourney)?.standings.find(({ id }) => id === 'D')?.wins).toBe(1);
  expect(messages()).toEqual([[], []]);

  // Both devices change the same match, so one result has to go. The desktop's 2 is the later one
  // and stays.
  await change(phone, (stored) => setCurrentRoundWins(stored, 'A', 1));
  await change(desktop, (stored) => setCurrentRoundWins(stored, 'A', 2));
  await push(phone, desktop);
  // The phone may be in other hands, and its result is the one that has gone.
  await vi.waitFor(() => expect(phone.overlays.created).toHaveLength(1));
  const contested = [expect.stringMatching(/later change was kept of: .*A\b/)];
  expect(messages()).toEqual([contested, contested]);

  await change(phone, (stored) => dropPlayer(stored, 'C', true));
  // Both pair round 3 on their own, and only the phone knows that C has dropped. The phone sends
  // first, so its round is kept and just the desktop is told of a loss.
  for (const one of [phone, desktop]) await change(one, startNextRound);
  await push(phone, desktop);
  await vi.waitFor(() => expect(desktop.overlays.created).toHaveLength(1));
  expect(messages()).toEqual([
    [],
    [expect.stringMatching(/^Round 3 .* The other device's copy was kept/)],
  ]);
});

it('keeps the results of both devices in a round that each has paired by itself', async () => {
  const [phone, laptop] = [await Device.start(host), await Device.start(host)];
  const tourney = await laptop.create(played('ABCD', 'AB20 CD20'));
  await phone.service.sync();
  const change = async (device: Device, operation: (stored: Tournament) => Tournament) => {
    await passTime(2);
    device.service.change(device.copyOf(tourney)!, operation);
  };
  // With this result B is the home player, and not D.
  await change(phone, (stored) => setCurrentRoundWins(stored, 'B', 1));
  for (const one of [phone, laptop]) await change(one, startNextRound);
  // Joins the home players of round 2 into one string, in the order of the tables.
  const homes = [phone, laptop].map((one) =>
    one
      .copyOf(tourney)!
      .rounds[1]!.pairings.map(({ home }) => home.id)
      .join(''),
  );
  // The second table has B at home on the phone and D on the laptop. Results entered after this
  // must be joined by player and not by side.
  expect(homes).toEqual(['CB', 'CD']);

  await change(phone, (stored) => setCurrentRoundWins(stored, 'A', 2));
  await change(laptop, (stored) => setCurrentRoundWins(stored, 'D', 2));
  // The laptop's answer already holds the phone's result, while the phone needs another turn to
  // learn of the laptop's.
  for (const one of [phone, laptop, phone]) await one.service.saveTournamentRemote(tourney);
  await phone.service.refreshTournament(tourney);
  for (const one of [phone, laptop]) {
    const wins = [...'ABCD'].map((id) => getCurrentPlayerPairing(one.copyOf(tourney), id)?.points);
    // A's 2 was entered on the phone and D's on the laptop. Both count on both devices, and no
    // message appears.
    expect(wins).toEqual([2, 0, 0, 2]);
    expect(one.overlays.created).toEqual([]);
  }
});

it('marks a drop that came late in the running round, where it can be taken back', async () => {
  const [phone, laptop] = [await Device.start(host), await Device.start(host)];
  const tourney = await laptop.create(played('ABCDEF', 'AB20 CD20 EF20'));
  await phone.service.sync();
  const change = async (device: Device, operation: (stored: Tournament) => Tournament) => {
    await passTime(2);
    device.service.change(device.copyOf(tourney)!, operation);
  };
  const push = async () => {
    for (const one of [phone, laptop, phone]) {
      await one.service.saveTournamentRemote(tourney);
      await one.service.refreshTournament(tourney);
    }
    expect(phone.copyOf(tourney)).toEqual(laptop.copyOf(tourney));
  };
  // Undefined stands for a player without the mark and also for one without a match in the running
  // round. The checks at the end of the test tell the two apart.
  const dropped = () =>
    [...'AF'].map((id) => getCurrentPlayerPairing(laptop.copyOf(tourney), id)?.droppedOut);

  for (const id of 'AF') await change(phone, (stored) => dropPlayer(stored, id, true));
  // The laptop has not heard of the drops yet, so it still seats A and F in round 2.
  await change(laptop, startNextRound);
  await push();
  expect(dropped()).toEqual([true, true]);

  // F is taken back in the round where the mark came late, whereas A only gets a result and stays
  // dropped.
  await change(laptop, (stored) => dropPlayer(stored, 'F', false));
  await change(phone, (stored) => setCurrentRoundWins(stored, 'A', 1));
  await change(laptop, startNextRound);
  await push();
  expect(dropped()).toEqual([undefined, undefined]);
  const { participants, rounds } = laptop.copyOf(tourney)!;
  expect(participants.filter(({ droppedOut }) => droppedOut).map(({ id }) => id)).toEqual(['A']);
  // A match in each of the three rounds shows that F was paired again, so the missing mark does
  // not mean a missing match.
  expect(getPlayerPairings({ ...tourney, rounds }, 'F')).toHaveLength(3);
});

it('sends again what a restored backup lacks, but nothing that was deleted elsewhere', async () => {
  const [phone, desktop] = [await Device.start(host), await Device.start(host)];
  const [lost, older, deleted] = [await phone.create(), await phone.create(), await phone.create()];
  // Both backups are made before any score. One lacks the tournament altogether, and the other
  // holds it with 0 games.
  const restores = [backUp(lost, { isEmpty: true }), backUp(older)];
  for (const one of [lost, older]) phone.score(one, 2);
  for (const one of [phone, desktop]) await one.service.sync();
  phone.service.deleteTournament(deleted);
  await phone.service.sync();

  for (const restore of restores) restore();
  // Without an answer about deletions the desktop cannot tell a lost tournament from a deleted
  // one. It has to keep all three until it can.
  desktop.line = (request, send) =>
    (request.url.endsWith('deletions') ? offline : online)(request, send);
  await desktop.service.sync();
  expect(desktop.service.query.getCount()).toBe(3);
  desktop.line = online;
  await desktop.service.sync();
  expect(desktop.copyOf(deleted)).toBeUndefined();
  expect([await savedWins(lost), await savedWins(older), await savedWins(deleted)]).toEqual([
    2,
    2,
    undefined,
  ]);
});

it('ends every course of two devices with the last scores entered', async () => {
  const devices = [await Device.start(host), await Device.start(host)];
  const lines = [
    online,
    offline,
    losingAnswers,
    onlyFor('PUT', offline),
    onlyFor('PUT', losingAnswers),
  ];
  const step = fc.record({
    kind: fc.constantFrom('score', 'push', 'sync', 'refresh', 'delete', 'line', 'wait', 'swap'),
    pick: fc.nat(lines.length - 1),
  });
  const property = fc.property(fc.array(step, { minLength: 15, maxLength: 30 }), async (steps) => {
    let [device, idle] = devices as [Device, Device];
    const tourney = await device.create();
    const running: Promise<unknown>[] = [];
    // The work is not awaited, so later steps can overlap with it. Failures are expected on a bad
    // line and are swallowed here.
    const begin = (work: Promise<void>) => running.push(work.catch(() => undefined));
    let wins = 0;
    let deleted: Tournament | undefined;
    // Does nothing unless a deletion is pending, and forgets it afterwards, so it can be called at
    // any step.
    const undo = () => {
      if (deleted) device.service.unDeleteTournament(deleted);
      deleted = undefined;
    };
    const swap = async () => {
      undo();
      device.line = online;
      // The first sync sends what this device has, the second lets the other one take it, and the
      // third fetches what the other may have added.
      for (const one of [device, idle, device]) await one.service.sync();
      [device, idle] = [idle, device];
    };

    for (const { kind, pick } of steps) {
      // A deleted tournament has to come back before it can be scored or deleted again.
      if (kind === 'score' || kind === 'delete') undo();
      if (kind === 'score') device.score(tourney, ++wins);
      if (kind === 'delete') device.service.deleteTournament((deleted = device.copyOf(tourney)!));
      if (kind === 'push') begin(device.service.saveTournamentRemote(tourney));
      if (kind === 'sync') begin(device.service.sync());
      if (kind === 'refresh') begin(device.service.refreshTournament(tourney));
      if (kind === 'line') device.line = lines[pick]!;
      if (kind === 'wait') await Promise.all(running);
      if (kind === 'swap') await swap();
      // An odd pick lets requests and timers run between two steps, and an even one goes straight
      // on.
      if (pick % 2) await passTime(0);
    }
    await swap();
    const copies = devices.map((one) => winsIn(one.copyOf(tourney)));
    expect([...copies, await savedWins(tourney)]).toEqual([wins, wins, wins]);
    expect(devices.flatMap(({ overlays }) => overlays.created)).toEqual([]);
  });
  await fc.assert(property, { numRuns: 25, endOnFailure: true });
});

it('keeps the last result of every match, whatever becomes of devices, lines and server', async () => {
  const disks = [new TestDisk(), new TestDisk()];
  const devices = [await Device.start(host, disks[0]), await Device.start(host, disks[1])];
  const lines = [online, offline, losingAnswers, onlyFor('PUT', losingAnswers)];
  // One player from each match of round 1, all on the home side, so a pick also chooses the match.
  const players = [...'ACEG'];
  // 'score' stands three times among 13 entries, which makes it the likeliest step.
  const step = fc.record({
    on: fc.constantFrom(0, 1),
    kind: fc.constantFrom(
      ...['score', 'score', 'score', 'drop', 'push', 'sync', 'refresh', 'line', 'wait'],
      ...['next', 'reload', 'back up', 'restore'],
    ),
    pick: fc.nat(lines.length - 1),
  });
  const property = fc.property(fc.array(step, { minLength: 10, maxLength: 30 }), async (steps) => {
    const { doc } = await firstValueFrom(
      devices[0]!.service.createTournamentRemote(played('ABCDEFGH', 'AB00 CD00 EF00 GH00')),
    );
    const tourney = doc!;
    for (const one of devices) {
      one.line = online;
      one.overlays.created.length = 0;
      await one.service.sync();
    }
    /** Each player's games won and drop mark in each match. */
    const factsIn = (copy: Tournament | undefined) =>
      new Map(
        copy?.rounds
          .flatMap(({ pairings }) => pairings)
          .flatMap(({ id, home, away }) =>
            [home, away].flatMap((side): [string, unknown][] => [
              [`${id} ${side.id} won`, side.points],
              [`${id} ${side.id} dropped`, !!side.droppedOut],
            ]),
          ),
      );
    /** What was last done on any device. */
    const latest = new Map<string, unknown>();
    const running: Promise<unknown>[][] = [[], []];
    // Until a 'back up' step comes, restoring removes the tournament from the back end.
    let restore = backUp(tourney, { isEmpty: true });
    for (const [at, { on, kind, pick }] of steps.entries()) {
      const device = devices[on]!;
      const { service } = device;
      const begin = (work: Promise<void>) => running[on]!.push(work.catch(() => undefined));
      const change = async (operation: (stored: Tournament) => Tournament) => {
        // A change is known by its time, and a host makes no two of them in one millisecond.
        await passTime(2);
        const before = factsIn(device.copyOf(tourney));
        const changed = service.change(device.copyOf(tourney)!, operation);
        // Facts of a newly paired round are not in `before` and are passed over, so only what was
        // changed in an existing match counts as done.
        for (const [key, fact] of factsIn(changed)) {
          if (before.has(key) && fact !== before.get(key)) latest.set(key, fact);
        }
      };
      const player = players[pick]!;
      // The score is the number of the step, starting at 1, so no two steps enter the same one and
      // a lost result shows.
      if (kind === 'score') await change((stored) => setCurrentRoundWins(stored, player, at + 1));
      // Takes a drop back at steps 0, 3, 6 and so on, and drops the player at the others.
      if (kind === 'drop') await change((stored) => dropPlayer(stored, player, at % 3 > 0));
      if (kind === 'next') await change(startNextRound);
      if (kind === 'push') begin(service.saveTournamentRemote(tourney));
      if (kind === 'sync') begin(service.sync());
      if (kind === 'refresh') begin(service.refreshTournament(tourney));
      if (kind === 'line') device.line = lines[pick]!;
      if (kind === 'wait') await Promise.all(running[on]!);
      if (kind === 'back up') restore = backUp(tourney);
      if (kind === 'restore') restore();
      if (kind === 'reload') {
        // Changes have to be on the disk before the application goes, as the new one starts from
        // that disk.
        await device.flush();
        device.app.destroy();
        // What was under way ends with its page.
        running[on] = [];
        devices[on] = await Device.start(host, disks[on]);
        // The new application has a list of its own. Messages from before the reload are carried
        // over, since they still excuse a lost result at the end.
        devices[on].overlays.created.push(...device.overlays.created);
      }
    }
    await Promise.all(running.flat());
    for (const one of devices) one.line = online;
    // In the first pass the second device may send something that the first has not seen. The
    // second pass brings it there.
    for (const one of [...devices, ...devices]) await one.service.sync();

    const [first, second] = devices.map((one) => factsIn(one.copyOf(tourney)));
    expect(first).toEqual(second);
    // The messages come a moment later.
    await passTime(5);
    // Of a match that was changed on both, one result has gone, and a message says so.
    if (devices.some(({ overlays }) => overlays.created.length)) return;
    for (const [key, fact] of latest) expect([key, first!.get(key)]).toEqual([key, fact]);
  });
  await fc.assert(property, { numRuns: 12, endOnFailure: true });
});
