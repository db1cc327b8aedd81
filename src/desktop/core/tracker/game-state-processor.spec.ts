/*
 * Feeds made-up Arena events to a tracker and checks its state, its action log, its draw chances
 * and what it saves. Whole matches come from MadeUpLog, whose steps may carry the true library to
 * compare with, while smaller cases send hand-written messages, mostly through `startedGame`. The
 * tests run on fake timers, so time passes when a test advances it, and a test that reads `saved`
 * first awaits `settle`, since the saves are asynchronous. The first argument of
 * `mtgaEventReceived` says whether an event is replayed from the log or live.
 */
import * as fc from 'fast-check';
import {
  annotation,
  detail,
  MADE_UP,
  MadeUpLog,
  stateMessage,
  testPool,
  trackerBed,
} from '../testing';
import { sideboardChangesOf } from './deck-lists';
import type { GameStateMessage } from './gre-messages';
import type { ArenaCardEntry } from './records';

const POOL = testPool();
/**
 * Moves the clock by nothing but lets pending promise callbacks run, so that asynchronous saves
 * have landed.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

/** A started game, with the player in seat 1. */
function startedGame(names = ['Player#1', 'Opponent#2'], opponentScreenName = 'Opponent') {
  const { tracker, saved } = trackerBed(POOL);
  const send = (type: string, payload: unknown, time = '12:00:00', isReplay = true) =>
    tracker.mtgaEventReceived(isReplay, {
      type,
      payload,
      timestamp: { date: `2026-01-10T${time}Z` },
    });
  const tell = (message: GameStateMessage, time?: string, isReplay?: boolean) =>
    send('event.game-state-messages', [stateMessage(message)], time, isReplay);
  send('event.match-created', { matchId: 'one', opponentScreenName });
  send('event.game-config', {
    players: names.map((playerName, index) => ({ playerName, systemSeatId: index + 1 })),
  });
  tell({ gameInfo: { stage: 'GameStage_Start' } });
  const texts = () => tracker.currentGame?.actionLog.map(({ entry }) => String(entry[2])) ?? [];
  return { tracker, saved, send, tell, texts };
}

