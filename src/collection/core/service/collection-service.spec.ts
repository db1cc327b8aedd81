/*
 * Runs the collection with its neighbours, such as the sync, the active binder, the precacher and
 * the quick search, against a simulated back end, disk and clock. A case starts the collection
 * with chosen cards and remote binders, acts on it, and lets time pass so that requests go out. It
 * then answers or fails those requests by hand and lets time pass again before it reads the store.
 * That order matters: a reply needs a pending request, and its effect shows only after the timers
 * and promises behind it have run.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, toArray } from 'rxjs';
import { CardSearchClient, listify } from '#cards/core';
import { buildCard, choosePrices } from '#cards/core/testing';
import { AuthService, httpStatusOf, StorageService, SyncState } from '#core';
import { OTHER_USER_ID, pageOf, TEST_USER_ID, mockHttp } from '#core/testing';
import { buildEntry } from '#decks/core/testing';
import { TestDisk } from '#platform/testing';
import { ActiveBinderService } from '../active';
import { BinderPrecacher } from '../pipes';
import { BinderQuickSearch } from '../quick-search';
import { type Binder, SAMPLE_BINDER_IDS } from '../records';
import { statsOf } from '../store';
import { BinderSync } from '../sync';
import { buildBinder, buildSavedBinder, LIST_BINDERS, startCollection } from '../testing';

/**
 * The card counts as queried at the very time of the pinned clock, so its price is fresh until a
 * case moves the clock on.
 */
const priced = (name: string, market: number) =>
  buildCard({
    name,
    queried: new Date('2025-05-05'),
    prices: { tcgplayer: { prices: { market } } },
  });
/**
 * These prices give the sums used below: 2 Bolts at 2 are worth 4, and 4 Bears at 0.5 are worth 2.
 */
const cards = [priced('Bolt', 2), priced('Bear', 0.5)];
/**
 * Imp is not among `cards`, so a binder that holds it needs a card request, which a case can fail
 * to get an incomplete population.
 */
const [bolt, bear, unknown] = [buildEntry('Bolt', 2), buildEntry('Bear', 4), buildEntry('Imp', 1)];

/**
 * The value of 4 fits the 2 Bolts, so a valuation at the default prices leaves this binder as it
 * is.
 */
const mine = (fields?: Partial<Binder>) =>
  buildSavedBinder(TEST_USER_ID, [bolt], { value: 4, ...fields });
const theirs = (fields?: Partial<Binder>) =>
  buildSavedBinder(OTHER_USER_ID, [bear], { id: 'theirs', ...fields });
/** An edited binder as a version stored it that knew neither `lineage` nor `sent`. */
const EARLIER_STATE = {
  'state:["collection","ids"]': ['binder'],
  'state:["collection","entities","binder"]': mine({ name: 'Edited' }),
  'state:["UI/collection","ids"]': ['binder'],
  'state:["UI/collection","entities","binder","id"]': 'binder',
  'state:["UI/collection","entities","binder","selectedCards"]': {},
  'state:["UI/collection","entities","binder","syncState"]': 'SYNCED',
  'state:["UI/collection","entities","binder","head"]': mine(),
};
const SAVE = `PUT /users/${TEST_USER_ID}/binders/binder` as const;

/**
 * Even a single millisecond lets due timers and the promises chained to them run, which is enough
 * for a request to be sent or a reply to be taken in.
 */
const pass = (millis = 1) => vi.advanceTimersByTimeAsync(millis);
/**
 * Card requests can be pending at the same time, so they are filtered out before the list is
 * compared.
 */
const binderRequests = () => mockHttp.pending().filter((line) => line.includes('/binders'));

/** Plays a device that cannot reach the catalogue. */
async function failCardRequests(): Promise<void> {
  vi.spyOn(console, 'error').mockReturnValue();
  // The requests must be open before they can be matched, and the second wait lets the failure
  // reach whoever asked for the cards.
  await pass();
  const open = TestBed.inject(HttpTestingController).match(({ url }) => url.includes('/cards'));
  for (const request of open) request.error(new ProgressEvent('error'));
  await pass();
}

async function start(options: Parameters<typeof startCollection>[0] = {}) {
  const started = await startCollection({ cards, ...options });
  // The cast hides that an id which is not stored gives undefined.
  const stored = (id = 'binder') => started.collection.query.getEntity(id) as Binder;
  return { ...started, stored };
}

