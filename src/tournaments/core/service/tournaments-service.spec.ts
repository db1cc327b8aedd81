import { HttpBackend, type HttpRequest, FetchBackend } from '@angular/common/http';
import { type ApplicationRef, inject } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import * as fc from 'fast-check';
import { defer, firstValueFrom, lastValueFrom } from 'rxjs';
import { type TestAccount, TestBackend } from '#backend/testing';
import { AuthService, RememberMeStrategy, StorageService, UnsentItems } from '#core';
import { provideLocalBackend, provideTestPlatform } from '#core/testing';
import { TestDisk } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { setCurrentRoundWins, startNextRound, updateRoundEndTime } from '../rules';
import { played } from '../testing';
import type { Tournament } from '../tournament';
import { TournamentsService } from './tournaments-service';

vi.setConfig({ testTimeout: 120_000, hookTimeout: 120_000 });

let backend: TestBackend;
let host: TestAccount;
beforeAll(async () => void (backend = await TestBackend.start()));
afterAll(() => backend.stop());
beforeEach(async () => void (host = await backend.signUp()));

type Line = (request: HttpRequest<unknown>, send: () => Promise<unknown>) => Promise<unknown>;
const online: Line = (_request, send) => send();
const offline: Line = () => Promise.reject(new Error('offline'));
const losingAnswers: Line = (request, send) => send().then(() => offline(request, send));
const onlyFor =
  (method: string, line: Line): Line =>
  (request, send) =>
    (request.method === method ? line : online)(request, send);
const passTime = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
/** Does something after the back end has dealt with the request, and before its answer is in. */
const meanwhile =
  (work: () => unknown): Line =>
  async (_request, send) => {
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
    onTestFinished(() => device.app.destroy());
    device.auth = device.app.injector.get(AuthService);
    Object.assign(device.auth, {
      rememberMeStrategy: new RememberMeStrategy(`t${++Device.count}`),
    });
    device.service = device.app.injector.get(TournamentsService);
    await Promise.all([device.auth.ready(), device.app.injector.get(StorageService).ready()]);
    if (user) await device.signIn(user);
    return device;
  }

  async signIn({ email, password }: TestAccount): Promise<void> {
    await this.auth.getProvider('local').login(email, password);
    await this.auth.settled();
  }

  async create(): Promise<Tournament> {
    const { doc } = await firstValueFrom(this.service.createTournamentRemote(played('AB', 'AB00')));
    this.service.saveTournamentLocal(doc!, { silent: true });
    return doc!;
  }

  copyOf({ id }: Tournament): Tournament | undefined {
    return this.service.query.getEntity(id);
  }

  score(shown: Tournament, wins: number): void {
    this.service.change(shown, (stored) => setCurrentRoundWins(stored, 'A', wins));
  }

  flush(): Promise<void> {
    return this.app.injector.get(StorageService).flush();
  }
}

const winsIn = (tourney: Tournament | null | undefined) =>
  tourney?.rounds[0]?.pairings[0]?.home.points;
const savedWins = async ({ id }: Tournament) =>
  winsIn(
    (await backend.request<{ doc: Tournament | null }>(`GET /api/events/${id}/custom`)).body.doc,
  );

it('saves only a real change of the round that was shown, and is clean once that is taken', async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  device.score(tourney, 0);
  expect(device.copyOf(tourney)).toBe(tourney);
  expect(tourney.updated).toMatch(/^\d{4}-.*Z$/);

  device.score(tourney, 1);
  device.line = meanwhile(() => device.score(tourney, 2));
  await device.service.saveTournamentRemote(tourney);
  expect(device.copyOf(tourney)?.dirty).toBe(true);
  device.line = online;
  await device.service.refreshTournament(tourney);
  expect([device.copyOf(tourney)?.dirty, await savedWins(tourney)]).toEqual([undefined, 2]);

  const second = device.service.change(tourney, startNextRound);
  device.score(tourney, 1);
  expect(device.copyOf(tourney)?.rounds).toEqual(second?.rounds);
});

