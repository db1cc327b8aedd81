/*
 * Runs the storage service against a test disk and fake timers, with several browser tabs
 * simulated in one page. A tab is an injector with its own registry, cache and service; what tabs
 * share is the test's `disk`, the page's `localStorage` and its window events. The usual course is
 * to open a tab, change a store, let two seconds pass so that the change is written, then open
 * another tab and look at what it restores. Time moves only through `pass`, so a check made
 * without it sees nothing that waits for a timer.
 */
import { createEnvironmentInjector, EnvironmentInjector, ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  EntityQueryWithUI,
  EntityStoreWithUI,
  KeyValueStorages,
  OLDER_MAIN_KEY,
  Store,
  StoreRegistry,
} from '#platform';
import { provideTestStorage, TestDisk } from '#platform/testing';
import { CacheService, CacheStorage } from '../cache';
import { StorageService } from './storage-service';

interface Deck {
  id: string;
  name: string;
}
interface DeckUI {
  id: string;
  editing: boolean;
  syncState?: string;
}

describe('StorageService', () => {
  let disk: TestDisk;
  let tabs: EnvironmentInjector[];
  // The async variant also lets promises settle between timers, which writes that await the disk
  // depend on.
  const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

  // Makes a tab without waiting for its restore, for tests that act before `ready()`. The services
  // are listed as providers so that this injector makes its own instead of sharing those of the
  // parent.
  function createTab() {
    const handleError = vi.fn();
    const injector = createEnvironmentInjector(
      [
        [StoreRegistry, KeyValueStorages, CacheStorage, CacheService, StorageService],
        provideTestStorage(disk),
        { provide: ErrorHandler, useValue: { handleError } },
      ],
      TestBed.inject(EnvironmentInjector),
    );
    tabs.push(injector);
    const registry = injector.get(StoreRegistry);
    const entities = (name: string) => {
      const options = { name, registry, uiDefaults: { editing: false } };
      const store = new EntityStoreWithUI<Deck, DeckUI>({}, options);
      return Object.assign(store, { query: new EntityQueryWithUI(store) });
    };
    return {
      handleError,
      storage: injector.get(StorageService),
      cache: injector.get(CacheService),
      plain: <S extends object>(name: string, initial: S) => new Store(initial, { name, registry }),
      decks: () => entities('decks'),
      playtests: () => entities('simulation'),
    };
  }

  async function openTab() {
    const tab = createTab();
    await tab.storage.ready();
    return tab;
  }

  // Leaves decks on the disk as an earlier run would, each named after its id. The log of writes
  // is emptied afterwards, so that a test sees just its own. The tab that saved them stays open
  // until the test ends.
  async function saveDecks(...ids: string[]) {
    (await openTab()).decks().set(ids.map((id) => ({ id, name: id })));
    await pass(2000);
    disk.main.writes.length = 0;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    disk = new TestDisk();
    tabs = [];
  });

  afterEach(() => {
    // Destroying a tab ends its listeners on window and document; otherwise it would still answer
    // a "pagehide" that a later test sends.
    for (const tab of tabs) tab.destroy();
    localStorage.clear();
    vi.useRealTimers();
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  });

  it('writes each store once it has been quiet for two seconds, and no transient one', async () => {
    const tab = await openTab();
    const [user, cards] = [tab.plain('user', { n: 0 }), tab.plain('cards', { n: 0 })];
    tab.plain('my-dynamic-store-1', { n: 0 }).update({ n: 1 });
    cards.update({ n: 1 });
    for (let n = 1; n <= 10; n++) {
      await pass(100);
      user.update({ n });
    }
    // `cards` last changed at 0 ms and `user` at 1000 ms, so they are due at 2000 and 3000. The
    // clock now goes to 2999, where just `cards` is written, and one more millisecond brings
    // `user`.
    await pass(1999);
    expect(disk.main.writes).toEqual([['state:["cards","n"]']]);
    await pass(1);
    expect(disk.main.writes).toHaveLength(2);
    // A field that the saved state lacks keeps its initial value, so a store can gain fields
    // between versions.
    const later = (await openTab()).plain('user', { n: 0, added: true });
    expect(later.getValue()).toEqual({ n: 10, added: true });
  });

  it('writes a store that is never quiet after ten seconds', async () => {
    const user = (await openTab()).plain('user', { n: 0 });
    for (let n = 1; n <= 15; n++) {
      user.update({ n });
      await pass(1000);
    }
    // Changes come at 0, 1000, 2000 ms and so on, never two seconds apart. The longest wait ends
    // at 10,000 ms, after n = 10 was set at 9000 and before n = 11. The next write is not yet due
    // when the loop ends at 15,000.
    expect(disk.main.values.get('state:["user","n"]')).toBe(10);
  });

  it('writes one deck for one changed deck, together with its UI record', async () => {
    // The ids are out of alphabetical order to show that their order is saved, and `__proto__`
    // would be lost as a key if it were assigned to a plain object.
    await saveDecks('z', '__proto__', 'a');
    const decks = (await openTab()).decks();
    expect([decks.getValue().ids, decks.isLoaded()]).toEqual([['z', '__proto__', 'a'], true]);
    decks.update('a', { name: 'Burn' });
    await pass(2000);
    expect(disk.main.writes.map((keys) => keys.filter((key) => key.includes('entities')))).toEqual([
      ['state:["decks","entities","a"]', 'state:["UI/decks","entities","a","modified"]'],
    ]);
  });

  it('keeps the changes of two tabs', async () => {
    await saveDecks('a', 'b', 'c');
    // Both tabs restore a, b and c before either changes anything, so the second one writes from a
    // state that knows neither x nor the removal of c.
    const [one, two] = [(await openTab()).decks(), (await openTab()).decks()];
    one.upsertMany([
      { id: 'a', name: 'Burn' },
      { id: 'x', name: 'Elves' },
    ]);
    one.ui.update('a', { syncState: 'DIRTY' });
    one.remove('c');
    await pass(2000);
    two.upsertMany([
      { id: 'b', name: 'Tron' },
      { id: 'y', name: 'Mill' },
    ]);
    two.ui.update('a', { editing: true });
    await pass(2000);

    const { query } = (await openTab()).decks();
    expect(query.getAll().map(({ name }) => name)).toEqual(['Burn', 'Tron', 'Mill', 'Elves']);
    // The tabs changed different fields of the same UI record, and neither overwrites the other's.
    expect(query.ui.getEntity('a')).toMatchObject({ syncState: 'DIRTY', editing: true });
  });

  it('can change a UI record that was written after another tab had removed it', async () => {
    await saveDecks('a');
    const [one, two] = [(await openTab()).decks(), (await openTab()).decks()];
    one.remove('a');
    await pass(2000);
    // An update writes just the `modified` field of the UI record, as seen above, so here it lands
    // on a record that is already gone from the disk.
    two.update('a', { name: 'Burn' });
    await pass(2000);

    const { ui, query } = (await openTab()).decks();
    ui.update('a', { syncState: 'DIRTY' });
    expect(query.ui.getEntity('a')?.syncState).toBe('DIRTY');
  });

  it('restores a store made before it was ready, and keeps what that store had got', async () => {
    await saveDecks('a');
    const tab = createTab();
    const decks = tab.decks();
    // The store is filled before the restore. Saved ids come first and the early one follows, both
    // in this store and on the disk.
    decks.add({ id: 'early', name: 'Early' });
    await tab.storage.ready();
    await pass(2000);
    for (const { query } of [decks, (await openTab()).decks()]) {
      expect(query.getValue().ids).toEqual(['a', 'early']);
      expect(query.ui.getCount()).toBe(2);
    }
  });

  it.each([
    ['hidden', () => document.dispatchEvent(new Event('visibilitychange'))],
    ['closed', () => window.dispatchEvent(new Event('pagehide'))],
  ])('starts to write waiting changes the moment the page is %s', async (_, leave) => {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
    (await openTab()).plain('user', { n: 0 }).update({ n: 1 });
    leave();
    // Nothing is awaited after `leave()`, so the write must reach the disk within the event
    // handler itself. A promise or timer before it would fail here.
    expect([...disk.main.values.values()]).toEqual([1]);
  });

  it('makes up for a write that the closing page could not finish, unless it is outdated', async () => {
    await saveDecks('a', 'b', 'c');
    const [closing, staying] = [(await openTab()).decks(), (await openTab()).decks()];
    closing.update(['a', 'b'], { name: 'Burn' });
    closing.remove('c');
    // The first write neither settles nor reaches the disk, as if the page had died during it. The
    // event reaches both tabs, but `staying` has nothing waiting. What the closing tab meant to
    // write must come from the journal: its name for a and the removal of c count, while its name
    // for b gives way to the later "Tron".
    vi.spyOn(disk.main, 'write').mockReturnValueOnce(new Promise(() => undefined));
    window.dispatchEvent(new Event('pagehide'));
    staying.update('b', { name: 'Tron' });
    await pass(2000);

    const { query } = (await openTab()).decks();
    expect(query.getAll().map(({ name }) => name)).toEqual(['Burn', 'Tron']);
    expect(disk.journal.values.size).toBe(0);
  });

  it('takes over what a run without the database has saved, unless the database has it', async () => {
    await saveDecks('a');
    // While this is set, a new tab runs without the database, so it starts empty and its decks go
    // to `localStorage`.
    disk.isForbidden = true;
    const without = (await openTab()).decks();
    expect(without.query.getCount()).toBe(0);
    without.add([
      { id: 'a', name: 'Other' },
      { id: 'b', name: 'Burn' },
    ]);
    await pass(2000);

    disk.isForbidden = false;
    const tab = await openTab();
    expect(tab.decks().query.getAll()).toEqual([
      { id: 'a', name: 'a' },
      { id: 'b', name: 'Burn' },
    ]);
    expect([...tab.storage.leftovers().keys()]).toEqual(['decks', 'UI/decks']);
    await tab.storage.dropLeftovers();
    expect(localStorage.length).toBe(0);
    // Local storage is empty and no time has passed for a delayed write, so b must have been in
    // the database before its leftover was dropped.
    expect((await openTab()).decks().query.getCount()).toBe(2);
  });

  it('writes a deck that met a full disk with the next change of any store', async () => {
    const tab = await openTab();
    disk.main.failure = new Error('The disk is full.');
    tab.decks().add({ id: 'a', name: 'Burn' });
    await pass(2000);
    expect(tab.handleError).toHaveBeenCalledExactlyOnceWith(disk.main.failure);
    disk.main.failure = undefined;
    // The decks have not changed since the failure. The change of another store is what gets them
    // written too.
    tab.plain('user', { n: 0 }).update({ n: 1 });
    await pass(2000);
    expect((await openTab()).decks().query.getEntity('a')?.name).toBe('Burn');
  });

  it('converts the older layout', async () => {
    // The list also names a store without an entry, which must not stop the conversion. A saved
    // `loading: true` comes back as false, and a deck without a UI record gets one from the
    // defaults.
    disk.main.values
      .set(OLDER_MAIN_KEY, ['decks', 'user', 'missing', '$cache'])
      .set('store_decks', { ids: ['a'], entities: { a: { id: 'a', name: 'Burn' } }, loading: true })
      .set('store_user', { n: 7 });
    const tab = await openTab();
    const { query } = tab.decks();
    expect([query.getEntity('a')?.name, query.getValue().loading]).toEqual(['Burn', false]);
    expect(query.ui.getAll()).toEqual([{ id: 'a', editing: false }]);
    expect(tab.plain('user', { n: 0 }).getValue()).toEqual({ n: 7 });
    expect([...disk.main.values.keys()].filter((key) => !key.startsWith('state:'))).toEqual([]);
  });

  it('leaves nothing for the next user, of living stores or others, though the cache fails', async () => {
    await saveDecks('a');
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const tab = await openTab();
    const [user, gone] = [tab.plain('user', { n: 0 }), tab.plain('gone', { n: 0 })];
    for (const store of [user, gone]) store.update({ n: 1 });
    gone.destroy();
    // With the cache disabled, emptying it throws. The error is logged and the storage must still
    // be emptied.
    tab.cache.enableCache(false);

    const cleared = tab.storage.clear();
    // Checked before `cleared` is awaited: the stores are reset at once. The update that follows
    // belongs to the next user and has to survive the rest of the clearing.
    expect([user.getValue().n, tab.decks().query.getCount()]).toEqual([0, 0]);
    user.update({ n: 2 });
    await cleared;
    await pass(2000);
    expect(log).toHaveBeenCalledExactlyOnceWith('Failed to empty caches', expect.any(Error));
    expect(tab.plain('gone', { n: 0 }).getValue().n).toBe(0);
    expect([...disk.main.values]).toEqual([['state:["user","n"]', 2]]);
  });

  it.each([true, false])(
    'spares the life counter when a sign-in has expired, its store living: %s',
    async (isLiving) => {
      await saveDecks('a');
      const game = async () => (await openTab()).plain('life_counter_game', { n: 0 });
      (await game()).update({ n: 1 });
      await pass(2000);
      const tab = await openTab();
      const open = () => tab.plain('life_counter_game', { n: 0 });
      // A store that lives through the clearing keeps its state in memory; otherwise it is opened
      // afterwards and must find its state on the disk.
      const living = isLiving && open();
      await tab.storage.clear('ada');
      expect((living || open()).getValue().n).toBe(1);
      // One value on the disk means that the counter is there and the decks are gone.
      expect([(await game()).getValue().n, disk.main.values.size]).toEqual([1, 1]);

      await tab.storage.clear();
      expect((await game()).getValue().n).toBe(0);
    },
  );

  it.each([
    ['ada', true, ['hers', "a visitor's"]],
    ['ada', false, ['hers', "a visitor's"]],
    ['ben', true, ["a visitor's"]],
    ['ben', false, ["a visitor's"]],
  ])(
    "keeps a visitor's playtests for %s, and Ada's only for her (their store living: %s)",
    async (nextId, isLiving, expected) => {
      (await openTab()).playtests().add({ id: 'hers', name: '' });
      await pass(2000);
      const tab = await openTab();
      const living = isLiving && tab.playtests();
      await tab.storage.clear('ada');
      (living || tab.playtests()).add({ id: "a visitor's", name: '' });
      await pass(2000);
      // The page is closed and opened again before the next sign-in.
      const later = isLiving ? tab : await openTab();
      // With a living store, the same tab still remembers for whom it spared the playtests. A new
      // tab has to read that from the stored notes. For "ben" the noted id "hers" is removed, and
      // the visitor's, made after the clearing, stays.
      await later.storage.claimSpared(nextId);
      expect((living || later.playtests()).getValue().ids).toEqual(expected);
      await pass(2000);
      expect((await openTab()).playtests().getValue().ids).toEqual(expected);
    },
  );

  it.each([
    ['nothing', 'ada', 'hers'],
    ['nothing', 'ben', ''],
    ["a visitor's", 'ben', "a visitor's"],
  ])(
    'after %s was typed into the new tournament, %s finds "%s"',
    async (typed, nextId, expected) => {
      const tab = await openTab();
      // This store is transient, so its text exists in memory alone. Typing replaces the state
      // object, and that is how `claimSpared` tells a visitor's text from the one that was spared.
      const form = tab.plain('dynamic-store-tournament-add', { name: '' });
      form.update({ name: 'hers' });
      await tab.storage.clear('ada');
      if (typed !== 'nothing') form.update({ name: typed });
      await tab.storage.claimSpared(nextId);
      expect(form.getValue().name).toBe(expected);
    },
  );

  it('removes expired cache entries once, 15 seconds after it opened', async () => {
    const tab = await openTab();
    const clearExpired = vi.spyOn(tab.cache, 'clearExpired');
    // A second `ready()` returns the same promise and must not start a second timer.
    await tab.storage.ready();
    await pass(14_999);
    expect(clearExpired).not.toHaveBeenCalled();
    await pass(60_000);
    expect(clearExpired).toHaveBeenCalledOnce();
  });

  it('leaves expired cache entries alone while offline', async () => {
    const tab = await openTab();
    const clearExpired = vi.spyOn(tab.cache, 'clearExpired');
    await tab.storage.ready();
    // The connection is looked at when the timer fires, so going offline after the tab has opened
    // is enough.
    window.dispatchEvent(new Event('offline'));
    await pass(15_000);
    expect(clearExpired).not.toHaveBeenCalled();
  });

  it.each([
    [{ usage: 50, quota: 200 }, [25, 150, 200, 50]],
    [{ usage: 50, quota: 0 }, [-100, -50, 0, 50]],
    [undefined, [-1, -1, -1, -1]],
  ])('reports the estimate %j', async (estimate, figures) => {
    vi.stubGlobal('navigator', { storage: estimate && { estimate: async () => estimate } });
    expect(Object.values(await createTab().storage.getStatus())).toEqual(figures);
  });
});