describe('GameStateProcessor', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    for (const level of ['log', 'warn', 'error'] as const) {
      vi.spyOn(console, level).mockImplementation(() => undefined);
    }
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('knows the true library after every message, wherever the replay ends', async () => {
    const play = async (seed: number, replayed: number) => {
      const { tracker, saved } = trackerBed(POOL);
      for (const [at, { event, library }] of [...new MadeUpLog(POOL, seed).match()].entries()) {
        // Fake timers stand still by themselves; without this step, live events would all share
        // one moment.
        vi.advanceTimersByTime(10);
        // The first `replayed` events go in as replay and the rest as live, so Infinity makes the
        // whole match a replay.
        tracker.mtgaEventReceived(at < replayed, event);
        if (!library) continue;
        const rows = tracker.getPlayerDeck().main.map((entry) => ({ ...entry }));
        tracker.updateProbabilities(rows);
        const truth = rows.map(({ name }) => library.filter((one) => one === name).length);
        expect(rows.map(({ remaining }) => remaining)).toEqual(truth);
      }
      await settle();
      const times = saved.games.flatMap(({ duration, players }) => [
        duration,
        ...Object.values(players).map(({ timeInPriority }) => timeInPriority ?? -1),
      ]);
      // Written as a negation so that NaN is caught too, and compared with an empty list so that a
      // failure shows the bad values.
      expect(times.filter((seconds) => !(seconds > 0 && seconds < 1000))).toEqual([]);
      // JSON.stringify drops a key whose replacer returns undefined. Without the keys that depend
      // on the clock, runs that end their replay at different points can be compared.
      const timeless = (key: string, value: unknown) =>
        /duration|timeInPriority|created|updated/.test(key) ? undefined : value;
      return JSON.stringify(saved, timeless);
    };
    await fc.assert(
      fc.property(fc.nat(10_000), fc.nat(250), async (seed, replayed) => {
        expect(await play(seed, replayed)).toBe(await play(seed, Infinity));
      }),
      { numRuns: 8 },
    );
    expect(console.error).not.toHaveBeenCalled();
  });

  it('follows a deck of which the database knows only some cards', () => {
    const { tracker } = trackerBed(POOL.filter(({ isLand }) => isLand));
    // Guards against a loop that passes because it never compared a row.
    let compared = 0;
    for (const { event, library } of new MadeUpLog(POOL).match()) {
      tracker.mtgaEventReceived(true, event);
      if (!library) continue;
      expect(tracker.currentGame?.isStarted()).toBe(true);
      const rows = tracker.getPlayerDeck().main.map((entry) => ({ ...entry }));
      tracker.updateProbabilities(rows);
      for (const { name, remaining } of rows) {
        expect(remaining).toBe(library.filter((one) => one === name).length);
        compared++;
      }
    }
    expect(compared).toBeGreaterThan(100);
  });

  it('counts as drawn neither copies, known cards of the sideboard nor revealed ones', () => {
    const { tracker, tell } = startedGame();
    const zone = (zoneId: number, type: string, ...objectInstanceIds: number[]) => ({
      ...{ zoneId, type: `ZoneType_${type}`, objectInstanceIds },
      ...(type !== 'Stack' && { ownerSeatId: 1 }),
    });
    const card = (instanceId: number, zoneId: number, fields?: object) => ({
      ...{ instanceId, zoneId, type: 'GameObjectType_Card' },
      ...{ grpId: 1040, ownerSeatId: 1, ...fields },
    });
    // The library needs entries, because `getCardsRemaining` answers 0 for an empty one. Of the
    // four cards with id 1040 outside it, just the original on the stack counts as drawn.
    tell({
      zones: [
        ...[zone(1, 'Stack', 10, 11), zone(2, 'Sideboard', 12), zone(3, 'Library', 20, 21)],
        ...[zone(4, 'Revealed', 13), zone(5, 'Graveyard', 14)],
      ],
      gameObjects: [
        ...[card(10, 1), card(11, 1, { isCopy: true }), card(12, 2)],
        card(13, 4, { type: 'GameObjectType_RevealedCard' }),
        card(14, 5, { grpId: 1042 }),
      ],
    });
    tracker.currentGame!.deck.main = [{ arena_id: 1040, quantity: 4 }];
    const remaining = () => tracker.getDrawChances().getCardsRemaining({ arena_id: 1040 });
    // 4 in the deck less the spell on the stack: 4 - 1 = 3. Card 1042 does not match 1040 by name
    // or number yet, so it takes nothing off.
    expect(remaining()).toBe(3);
    // As if the card in the graveyard were the back of the other.
    tracker.arenaDb.findCard(1042)!.collector_number = '1040';
    // Both now share set and number, so the graveyard card counts under the front's name: 4 - 2 =
    // 2.
    expect(remaining()).toBe(2);
  });

  it('goes on in a match whose beginning the log lacks, as after a crash of Arena', () => {
    const { tracker } = trackerBed(POOL);
    const send = (type: string, payload: unknown) =>
      tracker.mtgaEventReceived(false, { type, payload });
    const tell = (message: GameStateMessage) =>
      send('event.game-state-messages', [stateMessage(message)]);
    // No match is announced here, so the account name is what tells the player from the opponent.
    // The player sits in seat 2, so a seat taken from the order of the list would be wrong.
    send('user.account', { name: 'Player', code: 1 });
    const players = ['Opponent#2', 'Player#1'].map((playerName, index) => ({
      ...{ playerName, systemSeatId: index + 1 },
    }));
    send('event.game-config', { players });
    const gameInfo = { matchID: 'one', gameNumber: 2, stage: 'GameStage_Play' };
    // Turn 5 is what makes `isStarted` true, as no library was ever listed.
    tell({ gameInfo, turnInfo: { turnNumber: 5, activePlayer: 1 } });
    expect([tracker.getPlayerSeat(), tracker.getOppSeat()]).toEqual([2, 1]);
    expect(tracker.currentGame?.isStarted()).toBe(true);
    const over = { stage: 'GameStage_GameOver', matchState: 'MatchState_GameComplete' };
    tell({ gameInfo: { ...gameInfo, ...over } });
    expect(tracker.isGameActive()).toBe(false);
    expect(tracker.currentMatch.games).toHaveLength(2);
  });

  it("takes no name for an object of an unknown type, since Arena's is a number", () => {
    const { tracker, tell } = startedGame();
    const emblem = { instanceId: 7, zoneId: 1, type: 'GameObjectType_Emblem', name: 4711 };
    tell({ zones: [{ zoneId: 1, type: 'ZoneType_Command' }], gameObjects: [emblem] });
    expect(tracker.currentGame?.getObject(7)).toMatchObject({ type: emblem.type, name: undefined });
  });

  it('saves a match with its games and a draft with its picks, for the account of the log', async () => {
    const setDraftPackCards = vi.fn();
    const { tracker, saved } = trackerBed(POOL, { setDraftPackCards });
    const log = new MadeUpLog(POOL);
    tracker.setCollection(POOL.map(({ arena_id }) => ({ arena_id, quantity: 1 })));
    const match = [...log.match()];
    // Arena's log may say twice that a match has ended.
    for (const { event } of [...log.accountData(), ...match, ...match.slice(-1), ...log.draft(3)]) {
      tracker.mtgaEventReceived(true, event);
    }
    await settle();
    const own = saved.games.map(({ players }) => players[MADE_UP.account]);
    const { account, opponent } = MADE_UP;
    expect(saved.games.map(({ winner }) => winner)).toEqual([account, opponent, account]);
    expect(own.map((side) => side?.mulligans)).toEqual([1, 0, 0]);
    expect(own.map((side) => !!side?.sideboardChanges?.length)).toEqual([false, true, true]);
    expect(saved.matches).toMatchObject([
      { bestOf: 3, format: 'standard', player: { name: account }, opponent: { rank: 'Silver' } },
    ]);
    expect(new Set(saved.events)).toEqual(
      new Set([`${MADE_UP.eventId} ${account}`, `${MADE_UP.draftId} ${account}`]),
    );
    expect(saved.picks).toHaveLength(3);
    // The first card of the first pack: 1 owned copy less a playset of 4.
    expect(setDraftPackCards.mock.calls[0]?.[1][0]).toMatchObject({ remaining: -3 });
  });

  it('saves the last game although only the result of the match tells its end', async () => {
    const { tracker, saved } = trackerBed(POOL);
    const log = [...new MadeUpLog(POOL).match()];
    // Drops the last event but one, so the third game's own result is missing and the match result
    // alone ends it.
    for (const { event } of log.toSpliced(-2, 1)) tracker.mtgaEventReceived(true, event);
    await settle();
    const { account, opponent } = MADE_UP;
    expect(saved.games.map(({ winner }) => winner)).toEqual([account, opponent, account]);
  });

  it('goes on in log time when the replay ends in the middle of a game', () => {
    const { tracker, tell } = startedGame();
    // Seat 2 gets priority at 12:04:00 of the log. The 7 seconds that then pass on the clock are
    // not counted, because the tracker is still in the replay.
    tell({ turnInfo: { priorityPlayer: 2 } }, '12:04:00');
    vi.advanceTimersByTime(7000);
    expect(tracker.getPriorityTime(2, true)).toBe(0);
    tell({ turnInfo: { priorityPlayer: 1, decisionPlayer: 1 } }, '12:05:00', false);
    vi.advanceTimersByTime(2000);
    const times = [1, 2].map((seat) => Math.round(tracker.getPriorityTime(seat, true)));
    // Seat 2 held priority from 12:04:00 to 12:05:00, which is 60,000 ms, and seat 1 for the 2
    // seconds of live time since. The 300 seconds run from 12:00:00 to the last event at 12:05:00.
    expect([times, tracker.getSecondsInGame()]).toEqual([[2000, 60_000], 300]);
  });

  it('tells the opponent "Max" from the player "Maxim"', () => {
    // "Maxim#1" contains "Max" and comes first, so a plain search for the name would take the
    // player for the opponent.
    const { tracker } = startedGame(['Maxim#1', 'Max#2'], 'Max');
    expect([tracker.getPlayerSeat(), tracker.getOppSeat()]).toEqual([1, 2]);
  });

  it('leaves nothing of a match that never ended in the next', () => {
    const { tracker, send } = startedGame();
    const abandoned = tracker.currentGame;
    send('event.match-created', { matchId: 'two', opponentScreenName: 'Opponent' });
    send('event.game-config', {});
    expect(tracker.currentGame).not.toBe(abandoned);
    expect(tracker.getPlayerSeat()).toBe(1);
  });

  it('survives ids that change in a circle, and waits quietly for an object', () => {
    const { tell, texts } = startedGame();
    const change = (from: number, to: number) =>
      annotation('ObjectIdChanged', [from], [detail('orig_id', from), detail('new_id', to)]);
    const cast = (id: number) =>
      annotation('ZoneTransfer', [id], [detail('category', 'CastSpell')]);
    // The first two changes form a circle, and the third gives 10 a second new id, which
    // `changeObjectId` refuses. The casts after them must still reach the action log.
    tell({ annotations: [change(10, 11), change(11, 10), change(10, 12), cast(10), cast(20)] });
    tell({});
    tell({
      zones: [{ zoneId: 5, type: 'ZoneType_Stack' }],
      gameObjects: [{ instanceId: 20, grpId: 1040, zoneId: 5, type: 'GameObjectType_Card' }],
    });
    tell({});
    // Each cast is logged once while its object is unknown, and empty messages add nothing. Only
    // the cast of 20 gets a second entry, when its object arrives.
    expect(texts().map((text) => /Unknown Card|Card 20/.exec(text)?.[0])).toEqual([
      'Unknown Card',
      'Unknown Card',
      'Card 20',
    ]);
  });

  it('lists what sideboarding changed', () => {
    const list = (counts: number[]): ArenaCardEntry[] =>
      counts.flatMap((quantity, arena_id) => (quantity ? { arena_id, quantity } : []));
    const changes = sideboardChangesOf(list([4, 3, 0, 2]), list([4, 4, 1]));
    // Card 0 vanishes at 4 - 4, card 1 gives 3 - 4 = -1, card 2 gives 0 - 1 = -1 and card 3 stays
    // at 2. Sorting is needed because card 3 appears before card 2 in the changes.
    expect(changes.sort((a, b) => a.arena_id - b.arena_id)).toEqual(list([0, -1, -1, 2]));
  });

  it('handles the next good event after any broken one', async () => {
    const types = [...new Set([...new MadeUpLog(POOL).match()].map(({ event }) => event.type))];
    const fields = ['zones', 'gameObjects', 'annotations', 'players', 'turnInfo', 'gameInfo'];
    // Known fields with arbitrary JSON values, so that input gets past the outer shape and reaches
    // the code behind it.
    const message = fc.dictionary(fc.constantFrom(...fields), fc.jsonValue());
    const payload = fc.oneof(
      fc.jsonValue(),
      message.map((one) => [stateMessage(one)]),
    );
    const broken = fc.tuple(fc.constantFrom(...types, 'draft.pack-received'), payload);
    await fc.assert(
      fc.property(fc.array(broken), async (events) => {
        const { tracker, saved, send } = startedGame();
        // An hour before the game's start, so log time runs backwards as well.
        for (const [type, value] of events) send(type, value, '11:00:00');
        await settle();
        saved.games.length = 0;
        const good = new MadeUpLog(POOL).match({ turns: 2, winners: ['player'] });
        for (const { event } of good) tracker.mtgaEventReceived(true, event);
        await settle();
        expect(saved.games.map(({ winner }) => winner)).toEqual([MADE_UP.account]);
      }),
      { numRuns: 60 },
    );
  });
});
