import { TestBed } from '@angular/core/testing';
import { EntityStoreWithUI } from '#platform';
import { provideTestStorage, TestDisk } from '#platform/testing';
import { AuthService } from '../auth';
import { StorageService } from '../storage';
import { provideTestCore, signIn, mockHttp } from '../testing';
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

  it('puts back what a run without the database has edited, though that has the deck', async () => {
    const disk = new TestDisk();
    onTestFinished(() => localStorage.clear());
    const start = async () => {
      TestBed.resetTestingModule().configureTestingModule({
        providers: [provideTestCore(), provideTestStorage(disk)],
      });
      await TestBed.inject(StorageService).ready();
      const store = createStore();
      await signIn();
      return store;
    };
    const edit = async (version: number, syncState: 'SYNCED' | 'DIRTY') => {
      const store = await start();
      store.put({ id: 'a', version });
      store.ui.update('a', { syncState });
      await TestBed.inject(StorageService).flush();
    };
    await edit(1, 'SYNCED');
    disk.isForbidden = true;
    await edit(2, 'DIRTY');
    disk.isForbidden = false;
    expect((await start()).getValue().entities['a']?.version).toBe(2);
  });
});
