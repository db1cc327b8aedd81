/*
 * Plays the part of another browser tab and checks how `TabSignIn` reacts in this one. A browser
 * fires `storage` only in the other tabs, so the tests dispatch the event by hand and then let the
 * promises that it started settle. Results are read from the reload mock, the test disk and its
 * separate `kept` store, which holds edits that were set aside.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { EntityStoreWithUI, RELOAD_PAGE } from '#platform';
import { TestDisk } from '#platform/testing';
import { StorageService } from '../storage';
import type { SyncItem, SyncUI } from '../sync';
import {
  OTHER_USER_ID,
  provideTestCore,
  rememberUser,
  signIn,
  TEST_USER_ID,
  testUser,
} from '../testing';
import { drainPromises } from '../testing/sync-test-device';
import { AuthService } from './auth-service';
import { TabSignIn } from './tab-sign-in';

describe('TabSignIn', () => {
  async function start() {
    const [disk, reload, handleError] = [new TestDisk(), vi.fn(), vi.fn()];
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(disk),
        { provide: RELOAD_PAGE, useValue: reload },
        { provide: ErrorHandler, useValue: { handleError } },
      ],
    });
    // The constructor subscribes to the changes, so this must come before the first event is
    // dispatched.
    TestBed.inject(TabSignIn);
    const auth = TestBed.inject(AuthService);
    await auth.ready();
    return { disk, reload, auth };
  }

  async function startEditing() {
    const tab = await start();
    await signIn();
    const store = TestBed.runInInjectionContext(
      () =>
        new EntityStoreWithUI<SyncItem, SyncUI<SyncItem>>({}, { name: 'decks', uiDefaults: {} }),
    );
    store.add({ id: 'unsent' });
    store.ui.update('unsent', { syncState: 'NEW' });
    return tab;
  }

  async function rememberElsewhere(id: string | null): Promise<void> {
    // A null id gives a null `newValue`, as when a record is removed. No `oldValue` is passed, so
    // no leaver is named.
    const newValue = id && JSON.stringify(testUser({ id }));
    window.dispatchEvent(new StorageEvent('storage', { key: 'qv_a_t_user', newValue }));
    await drainPromises();
  }

  it('follows a sign-in, and takes no notice of renewals', async () => {
    const { auth, reload } = await start();
    rememberUser();
    await rememberElsewhere(TEST_USER_ID);
    // The second event carries the id already signed in, so `follow` neither refreshes nor leaves.
    await rememberElsewhere(TEST_USER_ID);
    expect(auth.getUserId()).toBe(TEST_USER_ID);
    expect(reload).not.toHaveBeenCalled();
  });

  it.each([
    ['a sign-out', null],
    ['a change of account', OTHER_USER_ID],
  ])('after %s sets unsent edits aside, leaves the disk alone and starts anew', async (_, id) => {
    const { disk, reload } = await startEditing();
    disk.main.values.clear();
    // Stands for what the next user has stored by now. A write or a clearing by this tab during
    // the flush would show in the keys.
    disk.main.values.set("the next user's", 1);
    await rememberElsewhere(id);
    await TestBed.inject(StorageService).flush();
    expect([...disk.main.values.keys()]).toEqual(["the next user's"]);
    expect(disk.kept.values.get(`unsent:${TEST_USER_ID}`)).toMatchObject([
      { item: { id: 'unsent' } },
    ]);
    expect(reload).toHaveBeenCalledOnce();
  });

  it('sets nothing aside after a sign-out that the user asked for', async () => {
    const { disk, reload, auth } = await startEditing();
    auth.rememberMeStrategy.markLeaving();
    // Other tabs see the mark only in the old value of the removed record. It matches the user
    // here, so `leave` runs no hooks.
    const oldValue = localStorage.getItem('qv_a_t_user');
    window.dispatchEvent(new StorageEvent('storage', { key: 'qv_a_t_user', oldValue }));
    await drainPromises();
    expect([disk.kept.values.size, reload.mock.calls.length]).toEqual([0, 1]);
  });

  it('stays when they cannot be set aside', async () => {
    const { disk, reload } = await startEditing();
    // `leave` reloads only after its hooks have succeeded, so a failure ends it before that.
    disk.kept.failure = new Error('The disk is full.');
    await rememberElsewhere(null);
    expect(reload).not.toHaveBeenCalled();
  });
});
