/*
 * Plays moves of cards between two lists in whole applications against one test backend, and
 * checks both what the laptop shows and what is saved. Each test signs up an account and starts a
 * laptop and a phone on it; the phone makes the edits that the laptop has not heard of. Scenarios
 * run for all four pairs of binder and deck. Results are short strings: in "1*,3 saved 4,0" the
 * source shows 1 copy with unsaved edits and the target 3, while the backend still has 4 and 0.
 * Look only after settle(), since one save may start another.
 */
import { HttpBackend, HttpErrorResponse } from '@angular/common/http';
import { type ApplicationRef, ErrorHandler, type ProviderToken } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { defer, firstValueFrom, switchMap } from 'rxjs';
import { type TestAccount, TestBackend } from '#backend/testing';
import { listify } from '#cards/core';
import { provideStoredCards } from '#cards/core/testing';
import { type Binder, BinderSync, CollectionService, sumQuantities } from '#collection/core';
import { buildSavedBinder } from '#collection/core/testing';
import { AuthService, RememberMeStrategy, StorageService, SyncResolution } from '#core';
import { provideLocalBackend, provideTestPlatform } from '#core/testing';
import { type Deck, type DeckCard, DecksService, DeckSync } from '#decks/core';
import { buildEntry } from '#decks/core/testing';
import { TestDisk } from '#platform/testing';
import { BEAR } from '../testing';
import type { CardListType } from './card-add-to-menu-options';
import { CardAddToOperations } from './card-add-to-operations';
import { MoveSaver } from './move-saver';

interface List {
  id: string;
  type: CardListType;
}

/**
 * One test plays its scenario for four pairs of lists in turn, each with several syncs, so it
 * needs far more than a usual unit test.
 */
const TIMEOUT = 60_000;

let backend: TestBackend;
let account: TestAccount;

/** One running application with a disk of its own. */
class Device {
  private static count = 0;
  isOffline = false;
  /**
   * Counts requests as they are sent, also those that fail offline, so that settle() can tell
   * whether anything has happened.
   */
  private requests = 0;
  private app!: ApplicationRef;
  private readonly disk = new TestDisk();
  /**
   * Stays the same when the application is opened again. crash() does not log in, so the new
   * application must find the sign-in under this name.
   */
  private readonly remembered = `move${++Device.count}`;

  static async start(): Promise<Device> {
    const device = new Device();
    await device.open();
    await device.get(AuthService).getProvider('local').login(account.email, account.password);
    await device.get(AuthService).settled();
    await device.followSignIn();
    return device;
  }

  /**
   * Reads the current application at each call. A service that was fetched before crash() belongs
   * to a destroyed application, so fetch it again afterwards.
   */
  get = <T>(type: ProviderToken<T>): T => this.app.injector.get(type);

  /**
   * Differs from crash() only in the flush: all that waits to be written reaches the disk first.
   */
  async reload(): Promise<void> {
    await this.get(StorageService).flush();
    await this.crash();
  }

  /** Opens the application with what it has written so far. */
  async crash(): Promise<void> {
    this.app.destroy();
    await this.open();
    await this.followSignIn();
  }

  /** Waits for the runs that a sign-in starts, so that from then on only the test starts any. */
  private async followSignIn(): Promise<void> {
    // The first run after the sign-in has to end before sync() asks for another, or a scenario
    // could meet a run that it did not start.
    await firstValueFrom(this.get(DeckSync).synced$);
    await this.sync();
  }

  async sync(): Promise<void> {
    const engines = [this.get(BinderSync), this.get(DeckSync)];
    await Promise.all(engines.map((engine) => engine.syncAgain()));
    await this.settle();
  }

