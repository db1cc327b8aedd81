/*
 * Runs OverlayList with its real rows and a tracker against a fixed catalogue, and LogFeed by
 * itself. The list works through timers and fetched rows, so its tests set up a game, make a
 * request, advance the fake clock and then read the signals. Times in the tests therefore depend
 * on the list's own delays and on `latency`.
 */
import { TestBed } from '@angular/core/testing';
import { delay, of } from 'rxjs';
import { CardSearchClient } from '#cards/core';
import { DesktopBridgeService } from '#core';
import { ArenaDataService } from '#desktop/core';
import { trackerBed } from '#desktop/core/testing';
import { LogFeed } from './log-feed';
import { OverlayList } from './overlay-list';
import { OverlayRows } from './overlay-rows';
import { OverlayWindow } from './overlay-window';

// Ids 1 and 2 are two printings of Forest. Our catalogue calls the last card "Front // Back".
const POOL = Array.from({ length: 20 }, (_, index) => ({
  arena_id: index + 1,
  name: ['Forest', 'Forest'][index] ?? (index === 19 ? 'Front' : `Land ${index}`),
  isLand: true,
}));
/**
 * Arena's "Front" has another name here and its face has none, so only the id 20 can match the
 * two.
 */
const CATALOGUE = POOL.map(({ arena_id, name }) => ({
  arena_id,
  name: name === 'Front' ? 'Front // Back' : name,
  card_faces: [{ types: ['Land'] }],
}));
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

