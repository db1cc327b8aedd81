/*
 * Runs whole applications against one test back end and checks what becomes of a deck as it passes
 * between them. Each test gets a fresh account and starts one or two `Device`s, which edit through
 * `DecksService` and exchange decks with the server when they sync, save or load. Results are read
 * from two sides: `list` and `get` show what a device holds, `onServer` what the server holds.
 * Errors that reach an application's `ErrorHandler` gather in the shared `errors`, which several
 * tests expect to be empty at the end.
 */
import { type ApplicationRef, ErrorHandler } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { firstValueFrom } from 'rxjs';
import { SAMPLE_DECK_IDS, type TestAccount, TestBackend } from '#backend/testing';
import { CardSearchClient } from '#cards/core';
import { provideStoredCards } from '#cards/core/testing';
import { AuthService, RememberMeStrategy, StorageService, SyncState } from '#core';
import { provideLocalBackend, provideTestPlatform } from '#core/testing';
import { DeckPatch } from '../card-lists';
import { DecksClient } from '../client';
import type { Deck, DeckCard } from '../records';
import { DeckSync } from '../sync';
import { buildEntry } from '../testing';
import { DecksService } from './decks-service';

const TIMEOUT = 60_000;

let backend: TestBackend;
let account: TestAccount;
let errors: unknown[];

/** One running application, with a disk and a remembered sign-in of its own. */
class Device {
  /**
   * Goes up with each device and is never reset, so the first two are `d1` and `d2`, and no two
   * devices in a run share the name under which a sign-in is remembered.
   */
  private static count = 0;
  readonly auth: AuthService;
  readonly decks: DecksService;

  private constructor(readonly app: ApplicationRef) {
    this.auth = app.injector.get(AuthService);
    // Replaced in the constructor, and thus before `start` waits for `ready()` and signs anyone
    // in.
    Object.assign(this.auth, { rememberMeStrategy: new RememberMeStrategy(`d${++Device.count}`) });
    this.decks = app.injector.get(DecksService);
    // Empties this device's storage at a sign-out. The test with the refused token relies on edits
    // outliving that.
    this.auth.deauthenticated$.subscribe(() => void app.injector.get(StorageService).clear());
  }

  /**
   * Without a `user` the device stays signed out and sees decks as a stranger does.
   */
  static async start(user?: TestAccount): Promise<Device> {
    const app = await createApplication({
      providers: [
        provideLocalBackend(backend),
        provideTestPlatform(),
        provideStoredCards(),
        {
          provide: ErrorHandler,
          useValue: { handleError: (error: unknown) => errors.push(error) },
        },
      ],
    });
    onTestFinished(() => app.destroy());
    const device = new Device(app);
    await device.auth.ready();
    if (user) await device.signIn(user);
    return device;
  }

  /** Waits for the run that a sign-in starts, so that from then on only the test starts any. */
  async signIn({ email, password }: TestAccount): Promise<void> {
    await this.auth.getProvider('local').login(email, password);
    await this.auth.settled();
    await firstValueFrom(this.app.injector.get(DeckSync).synced$);
    await this.sync();
  }

  /**
   * Waits for `settled()` after the run has been asked for, so that a test can compare the device
   * with the server straight afterwards.
   */
  async sync(): Promise<void> {
    const engine = this.app.injector.get(DeckSync);
    await engine.syncAgain();
    await engine.settled();
  }

  /**
   * A new deck needs no `commitChanges`: the run that follows sends it. `fields` may replace the
   * default format.
   */
  async create(fields: Partial<Deck>): Promise<string> {
    const { id } = this.decks.createDeck({ format: 'modern', ...fields });
    await this.sync();
    return id;
  }

  /**
   * Commits the edit as well, and with a valid session that alone brings it to the server. The
   * conflict test finds "Phone" there although the phone has not called `sync` since its save.
   */
  async save(id: string, fields: Partial<Deck>): Promise<void> {
    this.decks.updateDeck({ id, ...fields });
    await this.decks.commitChanges(id);
  }

  /**
   * The assertion hides that a deck which is not in the store comes back as undefined, so a
   * deleted deck must be fetched before its deletion.
   */
  get(id: string): Deck {
    return this.decks.query.getEntity(id)!;
  }

