/*
 * Drives the counter's page services against the shared LifeCounterService, with a TestDisk as
 * storage and fake timers as the clock. Tests start or store a game, open a page as a child
 * injector, call the controls as taps and swipes would, move the clock to a chosen millisecond and
 * read the game back from the service. The service outlives a page, so destroying one injector and
 * opening another plays the part of leaving the counter and coming back. The last test holds a
 * course of such steps against a small model of life and commander damage.
 */
import { createEnvironmentInjector, EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import * as fc from 'fast-check';
import { StorageService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { TAG_COLORS } from '#decks/components';
import { type Store, StoreRegistry } from '#platform';
import { TestDisk } from '#platform/testing';
import { MenuService } from '#shell/menu';
import { PromptsService, UndoToastService } from '#ui';
import { equal, Time } from '#util';
import { changePlayer, updateMonarch } from '../../game/game-rules';
import { LifeCounterService } from '../../game/life-counter-service';
import { PlayerRemoval } from '../../players/player-removal';
import { EARLIER_GAME } from '../../testing/earlier-game';
import { GameTimer } from '../timer/game-timer';
import { ArmedAction } from './armed-action';
import { ChangeGroup } from './change-group';
import { CounterOverlay } from './counter-overlay';
import { GameControls } from './game-controls';
import { MinimizeWindow } from './minimize-window';
import { SeatControls } from './seat-controls';

/**
 * These services inject one another, so a page provides them together: the taps, the overlay and
 * the game menu must share one ArmedAction and one MinimizeWindow.
 */
const STATE = [
  ArmedAction,
  ChangeGroup,
  CounterOverlay,
  GameControls,
  GameTimer,
  MinimizeWindow,
  SeatControls,
];

describe('the counter', () => {
  const menus = { swipeGesture: vi.fn() };
  // The question stays open for 300 ms, which gives a test time to replace the game before the
  // answer arrives.
  const prompts = {
    verifyProceed: vi.fn(() => new Promise((resolve) => setTimeout(resolve, 300))),
    notifyMessage: vi.fn(async () => ({ dismiss: vi.fn() })),
  };
  const toasts = { displayUndo: vi.fn() };
  let disk: TestDisk;
  let service: LifeCounterService;
  // The async variant lets promises settle between timers, which the awaited prompts and the quit
  // need.
  const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  // Read anew at each call, because a change puts a new game in the signal; a player kept in a
  // variable stays as it was.
  const players = () => service.game()?.players ?? [];
  const seat = (index: number) => players()[index]!;

  function start(numPlayers: number, startingLife = 20, pickFirstPlayer = false) {
    return service.saveGame(service.newGame({ numPlayers, startingLife, pickFirstPlayer }));
  }

  // Getting GameTimer runs its constructor, which drops an overdue timer, so opening a page is
  // itself a step in the timer test.
  function openPage() {
    const page = createEnvironmentInjector(STATE, TestBed.inject(EnvironmentInjector));
    const [controls, game] = [page.get(SeatControls), page.get(GameControls)];
    return { page, controls, game, timer: page.get(GameTimer) };
  }

  beforeEach(() => {
    vi.useFakeTimers();
    // The mocks are shared by the tests, and lastCall or toHaveBeenCalledOnce would otherwise see
    // calls of an earlier one.
    vi.clearAllMocks();
    disk = new TestDisk();
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(disk),
        provideTestPlatform(),
        provideRouter([]),
        { provide: MenuService, useValue: menus },
        { provide: PromptsService, useValue: prompts },
        { provide: UndoToastService, useValue: toasts },
      ],
    });
    service = TestBed.inject(LifeCounterService);
  });

  afterEach(() => vi.useRealTimers());

  it('adds a burst of taps up in a stored game, and then takes one snapshot', async () => {
    // Put on the disk before the storage is ready, so that the game comes from there and not from
    // start().
    disk.main.values.set('state:["life_counter_game","game"]', EARLIER_GAME);
    await TestBed.inject(StorageService).ready();
    const [a] = players();
    const { page, controls } = openPage();
    const changes = page.get(ChangeGroup);
    const shown = () => [changes.totalOf(a!), changes.isEnding()];
    // The three taps pass the same player, read before the first of them. A total of -3 therefore
    // shows that each tap counts from the stored life and not from the argument.
    for (const pause of [2000, 500, 500]) {
      await wait(pause);
      controls.handleDecrementLife(a!);
    }
    // Each tap restarts both waits, so the checks count from the last one: 699 ms is just before
    // the fade at 700, 1494 ms just before the total goes at 1495, and the snapshot follows at
    // 1500.
    await wait(699);
    expect(shown()).toEqual([-3, false]);
    await wait(795);
    expect(shown()).toEqual([-3, true]);
    await wait(1);
    expect([shown()[0], seat(0).history.length]).toEqual([null, 1]);
    await wait(5);
    expect(players().map(({ history }) => history.map(({ life }) => life))).toEqual([
      [20, 17],
      [20],
    ]);
  });

  it('leaves the snapshot to another tab that has tapped since', async () => {
    start(2);
    const store = TestBed.inject(StoreRegistry)
      .all()
      .find(({ name }) => name.includes('life_counter_game')) as Store<{ game: unknown }>;
    await wait(1000);
    const tapped = changePlayer(service.game()!, seat(0), (player) => ({
      ...player,
      state: { ...player.state, life: 19 },
    }));
    // Goes straight to the store and past the service's updateGame, the way a change from
    // elsewhere arrives.
    store.update({ game: tapped });
    await wait(5000);
    // Anything that this tab wrote would replace the other tab's next tap.
    expect(service.game()).toBe(tapped);
  });

  it('remembers a picked colour for its seat and player count, and no random one', () => {
    const color = { color: '#fff', bgcolor: '#123456' };
    service.updateGame(start(4), (game) => changePlayer(game, seat(2), (p) => ({ ...p, color })));
    // A game for three takes nothing over from the colour picked among four. The next game for
    // four has it back at seat 2, and random colours at the other three.
    expect(start(3).players.every((player) => player.color.random)).toBe(true);
    const colors = start(4).players.map((player) => player.color);
    expect(colors[2]).toMatchObject(color);
    expect(colors.filter(({ random }) => random)).toHaveLength(3);
    expect(TAG_COLORS.map(({ bgcolor }) => bgcolor)).toContain(colors[0]?.bgcolor);
  });

  it('picks a first player once, and nobody after a reset', async () => {
    start(3, 20, true);
    const { game } = openPage();
    const active = () => players().filter((player) => player.active).length;
    // Exactly the pick's delay: the flag is already false and one player is lit. The light is out
    // again within the next 2500 ms.
    await wait(1000);
    expect([active(), service.game()?.pickFirstPlayer]).toEqual([1, false]);
    await wait(2500);
    expect(active()).toBe(0);

    service.startGame();
    void game.quitGame();
    // The quit empties the game after 300 ms. The long wait goes past the 1000 ms of a pick, which
    // must not bring a game back.
    await wait(5000);
    expect(service.game()).toBeNull();
  });

  it('gives a game back that a stray tap has ended', async () => {
    const played = start(2);
    void openPage().game.quitGame();
    await wait(1000);
    expect(service.game()).toBeNull();
    // The second argument of displayUndo is the callback behind the toast's button.
    toasts.displayUndo.mock.lastCall?.[1]();
    expect(service.game()).toEqual(played);
  });

  it('lets no late pass or answer into the next game', async () => {
    const old = start(2);
    const { controls } = openPage();
    controls.beginPassMonarch(seat(0));
    controls.handleIncrementLife(seat(1));
    void TestBed.inject(PlayerRemoval).removePlayer(seat(0));
    // The next game keeps the players and changes just its id, so a late change can't be told
    // apart by its player. The pass comes due after 200 ms and the answer after 300, both within
    // the wait of 400.
    const next = service.saveGame({ ...old, id: 'next' });
    await wait(400);
    expect(service.game()).toBe(next);
  });

  it("doesn't end an action by the timer of an earlier one", async () => {
    start(2);
    const { page, controls } = openPage();
    controls.beginCommanderDamage(seat(0));
    // The second call for the same player disarms the action. Had its timer survived, it would end
    // the pass 600 ms after that was armed, since 4000 + 600 is the timeout of 4600.
    controls.beginCommanderDamage(seat(0));
    await wait(4000);
    controls.beginPassMonarch(seat(0));
    await wait(4599);
    expect(page.get(ArmedAction).current()?.action).toBe('passMonarch');
    await wait(1);
    expect(page.get(ArmedAction).current()).toBeNull();
  });

  it('takes a swipe for no tap, and gives the panel its gesture back for good', async () => {
    start(2);
    const { page, controls, game } = openPage();
    const maySwipe = () => menus.swipeGesture.mock.lastCall?.[0];
    expect(maySwipe()).toBe(false);
    controls.swipedRight();
    // The tap belongs to the swipe before it. If it counted, life would be 21 and the gesture
    // would be off again. The second swipe finds the window open and shows no second message.
    controls.handleIncrementLife(seat(0), new Event('touchend'));
    controls.swipedRight();
    expect([seat(0).state.life, maySwipe()]).toEqual([20, true]);
    expect(prompts.notifyMessage).toHaveBeenCalledOnce();

    page.destroy();
    // Closing the overlay asks for the gesture to be switched off, which a destroyed page must
    // ignore.
    game.selectRandomPlayer();
    await wait(6000);
    expect(maySwipe()).toBe(true);
  });

  it('keeps a pause at 0 and in overtime, and drops only a running timer that is overdue', async () => {
    start(2);
    const { timer } = openPage();
    timer.toggleTimer();
    await wait(50 * Time.MINUTE);
    timer.toggleTimer();
    // The full 50 minutes have passed, so the pause holds 0. That still counts as set, because
    // null and not a falsy value means that there is no pause.
    expect([service.getTimer().paused, timer.isSet()]).toEqual([0, true]);
    await wait(60 * Time.MINUTE);
    expect(openPage().timer.isSet()).toBe(true);

    timer.toggleTimer();
    // The round trip turns the Date in expires into a string, as storage would.
    service.saveTimer(JSON.parse(JSON.stringify(service.getTimer())));
    // Resumed at 0, the timer is 14 minutes over and still runs for a new page. Two minutes later
    // it is past the limit of 15, and opening a page clears it.
    await wait(14 * Time.MINUTE);
    expect(openPage().timer.isRunning()).toBe(true);
    await wait(2 * Time.MINUTE);
    openPage();
    expect(service.getTimer()).toEqual({ expires: null, paused: null, duration: 3_000_000 });
  });

  it('agrees with a plain model over random courses', async () => {
    // "remove" stands twice so that life tends to fall and commander damage builds up for "add" to
    // take back.
    const kinds = [
      'add',
      'remove',
      'remove',
      'commander',
      'pass',
      'ask',
      'wait',
      'reopen',
    ] as const;
    // A seat from 0 to 2 and a wait of up to 6000 ms, long enough to outlast an armed action.
    const steps = fc.array(fc.tuple(fc.constantFrom(...kinds), fc.nat(2), fc.nat(6000)), {
      minLength: 30,
    });
    const play = async (course: [(typeof kinds)[number], number, number][]) => {
      // These players stay as they were at the start, like those of a screen that lags.
      const stale = service.saveGame(updateMonarch(start(3, 40), seat(2))).players;
      const model = stale.map(() => ({ life: 40, commanderDmg: [0, 0, 0] }));
      let counter = openPage();
      for (const [kind, index, ms] of course) {
        const [player, expected] = [stale[index]!, model[index]!];
        // Read before the step, as the tap is judged by what was armed when it came. Without an
        // armed action, from is -1 and goes unused.
        const armed = counter.page.get(ArmedAction).current();
        const from = stale.findIndex(({ id }) => id === armed?.player.id);
        if (kind === 'add' || kind === 'remove') {
          const step = kind === 'add' ? 1 : -1;
          if (step > 0) counter.controls.handleIncrementLife(player);
          else counter.controls.handleDecrementLife(player);
          if (!armed) expected.life += step;
          // A tap down takes a life and adds a point of damage: 40 and 0 become 39 and 1. A tap up
          // reverses that, but at 0 damage it changes nothing, since 0 >= 1 fails.
          if (armed?.action === 'commanderDamage' && expected.commanderDmg[from]! >= step) {
            expected.life += step;
            expected.commanderDmg[from]! -= step;
          }
        }
        if (kind === 'commander') counter.controls.beginCommanderDamage(player);
        if (kind === 'pass') counter.controls.beginPassMonarch(player);
        if (kind === 'ask') void TestBed.inject(PlayerRemoval).restorePlayer(player);
        if (kind === 'reopen') {
          counter.page.destroy();
          service.saveGame(JSON.parse(JSON.stringify(service.game())));
          counter = openPage();
        }
        // Steps other than "wait" follow within 150 ms, less than the delay of a pass, so some
        // land while a pass is still pending.
        await wait(kind === 'wait' ? ms : ms % 150);
      }
      // Lets pending passes, answers and snapshots finish before the totals are compared.
      await wait(5000);
      counter.page.destroy();
      expect(players().map(({ state }) => state)).toMatchObject(model);
      expect(players().filter(({ state }) => state.monarch)).toHaveLength(1);
      for (const { history, state } of players()) {
        expect(history.at(-1)).toEqual(state);
        // No two neighbouring snapshots may be equal; the last one is compared with undefined.
        expect(history.some((snapshot, i) => equal(snapshot, history[i + 1]))).toBe(false);
      }
    };
    await fc.assert(fc.property(steps, play), { numRuns: 40 });
  });
});