describe('OverlayList', () => {
  let list: OverlayList;
  let latency: number;

  function startGame(deck: [number, number][], inPlay: number[], librarySize: number) {
    const game = list.tracker.initGame();
    game.deck.main = deck.map(([arena_id, quantity]) => ({ arena_id, quantity }));
    Object.assign(game, { started: 0, initialLibraryInstanceIds: [1] });
    // Library instances count from 900 to stay apart from the cards in play, whose instance ids
    // are their indexes from 0.
    const library = Array.from({ length: librarySize }, (_, index) => 900 + index);
    const gameObjects = inPlay.map((grpId, instanceId) => ({
      ...{ instanceId, grpId },
      ...{ zoneId: 1, ownerSeatId: 1, type: 'GameObjectType_Card' },
    }));
    const zones = [
      { zoneId: 1, type: 'ZoneType_Battlefield', objectInstanceIds: [...inPlay.keys()] },
      { zoneId: 2, type: 'ZoneType_Library', ownerSeatId: 1, objectInstanceIds: library },
    ];
    list.tracker.gameProcessor.process([{ gameStateMessage: { zones, gameObjects } }]);
  }

  beforeEach(() => {
    vi.useFakeTimers();
    latency = 0;
    const { tracker } = trackerBed(POOL);
    tracker.currentMatch.oppName = 'B';
    // The tests use seat 1 as the player's: A sits there, while the opponent is B in seat 2.
    tracker.currentMatch.setPlayers(
      ['A', 'B'].map((playerName, i) => ({ playerName, systemSeatId: i + 1 })),
    );
    // The delay is read at each call, so a test can still change `latency` after this setup. The
    // whole catalogue comes back whatever was searched for, and the rows log each card they can't
    // match, which is why console.log is silenced below.
    const getAllCards = () => of(CATALOGUE).pipe(delay(latency));
    TestBed.configureTestingModule({
      providers: [
        ...[OverlayList, OverlayRows, OverlayWindow],
        { provide: CardSearchClient, useValue: { getAllCards } },
        { provide: ArenaDataService, useValue: { getArenaDatabase: () => tracker.arenaDb } },
        { provide: DesktopBridgeService, useValue: { sendToMain: vi.fn() } },
      ],
    });
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    list = TestBed.inject(OverlayList);
    list.tracker = tracker;
    // The first reset also starts the list's action queue. Until then nothing is subscribed to it,
    // and a request would be lost.
    list.resetOverlay();
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('gives the printings of a name one row, and finds a card that Arena names otherwise', async () => {
    // Of 4 + 6 Forests three are in play, which leaves 7 in a library of 30, or 23 percent. One of
    // the two Fronts is left, or 3 percent.
    startGame(
      [
        [1, 4],
        [2, 6],
        [20, 2],
      ],
      [1, 2, 2, 20],
      30,
    );
    list.requestOverlayAction({ seat: 1 });
    await wait(100);
    expect(list.shown().cards).toMatchObject([
      { name: 'Forest', remaining: 7, percent: 23, arenaIds: [1, 2] },
      { name: 'Front // Back', remaining: 1, percent: 3 },
    ]);
  });

  it("rounds a label's chance once", async () => {
    // Seventeen single cards in a library of 40 have 2.5 percent each, shown as 3. Adding those up
    // would give 51, while 17 / 40 is 42.5 and rounds to 43.
    startGame(
      POOL.slice(1, 18).map(({ arena_id }) => [arena_id, 1]),
      [],
      40,
    );
    list.requestOverlayAction({ seat: 1 });
    await wait(100);
    expect(new Set(list.shown().cards.map(({ percent }) => percent))).toEqual(new Set([3]));
    expect(list.shown().labels[0]).toEqual({ name: 'Land', quantity: 17, percent: 43 });
  });

  it('starts actions 1.5 s apart, and collapses by itself unless pinned', async () => {
    startGame([[1, 4]], [], 30);
    list.requestOverlayAction({ seat: 1, highlightIds: [1] });
    list.requestOverlayAction({ collapse: true });
    // The first action holds the queue for 1500 ms, so the collapse hasn't begun at 1400. By 1600
    // it has, and the short delay before a change of state is over too.
    await wait(1400);
    expect([list.isCollapsed(), list.highlighted().has(1)]).toEqual([false, true]);
    await wait(200);
    expect(list.isCollapsed()).toBe(true);

    list.setPinned({ pinned: true, seat: 1 });
    list.requestOverlayAction({ seat: 1, highlightIds: [1] });
    // Ten seconds outlast both the flash of 2 s and the show time of 3.5 s, after which a pinned
    // side is shown again instead of collapsing.
    await wait(10_000);
    expect([list.isCollapsed(), list.highlighted().size]).toEqual([false, 0]);
  });

  it('follows the game while a list stays open', async () => {
    startGame([[1, 4]], [], 30);
    list.setPinned({ pinned: true, seat: 1 });
    list.requestOverlayAction({ seat: 1 });
    await wait(5000);
    startGame([[1, 4]], [1, 1], 28);
    // Changing the game doesn't notify the list, so the test does what the session does after a
    // game state. The card is cached by now, so the rebuild needs no time beyond the lag of 1000
    // ms. Two of 4 are left among 28, or 7 percent.
    list.onGameChanged();
    await wait(1000);
    expect(list.shown().cards).toMatchObject([{ remaining: 2, percent: 7 }]);
  });

  it('lets no slow answer refill an overlay that was reset', async () => {
    latency = 500;
    // A remaining of -4 isn't zero, so this card would be listed if its answer, 500 ms later,
    // still counted. The reset makes the request outdated.
    void list.setDraftPackCards([], [{ arena_id: 3, quantity: -4, remaining: -4 }], {});
    list.resetOverlay();
    await wait(2000);
    expect(list.isEmpty()).toBe(true);
  });
});

it('holds events while paused, and steps through exactly as many as asked', () => {
  const handled: string[] = [];
  const feed = new LogFeed(({ type }) => handled.push(type));
  // With the clock standing still a time slice never ends, so the feed handles everything
  // synchronously and the results can be checked at once.
  vi.spyOn(performance, 'now').mockReturnValue(0);
  feed.setPaused(true);
  // Steps are capped at the number of events held. None are held yet, so these five must not carry
  // over to the events added next.
  feed.step(5);
  for (const type of 'abc') feed.add({ type });
  feed.step(2);
  expect(handled).toEqual(['a', 'b']);
  feed.setPaused(false);
  expect(handled).toEqual(['a', 'b', 'c']);
  vi.restoreAllMocks();
});
