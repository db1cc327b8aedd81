/*
 * Runs `DecksService` against a fake clock, a mocked back end and, where a restart matters, an
 * in-memory disk. A test starts the service, answers the listing that the first run asks for, then
 * edits, commits or deletes decks and compares the store, the UI record and the requests still
 * open. `decks` and `errors` are shared by the helpers and set anew at each start, so a helper
 * reads whichever service was started last. Time moves only through `pass`, so a run that waits
 * for a timer needs a matching `pass` before its request can be answered.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { buildCard } from '#cards/core/testing';
import { AuthService, StorageService } from '#core';
import { OTHER_USER_ID, pageOf, signIn, TEST_USER_ID, mockHttp } from '#core/testing';
import { TestDisk } from '#platform/testing';
import { DeckPopulater } from '../population';
import { DeckQuickSearch } from '../quick-search';
import { type Deck, DEFAULT_BRACKET } from '../records';
import { buildDeck, buildEntry, buildPopulatedEntry, buildSavedDeck, startDecks } from '../testing';
import type { DecksService } from './decks-service';

const OWN = `/users/${TEST_USER_ID}/decks` as const;
const LIST = `GET ${OWN}?page=1&limit=50` as const;

/**
 * Two copies under the reference `ref-opt`; the quantity traces below start from this 2.
 */
const opt = buildEntry('Opt', 2);
const saved = buildSavedDeck(TEST_USER_ID, { main: [opt], sb: [buildEntry('Duress')] });

/** An edited deck as a version stored it that knew neither `lineage` nor `sent`. */
const EARLIER_STATE = {
  'state:["decks","ids"]': ['deck'],
  'state:["decks","entities","deck"]': { ...saved, name: 'Edited' },
  'state:["UI/decks","ids"]': ['deck'],
  'state:["UI/decks","entities","deck","id"]': 'deck',
  'state:["UI/decks","entities","deck","editing"]': false,
  'state:["UI/decks","entities","deck","syncState"]': 'SYNCED',
  'state:["UI/decks","entities","deck","modified"]': new Date('2026-12-20'),
  'state:["UI/decks","entities","deck","head"]': saved,
};

let decks: DecksService;
let errors: unknown[];

/**
 * Even with 0 milliseconds this runs the timers that are due and lets pending promise callbacks
 * finish, which is why it stands between an action and its check.
 */
const pass = (millis = 0) => vi.advanceTimersByTimeAsync(millis);
const stored = (id = 'deck') => decks.query.getEntity(id)!;
const uiOf = (id = 'deck') => decks.query.ui.getEntity(id)!;
/**
 * Counts open requests alone: one that has been answered is gone from the result, so an empty
 * array means that nothing is waiting for a reply.
 */
const deckRequests = () => mockHttp.pending().filter((line) => line.includes('/decks'));

async function list(...remote: Deck[]): Promise<void> {
  // Lets a run that was just started send its request, without which there would be nothing to
  // answer. The second `pass` lets the service work the reply into the store.
  await pass();
  mockHttp.reply(LIST, pageOf(remote));
  await pass();
}

/** Answers the open save of a deck as the back end would, and gives its copy. */
async function acceptSave(id = 'deck'): Promise<Deck> {
  const open = mockHttp.expect(`PUT ${OWN}/${id}`);
  // Parsing the serialized body gives a copy that shares nothing with the store. The version then
  // rises by one: a deck sent with version 1 comes back as 2, and one without a version as 1.
  const sent: Deck = JSON.parse(open.request.serializeBody() as string);
  const doc = { ...buildSavedDeck(TEST_USER_ID, sent), version: (sent.version ?? 0) + 1 };
  open.flush({ doc });
  await pass();
  return doc;
}

/** A device whose first run has brought these decks. */
async function startWith(remote: Deck[], disk?: TestDisk): Promise<void> {
  ({ decks, errors } = await startDecks({ disk }));
  // Lasts as long as the service's quiet time after a sign-in, so the first run has asked for the
  // listing when `list` answers it.
  await pass(500);
  await list(...remote);
}

async function findDeck(): Promise<Deck> {
  const [hit] = await firstValueFrom(TestBed.inject(DeckQuickSearch).getQuickSearchResults('test'));
  return hit!.deck;
}