  /** Waits for the save of one list, and for that of the other which it may start. */
  async settle(): Promise<void> {
    // Ends after a row of quiet rounds. A request sets the counter to 0 and the loop then raises
    // it to 1, so four more rounds without a request must follow.
    for (let quiet = 0; quiet < 5; quiet++) {
      const before = this.requests;
      await Promise.all([this.get(BinderSync).settled(), this.get(DeckSync).settled()]);
      await new Promise((resolve) => setTimeout(resolve, 10));
      if (before !== this.requests) quiet = 0;
    }
  }

  service({ type }: Pick<List, 'type'>) {
    return type === 'deck' ? this.get(DecksService) : this.get(CollectionService);
  }

  /**
   * A quantity of 0 makes an empty list; otherwise it holds a single Bear entry with that many
   * copies. Nothing is synced here, so callers do that before they rely on a saved copy.
   */
  async create(type: CardListType, quantity: number): Promise<List> {
    const main = quantity ? [buildEntry('Bear', quantity)] : [];
    const { id } =
      type === 'deck'
        ? this.get(DecksService).createDeck({ name: type, format: 'modern', main })
        : await this.get(CollectionService).createBinder({
            name: type,
            type: 'haves',
            cards: buildSavedBinder('', main).cards,
          });
    return { id, type };
  }

  /** The copies that the list holds, with a star for edits that are not saved. */
  shows(list: List): string {
    const stored = this.service(list).query.getEntity(list.id);
    return `${copiesIn(stored)}${this.service(list).isDirty(list.id) ? '*' : ''}`;
  }

  lists(): List[] {
    return (['binder', 'deck'] as const).flatMap((type) =>
      this.service({ type })
        .query.getValue()
        .ids.map((id) => ({ id, type })),
    );
  }

  total(): number {
    // parseInt stops at the star, so "3*" counts as 3.
    return this.lists().reduce((sum, list) => sum + parseInt(this.shows(list)), 0);
  }

  /**
   * Leaves an edit to be saved but no change in copies, so scenarios can cause a conflict without
   * disturbing the numbers.
   */
  rename({ id, type }: List, name: string): void {
    if (type === 'deck') this.get(DecksService).updateDeck({ id, name });
    else this.get(CollectionService).updateBinder({ id, name });
  }

  /** An edit that waits for "Save". */
  add({ id, type }: List, quantity: number): void {
    // A refId of its own tells these copies apart from the entry that create() made and move()
    // takes.
    const other = { ...buildEntry('Bear'), refId: 'other' };
    if (type === 'deck') this.get(DecksService).updateDeckCardAdd(id, 'main', other, quantity);
    else this.get(CollectionService).updateBinderCardAdd(id, other, quantity);
  }

  move(from: List, to: List, quantity: number): { undo: () => void } {
    // Only the first entry is moved, so the source should hold its Bear entry first.
    const [stored] = entriesIn(this.service(from).query.getEntity(from.id));
    // The offered entry carries the number to move, not the number held: 3, though the list has 4.
    const offered = [{ card: BEAR, entry: { ...BEAR, ...stored, quantity } }];
    const operations = this.get(CardAddToOperations);
    // The transfer has to run inside the callback, because saveMove compares the lists before and
    // after it. Mind the order: saveMove takes the source first, transfer the target.
    return this.get(MoveSaver).saveMove(from, to, () =>
      operations.transfer(offered, { quantity }, to, from),
    );
  }

