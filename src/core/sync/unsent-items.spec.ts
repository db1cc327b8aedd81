import { TestBed } from '@angular/core/testing';
import { EntityStoreWithUI } from '#platform';
import { provideTestStorage, TestDisk } from '#platform/testing';
import { AuthService } from '../auth';
import { StorageService } from '../storage';
import { mockHttp, OTHER_USER_ID, provideTestCore, signIn, TEST_USER_ID } from '../testing';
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
    ['a sign-out that was asked for', []],
  ])('after %s, the next sign-in finds %j', async (cause, expected) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    TestBed.configureTestingModule({ providers: [provideTestCore()] });
    const auth = TestBed.inject(AuthService);
    auth.deauthenticated$.subscribe(() => void TestBed.inject(StorageService).clear());
    await signIn();
    const store = createStore();
    store.add([{ id: 'unsent' }, { id: 'synced' }]);
    store.ui.update('unsent', { syncState: 'NEW' });
    store.ui.update('synced', { syncState: 'SYNCED' });

    if (cause === 'a refused renewal') {
      const renewal = auth.refresh({ await: true });
      await drainPromises();
      mockHttp.fail('GET /v1/auth/refresh', 401);
      await renewal;
    } else await auth.logout();
    expect(store.getValue().ids).toEqual([]);

    await signIn();
    expect(store.getValue().ids).toEqual(expected);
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
      disk.isForbidden = true;
      await start();
      TestBed.inject(AuthService).removeAuthenticated();
      await TestBed.inject(StorageService).clear(expiredId);
      disk.isForbidden = false;
    }

    beforeEach(() => (disk = new TestDisk()));
    afterEach(() => localStorage.clear());

    it('puts back what that has edited, though the database has the deck', async () => {
      await edit('a', 1, 'SYNCED');
      disk.isForbidden = true;
      await edit('a', 2, 'DIRTY');
      disk.isForbidden = false;
      expect((await start()).getValue().entities['a']?.version).toBe(2);
    });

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
      expect(disk.main.values.has('set-aside')).toBe(false);
    });
  });
});