  /** Each deck as "name: state", with a star for edits that are not committed. */
  list(): string[] {
    const { query } = this.decks;
    const describe = ({ id, name }: Deck) =>
      `${name}: ${query.getSyncState(id)}${this.decks.isDirty(id) ? '*' : ''}`;
    return query.getAll().map(describe).sort();
  }
}

/**
 * Signs in with a session of its own on each call, so it still works after the token of a device
 * has been refused. For that, `account.password` must be the current one. As the owner asks,
 * private decks are included.
 */
async function onServer(): Promise<Deck[]> {
  const { body: session } = await backend.request<TestAccount>(
    'POST /api/v1/auth/local/authenticate',
    { body: { email: account.email, password: account.password } },
  );
  const path = `GET /api/users/${account.user.id}/decks?limit=1000`;
  return (await backend.request<{ docs: Deck[] }>(path, { token: session.token })).body.docs;
}

const namesOnServer = async () => (await onServer()).map(({ name }) => name).sort();

// The back end is shared by the tests of this file. They stay apart because each signs up an
// account of its own.
beforeAll(async () => void (backend = await TestBackend.start()), TIMEOUT);
afterAll(() => backend.stop());
beforeEach(async () => {
  // The handler in `Device.start` looks this variable up when an error occurs, so replacing the
  // array is enough to start afresh.
  errors = [];
  account = await backend.signUp();
}, TIMEOUT);
afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
});