beforeEach(() => void vi.useFakeTimers({ now: new Date('2025-05-05') }));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('CollectionService', () => {
  it('keeps uncommitted edits over a restart, and forgets the binders at a sign-out', async () => {
    const disk = new TestDisk();
    // This state calls the binder synced, but its name differs from that of `head`. The difference
    // alone has to make it count as edited after the start.
    await disk.main.write(new Map(Object.entries(EARLIER_STATE)));
    const first = await start({ disk, remote: [mine()] });
    expect([first.collection.isDirty('binder'), first.stored().name]).toEqual([true, 'Edited']);
    first.collection.discardChanges('binder');
    // A change of `notes` alone does not make the binder dirty, while the added card below does.
    first.collection.updateBinder({ id: 'binder', notes: 'No edit by itself' });
    expect(first.collection.isDirty('binder')).toBe(false);
    first.collection.updateBinderCardAdd('binder', bear, 1);
    // The second start reads the same disk, so the state has to be written out first, or the added
    // card could be missing there.
    await TestBed.inject(StorageService).flush();

    const { collection, stored } = await start({ disk, remote: [mine()] });
    // The 2 Bolts and the 1 added Bear make 3, although the remote copy still has only 2 cards.
    expect([collection.isDirty('binder'), stored().totalCards]).toEqual([true, 3]);
    TestBed.inject(AuthService).removeAuthenticated();
    expect(collection.query.getAll()).toEqual([]);
  });

  it('discards content only: what was absent goes, and the version stays', async () => {
    const { collection, stored } = await start({ remote: [mine()] });
    const earlier = stored();
    collection.updateBinder({ ...earlier, description: 'First words' });
    // A version set in the store stands for what a sync brings in. It is no content, so discarding
    // edits must not turn it back.
    collection.store.update('binder', { version: 5 });
    collection.discardChanges('binder');
    expect(stored()).toEqual({ ...earlier, version: 5 });

    collection.updateBinder({ ...earlier, tags: ['new'] });
    collection.updateBinderCardAdd('binder', bear, 1);
    // `earlier` carries its own older version, yet only the tags and cards go back to it, and the
    // version remains 5.
    collection.restoreContent(earlier);
    expect(stored()).toEqual({ ...earlier, version: 5 });
  });

  it('removes all cards before a sync ends, and none that are added after', async () => {
    const { collection, stored } = await start({ remote: [mine()] });
    // A sync asked for too soon after the start is put off, and then no listing would be pending
    // for the reply below.
    await pass(3000);
    void collection.syncBinders();
    await pass();
    // The removal is not awaited, and the Bear is added while the listing is still open. A removal
    // that waited for the sync to end would take the Bear with it.
    void collection.removeAllCards(stored());
    collection.updateBinderCardAdd('binder', bear, 1);
    mockHttp.reply(LIST_BINDERS, pageOf([mine()]));
    await pass();
    expect(listify(stored().cards)).toMatchObject([{ id: 'bear', quantity: 1 }]);
    // The removal was an edit like others, so discarding brings back the 2 Bolts.
    collection.discardChanges('binder');
    expect(stored().totalCards).toBe(2);
  });

  it('never takes a populated binder or a search hit for the entries that it holds', async () => {
    const { collection, stored } = await start({ signedIn: false });
    collection.store.put(buildBinder([bolt, unknown], { featuredCard: unknown }));
    const before = stored();
    // The request for Imp fails, so the populated binder holds Bolt with its card fields and lacks
    // Imp. Stored as it is, it would lose an entry and blow up the others.
    const populated = firstValueFrom(collection.populateBinder$(before));
    await failCardRequests();
    expect(listify((await populated).cards)).toMatchObject([{ name: 'Bolt', quantity: 2 }]);
    const [hit] = await firstValueFrom(
      TestBed.inject(BinderQuickSearch).getQuickSearchResults('test'),
    );

    // Both objects are copies made for display, and passing them back as an update must leave each
    // stored entry unchanged.
    collection.updateBinder(await populated);
    collection.updateBinder(hit?.binder as Binder);
    expect(stored()).toEqual(before);
    collection.updateBinderCardRemove('binder', bolt);
    // Although the populated copy lacks Imp and carries card fields, restoring from it gives
    // exactly the entries from before the removal.
    collection.restoreContent(await populated);
    expect(stored()).toEqual(before);

    // The new binder too gets both entries, including the Imp that the populated cards do not
    // show. The id is cleared because a binder with one is rejected.
    const copy = await collection.createBinder({ ...(await populated), id: undefined });
    expect(copy.cards).toEqual(before.cards);
  });

  it('brings back all cards of a binder that was deleted from the results of a search', async () => {
    const { collection } = await start({ remote: [mine()] });
    const [hit] = await firstValueFrom(
      TestBed.inject(BinderQuickSearch).getQuickSearchResults('test'),
    );
    await collection.deleteBinder(hit?.binder as Binder);
    // Called on the sync itself, the listing is requested without the delay that `syncBinders` can
    // have shortly after the start.
    void TestBed.inject(BinderSync).sync();
    await pass();
    // The back end still lists the binder, and that must not bring it back: the delete request
    // goes out after this reply.
    mockHttp.reply(LIST_BINDERS, pageOf([mine()]));
    await pass();
    mockHttp.reply(`DELETE /users/${TEST_USER_ID}/binders/binder`, {});
    await pass();

    const restored = await collection.restore(hit?.binder as Binder);
    // The old id has been deleted at the back end, so the binder returns under a new one, with all
    // of its cards.
    expect(restored.id).not.toBe('binder');
    expect(restored).toMatchObject({ cards: mine().cards, totalCards: 2 });
  });

  it('stores new binders without anything of the back end or of the card records', async () => {
    const { collection } = await start();
    // The entry is mixed with a whole card record and the binder has a checksum. Neither may be
    // left in the created binder, which has to equal a plain one apart from its id.
    const { id: _id, ...copy } = buildSavedBinder(OTHER_USER_ID, [{ ...cards[0], ...bolt }], {
      checksum: 'c',
    });
    const created = await collection.createBinder(copy);
    expect(created).toEqual({ ...buildBinder([bolt]), id: created.id });
    expect(collection.query.getSyncState(created.id)).toBe('NEW');
    await expect(collection.createBinder(created)).rejects.toThrow('Binder already has ID.');
    await expect(collection.deleteBinder({ ...created, builtin: true })).rejects.toThrow(
      'built-in',
    );

    const trade = await collection.createTradeBinder('trade', { name: 'Giving' });
    collection.updateBinderCardAdd(trade.id, bolt, 1);
    // Committing a trade binder does not put it under sync, so its state stays disabled.
    void collection.commitChanges(trade.id);
    expect(collection.query.getSyncState(trade.id)).toBe('DISABLED');
  });

  it('makes up for a sync that was asked for inside the window', async () => {
    const { collection } = await start();
    // At 1000 ms the call falls inside the window. It is not dropped but put off: nothing is sent
    // for 2999 ms, and the listing goes out with the next one.
    await pass(1000);
    await collection.syncBinders();
    await pass(2999);
    expect(binderRequests()).toEqual([]);
    await pass();
    expect(binderRequests()).toEqual([LIST_BINDERS]);
  });

  it('keeps cards that are added while a save runs, and sends a commit made meanwhile', async () => {
    const { collection, stored } = await start();
    TestBed.inject(BinderSync).add(buildBinder([bolt]));
    void collection.commitChanges('binder');
    await pass();
    // The commit first asks for the listing. Only once that has come back empty is the binder
    // itself sent.
    mockHttp.reply(LIST_BINDERS, pageOf([]));
    await pass();
    // The save is under way with 2 Bolts only, so its reply knows nothing of these 4 Bears and
    // must not overwrite them.
    collection.updateBinderCardAdd('binder', bear, 4);
    void collection.commitChanges('binder');
    mockHttp.reply(SAVE, { doc: mine() });
    await pass();
    // The version comes from the reply and the cards from the store: 2 + 4 copies, worth 4 + 2.
    expect(stored()).toMatchObject({ version: 1, totalCards: 6, value: 6 });
    // The second commit is not lost in the running save: the binder is still to be sent, and a new
    // round has begun with its listing.
    expect([collection.query.getSyncState('binder'), binderRequests()]).toEqual([
      'DIRTY',
      [LIST_BINDERS],
    ]);
  });

  it('deletes nothing when the listing comes without its documents', async () => {
    const { collection, stored } = await start({ remote: [mine()] });
    void TestBed.inject(BinderSync).sync();
    await pass();
    // A reply without documents differs from an empty page. Read as an empty one, it would make
    // the synced binder look deleted elsewhere.
    mockHttp.reply(LIST_BINDERS, {});
    await pass();
    expect([stored().id, collection.query.getSyncState('binder')]).toEqual(['binder', 'SYNCED']);
  });

  it("puts an own binder from a link under sync, and fetches other people's every time", async () => {
    const { collection } = await start();
    const load = async (copy: Binder) => {
      const loaded = firstValueFrom(collection.loadBinderById(copy.id));
      await pass();
      // An own binder that is stored sends no request, and a reply without a pending request would
      // fail, hence the condition.
      if (binderRequests().length) mockHttp.reply(`GET /binders/${copy.id}`, { doc: copy });
      return [
        (await loaded)?.name,
        collection.query.getSyncState(copy.id),
        collection.isDirty(copy.id),
      ];
    };
    expect(await load(mine({ name: undefined }))).toEqual(['Un-named Binder', 'SYNCED', false]);
    // The stored copy is shown without a request, so the new name never arrives.
    expect(await load(mine({ name: 'Not fetched' }))).toEqual(['Un-named Binder', 'SYNCED', false]);
    await load(theirs());
    // Another's binder is fetched although it is stored, so its new name is seen at once. It stays
    // outside the sync.
    expect(await load(theirs({ name: 'Renamed' }))).toEqual(['Renamed', 'DISABLED', false]);

    vi.spyOn(console, 'error').mockReturnValue();
    const outcomeOf = async (id: string) => {
      const loaded = firstValueFrom(collection.loadBinderById(id, { errorOnFail: true }));
      // Both outcomes become plain values before the request is failed, so the rejection never
      // stands unhandled while time passes.
      const outcome = loaded.then((binder) => binder?.name, httpStatusOf);
      await pass();
      mockHttp.fail(`GET /binders/${id}`, 500);
      return outcome;
    };
    // With `errorOnFail` a failed request still gives the stored copy if there is one. Only the
    // binder that isn't stored passes on the 500.
    expect([await outcomeOf('theirs'), await outcomeOf('unknown')]).toEqual(['Renamed', 500]);

    collection.loadBinders$(['binder', 'theirs', 'a/b']).subscribe();
    await pass();
    // The own binder is left out of the bulk request, because the sync keeps it current.
    expect(mockHttp.reply('POST /binders/bulk', pageOf([])).body).toEqual({
      ids: ['theirs', 'a/b'],
    });
    collection.loadBinder('a/b').subscribe();
    await pass();
    // The slash in the id must be encoded, or it would be read as a further part of the path.
    expect(binderRequests()).toEqual(['GET /binders/a%2Fb']);
  });

  it("drops another's binder that the back end no longer shows, but not a trade's", async () => {
    const { collection } = await start();
    const trade = await collection.createTradeBinder('trade');
    collection.storeBinders([theirs()]);
    const load = async (id: string, reply: object) => {
      const loaded = firstValueFrom(collection.loadBinderById(id));
      await pass();
      mockHttp.reply(`GET /binders/${id}`, reply);
      return (await loaded)?.id;
    };
    // A reply without `doc` says nothing about the binder, so the stored copy stays. An explicit
    // null says that it is gone and removes it.
    expect(await load('theirs', {})).toBe('theirs');
    expect(await load('theirs', { doc: null })).toBeUndefined();
    // The same null leaves a trade binder in the store.
    expect(await load(trade.id, { doc: null })).toBe(trade.id);
  });

  it('does not cache the failure to load the sample binders', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { collection } = await start({ signedIn: false });
    const failed = firstValueFrom(collection.loadSampleBinders$());
    await pass();
    mockHttp.fail('POST /binders/bulk');
    expect(await failed).toEqual([]);
    // A second request has to be pending here. Had the empty result been cached, nothing would be
    // sent and the reply below would fail.
    const loaded = firstValueFrom(collection.loadSampleBinders$());
    await pass();
    mockHttp.reply('POST /binders/bulk', pageOf(SAMPLE_BINDER_IDS.map((id) => theirs({ id }))));
    expect(await loaded).toHaveLength(2);
  });

  it("purges only other people's binders that have been left alone", async () => {
    const { collection } = await start({ remote: [mine()] });
    collection.storeBinders(['old', 'edited', 'fresh'].map((id) => theirs({ id })));
    collection.storeBinders([theirs({ id: 'trade', source: 'trade' })]);
    // Stored directly and without an owner, this binder is as old as the others but is not purged.
    collection.store.put(buildBinder([], { id: 'ownerless' }));
    collection.updateBinderCardAdd('edited', bolt, 1);
    // Setting the time ages the visits by more than the default week without running any timers.
    // Only `fresh` is then stored again, which renews it.
    vi.setSystemTime(new Date('2025-06-05'));
    collection.storeBinders([theirs({ id: 'fresh', name: 'Fetched again' })]);
    await collection.purgeLRU();
    // Of the binders left alone, `old` is the only one that is another's, unedited and not part of
    // a trade, so it alone goes.
    expect(collection.query.getValue().ids).toEqual([
      'binder',
      'edited',
      'fresh',
      'trade',
      'ownerless',
    ]);
  });

  it('values a binder once at a time, and never by a part of its cards', async () => {
    const { collection, stored } = await start({ remote: [mine({ value: 0, totalCards: 0 })] });
    await pass();
    // The remote copy came with zeros, and the totals were worked out after it was stored.
    // Correcting them is no edit, so the binder stays clean.
    expect(stored()).toMatchObject({ value: 4, totalCards: 2 });
    expect(collection.isDirty('binder')).toBe(false);

    collection.updateBinderCardQuantityDifferences('binder', [
      { card: bear, delta: 4 },
      { card: unknown, delta: 1 },
    ]);
    const run = collection.updateBinderTotals(stored());
    // Identity shows that the second call joined the first run instead of starting another.
    expect(collection.updateBinderTotals(stored())).toBe(run);
    await failCardRequests();
    // All 7 copies are counted, but Imp has no price data, so the value stays at the old 4 rather
    // than becoming 6 for a part of the cards.
    expect(await run).toMatchObject({ value: 4, totalCards: 7 });

    // Without Imp the population matches the binder again, and the value becomes 4 + 2.
    collection.updateBinderCardRemove('binder', unknown);
    expect(await collection.updateBinderTotals(stored())).toMatchObject({
      value: 6,
      totalCards: 6,
    });
    const ui = collection.query.ui.getEntity('binder')!;
    // The sums belong to the price source they were made with, so asking for those of another
    // source gives nothing.
    const bySource = ['quivane', 'cardmarket'].map((source) => statsOf(ui, source)?.total);
    expect(bySource).toEqual([6, undefined]);
  });

  it('populates in one pass once the cards are known to be fresh', async () => {
    const { collection } = await start({ signedIn: false });
    // Collecting the emissions until the stream completes shows the number of passes: two at
    // first, one after 500 ms.
    const passes = () => firstValueFrom(collection.populateBinderCards$(mine()).pipe(toArray()));
    expect(await passes()).toHaveLength(2);
    await pass(500);
    expect(await passes()).toMatchObject([[{ name: 'Bolt', refId: bolt.refId }]]);
  });
});