// Being at the top level, this hook runs before the `beforeEach` of each group, so `startWith`
// there already finds the fake clock.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('editing entries', () => {
  beforeEach(() => startWith([saved]));

  it('changes quantities, and says what was really changed', () => {
    // Kept to prove by identity, further down, that an edit of `main` leaves the other zone's
    // array untouched.
    const { sb } = stored();
    const change = (entry = opt, by = 0) =>
      decks.updateDeckCardQuantityDifference('deck', 'main', entry, by);
    // From 2 copies, +1 gives 3. Then -5 can take away just 3, so the delta is -3 and the entry is
    // gone. A further -1 changes nothing, and +1 makes a new entry, the one case here that reports
    // a reference.
    expect(change(opt, 1)).toEqual({ delta: 1, refId: null });
    expect(change(opt, -5)).toEqual({ delta: -3, refId: null });
    expect(change(opt, -1)).toEqual({ delta: 0, refId: null });
    expect(change(opt, 1)).toEqual({ delta: 1, refId: 'ref-opt' });
    // `new Date()` equals the stored time because the fake clock stands still between calls of
    // `pass`.
    expect(stored().main).toEqual([{ ...opt, quantity: 1, details: { added: new Date() } }]);
    expect(stored().sb).toBe(sb);
    expect(decks.updateDeckCardQuantityDifference('unknown', 'main', opt, 1).delta).toBe(0);

    decks.updateDeckCardQuantity('deck', 'main', opt, 0);
    expect(stored().main).toEqual([]);
  });

  it('never gives two entries of a zone one reference', () => {
    // The added entry has another printing but brings the reference of the stored one. It becomes
    // a second entry, so it has to get a reference of its own.
    const added = decks.updateDeckCardAdd('deck', 'main', { ...opt, id: 'reprint' }, 1, {
      details: { finish: 'foil' },
    });
    expect(added.refId).not.toBe(opt.refId);
    expect(stored().main).toEqual([
      opt,
      { ...added, details: { added: new Date(), finish: 'foil' } },
    ]);
  });

  it('merges and clears details without ending a preview, which other edits do', () => {
    decks.setPreviewingChangeVersion('deck', 'change');
    decks.updateDeckCardDetails('deck', 'main', opt, { finish: 'foil', notes: 'Bent' });
    // With `deleteNils` a null removes the key. `toStrictEqual` below checks this, as it tells a
    // missing key from one that is undefined.
    decks.updateDeckCardDetails('deck', 'main', opt, { notes: null }, { deleteNils: true });
    decks.updateDeckCardQuantity('deck', 'main', opt, 3, { preview: true });
    expect(stored().main[0]?.details).toStrictEqual({ finish: 'foil' });
    expect(uiOf().previewChangeId).toBe('change');

    decks.updateDeckCardDetails('deck', 'main', opt, null);
    // This edit has no `preview` option and ends the preview. The quantity of 3 set during the
    // preview stays.
    decks.updateDeckCardVersion('deck', 'main', { ...opt, id: 'reprint' });
    expect(stored().main).toEqual([{ ...opt, id: 'reprint', quantity: 3 }]);
    expect(uiOf().previewChangeId).toBeNull();
  });

  // Each row gives the format, the edited zone and the printing expected in each zone afterwards.
  // In `commander` a change in `main` reaches `command` too but not `maybe`; in `modern` a change
  // in `command` stays there.
  it.each([
    ['commander', 'main', { command: 'new', main: 'new', maybe: 'opt' }],
    ['commander', 'maybe', { command: 'opt', main: 'opt', maybe: 'new' }],
    ['modern', 'command', { command: 'new', main: 'opt', maybe: 'opt' }],
  ] as const)(
    'in %s, changes a printing in %s together with its twin',
    (format, zone, printings) => {
      // `main` already holds the entry, so all three zones now share one card and one reference,
      // and the zone alone tells them apart.
      decks.updateDeck({ id: 'deck', format, command: [opt], maybe: [opt] });
      decks.updateDeckCardMetadata('deck', { ...opt, id: 'new', zone }, { details: { face: 1 } });
      for (const key of ['command', 'main', 'maybe'] as const) {
        const details = printings[key] === 'new' ? { face: 1 } : undefined;
        expect(stored()[key]).toEqual([{ ...opt, id: printings[key], details }]);
      }
    },
  );

  it('refuses what it cannot address, and changes nothing', () => {
    const before = stored();
    expect(() => decks.updateDeckCardRemove('deck', 'main', { ...opt, refId: undefined })).toThrow(
      'Ref ID is required.',
    );
    // The first deck is valid and is written before the second one throws. That the store still
    // holds the very same object at the end shows that the transaction took the new name back.
    expect(() => decks.updateDecks([{ id: 'deck', name: 'Half' }, {}])).toThrow(
      'Deck ID required for update',
    );
    expect(() => decks.createDeck(saved)).toThrow('Deck already has ID. Use .cloneDeck() instead.');
    expect(stored()).toBe(before);
  });
});