it('keeps unsent rounds in a list of 120, and pushes on after a failure', async () => {
  const device = await Device.start(host);
  const all: Tournament[] = [];
  while (all.length < 120) all.push(await device.create());
  const [first, last] = [all[0]!, all[119]!];
  for (const tourney of [first, last]) device.score(tourney, 2);
  device.line = (request, send) =>
    (request.url.endsWith(first.id) ? offline : online)(request, send);
  await expect(device.service.sync()).rejects.toThrow();
  expect(device.service.query.getCount()).toBe(120);
  expect([await savedWins(first), await savedWins(last)]).toEqual([0, 2]);
  expect(winsIn(device.copyOf(first))).toBe(2);
});

it('lets no late answer undo a change or outlive a sign-out', async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  device.line = meanwhile(() => device.score(tourney, 1));
  await device.service.refreshTournament(tourney);
  expect(winsIn(device.copyOf(tourney))).toBe(1);

  device.line = meanwhile(() => device.auth.removeAuthenticated());
  await expect(device.service.sync()).rejects.toThrow();
  expect(device.service.query.getCount()).toBe(0);
});

it.each(['before', 'after', 'without'])('undoes a deletion %s its answer', async (when) => {
  const device = await Device.start(host);
  const tourney = await device.create();
  const undo = () => device.service.unDeleteTournament(tourney);
  device.service.deleteTournament(tourney);
  device.line = onlyFor('PUT', { before: meanwhile(undo), without: losingAnswers }[when] ?? online);
  await device.service.sync().catch(() => undefined);
  expect(await savedWins(tourney)).toBeUndefined();
  if (when !== 'before') undo();
  device.line = online;
  await device.service.sync();
  expect([winsIn(device.copyOf(tourney)), await savedWins(tourney)]).toEqual([0, 0]);
});

it("never pushes a viewer's changes, also when the viewer turns out to be the host", async () => {
  const tourney = await (await Device.start(host)).create();
  for (const user of [await backend.signUp(), host]) {
    const viewer = await Device.start();
    await firstValueFrom(viewer.service.loadTournamentById(tourney.id));
    viewer.score(tourney, 2);
    await viewer.signIn(user);
    await viewer.service.sync();
    expect(winsIn(viewer.copyOf(tourney))).toBe(user === host ? 0 : undefined);
  }
  expect(await savedWins(tourney)).toBe(0);
});

it('keeps unsent rounds over a refused token', async () => {
  const device = await Device.start(host);
  const tourney = await device.create();
  device.score(tourney, 2);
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
  await vi.waitFor(() => expect(other.copyOf(tourney)).toBeDefined());
  const score = (tab: Device, player: string, wins: number) =>
    tab.service.change(tourney, (stored) => setCurrentRoundWins(stored, player, wins));
  score(one, 'A', 2);
  await passTime(5);
  score(other, 'B', 1);
  await passTime(5);
  score(one, 'B', 0);
  for (const tab of [one, other]) await tab.flush();
  const reopened = await Device.start(undefined, disk);
  expect(reopened.copyOf(tourney)?.rounds[0]?.pairings).toMatchObject([
    { home: { points: 2 }, away: { points: 0 } },
  ]);
});

it("shares unsent rounds with a second tab, and keeps them from that tab's older copy", async () => {
  const disk = new TestDisk();
  const [one, other] = [await Device.start(host, disk), await Device.start(host, disk)];
  const tourney = await one.create();
  one.score(tourney, 1);
  await one.flush();
  await vi.waitFor(() => expect(winsIn(other.copyOf(tourney))).toBe(1));

  one.score(tourney, 2);
  await other.service.sync();
  await other.flush();
  await vi.waitFor(() => expect(winsIn(other.copyOf(tourney))).toBe(2));
  await one.service.sync();
  expect(await savedWins(tourney)).toBe(2);
  expect([one, other].flatMap(({ overlays }) => overlays.created)).toEqual([]);
});

