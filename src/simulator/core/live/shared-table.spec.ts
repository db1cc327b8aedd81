/*
 * Plays a three-seat table through real clients against a running back end, and checks that the
 * devices end up with the same games. The back end and accounts are shared by the tests, while the
 * table and its players are set up anew before each one. A test makes moves through the players'
 * engines, disturbs latency, sockets or sign-ins, and then polls `expectAgreement`, which compares
 * checksums of what the devices in `devices` see. That list and the variables `ann`, `ben` and
 * `cy` are shared state: a device that is added or replaced must be entered there, or neither the
 * comparison nor the cleanup reaches it.
 */
import { EnvironmentInjector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { firstValueFrom } from 'rxjs';
import { type TestAccount, TestBackend } from '#backend/testing';
import { SimulatorInteractionService } from '../engine';
import { type SimulatorCard, stateOf } from '../records';
import { calculateChecksum, getReducedDeck } from '../rules';
import { tableDeck, TestPlayer } from '../testing';
import { UPDATE_DEBOUNCE_MS } from './participant-sender';
import { RealtimeService } from './realtime-service';

const EMAILS = ['ann@example.org', 'ben@example.org', 'cy@example.org'];
/**
 * Polls because updates arrive at no fixed time: the check runs again every 20 ms until it stops
 * throwing, and after 20 seconds its last error fails the test. A check must therefore have no
 * side effects.
 */
const until = (check: () => void) => vi.waitFor(check, { timeout: 20_000, interval: 20 });
const pause = (millis: number) => new Promise((resolve) => setTimeout(resolve, millis));

describe('a shared table, over the real library and back end', { timeout: 120_000 }, () => {
  let backend: TestBackend;
  let accounts: TestAccount[];
  let ann: TestPlayer, ben: TestPlayer, cy: TestPlayer;
  /** Every device at the table. */
  let devices: TestPlayer[];
  let id: string, code: string;

  beforeAll(async () => {
    // Started once for the whole suite, so accounts and stored tables outlive a test. Tests stay
    // apart because each hosts a table of its own.
    backend = await TestBackend.start({ settings: { ADMIN_EMAILS: EMAILS.join() } });
    accounts = await Promise.all(EMAILS.map((email) => backend.signUpConfirmed(email)));
  }, 120_000);
  afterAll(() => backend.stop());

  beforeEach(async () => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const parent = TestBed.inject(EnvironmentInjector);
    [ann, ben, cy] = accounts.map((account) => new TestPlayer(parent, backend, account)) as [
      TestPlayer,
      TestPlayer,
      TestPlayer,
    ];
    // The order matters: the table must be hosted before its id and code exist, and a guest must
    // join before opening it. Ann, Ben and Cy thereby take the seats in this order, which is why
    // Ben's messages start with "P-2".
    const hosted = await ann.shared.createSharedSimulation(tableDeck(20));
    [id, code] = [hosted.id, hosted.code!];
    await ann.open(code);
    for (const guest of [ben, cy]) {
      await guest.shared.join(id, getReducedDeck(tableDeck(20)));
      await guest.open(code);
    }
    devices = [ann, ben, cy];
    // Without this wait a test could begin while a guest's seat is still on its way to the others,
    // and would then mix up the setup with its own moves.
    await until(expectAgreement);
  }, 60_000);
  afterEach(() => {
    // Goes through `devices` rather than the three players, so that second devices are closed too.
    // Destroying the injector also disconnects the player's live client.
    for (const player of devices) {
      player.close();
      player.injector.destroy();
    }
    vi.restoreAllMocks();
  });

  /** What a player would see of an owner's game: the engine's if that board is shown. */
  function viewOf(player: TestPlayer, owner: TestPlayer) {
    // The engine can be ahead of the stored participant, or show a board that isn't the owner's.
    // Its state counts only while the acting participant is this owner; otherwise the stored state
    // is what the player would see.
    const isShown = player.participants.getActingParticipantId() === owner.id;
    return isShown
      ? player.simulator.current
      : stateOf(player.participants.getParticipantById(owner.id));
  }

  function expectAgreement(): void {
    for (const owner of [ann, ben, cy]) {
      const seen = devices.map((player) => calculateChecksum(viewOf(player, owner)));
      // The owner's checksum is repeated once per device, so that a failure shows by its position
      // which device differs. With three devices and three owners this compares nine views. The
      // owner variables must point at live devices, as their view is the measure.
      expect(seen).toEqual(devices.map(() => calculateChecksum(viewOf(owner, owner))));
    }
  }

  const isUnsent = ({ id, participants }: TestPlayer) =>
    participants.getParticipantById(id)?.unsent;

  /** Opens the table on another device of the same user. */
  async function openSecondDevice(owner = ben): Promise<TestPlayer> {
    // The same account with an injector of its own gives a separate client and store for one user.
    // It joins `devices` before it opens the table, so the cleanup covers it even if opening
    // fails.
    const account = accounts.find(({ user }) => user.id === owner.id)!;
    const second = new TestPlayer(TestBed.inject(EnvironmentInjector), backend, account);
    devices.push(second);
    await second.open(code);
    return second;
  }

  const tap = ({ simulator }: TestPlayer) => simulator.rotate(simulator.current.hand[0]);
  const reset = ({ simulations, participants, id: own }: TestPlayer) => {
    // The stored state is emptied first, and the view is then reset on the own board. In the other
    // order the view would be reset while the old state is still stored.
    simulations.updateSimulationParticipant(id, { id: own, state: {} });
    participants.viewParticipant(own, { reset: true });
  };

  it('shows a viewer merged taps, an undo and each reset, on a locked board', async () => {
    ben.participants.viewParticipant(ann.id);
    const { simulator } = ann;
    // The engine's methods are passed without their object, so they must work unbound; the local
    // helpers take the player as their argument. The three taps come in a row and hit whatever
    // card is first in the hand at that moment.
    const steps = [
      simulator.mulligan,
      simulator.keep,
      tap,
      tap,
      tap,
      simulator.draw,
      simulator.undo,
      reset,
      reset,
    ];
    for (const step of steps) {
      step(ann);
      await until(expectAgreement);
    }
    // The exact list also proves a silence: taps, the draw, the undo and both resets give Ben no
    // message.
    expect(ben.messages).toEqual(['P-1: Took mulligan (0).', 'P-1: Kept (7) cards']);
    expect(ben.injector.get(SimulatorInteractionService).isUnlocked(ben.simulator)).toBe(false);
    // Cy hasn't turned to Ann's board in this test, so Ann's moves must still be marked as unseen.
    expect(cy.participants.isAttentionRequired(ann.id)).toBe(true);
  });

  it('keeps a mulligan against the late echo of the move before it', async () => {
    ann.latency = 200;
    const echoes = vi.fn();
    ann.sync!.receivedUpdate$.subscribe(echoes);
    tap(ann);
    // Sends the tap at once instead of letting it merge with the mulligan. With the latency of 200
    // ms its echo is still under way when the mulligan is made, and so arrives carrying an older
    // state than the engine's.
    ann.sync!.flush();
    ann.simulator.mulligan();
    const deal = ann.simulator.current.id;
    // Waits for the echo with the mulligan's own state id. Stopping at the first echo would end
    // the test at the tap's, before the later one could do harm.
    await until(() =>
      expect(echoes).toHaveBeenLastCalledWith({
        id: ann.id,
        participant: expect.objectContaining({ state: expect.objectContaining({ id: deal }) }),
      }),
    );
    expect([ann.simulator.current.id, ann.simulator.depth]).toEqual([deal, 3]);
  });

  it("writes a message made on another's board into the own game", async () => {
    ben.participants.viewParticipant(ann.id);
    // Ben's engine shows Ann's board here, so the message has to be made inside `updateOwnGame` to
    // land in Ben's game. Ann must see it as coming from the second seat.
    await ben.sync!.updateOwnGame(() => ben.simulator.sendPriorityMessage('Oops!'));
    await until(() => expect(ann.messages).toEqual(['P-2: "Oops!"']));
    await until(expectAgreement);
  });

  async function lendToBen(): Promise<SimulatorCard> {
    const [card] = ann.simulator.current.hand;
    const roles = { controllerId: ben.id, ownerId: ann.id };
    const lent = ann.simulator.setController(card!, roles)!;
    // Ben's device must know of the loan before it can place the card. Callers have to wait again
    // afterwards, since the placing itself isn't awaited at the other devices.
    await until(expectAgreement);
    await ben.participants.passCardControl(lent, 'battlefield');
    return lent;
  }

  it.each<[string, () => unknown]>([
    ['deals anew', () => reset(ann)],
    ['takes it back', () => ann.simulator.resetController(ann.simulator.current.controlled[0]!)],
  ])('takes a borrowed card from its borrower when the owner %s', async (_, end) => {
    // Read from the stored participant and not from Ben's engine, which shows Ann's board by the
    // time the loan ends.
    const borrowed = () => stateOf(ben.participants.getParticipantById(ben.id))?.battlefield;
    await lendToBen();
    await until(() => expect(borrowed()).toHaveLength(1));
    await until(expectAgreement);
    // Puts Ben's own game out of view, so the card has to be taken from a game that the engine
    // isn't showing.
    ben.participants.viewParticipant(ann.id);
    end();
    await until(() => expect(borrowed()).toEqual([]));
    await until(expectAgreement);
  });

  it('brings back by no undo what a borrower returned and its owner has taken', async () => {
    const lent = await lendToBen();
    await until(expectAgreement);
    // Gives the undo something to go back to: the state before this move has the borrowed card on
    // the battlefield.
    ben.simulator.move(ben.simulator.current.battlefield[0]!, 0, 'battlefield', 'exile');
    await until(expectAgreement);
    ann.simulator.resetController(lent);
    await until(expectAgreement);
    ben.simulator.undo();
    // Checked without waiting, so the undo itself has to leave the card out; a later correction
    // from the server would come too late.
    expect(ben.simulator.current.battlefield).toEqual([]);
    await until(expectAgreement);
  });

  it('removes the right player once, and says nothing to one who leaves by choice', async () => {
    cy.participants.viewParticipant(ben.id);
    await ann.shared.removeParticipant(id, ben.id);
    // Host, removed player and bystander are each told exactly once: a second notice would make a
    // list of two and fail.
    await until(() =>
      expect([ann, ben, cy].map(({ removed }) => removed)).toEqual(Array(3).fill([ben.id])),
    );
    expect(cy.participants.getParticipants().map((one) => one.id)).toEqual([ann.id, cy.id]);
    // Cy was looking at the board that has gone, and must land on the own one.
    expect(cy.participants.getActingParticipantId()).toBe(cy.id);

    await cy.shared.removeParticipant(id, cy.id);
    // Waits until Cy's device has dropped its own seat, leaving Ann's alone. Only then does the
    // missing notice in the next check mean silence and not mere delay.
    await until(() =>
      expect([ann.removed.length, cy.participants.getParticipants().length]).toEqual([2, 1]),
    );
    expect([ann.removed, cy.removed]).toEqual([[ben.id, cy.id], [ben.id]]);
  });

  it.each<[string, (player: TestPlayer) => void]>([
    ['the keep', ({ simulator }) => simulator.keep()],
    ['a mulligan', ({ simulator }) => simulator.mulligan()],
    ['a reset', reset],
    ['a change that merges into one sent before', ({ simulator }) => simulator.updateLifeTotal(7)],
  ])('sends %s made offline when the table is next opened', async (_, move) => {
    ben.simulator.updateLifeTotal(19);
    await until(expectAgreement);
    ben.offline = true;
    // Being offline stops new connections, but the open socket has to be dropped as well, and
    // before the move, or the move could still go out.
    ben.dropSocket();
    move(ben);
    const made = calculateChecksum(ben.simulator.current);
    ben.close();
    // Opens the table once without a line, so the unsent move has to survive a visit that can't
    // send it. The tables are then loaded online before the second opening, and the server's older
    // copy mustn't replace the move.
    await ben.open(code);
    ben.close();
    ben.offline = false;
    await ben.simulations.loadUserSimulations();
    await ben.open(code);
    expect(calculateChecksum(ben.simulator.current)).toBe(made);
    await until(expectAgreement);
  });

  it("takes over what the same user does on another device, and doesn't undo it", async () => {
    const second = await openSecondDevice();
    const steps = [
      ({ simulator }: TestPlayer) => simulator.mulligan(),
      ({ simulator }: TestPlayer) => simulator.keep(),
      ({ simulator }: TestPlayer) => simulator.updateLifeTotal(19),
      ({ simulator }: TestPlayer) => simulator.updateLifeTotal(18),
      reset,
    ];
    for (const [at, step] of steps.entries()) {
      // The devices take turns: the second one makes the steps 0, 2 and 4, Ben's first one 1 and
      // 3. The keep thus builds on a mulligan from the other device, and life total 18 on a 19 set
      // there.
      const [device, other] = at % 2 ? [ben, second] : [second, ben];
      step(device);
      const made = calculateChecksum(device.simulator.current);
      await until(() => expect(calculateChecksum(other.simulator.current)).toBe(made));
    }
    second.close();
    await second.open(code);
    await until(expectAgreement);
    expect(second.simulator.view).toBe('hand');
  });

  /** Ben's phone loses its line with one move unsent. */
  async function loseLine(): Promise<string> {
    // Offline comes first, so that the life total of 17 can't leave. The checksum returned is that
    // of the unsent game.
    ben.setOffline(true);
    ben.simulator.updateLifeTotal(17);
    await pause(50);
    return calculateChecksum(ben.simulator.current);
  }

  it.each<[string, (laptop: TestPlayer) => unknown]>([
    ['played on', ({ simulator }) => simulator.updateLifeTotal(15)],
    ['dealt anew', reset],
    [
      'undone a move of',
      ({ simulator, sync }) => {
        simulator.updateLifeTotal(15);
        // Lets the move leave on its own; without the flush, the move and its undo could merge
        // into one update.
        sync?.flush();
        simulator.undo();
      },
    ],
  ])('keeps the game that a second device has %s, and tells the first one', async (_, play) => {
    ben.simulator.keep();
    ben.simulator.updateLifeTotal(19);
    await until(expectAgreement);
    const laptop = await openSecondDevice();
    ann.participants.viewParticipant(ben.id);
    await loseLine();
    play(laptop);
    const played = calculateChecksum(laptop.simulator.current);
    // Ann's view shows that the server has the laptop's game before Ben's line returns. Otherwise
    // the two games would race, and either might come first.
    await until(() => expect(calculateChecksum(ann.simulator.current)).toBe(played));
    ben.setOffline(false);
    await until(() => expect(calculateChecksum(ben.simulator.current)).toBe(played));
    await until(expectAgreement);
    // The device whose 17 was given up reports one loss; the laptop, whose game stays, reports
    // none.
    expect([ben.losses, laptop.losses]).toEqual([1, 0]);
  });

  it('sends the move of a lost line that a second device has only looked at', async () => {
    const laptop = await openSecondDevice();
    const made = await loseLine();
    // Looking at another board and back makes no move, so it mustn't count as a newer game that
    // beats Ben's unsent 17.
    laptop.participants.viewParticipant(ann.id);
    laptop.participants.viewParticipant(ben.id);
    ben.setOffline(false);
    await until(() => expect(calculateChecksum(laptop.simulator.current)).toBe(made));
    await until(expectAgreement);
    expect([ben.losses, laptop.losses]).toEqual([0, 0]);
  });

  it('keeps the game of a seat that was left and taken again', async () => {
    const laptop = await openSecondDevice();
    laptop.simulator.updateLifeTotal(13);
    await until(expectAgreement);
    laptop.setOffline(true);
    laptop.close();
    // The closed laptop would hold the old game and block every agreement until it is opened
    // again, so it is taken out of the list for now.
    devices = [ann, ben, cy];

    await ben.shared.removeParticipant(id, ben.id);
    await until(() => expect(ann.removed).toEqual([ben.id]));
    ben.close();
    // A deck with another id and size makes the new seat's game distinct from the one the laptop
    // has stored under the same user and table.
    await ben.shared.join(id, getReducedDeck({ ...tableDeck(30), id: 'other' }));
    await ben.open(code);
    const dealt = calculateChecksum(ben.simulator.current);
    await until(expectAgreement);

    laptop.setOffline(false);
    devices.push(laptop);
    await laptop.open(code);
    // The laptop comes back with life total 13 from the former seat. It must take the newly dealt
    // game and not send its own over it.
    await until(() => expect(calculateChecksum(laptop.simulator.current)).toBe(dealt));
    await until(expectAgreement);
    expect([ben.simulator.getDeck()?.id, laptop.simulator.getDeck()?.id]).toEqual([
      'other',
      'other',
    ]);
  });

  it("keeps a card that was borrowed on the borrower's other device", async () => {
    const laptop = await openSecondDevice(ann);
    ann.setOffline(true);
    await pause(50);
    const roles = { controllerId: ann.id, ownerId: cy.id };
    const lent = cy.simulator.setController(cy.simulator.current.hand[0]!, roles)!;
    const seen = () => stateOf(laptop.participants.getParticipantById(cy.id));
    // The laptop has to see the loan in Cy's game before it can take the card.
    await until(() => expect(seen()?.controlled).toHaveLength(1));
    await laptop.participants.passCardControl(lent, 'battlefield');
    ben.simulator.draw();
    await pause(100);
    // The seats come in their order: first the borrower's, last the lender's.
    ann.setOffline(false);
    await until(() => expect(ann.simulator.current.battlefield).toHaveLength(1));
    await until(expectAgreement);
    expect(laptop.simulator.current.battlefield).toHaveLength(1);
  });

  it.each<[string, () => TestPlayer]>([
    ['the player moves', () => ben],
    ['somebody else moves', () => ann],
  ])('has a sign-in checked that has ended elsewhere, once %s', async (_, mover) => {
    const { password } = accounts[1]!;
    // The new sign-in replaces the old one in `accounts`, because the password change ends the old
    // one and later tests need a token that works.
    const elsewhere = (accounts[1] = await backend.signIn(accounts[1]!));
    await backend.request(`PUT /api/v1/users/${ben.id}`, {
      body: { local: { password } },
      token: elsewhere.token,
    });
    // Nothing has told Ben's device yet. It finds out by a refusal, be it on Ben's own move or
    // when Ann's move reaches the table.
    expect(ben.refusals).toBe(0);
    tap(mover());
    await until(() => expect(ben.refusals).toBeGreaterThan(0));
    expect([ann.refusals, cy.refusals]).toEqual([0, 0]);
  });

  it('drops a stored table whose code is no longer its own', async () => {
    const stored = ben.simulations.query.getEntity(id)!;
    // Stores a second table under the same code, so that the lookup has to choose the server's id
    // and delete the entry "older".
    ben.simulations.saveSimulationLocal({ ...stored, id: 'older' });
    expect((await firstValueFrom(ben.simulations.loadSimulationByCode(code)))?.id).toBe(id);
    expect(ben.simulations.query.hasEntity('older')).toBe(false);
  });

  it('holds no subscription after fifty visits', async () => {
    for (let visit = 0; visit < 50; visit++) {
      ben.close();
      await ben.open(code);
    }
    // A move after the last visit proves that the fresh subscription still delivers, before the
    // emptiness of the cache is checked.
    ann.simulator.keep();
    await until(expectAgreement);
    ben.close();
    const { cache } = await ben.injector.get(RealtimeService).ready();
    // A single listener left behind by a visit would keep its resource in the library's cache. The
    // wait must outlast the library's delay of some seconds before it lets go.
    await until(() => expect(Object.keys(cache)).toEqual([]));
  });

  it('plays on over a restart of the back end, also with an older copy of its data', async () => {
    const { cp } = process.getBuiltinModule('node:fs/promises');
    const copy = `${backend.dataDir}-copy`;
    onTestFinished(() =>
      process.getBuiltinModule('node:fs/promises').rm(copy, { recursive: true }),
    );
    // Copied before Ben keeps, so the restored data lacks that move, and Ben's device has to
    // supply it again.
    await cp(backend.dataDir, copy, { recursive: true });
    ben.simulator.keep();
    await until(expectAgreement);

    const port = new URL(backend.url).port;
    await backend.end('SIGTERM');
    await cp(copy, backend.dataDir, { recursive: true });
    ann.simulator.keep();
    // The same port is needed, as the clients reconnect to the address they know. Ann's keep was
    // made while nothing was listening.
    await backend.restart({ PORT: port });
    await until(expectAgreement);
    expect([ann, ben].map(({ simulator }) => simulator.isResolvingMulligans())).toEqual([
      false,
      false,
    ]);
  });

  it('keeps what a player did last on any of two devices, or says that it went', async () => {
    const parent = TestBed.inject(EnvironmentInjector);
    // The second number is taken before the second device is opened, and is the place it will get:
    // with three devices, Ben's are at 1 and 3. Places are kept instead of players because a
    // reload puts a new player there.
    const seats = [devices.indexOf(ben), devices.length];
    const deviceOf = (which: number) => devices[seats[which]!]!;
    /** Each move's text, the device that made it, and how often that had told of a loss before. */
    const moves: { text: string; which: number; losses: number }[] = [];
    const make = (which: number) => {
      const text = `Move ${moves.length}`;
      moves.push({ text, which, losses: deviceOf(which).losses });
      deviceOf(which).simulator.sendPriorityMessage(text);
    };
    /** What the server has confirmed to one of the devices stays for good. */
    const confirmed = new Set<string>();
    const noteConfirmed = () => {
      for (const which of [0, 1]) {
        const { id, participants } = deviceOf(which);
        const seat = participants.getParticipantById(id);
        // A seat without unsent changes matches what the server took, so its whole log counts as
        // confirmed. The set grows over all runs, as they share one table.
        if (!seat?.unsent) stateOf(seat)?.gamelog.forEach(({ message }) => confirmed.add(message));
      }
    };
    // `make` is listed three times to be drawn in three of eight cases on average.
    const steps: ((which: number) => unknown)[] = [
      make,
      make,
      make,
      (which) => deviceOf(which).setOffline(true),
      (which) => deviceOf(which).setOffline(false),
      // The server may have taken the move whose answer is lost.
      async (which) => {
        make(which);
        // Two milliseconds past the debounce the update has probably left, but its answer may not
        // be back when the socket drops.
        await pause(UPDATE_DEBOUNCE_MS + 2);
        deviceOf(which).dropSocket();
      },
      async (which) => {
        const device = deviceOf(which).reload(parent);
        devices[seats[which]!] = device;
        await device.open(code);
      },
      (which) => (deviceOf(which).latency = deviceOf(which).latency ? 0 : 30),
    ];
    ben.simulator.keep();
    await until(expectAgreement);
    await openSecondDevice();
    const step = fc.tuple(fc.nat(1), fc.constantFrom(...steps), fc.constantFrom(0, 5, 40));
    await fc.assert(
      fc.property(fc.array(step, { minLength: 12, maxLength: 12 }), async (course) => {
        for (const [which, act, wait] of course) {
          await act(which);
          await pause(wait);
          noteConfirmed();
        }
        for (const which of [0, 1]) deviceOf(which).setOffline(false);
        // A reload may have replaced the device that `ben` stood for, and `expectAgreement`
        // measures by that variable.
        ben = deviceOf(0);
        await until(expectAgreement);
        // Equal views don't prove that both devices have nothing left to send, so this is awaited
        // too.
        await until(() => expect(seats.every((at) => !isUnsent(devices[at]!))).toBe(true));
        const lines = ben.simulator.gamelog().map(({ message }) => message);
        expect(lines).toEqual(expect.arrayContaining([...confirmed]));
        const silent = moves.filter(
          ({ text, which, losses }) =>
            !lines.includes(`"${text}"`) && deviceOf(which).losses === losses,
        );
        expect(silent).toEqual([]);
      }),
      { numRuns: 8, endOnFailure: true },
    );
  });

  it("ends with the owner's checksum in every view, whatever happens", async () => {
    const own = (work: (player: TestPlayer) => unknown) => (player: TestPlayer) => {
      // Returns to the own board first, since an earlier step may have left the player on
      // another's, which is locked.
      player.participants.viewParticipant(player.id);
      work(player);
    };
    const actions = [
      own(tap),
      own(tap),
      own(reset),
      own(({ simulator }) => simulator.draw()),
      own(({ simulator }) => simulator.undo()),
      own(({ simulator }) => simulator.mulligan()),
      ({ participants }: TestPlayer) =>
        participants.viewParticipant(participants.getNextParticipant()?.id),
      (player: TestPlayer) => player.dropSocket(),
      (player: TestPlayer) => (player.latency = player.latency ? 0 : 30),
    ];
    await openSecondDevice();
    // Seats 0 to 3 are Ann, Ben, Cy and Ben's second device. The waits of 0 to 25 ms let moves
    // overlap with echoes, and agreement is asked for only after the 40 steps.
    const step = fc.tuple(fc.nat(3), fc.constantFrom(...actions), fc.nat(25));
    await fc.assert(
      fc.property(fc.array(step, { minLength: 40, maxLength: 40 }), async (course) => {
        for (const [seat, act, wait] of course) {
          act(devices[seat]!);
          await pause(wait);
        }
        await until(expectAgreement);
      }),
      { numRuns: 5, endOnFailure: true },
    );
  });
});
