import { HttpBackend, HttpErrorResponse } from '@angular/common/http';
import { type ApplicationRef, ErrorHandler, type ProviderToken } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { defer, switchMap } from 'rxjs';
import { type TestAccount, TestBackend } from '#backend/testing';
import { listify } from '#cards/core';
import { provideStoredCards } from '#cards/core/testing';
import { type Binder, BinderSync, CollectionService, sumQuantities } from '#collection/core';
import { buildSavedBinder } from '#collection/core/testing';
import { AuthService, RememberMeStrategy, StorageService } from '#core';
import { provideLocalBackend, provideTestPlatform } from '#core/testing';
import { type Deck, DecksService, DeckSync } from '#decks/core';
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

const TIMEOUT = 60_000;

let backend: TestBackend;
let account: TestAccount;

/** One running application with a disk of its own. */
class Device {
  private static count = 0;
  isOffline = false;
  private requests = 0;
  private app!: ApplicationRef;
  private readonly disk = new TestDisk();
  private readonly remembered = `move${++Device.count}`;

  static async start(): Promise<Device> {
    const device = new Device();
    await device.open();
    await device.get(AuthService).getProvider('local').login(account.email, account.password);
    await device.get(AuthService).settled();
    await device.sync();
    return device;
  }

  get = <T>(type: ProviderToken<T>): T => this.app.injector.get(type);

  async reload(): Promise<void> {
    await this.get(StorageService).flush();
    this.app.destroy();
    await this.open();
    await this.sync();
  }

  async sync(): Promise<void> {
    const engines = [this.get(BinderSync), this.get(DeckSync)];
    await Promise.all(engines.map((engine) => engine.syncAgain()));
    await this.settle();
  }

  /** Waits for the save of one list, and for that of the other which it may start. */
  async settle(): Promise<void> {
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

  rename({ id, type }: List, name: string): void {
    if (type === 'deck') this.get(DecksService).updateDeck({ id, name });
    else this.get(CollectionService).updateBinder({ id, name });
  }

  move(from: List, to: List, quantity: number): { undo: () => void } {
    const entry = { ...BEAR, ...buildEntry('Bear'), quantity };
    const offered = [{ card: BEAR, entry }];
    const operations = this.get(CardAddToOperations);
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
    const { app } = this;
    onTestFinished(() => (app.destroyed ? undefined : app.destroy()));
    const wire = this.get(HttpBackend);
    const send = wire.handle.bind(wire);
    wire.handle = (request) =>
      defer(async () => {
        this.requests++;
        if (this.isOffline) throw new HttpErrorResponse({ status: 0 });
      }).pipe(switchMap(() => send(request)));
    const auth = this.get(AuthService);
    Object.assign(auth, { rememberMeStrategy: new RememberMeStrategy(this.remembered) });
    await this.get(StorageService).ready();
    await auth.ready();
  }
}

function copiesIn(list: Binder | Deck | undefined): number {
  if (!list) return 0;
  return sumQuantities('main' in list ? (list.main ?? []) : listify((list as Binder).cards));
}

/** What the user's other devices would show. */
async function saved(...lists: List[]): Promise<string> {
  const copies = lists.map(async ({ id, type }) => {
    const path = `GET /api/${type}s/${id}` as const;
    const { body } = await backend.request<{ doc: Binder | Deck }>(path, { token: account.token });
    return copiesIn(body.doc);
  });
  return (await Promise.all(copies)).join();
}

beforeAll(async () => void (backend = await TestBackend.start()), TIMEOUT);
afterAll(() => backend.stop());
beforeEach(async () => void (account = await backend.signUp()), TIMEOUT);
afterEach(() => localStorage.clear());

describe.each([
  ['binder', 'binder'],
  ['deck', 'binder'],
  ['binder', 'deck'],
  ['deck', 'deck'],
] as const)('a move from a %s to a %s', { timeout: TIMEOUT }, (source, target) => {
  let laptop: Device;
  let phone: Device;
  let from: List;
  let to: List;
  const shown = () => `${laptop.shows(from)},${laptop.shows(to)}`;

  beforeEach(async () => {
    laptop = await Device.start();
    from = await laptop.create(source, 4);
    to = await laptop.create(target, 0);
    await laptop.sync();
    phone = await Device.start();
  }, TIMEOUT);

  const saveOnPhone = async (list: List) => {
    phone.rename(list, 'From the phone');
    await phone.service(list).commitChanges(list.id);
    await phone.settle();
  };

  it('is saved in both, as is its undo', async () => {
    const { undo } = laptop.move(from, to, 3);
    await laptop.settle();
    expect([shown(), await saved(from, to)]).toEqual(['1,3', '1,3']);
    undo();
    await laptop.settle();
    expect([shown(), await saved(from, to)]).toEqual(['4,0', '4,0']);
  });

  it('leaves the cards where they are saved while the other list is in conflict', async () => {
    await saveOnPhone(to);
    laptop.move(from, to, 3);
    await laptop.settle();
    expect([shown(), await saved(from, to)]).toEqual(['1*,3*', '4,0']);
  });

  it('takes back no more than is saved where the cards came from', async () => {
    const { undo } = laptop.move(from, to, 3);
    await laptop.settle();
    await phone.sync();
    await saveOnPhone(from);
    undo();
    await laptop.settle();
    expect(await saved(from, to)).toBe('1,3');
  });
});