it('keeps the copy that has got further when two devices change it at once, and says so', async () => {
  const [phone, desktop] = [await Device.start(host), await Device.start(host)];
  const tourney = await phone.create();
  await desktop.service.sync();
  const messages = ({ overlays }: Device) =>
    overlays.created.map(
      ({ options }) => /(\S+ \S+) copy was kept/.exec(`${options.message}`)?.[1],
    );
  phone.score(tourney, 1);
  await phone.service.saveTournamentRemote(tourney);
  desktop.service.change(tourney, (stored) => updateRoundEndTime(stored, new Date()));
  await desktop.service.saveTournamentRemote(tourney);
  expect([winsIn(desktop.copyOf(tourney)), await savedWins(tourney)]).toEqual([1, 1]);
  expect(desktop.copyOf(tourney)?.dirty).toBeUndefined();

  desktop.score(tourney, 3);
  await desktop.service.saveTournamentRemote(tourney);
  phone.score(tourney, 2);
  await phone.service.saveTournamentRemote(tourney);
  expect([winsIn(phone.copyOf(tourney)), await savedWins(tourney)]).toEqual([2, 2]);
  await vi.waitFor(() =>
    expect([messages(desktop), messages(phone)]).toEqual([["other device's"], ["This device's"]]),
  );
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
    const begin = (work: Promise<void>) => running.push(work.catch(() => undefined));
    let wins = 0;
    let deleted: Tournament | undefined;
    const undo = () => {
      if (deleted) device.service.unDeleteTournament(deleted);
      deleted = undefined;
    };
    const swap = async () => {
      undo();
      device.line = online;
      for (const one of [device, idle, device]) await one.service.sync();
      [device, idle] = [idle, device];
    };

    for (const { kind, pick } of steps) {
      if (kind === 'score' || kind === 'delete') undo();
      if (kind === 'score') device.score(tourney, ++wins);
      if (kind === 'delete') device.service.deleteTournament((deleted = device.copyOf(tourney)!));
      if (kind === 'push') begin(device.service.saveTournamentRemote(tourney));
      if (kind === 'sync') begin(device.service.sync());
      if (kind === 'refresh') begin(device.service.refreshTournament(tourney));
      if (kind === 'line') device.line = lines[pick]!;
      if (kind === 'wait') await Promise.all(running);
      if (kind === 'swap') await swap();
      if (pick % 2) await passTime(0);
    }
    await swap();
    const copies = devices.map((one) => winsIn(one.copyOf(tourney)));
    expect([...copies, await savedWins(tourney)]).toEqual([wins, wins, wins]);
    expect(devices.flatMap(({ overlays }) => overlays.created)).toEqual([]);
  });
  await fc.assert(property, { numRuns: 25, endOnFailure: true });
});

it('loses no result without a word while two devices score at once', async () => {
  const devices = [await Device.start(host), await Device.start(host)] as const;
  const lines = [online, offline, losingAnswers, onlyFor('PUT', losingAnswers)];
  const players = [...'ACEG'];
  const step = fc.record({
    on: fc.constantFrom(0, 1),
    kind: fc.constantFrom('score', 'score', 'push', 'sync', 'refresh', 'line', 'wait'),
    pick: fc.nat(lines.length - 1),
  });
  const property = fc.property(fc.array(step, { minLength: 10, maxLength: 30 }), async (steps) => {
    const { doc } = await firstValueFrom(
      devices[0].service.createTournamentRemote(played('ABCDEFGH', 'AB00 CD00 EF00 GH00')),
    );
    const tourney = doc!;
    for (const one of devices) {
      one.line = online;
      one.overlays.created.length = 0;
      await one.service.sync();
    }
    const latest = players.map(() => 0);
    const running: Promise<unknown>[] = [];
    for (const [at, { on, kind, pick }] of steps.entries()) {
      const device = devices[on]!;
      const { service } = device;
      const begin = (work: Promise<void>) => running.push(work.catch(() => undefined));
      if (kind === 'score') {
        // A change is known by its time, and a host makes no two of them in one millisecond.
        await passTime(2);
        latest[pick] = at + 1;
        service.change(tourney, (stored) => setCurrentRoundWins(stored, players[pick]!, at + 1));
      }
      if (kind === 'push') begin(service.saveTournamentRemote(tourney));
      if (kind === 'sync') begin(service.sync());
      if (kind === 'refresh') begin(service.refreshTournament(tourney));
      if (kind === 'line') device.line = lines[pick]!;
      if (kind === 'wait') await Promise.all(running);
    }
    await Promise.all(running);
    for (const one of devices) one.line = online;
    for (const one of [...devices, ...devices]) await one.service.sync();

    const results = devices.map((one) =>
      one.copyOf(tourney)?.rounds[0]?.pairings.map(({ home }) => home.points),
    );
    expect(results[0]).toEqual(results[1]);
    // The messages come a moment later.
    await passTime(5);
    const wasTold = devices.some(({ overlays }) => overlays.created.length);
    if (!wasTold) expect(results[0]).toEqual(latest);
  });
  await fc.assert(property, { numRuns: 25, endOnFailure: true });
});
