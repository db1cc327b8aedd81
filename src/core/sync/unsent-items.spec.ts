/*
 * Runs the real sign-in and storage services over a test disk and checks which decks return after
 * a sign-in has ended. No sync takes part: the tests write sync states straight into the store's
 * `ui`, where 'NEW' and 'DIRTY' mark decks with unsent edits and 'SYNCED' one without. A restart
 * is played by resetting the TestBed while the disk stays, so a store belongs to one run and has
 * to be created again after a reset.
 */
import { TestBed } from '@angular/core/testing';
import { EntityStoreWithUI } from '#platform';
import { provideTestStorage, TestDisk } from '#platform/testing';
import { AuthService } from '../auth';
import { StorageService } from '../storage';
import {
  mockHttp,
  OTHER_USER_ID,
  provideTestCore,
  rememberUser,
  signIn,
  TEST_USER_ID,
} from '../testing';
import { drainPromises } from '../testing/sync-test-device';
import type { SyncItem, SyncUI } from './sync-item';

const createStore = () =>
  TestBed.runInInjectionContext(
    () => new EntityStoreWithUI<SyncItem, SyncUI<SyncItem>>({}, { name: 'decks', uiDefaults: {} }),
  );

describe('UnsentItems with the real sign-in state', () => {
  afterEach(() => vi.restoreAllMocks());

  it.each([
    ['a refused renewal', ['unsent']],
    ['two that are refused at once', ['unsent']],
    ['a sign-out that was asked for', []],
  ])('after %s, the next sign-in finds %j', async (cause, expected) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const disk = new TestDisk();
    TestBed.configureTestingModule({ providers: [provideTestCore(disk)] });
    const auth = TestBed.inject(AuthService);
    auth.deauthenticated$.subscribe(() => void TestBed.inject(StorageService).clear());
    await signIn();
    // Each write takes longer than the one before, as on a busy disk.
    const write = disk.kept.write.bind(disk.kept);
    let writes = 0;
    vi.spyOn(disk.kept, 'write').mockImplementation(async (changes) => {
      // `writes++` yields 0, 1, 2: the first write goes straight through, and the third drains the
      // promises twice before it.
      for (let waits = writes++; waits; waits--) await drainPromises();
      await write(changes);
    });
    const store = createStore();
    store.add([{ id: 'unsent' }, { id: 'synced' }]);
    store.ui.update('unsent', { syncState: 'NEW' });
    store.ui.update('synced', { syncState: 'SYNCED' });

    if (cause === 'a sign-out that was asked for') await auth.logout();
    else {
      const open = [];
      for (let count = cause === 'a refused renewal' ? 1 : 2; count; count--) {
        void auth.refresh();
        await drainPromises();
        open.push(mockHttp.expect('GET /v1/auth/refresh'));
      }
      const refusal = { status: 401, statusText: 'Refused' };
      // Both requests are open before either is refused. The second refusal may find the stores
      // already emptied; `collect` then gives nothing, and `beforeForcedSignOut` leaves what is
      // set aside as it is.
      for (const renewal of open) renewal.flush({ message: 'Please sign in.' }, refusal);
      await new Promise((resolve) => setTimeout(resolve));
    }
    expect(store.getValue().ids).toEqual([]);

    await signIn();
    expect(store.getValue().ids).toEqual(expected);
  });

  it('keeps the edits of a forgotten sign-in from the next user, and for their owner', async () => {
    TestBed.configureTestingModule({ providers: [provideTestCore()] });
    const auth = TestBed.inject(AuthService);
    auth.deauthenticated$.subscribe(() => void TestBed.inject(StorageService).clear());
    const store = createStore();
    // 'edited' names another account as its source, so the sign-in below sets it aside for that
    // account and removes it here. 'new' names none and stays in the store.
    store.add([{ id: 'edited', sourceId: OTHER_USER_ID }, { id: 'new' }]);
    for (const id of ['edited', 'new']) store.ui.update(id, { syncState: 'DIRTY' });

    await signIn();
    expect(store.getValue().ids).toEqual(['new']);
    await auth.logout();
    await signIn({ id: OTHER_USER_ID });
    expect(store.getValue().ids).toEqual(['edited']);
  });

  // The sign-in ends between two runs, after the first has flushed. Only 'replaced' leaves another
  // user remembered; in the other two cases the next run begins as a visitor's.
  it.each<[string, () => void, string | undefined]>([
    ['forgotten', () => localStorage.clear(), undefined],
    ['expired', () => rememberUser({ token: { token: 'old', expires: 1 } }), undefined],
    ['replaced', () => rememberUser({ id: OTHER_USER_ID }), OTHER_USER_ID],
  ])('hides the data of a sign-in that was %s, and keeps its edits', async (_, end, nextId) => {
    const disk = new TestDisk();
    const start = async () => {
      TestBed.resetTestingModule().configureTestingModule({ providers: [provideTestCore(disk)] });
      await TestBed.inject(StorageService).ready();
      return createStore();
    };
    // A reset drops the services with whatever they have not written, so a run is flushed before
    // the next one starts.
    const leave = () => TestBed.inject(StorageService).flush();
    const restart = async () => {
      await leave();
      return start();
    };
    let store = await start();
    store.add([{ id: 'visitor' }]);
    store = await restart();
    expect(store.getValue().ids).toEqual(['visitor']);
    await signIn();
    store.add([{ id: 'edited' }, { id: 'synced' }]);
    store.ui.update('edited', { syncState: 'DIRTY' });
    store = await restart();
    expect(store.getValue().ids).toEqual(['visitor', 'edited', 'synced']);

    await leave();
    end();
    store = await start();
    expect(store.getValue().ids).toEqual([]);
    if (!nextId) store.add([{ id: 'next visitor' }]);
    store = await restart();
    expect(store.getValue().ids).toEqual(nextId ? [] : ['next visitor']);

    await signIn({ id: OTHER_USER_ID });
    expect(store.getValue().ids).toEqual(nextId ? [] : ['next visitor']);
    TestBed.inject(AuthService).removeAuthenticated();
    await TestBed.inject(StorageService).clear();
    // Of the first user's data only 'edited' has unsent changes, so `beforeAuthenticated` set just
    // that one aside, and its owner gets it back here.
    await signIn();
    expect(store.getValue().ids).toEqual(['edited']);
  });

  describe('after a run without the database', () => {
    let disk: TestDisk;

    async function start(user?: Parameters<typeof signIn>[0]) {
      TestBed.resetTestingModule().configureTestingModule({
        providers: [provideTestCore(), provideTestStorage(disk)],
      });
      await TestBed.inject(StorageService).ready();
      const store = createStore();
      await signIn(user);
      return store;
    }

    async function edit(id: string, version: number, syncState: 'SYNCED' | 'DIRTY') {
      const store = await start();
      store.put({ id, version });
      store.ui.update(id, { syncState });
      await TestBed.inject(StorageService).flush();
    }

    /** A run without the database in which the user's sign-in ends. */
    async function signOutWithout(expiredId?: string) {
      // Set before the start, so that the whole run does without the database, and lifted
      // afterwards for the next one.
      disk.isForbidden = true;
      await start();
      TestBed.inject(AuthService).removeAuthenticated();
      await TestBed.inject(StorageService).clear(expiredId);
      disk.isForbidden = false;
    }

    beforeEach(() => (disk = new TestDisk()));
    // A run without the database sets items aside in local storage, which a new `TestDisk` does
    // not empty.
    afterEach(() => localStorage.clear());

    it('puts back what that has edited, though the database has the deck', async () => {
      await edit('a', 1, 'SYNCED');
      disk.isForbidden = true;
      await edit('a', 2, 'DIRTY');
      disk.isForbidden = false;
      // The stored version 1 has no edits, so `putBack` finds none to compare with and puts
      // version 2 in its place.
      expect((await start()).getValue().entities['a']?.version).toBe(2);
    });

    // An `expiredId` means that the user did not ask for the end, and the edits are kept for that
    // account. Without one the edits go too. 'synced' is expected in no case, as it holds no
    // edits.
    it.each([
      ['has expired, the same user', TEST_USER_ID, TEST_USER_ID, ['unsent', 'unfinished']],
      ['has expired, another user', TEST_USER_ID, OTHER_USER_ID, []],
      ['was ended on request, the same user', undefined, TEST_USER_ID, []],
    ])('if the sign-in %s finds the right edits', async (_, expiredId, nextId, expected) => {
      await edit('synced', 1, 'SYNCED');
      await edit('unsent', 1, 'DIRTY');
      // The page closed before the database had this one.
      disk.journal.values
        .set('state:["decks","entities","unfinished"]', { value: { id: 'unfinished' } })
        .set('state:["UI/decks","entities","unfinished","id"]', { value: 'unfinished' })
        .set('state:["UI/decks","entities","unfinished","syncState"]', { value: 'NEW' });
      await signOutWithout(expiredId);
      // A second time, before the user could sign in again.
      await signOutWithout(expiredId);

      const ids = (await start({ id: nextId })).getValue().ids;
      expect(ids).toEqual(expected);
      await TestBed.inject(StorageService).flush();
      // The edits of another account now wait under its own key in `kept`, so this entry must be
      // gone whoever has signed in.
      expect(disk.main.values.has('set-aside')).toBe(false);
      // What is left is the case of another user. Once that one's data is cleared, `start` without
      // a user signs in the owner, who finds both decks.
      if (!expiredId || nextId === expiredId) return;
      await TestBed.inject(StorageService).clear();
      expect((await start()).getValue().ids).toEqual(['unsent', 'unfinished']);
    });
  });
});