describe('two devices and the local back end', { timeout: TIMEOUT }, () => {
  const shock = buildEntry('Shock', 2, { details: { added: new Date(), notes: 'signed' } });
  let phone: Device;
  let laptop: Device;
  let id: string;

  // The phone creates the deck before the laptop signs in, so the laptop gets it with its first
  // run and both begin with the same "Burn".
  beforeEach(async () => {
    phone = await Device.start(account);
    id = await phone.create({ name: 'Burn', main: [shock] });
    laptop = await Device.start(account);
  }, TIMEOUT);

  it('pass edits to each other, and keep uncommitted ones to themselves', async () => {
    laptop.decks.updateDeckCardQuantity(id, 'main', shock, 4);
    await laptop.decks.commitChanges(id);
    // Brings the laptop's quantity of 4 to the phone first, so that the new name is saved on top
    // of it.
    await phone.sync();
    await phone.save(id, { name: 'Fast burn' });
    phone.decks.updateDeck({ id, name: 'Only an idea' });
    await phone.sync();
    await laptop.sync();

    // The change from 2 to 4 must leave the entry's other details alone, so the note is checked
    // too.
    expect(laptop.get(id).main).toMatchObject([{ quantity: 4, details: { notes: 'signed' } }]);
    expect([phone.list(), laptop.list()]).toEqual([
      ['Only an idea: SYNCED*'],
      ['Fast burn: SYNCED'],
    ]);
    expect([await namesOnServer(), errors]).toEqual([['Fast burn'], []]);
  });

  // Each row names the method, the deck name that survives and the number of sideboard entries.
  // Only the laptop adds one, so it is 1 if the laptop's side wins and 0 if the phone's does.
  it.each([
    ['resolveConflictOurs', 'Laptop', 1],
    ['resolveConflictTheirs', 'Phone', 0],
  ] as const)('hold both sides of a conflict until %s', async (resolve, name, sideboard) => {
    await phone.save(id, { name: 'Phone' });
    // The laptop has not synced since the phone's save and still builds on "Burn", which makes
    // this save a conflict. Its edit stays on the laptop as uncommitted, and the server keeps
    // "Phone".
    await laptop.save(id, { name: 'Laptop', sb: [shock] });
    await laptop.sync();
    expect([laptop.list(), await namesOnServer()]).toEqual([['Laptop: OBSOLETE*'], ['Phone']]);

    await laptop.decks[resolve](laptop.get(id));
    await phone.sync();
    await laptop.sync();
    expect([phone.list(), laptop.list()]).toEqual([[`${name}: SYNCED`], [`${name}: SYNCED`]]);
    expect([phone.get(id).sb.length, await namesOnServer(), errors]).toEqual([
      sideboard,
      [name],
      [],
    ]);
  });

  // Privacy outlasts either choice. In the first row the laptop's name wins but the phone's
  // `private: true` stays; in the second the phone's name wins but the laptop's `private: true`
  // stays.
  it.each([
    ['phone', 'resolveConflictOurs', 'Laptop'],
    ['laptop', 'resolveConflictTheirs', 'Phone'],
  ] as const)(
    'keep a deck private that the %s has made so, after %s',
    async (by, resolve, name) => {
      await phone.save(id, { name: 'Phone' });
      await laptop.save(id, { name: 'Laptop', private: by === 'laptop' });
      // Later than the copy with which the conflict was found.
      await phone.save(id, { private: by === 'phone' });
      await laptop.decks[resolve](laptop.get(id));
      await laptop.sync();
      const kept = { name, private: true };
      // Spreading the server's list also proves that the account still has exactly one deck.
      expect([laptop.get(id), ...(await onServer())]).toMatchObject([kept, kept]);
      expect(laptop.list()).toEqual([`${name}: SYNCED`]);
    },
  );

  it('get a deck back that is restored after its deletion has reached everyone', async () => {
    const deleted = phone.get(id);
    phone.decks.deleteDeck(deleted);
    await phone.sync();
    await laptop.sync();
    expect([phone.list(), laptop.list(), await namesOnServer()]).toEqual([[], [], []]);

    const restored = await phone.decks.restore(deleted);
    // The phone sends the restored deck, the laptop fetches it, and the phone's second run shows
    // that the laptop has not undone anything.
    for (const device of [phone, laptop, phone]) await device.sync();
    expect([phone.list(), laptop.list()]).toEqual([['Burn: SYNCED'], ['Burn: SYNCED']]);
    expect([laptop.get(restored.id).main, errors]).toMatchObject([
      [{ id: 'shock', quantity: 2 }],
      [],
    ]);
  });

  it('lose no edit when a token is refused and the user signs in again', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    // Three kinds of edit are at stake: an uncommitted one to a synced deck, a committed one and a
    // new deck. The last two are made after the password has changed, so the server does not
    // accept them.
    const draft = await laptop.create({ name: 'Draft' });
    laptop.decks.updateDeck({ id: draft, name: 'Uncommitted' });
    // A new password ends every other session.
    account.password = 'an even longer password';
    await backend.request(`PUT /api/v1/users/${account.user.id}`, {
      token: account.token,
      body: { local: { email: account.email, password: account.password } },
    });
    await laptop.save(id, { name: 'Committed' });
    await laptop.create({ name: 'New' });
    await laptop.auth.refresh({ await: true });
    // The sign-out leaves an empty list, and the server still has the old names, so at this point
    // the edits exist on the laptop alone.
    expect([laptop.auth.getUser(), laptop.list()]).toEqual([null, []]);
    expect(await namesOnServer()).toEqual(['Burn', 'Draft']);

    await laptop.signIn(account);
    expect(laptop.list()).toEqual(['Committed: SYNCED', 'New: SYNCED', 'Uncommitted: SYNCED*']);
    expect(await namesOnServer()).toEqual(['Committed', 'Draft', 'New']);
    // The committed state beneath the uncommitted name has survived the sign-out as well, so
    // discarding leads back to "Draft".
    laptop.decks.discardChanges(draft);
    expect(laptop.get(draft).name).toBe('Draft');
  });
});