describe('CollectionQuery', () => {
  it("tells the active binders from those under sync and from other people's", async () => {
    const { collection } = await start({ remote: [mine(), mine({ id: 'deleted' })] });
    const { query } = collection;
    // `local` is stored with a total of 0 although it holds 4 Bears, so the sum of 6 below depends
    // on its entries being counted.
    collection.store.put([buildBinder([bear], { id: 'local', totalCards: 0 }), theirs()]);
    collection.updateBinderUI('deleted', { syncState: SyncState.Deleting });
    expect(await firstValueFrom(query.selectActiveBinders$)).toMatchObject([
      { id: 'binder' },
      { id: 'local' },
    ]);
    expect(await firstValueFrom(query.selectTotalCardCount$)).toBe(6);
    // Bolt is in both remote binders and is listed once. The Bear of `local`, which is active but
    // not under sync, is missing.
    expect(await firstValueFrom(query.selectOracleIds$({ type: ' HAVES' }))).toEqual([
      'oracle-bolt',
    ]);
    // A default that names another's binder is passed over for an own one.
    expect((await collection.getRecentUserBinder({ default: 'theirs' }))?.id).toBe('binder');
  });

  // After the settings come the expected `active` and `inverted`. For `=` the value decides: 0
  // inverts and 1 does not. An unknown mode is inactive even where `results` is true.
  it.each([
    [{ mode: 'custom', operator: '=', value: 0, results: true }, true, true],
    [{ mode: 'custom', operator: '=', value: 1, results: true }, true, false],
    [{ mode: 'custom', operator: 'unknown', results: true }, true, true],
    [{ mode: 'none', results: false }, true, false],
    [{ mode: 'unknown', results: true }, false, false],
  ])('reads the quantity filter %j', async (settings, active, inverted) => {
    const { collection } = await start({ signedIn: false });
    collection.store.updateQuantityFilter(settings);
    expect(await firstValueFrom(collection.query.selectQuantityFilterState$)).toMatchObject({
      active,
      inverted,
    });
  });
});

