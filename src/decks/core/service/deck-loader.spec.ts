/*
 * Tests how decks get into the store, stay there and leave it, through `DecksService` with mocked
 * HTTP and a fake clock. Most tests subscribe first, let pending work run so that the request goes
 * out, and only then answer it, since a reply needs a request that is waiting. `load` does these
 * steps for requests to the bulk endpoint. One deck of the signed-in user and one of somebody else
 * are the base of the test data.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import { AuthService, SyncResults } from '#core';
import { OTHER_USER_ID, pageOf, TEST_USER_ID, mockHttp } from '#core/testing';
import type { Deck } from '../records';
import { buildSavedDeck, startDecks } from '../testing';
import type { DecksService } from './decks-service';

describe('loading decks', () => {
  const own = buildSavedDeck(TEST_USER_ID, { id: 'own' });
  const foreign = buildSavedDeck(OTHER_USER_ID, { id: 'foreign' });
  let decks: DecksService;

  // With 0 it runs pending promises and due timers while the clock stands still, so times taken
  // before and after are equal.
  const pass = (millis = 0) => vi.advanceTimersByTimeAsync(millis);

  /** Subscribes, and answers the request for decks. Gives the ids asked for and the first value. */
  async function load<T>(stream$: Observable<T>, ...docs: Deck[]) {
    // Subscribes before the reply is given. The error becomes its message at once, so a rejection
    // is never left unhandled and tests can compare it as a value.
    const first = firstValueFrom(stream$).catch((error: Error) => error.message);
    await pass();
    const { ids } = mockHttp.reply('POST /decks/bulk', { docs }).body;
    return { ids, value: await first };
  }

  beforeEach(async () => {
    vi.useFakeTimers();
    vi.spyOn(console, 'error').mockReturnValue();
    ({ decks } = await startDecks());
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('fetches decks in the order asked for, and from then on only those outside the sync', async () => {
    const { value } = await load(decks.loadDecks$(['foreign', 'own']), own, foreign);
    // The reply has the decks the other way round, so this shows that the order of the ids counts.
    // `new Date()` is exact because the clock is faked.
    expect(value).toEqual([foreign, own].map((deck) => ({ ...deck, queried: new Date() })));
    expect(['own', 'foreign'].map((id) => decks.query.getSyncState(id))).toEqual([
      'SYNCED',
      'DISABLED',
    ]);

    // No reply is given here: a deck under sync comes straight from the store.
    expect(await firstValueFrom(decks.loadDeck('own'))).toMatchObject(own);
    // No time has passed since the first fetch, so the deck isn't due and the request carries no
    // ids.
    expect(await load(decks.loadDeck('foreign', { debounce: 2000 }))).toMatchObject({
      ids: [],
      value: foreign,
    });
    // The age must exceed the debounce: 2001 is more than 2000, so the deck is asked for again.
    vi.setSystemTime(Date.now() + 2001);
    expect((await load(decks.loadDeck('foreign', { debounce: 2000 }))).ids).toEqual(['foreign']);
  });

  it('gives nothing for an unknown deck, or fails when asked to', async () => {
    expect((await load(decks.loadDeck('gone'))).value).toBeUndefined();
    expect((await load(decks.loadDecks$(['own', 'gone'], { errorOnFail: true }), own)).value).toBe(
      'Could not locate some or all requested decks by ID: ["gone"]',
    );
  });

  it("drops another's deck that the back end no longer shows, and no other copy", async () => {
    // Three copies that must survive: one gets an edit below, one comes from Arena, and one was
    // queried just now, so the debounce leaves it out of the last request.
    const [edited, arena, recent] = [
      { ...foreign, id: 'edited' },
      { ...foreign, id: 'arena', source: 'arena' },
      { ...foreign, id: 'recent', queried: new Date() },
    ];
    const all = [own, foreign, edited, arena, recent];
    const ids = all.map(({ id }) => id);
    decks.storeDecks(all);
    decks.updateDeck({ id: 'edited', name: 'Edited' });

    const page = 'POST /decks/bulk';
    // None of these answers proves that a deck is gone: no connection, a 404, a reply without a
    // list, and an empty page that names a next one.
    for (const answer of [
      () => mockHttp.fail(page, 0),
      () => mockHttp.fail(page, 404, 'Blocked'),
      () => mockHttp.reply(page, {}),
      () => mockHttp.reply(page, pageOf([], { nextPage: 2 })),
    ]) {
      decks.loadDecks$(ids, { force: true }).subscribe();
      await pass();
      answer();
      expect(decks.query.getValue().ids).toEqual(ids);
    }
    // Listens before the load, so that no id is missed.
    const hidden: string[] = [];
    TestBed.inject(SyncResults).markedForDeletion$.subscribe((id) => hidden.push(id));
    await load(decks.loadDecks$(ids, { force: true, debounce: 2000 }));
    expect(decks.query.getValue().ids).toEqual(['own', 'edited', 'arena', 'recent']);
    expect(hidden).toEqual(['foreign']);
  });

  it('can keep a deck out of the store', async () => {
    // `errorOnFail` doesn't fail here, although the store lacks the deck, because a fetched deck
    // counts as located.
    expect(
      (await load(decks.loadDeck('foreign', { skipStorage: true, errorOnFail: true }), foreign))
        .value,
    ).toMatchObject(foreign);
    expect(decks.query.getCount()).toBe(0);
  });

  it('lets no copy replace an edit, but takes it as the head of a deck without one', async () => {
    decks.storeDecks([own]);
    // Without edits, the fetched version 2 takes the place of the stored deck and doesn't make it
    // dirty.
    await load(decks.loadDeck('own', { force: true }), { ...own, name: 'Newer', version: 2 });
    expect([decks.query.getEntity('own')?.name, decks.isDirty('own')]).toEqual(['Newer', false]);

    decks.updateDeck({ id: 'own', name: 'Edited' });
    // Now there is an edit on top of version 2, so the fetched version 3 changes neither the name
    // nor the version.
    const { value } = await load(decks.loadDeck('own', { force: true }), { ...own, version: 3 });
    expect(value).toMatchObject({ name: 'Edited', version: 2 });
  });

  it('drops a reply that comes after the user has left', async () => {
    const first = firstValueFrom(decks.loadDeck('own'));
    await pass();
    // Signing out falls between request and reply, so the private deck must reach neither the
    // subscriber nor the store.
    TestBed.inject(AuthService).removeAuthenticated();
    mockHttp.reply('POST /decks/bulk', { docs: [{ ...own, private: true }] });
    expect([await first, decks.query.getCount()]).toEqual([undefined, 0]);
  });

  it('encodes ids in paths', () => {
    // Left as they are, the slash and the question mark would change the path and the query of the
    // request.
    decks.loadDeckChanges('../users?x').subscribe();
    expect(mockHttp.pending()).toContain('GET /decks/..%2Fusers%3Fx/changes?page=1&limit=50');
  });

  it('stores nothing of a listing that breaks off, and ends its loading', async () => {
    const failure = decks.loadUserDecks().catch(() => 'failed');
    await pass();
    expect(decks.query.getValue().loading).toBe(true);
    // The first page is good and names a second, which then comes without a list. The deck of the
    // first page must not be stored either.
    mockHttp.reply(
      `GET /users/${TEST_USER_ID}/decks?page=1&limit=50`,
      pageOf([own], { nextPage: 2, totalDocs: 2 }),
    );
    mockHttp.reply(`GET /users/${TEST_USER_ID}/decks?page=2&limit=50`, {});
    expect(await failure).toBe('failed');
    expect(decks.query.getValue()).toMatchObject({ loading: false, ids: [] });
  });

  it('keeps the decks of Arena outside the sync, with their records', async () => {
    const loaded = decks.loadUserArenaDecks();
    await pass();
    mockHttp.reply(`GET /users/${TEST_USER_ID}/arena/accounts`, pageOf([{ arenaUserId: 'Ada#1' }]));
    mockHttp.reply('GET /arena/users/Ada%231/decks?page=1&limit=100', pageOf([own]));
    await loaded;

    const record = { wins: 3, losses: 0, draws: 0 };
    // The second record lacks losses and draws, so the call gives the default of 0 wins, and the
    // stored record stays the first one, as checked below.
    for (const [doc, wins] of [
      [record, 3],
      [{ wins: 9 }, 0],
    ] as const) {
      const read = decks.loadDeckWinRate('own');
      mockHttp.reply('GET /decks/own/arena-winrate', { doc });
      expect((await read).wins).toBe(wins);
    }
    expect(decks.query.ui.getEntity('own')).toMatchObject({ syncState: 'DISABLED', record });
  });

  it('caches the bracket tags, but not a failure to get them', async () => {
    const [TAGS, tags] = ['GET /decks/brackets/tags', [{ name: 'tutor' }]] as const;
    const failed = firstValueFrom(decks.loadBracketTags$());
    await pass();
    mockHttp.fail(TAGS);
    expect(await failed).toEqual([]);

    // Needs a new request, which shows that the empty answer to the failure wasn't cached. The
    // last call gets no reply and has to be served from the cache.
    decks.loadBracketTags$().subscribe();
    await pass();
    mockHttp.reply(TAGS, pageOf([...tags]));
    await pass();
    expect(await firstValueFrom(decks.loadBracketTags$())).toEqual(tags);
  });

  it('purges all but the latest of the old decks of others', async () => {
    // Each deck is a day newer than the one before; day 0 is the last of December 2019.
    const old = Array.from({ length: 30 }, (_, day) => ({
      ...foreign,
      id: `old-${day}`,
      updated: new Date(2020, 0, day),
    }));
    decks.storeDecks([own, ...old, { ...foreign, id: 'recent', updated: new Date() }]);
    await decks.purgeLRU();
    // By default fewer than 20 old decks are kept, so the newest 19 of the 30 stay and the first
    // 11 go.
    expect(decks.query.getValue().ids).toEqual([
      'own',
      ...old.slice(11).map(({ id }) => id),
      'recent',
    ]);
  });

  it('offers the given deck, the open one or the latest, whichever the user may add to', async () => {
    const [open, latest] = [
      { ...own, id: 'open' },
      { ...own, id: 'latest', updated: new Date() },
    ];
    decks.storeDecks([own, foreign, open, latest]);
    const offered = async (id: string) => (await decks.getRecentUserDeck({ default: id }))?.id;
    // No deck is open yet, so a default that belongs to somebody else gives way to the latest.
    expect([await offered('own'), await offered('foreign')]).toEqual(['own', 'latest']);
    decks.store.setActive('open');
    decks.deleteDeck(own);
    expect([await offered('own'), await offered('foreign')]).toEqual(['latest', 'open']);
    // A filter that refuses all decks leaves nothing to offer, even with a deck open.
    expect(await decks.getRecentUserDeck({ include: () => false })).toBeUndefined();
  });
});