describe('copies that are only for display', () => {
  const whole = { ...saved, main: [{ ...opt, foil: true }], featuredCard: buildEntry('Duress') };
  // The population has no Duress, and its Opt is nonfoil while the entry is foil, so the populated
  // copy differs from the stored deck.
  const populated = () =>
    TestBed.inject(DeckPopulater).populateDeckStatic(whole, {
      population: [buildCard({ name: 'Opt', nonfoil: true })],
    });

  it.each<[string, () => Deck | Promise<Deck>]>([
    ['a deck of which a card was not found', populated],
    ['a search hit', findDeck],
  ])('lose no card when %s is written back, copied or gone back to', async (_, show) => {
    await startWith([whole]);
    const shown = await show();
    const { main, sb } = whole;
    // Makes sure that the copy really lacks the sideboard card; otherwise the checks below would
    // prove nothing.
    expect(shown.sb).toEqual([]);

    decks.updateDeck({ ...shown, name: 'Renamed' });
    // A zone given as undefined counts as not given, so it does not empty the stored one.
    decks.updateDeck({ id: 'deck', main: undefined });
    expect(stored()).toEqual({ ...whole, name: 'Renamed' });

    expect(decks.createDeck({ ...shown, id: undefined })).toMatchObject({ main, sb });
    decks.updateDeckCardRemove('deck', 'main', opt);
    // The shown copy has an empty sideboard, yet going back to it brings back both the removed
    // card and the full `sb`.
    decks.restoreContent(shown);
    expect(stored()).toMatchObject({ main, sb });
  });
});

