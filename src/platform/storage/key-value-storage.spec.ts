/*
 * Runs `KeyValueStorage` on both real drivers, then on test drivers that fail, stay silent or
 * answer late, and ends with `WebStorage` and what only the indexed database does. A "next run" is
 * played by a second `KeyValueStorage` under the same name or on the same driver: it starts with
 * no unconfirmed changes, so what it reads must have come from a driver or the journal. Storage is
 * real and shared between the tests, so they tidy up after themselves or use names of their own.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { TestKeyValueDriver } from '../testing';
import { FallbackStorage } from './fallback-storage';
import { IndexedDbDriver } from './indexed-db-driver';
import type { KeyValueDriver } from './key-value-driver';
import { KeyValueStorage } from './key-value-storage';
import { KeyValueStorages } from './key-value-storages';
import { LocalStorageDriver } from './local-storage-driver';
import { WebStorage } from './web-storage';
import { WriteJournal } from './write-journal';

afterEach(() => {
  // Has to come first: one test makes the `localStorage` getter throw, and the clearing below
  // would fail on it.
  vi.restoreAllMocks();
  localStorage.clear();
});

describe.each([
  ['the indexed database', (name: string) => IndexedDbDriver.open(name)],
  ['local storage', async (name: string) => new LocalStorageDriver(name)],
])('a key-value storage in %s', (_, openDriver) => {
  // Without a journal or a fallback, so a driver that can't be opened fails the test instead of
  // being replaced.
  const open = (name: string) => new KeyValueStorage(() => openDriver(name), vi.fn());

  it('keeps structured values for the next run, apart from other storages', async () => {
    const [storage, other] = [open('spec'), open('spec-other')];
    // The date is there for local storage, since plain JSON would bring it back as a text.
    const deck = { cards: [1, null], added: new Date(5) };
    await Promise.all([storage.set('a:1', deck), storage.set('a:2', 0), storage.set('b', 'text')]);
    await Promise.all([storage.remove('a:2'), other.set('a:3', true)]);

    const later = open('spec');
    // "a:2" was removed, "b" lacks the prefix, and "a:3" belongs to the other storage although it
    // has the prefix.
    expect([...(await later.entries('a:'))]).toEqual([['a:1', deck]]);
    expect(await later.get('a:2')).toBeNull();
    await later.clear();
    expect([await later.keys(), await other.keys()]).toEqual([[], ['a:3']]);
    await other.clear();
  });

  it('writes a batch whole or not at all', async () => {
    const driver = await openDriver('spec-batch');
    await driver.write(new Map([['a', 1]]));
    // The function makes the indexed database fall back to JSON, and JSON refuses the bigint, so
    // this fails in both drivers. By then "a" has already been set to 2, which has to be undone.
    const unwritable = { size: 1n, method: () => undefined };
    await expect(driver.write(new Map(Object.entries({ a: 2, b: unwritable })))).rejects.toThrow();
    expect(await driver.entries('')).toEqual([['a', 1]]);
    // A function alone is no reason to fail: JSON leaves it out and the rest is saved.
    await driver.write(new Map([['a', { n: 3, method: () => undefined }]]));
    expect(await driver.get('a')).toEqual({ n: 3 });
    await driver.clear();
  });
});

describe('KeyValueStorage', () => {
  it('also clears what an earlier run has left in local storage', async () => {
    // Stands for a run that had to do without the database. `clear` has to empty the fallback of
    // the same name along with the usual driver.
    await new LocalStorageDriver('quivane').write(new Map([['deck', 'private']]));
    await TestBed.inject(KeyValueStorages).main.clear();
    expect(await new LocalStorageDriver('quivane').keys()).toEqual([]);
  });

  it('reports a failed write and repeats it with the next, unless it was overtaken', async () => {
    const driver = new TestKeyValueDriver();
    const report = vi.fn();
    const storage = new KeyValueStorage(async () => driver, report);
    driver.failure = new Error('The disk is full.');
    await expect(storage.set('deck', 1)).rejects.toThrow('full');
    expect(report).toHaveBeenCalledWith(driver.failure);
    // The driver never took the value; it is read from the unconfirmed changes.
    expect(await storage.get('deck')).toBe(1);

    // This write takes the failed "deck" along and is still under way when "new" is set. "new"
    // replaces "old" among the unconfirmed changes, so the failure of "old" leaves nothing to
    // repeat, while "deck" goes out again with "other".
    void storage.set('binder', 'old');
    driver.failure = undefined;
    await storage.set('binder', 'new');
    await storage.set('other', true);
    expect(Object.fromEntries(driver.values)).toEqual({ deck: 1, binder: 'new', other: true });
  });

  it('does not bring a failed write back after it has been cleared', async () => {
    const driver = new TestKeyValueDriver();
    const storage = new KeyValueStorage(async () => driver, vi.fn());
    driver.failure = new Error('The disk is full.');
    await storage.set('deck', 1).catch(() => undefined);
    driver.failure = undefined;
    await storage.clear();
    // A failed change that was still remembered would be written along with this one.
    await storage.set('other', true);
    expect(await storage.keys()).toEqual(['other']);
  });

  it('lasts for the run where the browser forbids all storage', async () => {
    // Reading the property throws, as in a browser that forbids storage: reads then find nothing,
    // but writes fail. The value lasts only among the unconfirmed changes.
    vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
      throw new DOMException('Not allowed', 'SecurityError');
    });
    const storage = new KeyValueStorage(async () => new LocalStorageDriver('spec'), vi.fn());
    expect(await storage.get('deck')).toBeNull();
    await expect(storage.set('deck', 1)).rejects.toThrow('Not allowed');
    expect(await storage.entries()).toEqual(new Map([['deck', 1]]));
    expect(await firstValueFrom(storage.isFailing$)).toBe(true);
  });

  it('reconnects to a database that was closed', async () => {
    const open = vi.spyOn(indexedDB, 'open');
    const driver = await IndexedDbDriver.open('spec-closed');
    // Closes the connection behind the driver's back. The next `transaction` call throws, upon
    // which the driver forgets the connection and opens another.
    (open.mock.results[0]?.value as IDBOpenDBRequest).result.close();
    expect(await driver.keys()).toEqual([]);
  });

  it.each([
    ['fails', () => Promise.reject(new DOMException('Not allowed', 'SecurityError'))],
    ['is blocked', () => new Promise<never>(() => undefined)],
  ])('writes to local storage if the database %s', async (_, openDriver) => {
    vi.useFakeTimers();
    // `restoreAllMocks` does not bring the real timers back.
    onTestFinished(() => void vi.useRealTimers());
    const storage = new KeyValueStorage(
      openDriver,
      vi.fn(),
      undefined,
      new FallbackStorage('spec'),
    );
    const written = storage.set('deck', 1);
    // As long as `MAX_OPENING_SECONDS`. Only the blocked database needs the wait; the failing one
    // is given up at once.
    await vi.advanceTimersByTimeAsync(8000);
    await written;
    expect(await new LocalStorageDriver('spec').entries('')).toEqual([['deck', 1]]);
    expect(storage.databaseState()).toBe('missing');
  });

  it('says so when a database answers that was given up', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    let answer = (_: KeyValueDriver) => {};
    const opening = new Promise<KeyValueDriver>((resolve) => (answer = resolve));
    const storage = new KeyValueStorage(
      () => opening,
      vi.fn(),
      undefined,
      new FallbackStorage('spec'),
    );
    const ready = storage.ready();
    await vi.advanceTimersByTimeAsync(8000);
    await ready;
    // Too late for this run, which stays with the fallback; only the state changes.
    answer(new TestKeyValueDriver());
    await vi.advanceTimersByTimeAsync(0);
    expect(storage.databaseState()).toBe('late');
  });

  it('empties the database for a sign-out that a run without it has seen', async () => {
    const driver = new TestKeyValueDriver();
    const journal = new WriteJournal(new LocalStorageDriver('spec-journal'));
    const open = (openDriver: () => Promise<KeyValueDriver>) =>
      new KeyValueStorage(openDriver, vi.fn(), journal, new FallbackStorage('spec'));
    await open(async () => driver).set('deck', 'private');
    // An unfinished write of the old user, which would reappear at the next start if the sign-out
    // left the journal alone.
    await journal.note(new Map([['binder', 'private']]));

    const without = open(() => Promise.reject(new Error('Not allowed')));
    // The database is out of reach, so the clearing is noted beside the fallback, and made up for
    // when a later run opens the database.
    await without.clear();
    await without.set('deck', 'of the next user');

    const later = open(async () => driver);
    expect(await later.entries()).toEqual(new Map());
    expect(await later.leftovers()).toEqual(new Map([['deck', 'of the next user']]));
    await later.set('deck', 'kept');
    // The clearing is made up for once; a further start must not empty the database again.
    expect(await open(async () => driver).get('deck')).toBe('kept');
  });

  it('leaves its unfinished writes to the next page, and does nothing once its own is left', async () => {
    const driver = new TestKeyValueDriver();
    const journal = new WriteJournal(new LocalStorageDriver('spec-journal'));
    const storage = new KeyValueStorage(async () => driver, vi.fn(), journal);
    // Once open, a write reaches the driver within the call, so "ours" is already under way when
    // the page is left.
    await storage.ready();
    let finish = () => {};
    vi.spyOn(driver, 'write').mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
    void storage.set('deck', 'ours');
    storage.leave();
    // Goes to the silent driver and is not journaled, so the next page finds "ours".
    void storage.set('deck', 'too late');

    const next = new KeyValueStorage(async () => driver, vi.fn(), journal);
    expect(await next.get('deck')).toBe('ours');
    await next.set('deck', 'newer');
    // An entry that only the newer page may strike. The old write ends below, and would remove it
    // if the left page still had its journal.
    await journal.note(new Map([['deck', 'newest']]));
    // The browser shows the page again, and its write comes to an end.
    finish();
    await Promise.resolve();
    storage.secure();
    expect(await journal.read()).toEqual(new Map([['deck', 'newest']]));
    expect(driver.values.get('deck')).toBe('newer');
  });
});

describe('WebStorage', () => {
  it('prefixes its keys and reads what is damaged as missing', () => {
    const storage = TestBed.inject(WebStorage);
    storage.set('seen', [1]);
    // Written past the class, since `set` produces only valid JSON.
    localStorage.setItem('quivane_broken', '{');
    expect(localStorage.getItem('quivane_seen')).toBe('[1]');
    expect([storage.get('seen'), storage.get('broken')]).toEqual([[1], null]);
  });
});

describe('IndexedDbDriver', () => {
  it('takes a value whose file the browser has lost for one that was never stored', async () => {
    const driver = await IndexedDbDriver.open('spec-lost');
    await driver.write(new Map(Object.entries({ a: 1, lost: 2, z: 3 })));
    const { get } = IDBObjectStore.prototype;
    const failure = new DOMException('The file is missing.', 'NotReadableError');
    const fail = () => {
      throw failure;
    };
    // One lost file fails the read of all values, which sends `entries` to reading them key by
    // key.
    vi.spyOn(IDBObjectStore.prototype, 'getAll').mockImplementation(fail);
    // A function with its own `this`, because the real `get` must be called on the object store.
    vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementation(function (
      this: IDBObjectStore,
      key,
    ) {
      return key === 'lost' ? fail() : get.call(this, key);
    });
    expect([await driver.get('lost'), await driver.entries('')]).toEqual([
      undefined,
      [
        ['a', 1],
        ['z', 3],
      ],
    ]);
  });

  it('holds up no other page once its own is kept for the back button', async () => {
    const [kept, other] = [
      await IndexedDbDriver.open('spec-kept'),
      await IndexedDbDriver.open('spec-kept'),
    ];
    const abort = vi.spyOn(IDBTransaction.prototype, 'abort');
    void kept.get('deck');
    // Sent in the same turn, while the read is still open. An open read would hold up the write of
    // the other connection to the same table.
    window.dispatchEvent(Object.assign(new Event('pagehide'), { persisted: true }));
    expect(abort).toHaveBeenCalledOnce();
    await other.write(new Map([['deck', 1]]));
    expect(await other.get('deck')).toBe(1);
    await other.clear();
  });
});