describe('ActiveBinderService', () => {
  it('follows the active binder, and is loaded only when its own cards are there', async () => {
    const { collection } = await start({
      remote: [buildSavedBinder(TEST_USER_ID, [{ ...bolt, foil: true }])],
    });
    collection.storeBinders([theirs({ inventoryEnabled: true })]);
    const active = TestBed.inject(ActiveBinderService);
    // Flags and card names go into one list in the order they arrive, and are told apart by type
    // when they are checked.
    const seen: unknown[] = [];
    active.loaded$.subscribe((loaded) => seen.push(loaded));
    active.populatedCards$.subscribe((list) => seen.push(list.map(({ name }) => name).join()));

    collection.store.setActive('binder');
    await pass();
    // The entry came with an old `foil` flag and is given out with the finish in its details.
    expect(await firstValueFrom(active.cards$)).toEqual([{ ...bolt, details: { finish: 'foil' } }]);
    collection.store.setActive('theirs');
    // No time has passed since the switch, so the flag must drop to false at once, before the
    // cards of the new binder are there.
    expect(seen.filter((one) => typeof one === 'boolean')).toEqual([false, true, false]);
    await pass();
    // One list for each binder: the cards of the first never show up again after the switch.
    expect(seen.filter((one) => typeof one === 'string')).toEqual(['Bolt', 'Bear']);
    expect(await firstValueFrom(active.loaded$)).toBe(true);
    // `theirs` has its inventory enabled, but that does not count while another's binder is
    // active.
    expect(await firstValueFrom(active.isInventoryEnabled$)).toBe(false);
  });

  it('counts the copies whose cards could not be loaded, and asks again once online', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { collection } = await start({ signedIn: false });
    collection.storeBinders([buildBinder([bolt, { ...unknown, quantity: 3 }])]);
    const missing: number[] = [];
    TestBed.inject(ActiveBinderService).unloaded$.subscribe((count) => missing.push(count));
    collection.store.setActive('binder');
    await pass();
    // This is looked up anew at each use, because the retry is a different request from the one
    // that failed.
    const cardRequest = () =>
      mockHttp.pending().find((line) => line.includes('/cards')) as `GET /${string}`;
    // Status 0 is what a request gives that never reached a server, as opposed to an error reply.
    mockHttp.fail(cardRequest(), 0);
    await pass();
    window.dispatchEvent(new Event('online'));
    await pass();
    mockHttp.reply(cardRequest(), pageOf([buildCard({ name: 'Imp' })]));
    await pass();
    // The first number counts copies, not entries: one entry of 3 Imps is missing, then none.
    expect(missing).toEqual([3, 0]);
  });

  it('edits an entry whose card has got another oracle id since', async () => {
    // The catalogue now gives another oracle id than the one the entry is stored under, so finding
    // the entry by that id alone would miss it.
    const corrected = cards.map((card) => ({ ...card, oracle_id: 'corrected' }));
    const { collection, stored } = await start({ remote: [mine()], cards: corrected });
    collection.store.setActive('binder');
    const [row] = await firstValueFrom(TestBed.inject(ActiveBinderService).populatedCards$);
    collection.updateBinderCardQuantityDifference('binder', row!, -1);
    expect(stored().totalCards).toBe(1);
  });

  it('drops a removed entry from the selection at once', async () => {
    const { collection } = await start({ remote: [mine()] });
    collection.store.setActive('binder');
    const totals: number[] = [];
    TestBed.inject(ActiveBinderService).selectionTotal$.subscribe((total) => totals.push(total));
    collection.setSelected('binder', {}, bolt);
    // Nothing awaits between removal and check, so the total of the selection has to fall from 2
    // to 0 in the same step.
    collection.updateBinderCardRemove('binder', bolt);
    expect(totals).toEqual([0, 2, 0]);
  });
});