describe('commits and sync', () => {
  it('sends a deck made by a visitor after the sign-in, and empties the store at the sign-out', async () => {
    ({ decks } = await startDecks({ signedIn: false }));
    const { id, ...created } = decks.createDeck({ name: 'First' });
    expect(created).toEqual({ name: 'First', main: [], sb: [], command: [], maybe: [] });
    await decks.syncDecks();

    await signIn();
    // Covers the three seconds in which a further sync request is ignored as well as the 500
    // milliseconds of quiet after the sign-in.
    await pass(3500);
    await list();
    // Made after the listing but before the save is answered. The answer must not drop this card,
    // so the deck ends up synced and dirty at once: the two states are independent.
    decks.updateDeckCardAdd(id, 'main', opt, 1);
    await acceptSave(id);
    expect(stored(id)).toMatchObject({ sourceId: TEST_USER_ID, version: 1, main: [{ id: 'opt' }] });
    expect([uiOf(id).syncState, decks.isDirty(id)]).toEqual(['SYNCED', true]);

    TestBed.inject(AuthService).removeAuthenticated();
    expect(decks.query.getCount()).toBe(0);
  });

  it('keeps edits over a restart, and discards them whole', async () => {
    const disk = new TestDisk();
    await disk.main.write(new Map(Object.entries(EARLIER_STATE)));
    await startWith([saved], disk);
    expect([decks.isDirty('deck'), stored().name]).toEqual([true, 'Edited']);
    decks.updateDeck({ id: 'deck', description: 'A first one' });
    decks.updateTier(saved, '3');
    // Forces the state onto the disk, from which the next start reads it back.
    await TestBed.inject(StorageService).flush();

    await startWith([saved], disk);
    expect([decks.isDirty('deck'), stored().details]).toEqual([true, { tier: 3 }]);
    // Name, description and tier were edited in two sessions, the first even under the earlier
    // state. One discard takes back all three.
    decks.discardChanges('deck');
    expect([decks.isDirty('deck'), stored()]).toEqual([false, saved]);
  });

  it('sends a commit made during a save, and is not set back by a page’s old copy', async () => {
    await startWith([saved]);
    decks.updateDeck({ ...saved, name: 'Second' });
    void decks.commitChanges('deck');
    // Checked without a `pass`: the commit itself is immediate, and only the sending is left to
    // the run.
    expect([decks.isDirty('deck'), uiOf().syncState]).toEqual([false, 'DIRTY']);
    await list(saved);

    decks.updateDeck({ ...saved, name: 'Third' });
    // Commits while the save of `Second` is still open. That save answers with version 2, its copy
    // is then listed, and `Third` goes out on top of it and comes back as version 3.
    void decks.commitChanges('deck');
    await list(await acceptSave());
    expect(await acceptSave()).toMatchObject({ name: 'Third', version: 3 });

    // This copy still carries the version from the start. Its name is taken over but its version
    // is ignored, so the stored 3 stays.
    decks.updateDeck(saved);
    expect(stored()).toMatchObject({ name: saved.name, version: 3 });
    expect(errors).toEqual([]);
  });

  it.each([
    ['resolveConflictOurs', 'Ours'],
    ['resolveConflictTheirs', 'Theirs'],
  ] as const)('holds a conflict until %s', async (resolve, name) => {
    const theirs = { ...saved, name: 'Theirs', version: 2 };
    await startWith([saved]);
    decks.updateDeck({ id: 'deck', name: 'Ours' });
    void decks.commitChanges('deck');
    // The listed version 2 is ahead of the one that the edit was based on, so the run marks the
    // deck and sends no save.
    await list(theirs);
    expect([uiOf().syncState, stored().name, deckRequests()]).toEqual(['OBSOLETE', 'Ours', []]);

    void decks[resolve](stored());
    await pass();
    // Both ways of resolving first fetch the back end's current deck. Only `Ours` is followed by a
    // save.
    mockHttp.reply('GET /decks/deck', { doc: theirs });
    await pass();
    if (name === 'Ours') await acceptSave();
    expect([uiOf().syncState, stored().name, decks.isDirty('deck')]).toEqual([
      'SYNCED',
      name,
      false,
    ]);
  });

  it('brings a deck back under a new id when its deletion is undone after the run', async () => {
    await startWith([saved]);
    await pass(3000);
    // The page's copy is from before the last edit.
    decks.updateDeckCardQuantity('deck', 'main', opt, 4);
    // The argument still has quantity 2 while the store has 4. The last check finds 4 in the new
    // deck, so the restored content comes from the store and not from the page's copy.
    decks.deleteDeck(saved);
    void decks.syncDecks();
    await pass();
    await list(saved);
    mockHttp.reply(`DELETE ${OWN}/deck`, {});
    await pass();

    const restored = await decks.restore(saved);
    expect(restored.id).not.toBe('deck');
    await pass(3000);
    void decks.syncDecks();
    await list();
    expect((await acceptSave(restored.id)).main).toEqual([{ ...opt, quantity: 4 }]);
  });

  it('deletes nothing over a listing that it cannot read, and settles every call', async () => {
    await startWith([saved]);
    await pass(3000);
    // The second call falls within three seconds of the first and starts no run, but its promise
    // has to settle as well.
    const calls = Promise.all([decks.syncDecks(), decks.syncDecks()]);
    await pass();
    // A successful reply without a page of decks. Read as an empty listing, it would make the
    // stored deck look deleted.
    mockHttp.reply(LIST, { message: 'Back soon' });
    await calls;
    expect([stored(), deckRequests()]).toEqual([saved, []]);
  });

  it('knows a failed first listing from an empty account, and asks again at once', async () => {
    ({ decks } = await startDecks());
    await pass(500);
    expect(decks.lastSync()).toBe('running');
    mockHttp.fail(LIST, 503);
    await pass();
    // The count is 0 here and after the good listing below, so `lastSync` is what tells a failure
    // from an empty account.
    expect([decks.query.getCount(), decks.lastSync()]).toEqual([0, 'failed']);

    void decks.syncNow();
    await pass();
    expect(decks.lastSync()).toBe('running');
    await list();
    expect([decks.query.getCount(), decks.lastSync()]).toEqual([0, 'done']);

    // Once a listing has succeeded, a further run leaves the state at `done` even while its
    // request is open. The sign-out sets it back.
    void decks.syncNow();
    await pass();
    expect(decks.lastSync()).toBe('done');
    TestBed.inject(AuthService).removeAuthenticated();
    expect(decks.lastSync()).toBe('running');
  });

  it('syncs when its page is seen again or unlocked, but once in three seconds', async () => {
    await startWith([saved]);
    decks.store.setActive('deck');
    // Answers the listing if one was asked for, so that the next question starts with no request
    // open.
    const isAsked = async (happen: () => unknown) => {
      happen();
      await pass();
      const isListed = deckRequests().length > 0;
      if (isListed) await list(saved);
      return isListed;
    };
    const seeAgain = () => document.dispatchEvent(new Event('visibilitychange'));
    const unlock = () => decks.updateDeckUI('deck', { editing: true });
    await pass(3000);
    // The array's elements are awaited in order, so the second trigger comes within three seconds
    // of the first and is ignored. The swapped order below shows that each trigger works by
    // itself.
    expect([await isAsked(seeAgain), await isAsked(unlock)]).toEqual([true, false]);
    decks.updateDeckUI('deck', { editing: false });
    await pass(3000);
    expect([await isAsked(unlock), await isAsked(seeAgain)]).toEqual([true, false]);
  });

  it("renews another user's deck when its page is seen again", async () => {
    await startWith([]);
    // A deck of another user is not in the own listing, so it is renewed by a request for its id.
    // A reply of null removes it from the store.
    const theirs = { ...saved, id: 'theirs', sourceId: OTHER_USER_ID };
    decks.storeDecks([theirs]);
    decks.store.setActive('theirs');
    const seeAgain = async (doc: Deck | null) => {
      document.dispatchEvent(new Event('visibilitychange'));
      await pass();
      mockHttp.reply('GET /decks/theirs', { doc });
      await pass();
      return decks.query.getEntity('theirs')?.name;
    };
    const newer = { ...theirs, version: 2, name: 'Newer' };
    expect([await seeAgain(newer), await seeAgain(null)]).toEqual(['Newer', undefined]);
  });

  it.each(['before', 'after'])(
    'never saves what a visitor sees of a deck over the whole one, committed %s the listing',
    async (time) => {
      const priced = { ...opt, details: { notes: 'From Bob', priceAcquired: 2 } };
      // Has the same version as the visitor's copy and differs in the entry's details, so
      // comparing versions cannot reveal that the visitor's copy is incomplete.
      const whole = { ...saved, main: [priced] };
      ({ decks } = await startDecks({ signedIn: false }));
      decks.storeDecks([saved, { ...saved, id: 'untouched' }]);
      await signIn();
      await pass();
      decks.updateDeck({ id: 'deck', name: 'Ours' });
      if (time === 'before') void decks.commitChanges('deck');
      await pass(500);
      await list(whole, { ...whole, id: 'untouched' });
      if (time === 'after') {
        await pass(3000);
        void decks.commitChanges('deck');
        await list(whole);
      }
      expect([uiOf().syncState, stored().name, deckRequests()]).toEqual(['OBSOLETE', 'Ours', []]);
      // The deck without edits has nothing to lose and simply takes the whole content from the
      // listing.
      expect(stored('untouched').main).toEqual([priced]);
    },
  );

  // Each row gives what happens to the deck after the listing, and the deck that is listed: a save
  // refused as too large, or a newer version that prevents the save.
  it.each([
    ['is too large', () => mockHttp.fail(`PUT ${OWN}/deck`, 413), saved],
    ['is in conflict', () => undefined, { ...saved, version: 2, name: 'Theirs' }],
  ])(
    'looks for a back end every half minute, but not for a deck that %s',
    async (_, end, listed) => {
      await startWith([saved]);
      decks.updateDeck({ id: 'deck', name: 'Ours' });
      void decks.commitChanges('deck');
      await pass();
      for (const status of [0, 502]) {
        mockHttp.fail(LIST, status);
        // At 29 seconds nothing is asked yet; the last second completes the half minute and brings
        // the request that the next round answers.
        await pass(29_000);
        expect([uiOf().syncState, deckRequests()]).toEqual(['FAILED', []]);
        await pass(1000);
      }
      await list(listed);
      end();
      // Three half minutes, so a retry that was still running would have shown itself.
      await pass(90_000);
      expect(deckRequests()).toEqual([]);
    },
  );

  it('keeps a deck that has lost its UI record', async () => {
    const disk = new TestDisk();
    await startWith([], disk);
    decks.store.put(buildDeck());
    decks.store.ui.remove('deck');
    await TestBed.inject(StorageService).flush();

    await startWith([], disk);
    // Leaves room for no deck at all. The deck survives this and an empty listing, and has a UI
    // record again with `editing` off.
    await decks.purgeLRU({ maxEntries: 0 });
    expect([stored(), uiOf().editing]).toEqual([buildDeck(), false]);
  });
});

