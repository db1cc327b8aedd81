/*
 * Tests how the tracker's service orders, delays and drops what it saves, using fake timers, a
 * fake desktop shell and a fake HTTP client. The stores write to the map "disk" under "store/key",
 * and the client notes each request's shortened path in "sent" and answers with "status". The
 * tests feed in log events or call save methods, move the clock, and then compare the two records.
 * A separate test at the end checks how an event's games are counted.
 */
import { HttpClient, HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { defer, of, throwError } from 'rxjs';
import { DesktopBridgeService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { MenuService } from '#shell/menu';
import { ArenaDataService } from './arena-data-service';
import { calculateEventStats, getMatchResultNumeric } from './event-stats';

/**
 * The async variant also lets promise callbacks run between timers, without which the chains of
 * store calls and requests would not move on.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

describe('ArenaDataService', () => {
  let service: ArenaDataService;
  let disk: Map<string, unknown>;
  let sent: string[];
  /** What the back end answers; 200 at first. */
  let status: number;
  const tell = (type: string, payload: unknown) => service.processMTGAEvent({ type, payload });

  /** Answers late, so that handlers can overtake each other. */
  function store(name = '') {
    // The work runs when the timer fires and not when the call is made, so two handlers that read
    // and then write can really interleave.
    const later = <T>(work: () => T) =>
      new Promise<T>((done) => setTimeout(() => done(work()), 10));
    // Deletes by prefix, so that clearing a store and deleting a key can share it.
    const drop = (start: string) =>
      later(() => [...disk.keys()].forEach((key) => key.startsWith(start) && disk.delete(key)));
    return {
      get: (key: string) => later(() => disk.get(`${name}/${key}`)),
      set: (key: string, value: unknown) => later(() => disk.set(`${name}/${key}`, value)),
      clear: () => drop(`${name}/`),
      delete: (key: string) => drop(`${name}/${key}`),
    };
  }

  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    [disk, sent, status] = [new Map(), [], 200];
    const bridge = {
      ...{ store, send: vi.fn(), sendToMainSync: vi.fn() },
      ...{ ready: async () => undefined, isDesktopShell: () => true },
    };
    // The work sits in defer, so a path is noted at each subscription and a repeated request shows
    // up as another entry.
    const request = (_: string, url: string) =>
      defer(() => {
        // Keeps what follows "arena/users/", such as "Ada%231/decks" for the account Ada#1, whose
        // "#" is encoded as "%23".
        sent.push(url.replace(/.*arena\/(users\/)?/, ''));
        return status === 200
          ? of({ doc: null })
          : throwError(() => new HttpErrorResponse({ status }));
      });
    TestBed.configureTestingModule({
      providers: [
        ...[provideTestCore(), provideTestPlatform(), provideRouter([])],
        { provide: DesktopBridgeService, useValue: bridge },
        { provide: HttpClient, useValue: { request } },
        { provide: MenuService, useValue: {} },
      ],
    });
    service = TestBed.inject(ArenaDataService);
    tell('user.account', { name: 'Ada', code: 1 });
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // The two collection events form one burst, of which quantity 2 survives, while the decks a and
  // b have a timer each. All of them came while Ada was the account, so they are saved for Ada
  // although Bob signs in before the timers fire.
  it('saves the last of a burst, each deck, and all for the account of its time', async () => {
    tell('user.decks', [{ id: 'a' }, { id: 'b' }]);
    for (const quantity of [1, 2]) tell('user.collection', [{ arena_id: 7, quantity }]);
    for (const id of 'ab') tell('user.deck-updated', { id, name: id.toUpperCase() });
    tell('user.account', { name: 'Bob', code: 2 });
    tell('user.inventory-delta', [{}]);
    // One millisecond before the quiet time ends only the delta has gone out, since its type is
    // not debounced. It came after Bob's sign-in and is his.
    await wait(4999);
    expect(sent.splice(0)).toEqual(['Bob%232/inventory/delta']);
    await wait(500);
    // The list comes before the decks that were updated after it.
    expect(sent.filter((url) => url !== 'Ada%231/collection')).toEqual(
      ['decks', 'decks/a', 'decks/b'].map((p) => `Ada%231/${p}`),
    );
    expect(sent).toHaveLength(4);
    expect(disk.get('user-collection.dat/collection')).toEqual([{ arena_id: 7, quantity: 2 }]);
    expect(disk.get('user-decks.dat/decks')).toMatchObject([{ name: 'A' }, { name: 'B' }]);
  });

  // The two types have separate timers that fire at the same moment, and both handlers change the
  // same stored rank. If one read it before the other had written, its own write would undo that
  // change. The steps come from the detail event alone, so they show whether its change survived.
  it("keeps both rank handlers' changes", async () => {
    tell('user.rank', { limitedClass: 'Gold', limitedLevel: 2 });
    const limitedRankInfo = [{ rankClass: 'Gold', level: 2, steps: 5 }];
    tell('user.rank-detail', { currentSeason: {}, limitedRankInfo });
    await wait(6000);
    expect(disk.get('user-rank.dat/rank')).toMatchObject({ limited: { rank: 'Gold', steps: 5 } });
  });

  // At 1000 ms the saves still wait for their timers. At 5005 ms the timers have fired and the
  // handlers are inside the ten-millisecond store calls, so clearing timers is too late and the
  // abort signal has to stop them.
  it.each([1000, 5005])('writes and sends nothing after a sign-out at %i ms', async (ms) => {
    tell('user.inventory', { gold: 1 });
    tell('user.rank-detail', { currentSeason: {} });
    await wait(ms);
    void service.clear();
    await wait(10_000);
    expect([...disk.keys()].filter((key) => key.includes('user'))).toEqual([]);
    expect(sent.filter((url) => url.startsWith('Ada'))).toEqual([]);
  });

  // Angular reports a request that got no answer as status 0. After 0, 429 and 503 the event is
  // sent again later and the match waits behind it, so the first second shows one path. A 500 is
  // final: both are tried once and then dropped.
  it.each([0, 429, 503, 500])(
    'keeps what was played while the answer is %i, in order',
    async (answer) => {
      vi.spyOn(console, 'error').mockImplementation(() => undefined);
      const event = { id: 'e', name: '', cardPool: [], deck: {} } as never;
      status = answer;
      void service.saveEvent(event, 'Ada#1');
      void service.saveMatch('e', { id: 'm', duration: 0, started: '' }, 'Ada#1');
      await wait(1000);
      const isLost = answer === 500;
      expect(sent.splice(0)).toHaveLength(isLost ? 2 : 1);
      status = 200;
      await wait(30_000);
      const both = ['Ada%231/events/e', 'Ada%231/events/e/match'];
      expect(sent.splice(0)).toEqual(isLost ? [] : both);

      status = answer;
      void service.saveEvent(event, 'Ada#1');
      await wait(1000);
      void service.clear();
      // Emptied after the sign-out, so that only a later repetition could add a path.
      sent.length = 0;
      await wait(60_000);
      expect(sent).toEqual([]);
    },
  );

  // The save throws straight at its caller, before a timer is set, whereas the read returns a
  // promise that rejects.
  it.each(['../x', 'a.b', ''])('refuses the match id "%s"', async (id) => {
    expect(() => service.saveUserMatch({ id, duration: 0, started: '' })).toThrow('Invalid');
    await expect(service.getUserMatch(id)).rejects.toThrow('Invalid');
  });
});

it('counts the games of an event', () => {
  const games = ['Ada', 'Ada', 'Bob', null].map((winnerArenaId) => ({
    matchId: 'm',
    details: { duration: 90, winnerArenaId },
  }));
  const event = { sourceId: 'Ada', games: [...games, { matchId: 'm' }] };
  // Four games of 90 add up to 360, which is 6 after division by 60. The null winner is the draw,
  // and the entry without details adds nothing.
  expect(calculateEventStats(event, 'Ada')).toEqual({ duration: 6, wins: 2, losses: 1, draws: 1 });
  expect(getMatchResultNumeric(event, { id: 'm' })).toBe(1);
});