describe('BinderPrecacher', () => {
  it('works through the binders smallest first, once for each content, whatever fails', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { collection } = await start({ signedIn: false });
    // The first valuation fails and later calls reach the real method. The queue must go on, and
    // the failed binder is published nevertheless.
    const totals = vi.spyOn(collection, 'updateBinderTotals').mockRejectedValueOnce(new Error());
    const precacher = TestBed.inject(BinderPrecacher);
    const unsaved = buildBinder([bear], { id: 'unsaved' });
    const published: string[] = [];
    const saved = mine();
    // `unsaved` with 4 cards is queued first, yet `binder` with 2 is published before it.
    for (const binder of [unsaved, saved])
      precacher.precache(binder).subscribe(({ id }) => published.push(id));

    // The first binder is due after 1750 ms and the next one 250 ms later, so the checks stand
    // right at both edges.
    await pass(1749);
    expect(published).toEqual([]);
    await pass(1);
    expect(published).toEqual(['binder']);
    await pass(250);
    expect(published).toEqual(['binder', 'unsaved']);

    // These three calls lead to one more run: the copy of `unsaved` has content that was worked
    // through already, and the two for `binder` share a run. Nobody subscribes, so the work does
    // not depend on a listener.
    for (const binder of [{ ...unsaved }, { ...saved, name: 'Renamed' }, mine()])
      precacher.precache(binder);
    await pass(5000);
    expect(totals.mock.calls.map(([{ id }]) => id)).toEqual(['binder', 'unsaved', 'binder']);
  });

  it('renews old prices, and leaves no sums of another price source', async () => {
    const { collection, stored } = await start({ remote: [mine()] });
    // The clock moves four days past the time the prices were queried, so warming the binder asks
    // for the card again.
    vi.setSystemTime('2025-05-09');
    const answer = of({ doc: priced('Bolt', 3) });
    vi.spyOn(TestBed.inject(CardSearchClient), 'getCardById').mockReturnValue(answer);
    TestBed.inject(BinderPrecacher).warm(stored());
    await pass(2000);
    const stats = () => collection.query.ui.getEntity('binder')?.stats;
    // Two Bolts at the new price of 3 are worth 6, while `total` counts the copies and stays 2.
    expect([stored().value, stats()?.total]).toEqual([6, 2]);
    await choosePrices({ source: 'cardkingdom' });
    // The old sums vanish as soon as another source is chosen, before new ones exist, and come
    // back once the precacher has run again.
    expect(stats()).toBeUndefined();
    await pass(2000);
    expect(stats()?.total).toBe(2);
  });
});