describe('the decks service and the local back end', { timeout: TIMEOUT }, () => {
  it('list more decks than one page holds, and hide a private one from others', async () => {
    const owner = await Device.start(account);
    // These decks are not synced one by one. The run in the first `owner.create` below sends them
    // together, and with the two decks created there they make 54.
    for (let count = 0; count < 52; count++) owner.decks.createDeck({ name: `Deck ${count}` });
    const [open, hidden] = [
      await owner.create({ private: false }),
      await owner.create({ private: true }),
    ];
    // Without this the count could be met by decks still in memory from their creation, and the
    // loading would go untested.
    owner.decks.clear();
    await owner.decks.loadUserDecks();
    await owner.decks.loadUserArenaDecks();
    expect(owner.list()).toHaveLength(54);

    const { decks } = await Device.start();
    // Both ids are asked for, but the signed-out device gets one deck. The private one is left out
    // and raises no error.
    expect(await firstValueFrom(decks.loadDecks$([open, hidden]))).toMatchObject([{ id: open }]);
    expect([decks.query.getSyncState(open), errors]).toEqual([SyncState.Disabled, []]);
  });

  it('give a history that leads back to the first save', async () => {
    const device = await Device.start(account);
    const id = await device.create({ name: 'First', main: [buildEntry('Opt', 2)] });
    const first = device.get(id);
    await device.save(id, { name: 'Second', main: [buildEntry('Opt', 3)], details: { tier: 2 } });
    await device.save(id, { sb: [buildEntry('Duress')], tags: ['blue'] });

    const changes = await firstValueFrom(device.decks.loadDeckChanges(id));
    expect(changes.map(({ version }) => version)).toEqual([3, 2, 1]);
    // The changes run from newest to oldest, so undoing the range from 0 to 2 leads from version 3
    // back to version 1.
    const oldest = DeckPatch.patch(device.get(id), changes, 0, 2, { reverse: true });
    expect(DeckPatch.diff(oldest, first)).toEqual({});
    expect(await device.decks.loadDeckWinRate(id)).toEqual({ wins: 0, losses: 0, draws: 0 });
  });

  it('populate, validate and bracket a sample deck, and a spoilt copy of it', async () => {
    const device = await Device.start(account);
    const { decks } = device;
    // Populates the deck first, since both validations are given the populated copy.
    const assess = async (deck: Deck) => {
      const populated = await firstValueFrom(decks.populateDeck$(deck));
      return {
        violations: await firstValueFrom(decks.validateDeck(populated)),
        bracket: await firstValueFrom(decks.validateDeckBracket(populated)),
      };
    };
    const sample = (await firstValueFrom(decks.loadDeck(SAMPLE_DECK_IDS.goblins)))!;
    const sound = await assess(sample);
    expect(sound.violations).toEqual([]);
    expect(sound.bracket?.tier).toBeGreaterThan(0);

    const search = device.app.injector.get(CardSearchClient);
    const [blue] = await firstValueFrom(search.getAllCards({ name: 'Counterspell', limit: 1 }));
    const stray: DeckCard = { id: blue!.id, oracle_id: blue!.oracle_id, refId: 'r', quantity: 2 };
    // The undefined `id` keeps the copy from passing as the sample, and `details` replaces the
    // sample's details as a whole. The two blue cards are what spoils the goblin deck.
    const copy = { ...sample, id: undefined, main: [...sample.main, stray], details: { tier: 4 } };
    const id = await device.create(copy);
    const { violations, bracket } = await assess(device.get(id));
    expect(violations).toContainEqual(
      expect.objectContaining({ card: 'Counterspell', zone: 'main' }),
    );
    // Validation also leaves its results in the deck's UI record. There the tier from the deck's
    // own details, 4, stands in place of the computed one.
    expect(decks.query.ui.getEntity(id)).toMatchObject({
      violations,
      bracket: { ...bracket, tier: 4 },
    });
    expect((await firstValueFrom(decks.loadBracketTags$())).length).toBeGreaterThan(0);
    expect([(await onServer()).length, errors]).toEqual([1, []]);
  });

  it('convert a deck of the first layout into one that can be saved', async () => {
    const device = await Device.start(account);
    // Entries of this layout have a name and a quantity but no card ids, which the conversion has
    // to supply.
    const old = {
      id: crypto.randomUUID(),
      name: 'Old',
      main: [{ name: 'Counterspell', quantity: 3 }],
    };
    const client = device.app.injector.get(DecksClient);
    const { docs } = await firstValueFrom(client.getConvertedDecks([old]));
    // Marked as new so that the next run creates it on the server, under the id it already has.
    device.decks.storeDecks(docs, { syncState: SyncState.New });
    await device.sync();
    expect(await onServer()).toMatchObject([{ id: old.id, name: 'Old', main: [{ quantity: 3 }] }]);
  });
});