describe('assessments', () => {
  const VALIDATE = 'POST /v1/decks/validate?formats=commander';
  const [legend, friend] = ['Legend', 'Friend'].map((name) =>
    buildPopulatedEntry(buildCard({ name })),
  );
  const token = buildPopulatedEntry(buildCard({ name: 'Goblin', layout: 'token' }));
  // `friend` is both in `sb` and in `command` and is therefore sent once, as the companion.
  // `legend`, in `main` and `command`, is sent in both.
  const populated = buildDeck({
    format: 'commander',
    main: [legend!, token],
    sb: [friend!],
    command: [legend!, friend!],
    details: { tier: 2 },
  });
  const violations = [{ message: 'Too few cards' }];
  const bracket = { ...DEFAULT_BRACKET, tier: 3 };

  beforeEach(() => startWith([saved]));

  it('sends companions apart and no tokens, and stores the results', async () => {
    // Both requests are answered before anything here subscribes to the results, so the calls must
    // send at once and keep their result for a later subscriber.
    const results = [decks.validateDeck(populated), decks.validateDeckBracket(populated)] as const;
    const card = (name: string) => ({ id: name.toLowerCase(), name, setcode: 'tst', quantity: 1 });
    expect(mockHttp.reply(VALIDATE, violations).body).toEqual({
      format: 'commander',
      main: [card('Legend')],
      sb: [],
      maybe: [],
      command: [card('Legend')],
      companion: [card('Friend')],
    });
    expect(mockHttp.reply('POST /decks/bracket', { doc: bracket }).body).toMatchObject({
      tier: 2,
      deck: { companion: [friend] },
    });
    await Promise.all([firstValueFrom(results[0]), firstValueFrom(results[1])]);
    expect(uiOf()).toMatchObject({ violations, bracket });
  });

  it('keeps the stored results when the requests fail', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    // Gives the UI record earlier results, so that the last check can tell keeping them from never
    // having had any.
    decks.updateDeckUI('deck', { violations, bracket });
    const results = [
      firstValueFrom(decks.validateDeck(populated)),
      firstValueFrom(decks.validateDeckBracket(populated)),
    ];
    mockHttp.fail(VALIDATE);
    mockHttp.fail('POST /decks/bracket', 0);
    // A failed request ends in null instead of an error, while both failures still arrive in
    // `errors`.
    expect(await Promise.all(results)).toEqual([null, null]);
    expect(uiOf()).toMatchObject({ violations, bracket });
    expect(errors).toHaveLength(2);
  });

  it('asks nothing for a format without brackets, or for a visitor', async () => {
    // The format alone decides here, as the user is still signed in. The check for open requests
    // at the end covers this call and the visitor's.
    expect(await firstValueFrom(decks.validateDeckBracket({ ...populated, format: 'brawl' }))).toBe(
      DEFAULT_BRACKET,
    );
    TestBed.inject(AuthService).removeAuthenticated();
    expect(await firstValueFrom(decks.validateDeck(populated))).toEqual([]);
    expect(deckRequests()).toEqual([]);
  });
});