  private async open(): Promise<void> {
    this.app = await createApplication({
      providers: [
        provideLocalBackend(backend, this.disk),
        provideTestPlatform(),
        provideStoredCards([BEAR]),
        { provide: ErrorHandler, useValue: { handleError: () => undefined } },
      ],
    });
    // Keeps this very application for the clean-up. After a crash `this.app` is another one, and
    // the old one is already destroyed and must not be destroyed twice.
    const { app } = this;
    onTestFinished(() => (app.destroyed ? undefined : app.destroy()));
    const wire = this.get(HttpBackend);
    // Keeps the real method before it is replaced below; otherwise the wrapper would call itself.
    const send = wire.handle.bind(wire);
    wire.handle = (request) =>
      defer(async () => {
        // Comes before the offline check, so that failed attempts also keep settle() waiting.
        this.requests++;
        // Status 0 is how Angular reports a request that got no response. The flag is read for
        // each request, so a scenario can switch it at any time.
        if (this.isOffline) throw new HttpErrorResponse({ status: 0 });
      }).pipe(switchMap(() => send(request)));
    const auth = this.get(AuthService);
    // Both devices run in one page and share its localStorage, so each gets a strategy under its
    // own name.
    Object.assign(auth, { rememberMeStrategy: new RememberMeStrategy(this.remembered) });
    await this.get(StorageService).ready();
    await auth.ready();
    // Asking for the services creates them. MoveSaver listens for finished syncs from its
    // constructor on, so without this a move left over from before a reload would not be carried
    // on.
    for (const service of [DecksService, CollectionService, MoveSaver])
      app.injector.get<unknown>(service);
  }
}

/**
 * A missing list counts as empty, and of a deck only the main zone counts.
 */
function entriesIn(list: Binder | Deck | undefined): readonly DeckCard[] {
  if (!list) return [];
  return 'main' in list ? (list.main ?? []) : listify((list as Binder).cards);
}

const copiesIn = (list: Binder | Deck | undefined) => sumQuantities(entriesIn(list));

/** What the user's other devices would show. */
async function saved(...lists: List[]): Promise<string> {
  // Asks the backend directly, past both devices. The numbers keep the order of the arguments, as
  // in "1,3".
  const copies = lists.map(async ({ id, type }) => {
    const path = `GET /api/${type}s/${id}` as const;
    const { body } = await backend.request<{ doc: Binder | Deck }>(path, { token: account.token });
    return copiesIn(body.doc);
  });
  return (await Promise.all(copies)).join();
}

beforeAll(async () => void (backend = await TestBackend.start()), TIMEOUT);
afterAll(() => backend.stop());
// A new account for each test keeps the lists of earlier tests out of the totals.
beforeEach(async () => void (account = await backend.signUp()), TIMEOUT);
afterEach(() => localStorage.clear());