describe('BinderQuickSearch', () => {
  const binders = [
    buildBinder([bolt, buildEntry('Bolt', 1, { id: 'old' })], {
      id: 'a',
      name: 'Red Staples',
      description: 'For trade',
    }),
    buildBinder([], {
      id: 'b',
      name: 'Shoebox',
      tags: ['old', 'red cards'],
      updated: '2025-01-01',
    }),
  ];

  // The rows give the term, the options, and for each hit its id, place, text and, for cards,
  // quantity. `red` keeps the case of the text it was found in, `staples trade` spreads over two
  // fields, and `bol` adds up 2 + 1 copies of two printings. The last row pairs 30 single letters
  // with a name of 500, which a backtracking pattern could not finish in reasonable time.
  it.each([
    [
      'red',
      {},
      [
        ['b', 'tags', 'red'],
        ['a', 'name', 'Red'],
      ],
    ],
    ['red', { limit: 1 }, [['b', 'tags', 'red']]],
    ['staples trade', {}, [['a', 'matched', 'name, description']]],
    ['bol', { cards }, [['a', 'haves', 'Bol', 3]]],
    [' ', {}, []],
    [`${'e '.repeat(30)}!`, { binders: [buildBinder([], { name: 'e'.repeat(500) })] }, []],
  ])('finds %j', async (term, options, expected) => {
    await start({ signedIn: false });
    const hits$ = TestBed.inject(BinderQuickSearch).getQuickSearchResults(term, {
      binders,
      ...options,
    });
    // Only the first match of a hit is compared, and a missing quantity is filtered out, so rows
    // without one have three items.
    const hits = (await firstValueFrom(hits$)).map(({ id, matches: [match], quantity }) =>
      [id, match?.location, match?.exerpt, quantity].filter(Boolean),
    );
    expect(hits).toEqual(expected);
  });
});