describe('a move between two lists', { timeout: TIMEOUT }, () => {
  let laptop: Device;
  let phone: Device;

  beforeEach(async () => {
    laptop = await Device.start();
    phone = await Device.start();
  }, TIMEOUT);

  // The phone syncs first, so its rename builds on the latest saved version. The laptop does not
  // hear of the new version, and its next save of the list meets a conflict.
  const saveOnPhone = async (list: List) => {
    await phone.sync();
    phone.rename(list, 'From the phone');
    await phone.service(list).commitChanges(list.id);
    await phone.settle();
  };
  // "Ours" keeps the laptop's version; "Theirs" is the "Keep incoming" of the scenario names.
  const resolve = async (list: List, answer: 'Ours' | 'Theirs') => {
    const sync = laptop.get<BinderSync | DeckSync>(list.type === 'deck' ? DeckSync : BinderSync);
    const stored = laptop.service(list).query.getEntity(list.id);
    await sync.resolveConflict(stored as Binder & Deck, SyncResolution[answer]);
    await laptop.settle();
  };

  // The move is handed over as a function, so each scenario decides what happens before it.
  type Scenario = (from: List, to: List, move: () => { undo: () => void }) => unknown;
  const nothing: Scenario = () => undefined;

  /** What the lists then show on the laptop, and what is saved. */
  it.each<[string, Scenario, string, Scenario?, string?]>([
    ['is saved in both', (_from, _to, move) => move(), '1,3 saved 1,3'],
    [
      'is taken back in both',
      async (_from, _to, move) => {
        const { undo } = move();
        await laptop.settle();
        undo();
      },
      '4,0 saved 4,0',
    ],
    ['is taken back at once', (_from, _to, move) => move().undo(), '4,0 saved 4,0'],
    [
      'leaves other edits to "Save", and "Cancel" leaves the move',
      (from, to, move) => {
        // The source shows 4 + 2 - 3 = 3 and the target 0 + 5 + 3 = 8, but only the move is saved:
        // 1 and 3. Cancelling drops the 2 and the 5.
        laptop.add(from, 2);
        laptop.add(to, 5);
        move();
      },
      '3*,8* saved 1,3',
      (from, to) => [from, to].forEach((list) => laptop.service(list).discardChanges(list.id)),
      '1,3 saved 1,3',
    ],
    [
      'leaves the cards where they are saved until the conflict of the other list is settled',
      async (_from, to, move) => {
        // The arrival cannot be saved during the conflict, so the source may not lose its cards
        // yet: 4 and 0 stay saved.
        await saveOnPhone(to);
        move();
      },
      '1*,3* saved 4,0',
      (_from, to) => resolve(to, 'Ours'),
      '1,3 saved 1,3',
    ],
    [
      'outlives "Keep incoming", though the list that the cards left was saved',
      async (from, to, move) => {
        await saveOnPhone(to);
        move();
        await laptop.settle();
        // An explicit save of the source does not wait for the arrival, hence 1 and 0 for a while.
        // The pending arrival must then survive the incoming version to bring the 3 copies back.
        await laptop.service(from).commitChanges(from.id);
      },
      '1,3* saved 1,0',
      (_from, to) => resolve(to, 'Theirs'),
      '1,3 saved 1,3',
    ],
    [
      'outlives "Keep incoming" in the list that the cards left',
      async (from, _to, move) => {
        // The target is saved at once and the source is not, so the 3 copies are briefly saved in
        // both lists. The incoming version drops the 2 added copies but not the move: 4 - 3 = 1.
        await saveOnPhone(from);
        laptop.add(from, 2);
        move();
      },
      '3*,3 saved 4,3',
      (from) => resolve(from, 'Theirs'),
      '1,3 saved 1,3',
    ],
    [
      'outlives "Cancel" and "Save" in the list that the cards left, while there is no line',
      async (from, _to, move) => {
        laptop.isOffline = true;
        move();
        await laptop.settle();
        laptop.service(from).discardChanges(from.id);
        laptop.rename(from, 'Renamed');
        // Not awaited, as the save cannot get through while the laptop is offline.
        void laptop.service(from).commitChanges(from.id);
      },
      '1,3 saved 4,0',
      async () => {
        laptop.isOffline = false;
        await laptop.sync();
      },
      '1,3 saved 1,3',
    ],
    [
      'is taken back once, also if the list that the cards left is in conflict',
      async (from, _to, move) => {
        // The departure is still pending when the move is undone, so it is dropped and not
        // reversed. Adding 3 copies back to the saved 4 would make 7.
        await saveOnPhone(from);
        laptop.rename(from, 'From the laptop');
        const { undo } = move();
        await laptop.settle();
        undo();
      },
      '4*,0 saved 4,0',
      (from) => resolve(from, 'Theirs'),
      '4,0 saved 4,0',
    ],
    [
      'is saved when the line is back, also after a reload',
      async (_from, _to, move) => {
        laptop.isOffline = true;
        move();
        await laptop.settle();
        await laptop.reload();
      },
      '1*,3 saved 4,0',
      async () => {
        laptop.isOffline = false;
        await laptop.sync();
      },
      '1,3 saved 1,3',
    ],
    [
      'is saved when the line is back, also after a crash',
      async (_from, _to, move) => {
        laptop.isOffline = true;
        move();
        // Allows one turn of the timer and no flush, so the new application finds only what was
        // written by then.
        await new Promise((resolve) => setTimeout(resolve));
        await laptop.crash();
      },
      '1*,3 saved 4,0',
      async () => {
        laptop.isOffline = false;
        await laptop.sync();
      },
      '1,3 saved 1,3',
    ],
  ])('%s', async (_what, act, expected, next = nothing, outcome = expected) => {
    // Gathers the results of all pairs before comparing, so one failure shows which pairs differ.
    const found: Record<string, string[]> = {};
    for (const source of ['binder', 'deck'] as const) {
      for (const target of ['binder', 'deck'] as const) {
        const from = await laptop.create(source, 4);
        const to = await laptop.create(target, 0);
        // Both lists must be saved before the scenario starts, or "saved 4,0" would not hold.
        await laptop.sync();
        const look = async () => {
          await laptop.settle();
          return `${laptop.shows(from)},${laptop.shows(to)} saved ${await saved(from, to)}`;
        };
        await act(from, to, () => laptop.move(from, to, 3));
        const first = await look();
        await next(from, to, () => laptop.move(from, to, 3));
        // The second look is taken after the follow-up step. Without such a step the result must
        // simply stay the same.
        found[`${source} to ${target}`] = [first, await look()];
      }
    }
    const all = [expected, outcome];
    expect(found).toEqual({
      'binder to binder': all,
      'binder to deck': all,
      'deck to binder': all,
      'deck to deck': all,
    });
  });

  const remove = async (device: Device, list: List) => {
    device
      .get<BinderSync | DeckSync>(list.type === 'deck' ? DeckSync : BinderSync)
      .markForDeletion(list);
    await device.sync();
  };

  /** The copies in all lists, of which 1 stays and 3 are moved to a list that holds 5. */
  it.each<[string, number, Scenario]>([
    [
      'comes back with the cards if only another device has deleted it',
      9,
      async (_from, to, move) => {
        // The phone must know the list to delete it, and the laptop must not know of the deletion
        // when it moves the cards. All 4 + 5 copies survive.
        await phone.sync();
        await remove(phone, to);
        move();
      },
    ],
    [
      'takes the cards along if it is deleted before it is saved',
      1,
      async (_from, to, move) => {
        // The deletion covers the target's own 5 copies and the 3 moved ones, so 1 is left.
        laptop.isOffline = true;
        move();
        await remove(laptop, to);
      },
    ],
    [
      'has the cards if another device has changed it before its deletion was sent',
      9,
      async (_from, to, move) => {
        laptop.isOffline = true;
        move();
        // The laptop's deletion is not sent yet. The phone's newer save then wins over it, and the
        // total stays 9.
        await remove(laptop, to);
        await saveOnPhone(to);
      },
    ],
  ])('a list to which cards were moved %s', async (_what, total, act) => {
    for (const source of ['binder', 'deck'] as const) {
      for (const target of ['binder', 'deck'] as const) {
        const from = await laptop.create(source, 4);
        const to = await laptop.create(target, 5);
        await laptop.sync();
        await act(from, to, () => laptop.move(from, to, 3));
        laptop.isOffline = false;
        await laptop.sync();
        await phone.sync();
        const found = [laptop, phone].map((device) => device.total());
        expect(found, `${source} to ${target}`).toEqual([total, total]);
        // The totals cover all lists of the account, so each pair has to clear up for the next.
        for (const list of laptop.lists()) await remove(laptop, list);
        await phone.sync();
      }
    }
  });

  it('keeps the number of cards that were moved on from a list in conflict', async () => {
    const [first, second, third] = [
      await laptop.create('binder', 4),
      await laptop.create('deck', 0),
      await laptop.create('binder', 0),
    ];
    await laptop.sync();
    await saveOnPhone(second);
    laptop.rename(second, 'From the laptop');
    laptop.move(first, second, 3);
    await laptop.settle();
    // The second list now has two pending halves, 3 copies in and 2 out. On top of the incoming
    // version, which has none, they give 0 + 3 - 2 = 1.
    laptop.move(second, third, 2);
    await laptop.settle();
    await resolve(second, 'Theirs');
    expect(await saved(first, second, third)).toBe('1,1,2');
  });
});
