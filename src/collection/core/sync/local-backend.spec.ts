/*
 * Runs the real collection service and binder sync against a local back end, to check what reaches
 * the server and what both sides hold afterwards. All HTTP calls of the app pass a wrapper around
 * `HttpBackend`, which logs the answered binder saves and can disturb them through the flags that
 * a test sets. The helpers that play another device call the back end directly, so their saves are
 * not logged. The tests share one back end, but each signs up an account of its own and ends a
 * first sync run before it begins.
 */
import { HttpBackend, HttpErrorResponse, HttpEventType } from '@angular/common/http';
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { defer, firstValueFrom, map, switchMap, tap } from 'rxjs';
import { type TestAccount, TestBackend } from '#backend/testing';
import { listify } from '#cards/core';
import { buildCard, provideStoredCards } from '#cards/core/testing';
import { AuthService, LocalAuthProvider, StorageService } from '#core';
import { provideLocalBackend } from '#core/testing';
import { areBindersDifferent } from '#decks/core';
import type { Binder } from '../records';
import { binderChecksum } from '../rules';
import { CollectionService } from '../service';
import { BinderSync } from './binder-sync';

/**
 * Five printings under three names: 0 and 3 are both Card 0, and 1 and 4 are both Card 1. A change
 * of version can thus stay with the same name or go to another one.
 */
const printings = [0, 1, 2, 3, 4].map((n) =>
  buildCard({ name: `Card ${n % 3}`, id: `printing-${n}`, queried: new Date() }),
);
const [first, second] = printings as [(typeof printings)[0], (typeof printings)[0]];

describe('binders against the local back end', { timeout: 120_000 }, () => {
  let backend: TestBackend;
  let account: TestAccount;
  let collection: CollectionService;
  let sync: BinderSync;
  let errors: unknown[];
  /** Each save that was answered: "patch 200", "whole 200". */
  let saves: string[];
  /** Runs before a patch is sent. */
  let tamper: ((body: { checksum: string }) => unknown) | undefined;
  /** Whether the back end's answers to saves get lost. */
  let isCutOff: boolean;
  /** Whether a proxy lets patches through, but no whole binder. */
  let isProxyTight: boolean;

  const stored = (id: string) => collection.query.getEntity(id) as Binder;
  // Reads what the server holds, not what this device believes, so that a test can compare the
  // two.
  const remote = async (id: string) =>
    (await backend.request<{ doc: Binder }>(`GET /api/binders/${id}`, { token: account.token }))
      .body.doc;
  // Saves a whole binder with the same account, as a second device would. The local store learns
  // of it only through a later sync or save.
  const saveElsewhere = (binder: Binder) =>
    backend.request(`PUT /api/users/${account.user.id}/binders/${binder.id}`, {
      token: account.token,
      body: binder,
    });

  // Gives a binder that the server already has, with two copies of `first`. It needs that earlier
  // save, since a patch is sent only when there is a remote copy to diff against. The log is
  // emptied at the end, so tests see only their own saves, and their totals start from 2.
  async function createSaved(name: string): Promise<string> {
    const { id } = await collection.createBinder({ name, type: 'haves' });
    collection.updateBinderCardAdd(id, first, 2);
    await collection.commitChanges(id);
    saves = [];
    return id;
  }

  beforeAll(async () => void (backend = await TestBackend.start()), 60_000);
  afterAll(() => backend.stop());

  // The order matters: the wrapper has to be in place before the app sends anything, and the login
  // has to settle before the services are used. The closing sync keeps the first run from mixing
  // with a test's own saves.
  beforeEach(async () => {
    [errors, saves, tamper, isCutOff, isProxyTight] = [[], [], undefined, false, false];
    TestBed.configureTestingModule({
      providers: [
        provideLocalBackend(backend),
        provideStoredCards(printings),
        {
          provide: ErrorHandler,
          useValue: { handleError: (error: unknown) => errors.push(error) },
        },
      ],
    });
    const wire = TestBed.inject(HttpBackend);
    // Bound before the spy replaces `handle`; otherwise the mock would call itself.
    const send = wire.handle.bind(wire);
    vi.spyOn(wire, 'handle').mockImplementation((request) => {
      if (request.method !== 'PUT' || !request.url.includes('/binders/')) return send(request);
      const kind = request.url.endsWith('/patch') ? 'patch' : 'whole';
      // Deferred, so that the hook runs on subscription, right before the request goes out. What
      // it throws becomes an error of the stream, so the request is never sent, yet the log below
      // still records the status, such as "patch 502".
      return defer(async () => {
        if (kind === 'patch') await tamper?.(request.body);
        else if (isProxyTight) throw new HttpErrorResponse({ status: 413 });
      }).pipe(
        switchMap(() => send(request)),
        tap({
          // The stream may carry other events before the response, and those are no answers.
          next: (event) =>
            event.type === HttpEventType.Response && saves.push(`${kind} ${event.status}`),
          error: ({ status }) => saves.push(`${kind} ${status}`),
        }),
        map((event) => {
          // This comes after the log and after the server has done its work. The save is therefore
          // logged and stored, while the app sees a failure with status 0.
          if (isCutOff && event.type === HttpEventType.Response) throw new HttpErrorResponse({});
          return event;
        }),
      );
    });

    account = await backend.signUp();
    await TestBed.inject(StorageService).ready();
    await TestBed.inject(AuthService).ready();
    await TestBed.inject(LocalAuthProvider).login(account.email, account.password);
    await TestBed.inject(AuthService).settled();
    collection = TestBed.inject(CollectionService);
    sync = TestBed.inject(BinderSync);
    await sync.sync();
  }, 60_000);

  // Without this, the next test would start with the wrapper and the stored state of the one
  // before.
  afterEach(() => {
    vi.restoreAllMocks();
    localStorage.clear();
  });

  it('sends any edits of a saved binder as one patch, whose checksum agrees', async () => {
    const id = await createSaved('Patched');
    // Characters that escaping, encoding or counting may treat differently. The playing card takes
    // two UTF-16 units, and spreading the string keeps it in one piece.
    const text = fc.string({ minLength: 1, unit: fc.constantFrom(...'ab "\\\n%é🂡') });
    // With no required keys, an edit may carry any subset of these. The optional ones can also be
    // null, which removes the field because the edit is made with `deleteNils`.
    const details = fc.record(
      {
        finish: fc.constantFrom('nonfoil' as const, 'foil' as const),
        notes: fc.option(text.map((words) => `n${words}`)),
        priceAcquired: fc.option(fc.nat(5000).map((cents) => cents / 100)),
        tags: fc.option(fc.shuffledSubarray(['x', 'y', 'z'], { minLength: 1 })),
        added: fc.date({ min: new Date(0), max: new Date(2100, 0), noInvalidDate: true }),
      },
      { requiredKeys: [] },
    );
    const fields = fc.record(
      {
        name: text,
        description: text,
        type: fc.constantFrom('haves' as const, 'wants' as const),
        tags: fc.shuffledSubarray(['a', 'b', 'c']),
        inventoryEnabled: fc.boolean(),
        featuredCard: fc.option(fc.constantFrom(...printings)),
      },
      { requiredKeys: [] },
    );
    // Kinds 0 to 3 each have a branch below, while 4 and 5 both change details, which makes that
    // edit twice as likely as each of the others.
    const edit = fc.record({
      kind: fc.nat(5),
      pick: fc.nat(),
      card: fc.constantFrom(...printings),
      delta: fc.integer({ min: -3, max: 3 }),
      details,
      fields,
    });

    // The fixed seed gives the same 60 rounds in each run of the test. They all work on one
    // binder, so each round is diffed against what the earlier ones left behind.
    for (const edits of await fc.sample(fc.array(edit, { minLength: 1, maxLength: 6 }), {
      seed: 11,
      numRuns: 60,
    })) {
      for (const { kind, pick, card, delta, details, fields } of edits) {
        const entries = listify(stored(id).cards);
        const entry = entries[pick % entries.length];
        // An emptied binder has no entry to pick: the remainder by 0 is NaN, which finds nothing,
        // so a card is added instead. Otherwise `pick` chooses the entry, and here also a quantity
        // from 1 to 4.
        if (kind === 0 || !entry) collection.updateBinderCardAdd(id, card, 1 + (pick % 4));
        else if (kind === 1) collection.updateBinderCardQuantityDifference(id, entry, delta);
        else if (kind === 2) collection.updateBinderCardVersion(id, entry, card);
        else if (kind === 3) collection.updateBinder({ id, ...fields });
        else collection.updateBinderCardDetails(id, entry, details, { deleteNils: true });
      }
      await collection.commitChanges(id);
      // `splice` hands over the log and empties it for the next round. The edits serve as the
      // message, so a failure shows what led to it.
      expect(saves.splice(0), JSON.stringify(edits)).toEqual(['patch 200']);
      const [ours, theirs] = [stored(id), await remote(id)];
      expect(areBindersDifferent(ours, theirs)).toBe(false);
      expect(await binderChecksum(theirs)).toBe(await binderChecksum(ours));
      expect(theirs).toMatchObject({ version: ours.version, totalCards: ours.totalCards });
    }
    // A failed patch would be reported here even if the whole save after it had succeeded.
    expect(errors).toEqual([]);
  });

  it('follows a refused patch by exactly one whole save', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const id = await createSaved('Refused');
    // A checksum that does not fit the patched binder makes the back end refuse with 409.
    tamper = (body) => (body.checksum = '1');
    collection.updateBinderCardAdd(id, second, 1);
    await collection.commitChanges(id);
    expect([saves, errors.length]).toEqual([['patch 409', 'whole 200'], 1]);
    // The first save gave version 1 and the refused patch none, so the whole save makes version 2.
    // The total is 2 + 1.
    expect(await remote(id)).toMatchObject({ version: 2, totalCards: 3 });
    expect(collection.query.getSyncState(id)).toBe('SYNCED');
  });

  it('sends a patch again that has failed for a moment, though the whole binder is too large', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const id = await createSaved('Grown by patches');
    isProxyTight = true;
    // The patch fails before it is sent, and the whole save that follows meets the 413 of the
    // proxy.
    tamper = () => {
      throw new HttpErrorResponse({ status: 502 });
    };
    collection.updateBinderCardAdd(id, second, 1);
    // The sync passes on the 502 of the patch instead of the 413, which would hold the binder back
    // until it shrank. That is why the next run tries the patch again.
    await collection.commitChanges(id).catch(() => undefined);
    tamper = undefined;
    await sync.sync();
    expect(saves).toEqual(['patch 502', 'whole 413', 'patch 200']);
    expect(await remote(id)).toMatchObject({ totalCards: 3 });
  });

  it('goes on after a lost answer without a conflict', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const id = await createSaved('Cut off');
    isCutOff = true;
    collection.updateBinderCardAdd(id, second, 1);
    await collection.commitChanges(id);
    collection.updateBinderCardAdd(id, second, 1);
    isCutOff = false;
    await collection.commitChanges(id);
    await sync.settled();
    // The two cards from the start and one from each edit. The edit whose answer was lost must
    // count once, neither dropped nor added again.
    expect(await remote(id)).toMatchObject({ totalCards: 4 });
    expect(collection.query.getSyncState(id)).toBe('SYNCED');
  });

  it('saves whole what a patch has no place for', async () => {
    const id = await createSaved('Noted');
    // Neither field is among those that a patch covers, so the sync does not even try one.
    collection.updateBinder({ id, notes: 'Top shelf', private: true });
    await collection.commitChanges(id);
    expect(saves).toEqual(['whole 200']);
    expect(await remote(id)).toMatchObject({ notes: 'Top shelf', private: true });
  });

  it('keeps a binder private that another device made so while this one saved it', async () => {
    const id = await createSaved('Crossed');
    const others = { notes: 'Mine alone', private: true };
    // Runs when the patch is about to leave, and by then the stored binder has the new card. The
    // old cards are put back, since the other device knows nothing of that edit. `before` is
    // assigned below, but well before this is called.
    tamper = () => saveElsewhere({ ...stored(id), cards: before, ...others });
    const before = stored(id).cards;
    collection.updateBinderCardAdd(id, second, 1);
    await collection.commitChanges(id);
    // The patch succeeds, but its reply shows other notes and another privacy. The sync then keeps
    // its copy one version behind and runs again, and only that run brings the other device's
    // values here.
    await sync.settled();
    tamper = undefined;
    expect(stored(id)).toMatchObject({ ...others, totalCards: 3 });

    // Notes are saved with the whole binder, so an outdated privacy on this device would now
    // overwrite the other one.
    collection.updateBinder({ id, notes: 'Top shelf' });
    await collection.commitChanges(id);
    expect(await remote(id)).toMatchObject({ notes: 'Top shelf', private: true, totalCards: 3 });
    expect([saves, collection.query.getSyncState(id)]).toEqual([
      ['patch 200', 'whole 200'],
      'SYNCED',
    ]);
  });

  // In each case just one side is private, and the binder must end up private whichever side wins.
  // The cards do follow the choice: 2 + 1 for ours, 2 for theirs.
  it.each([
    ['elsewhere', 'resolveConflictOurs', 3],
    ['elsewhere', 'resolveConflictTheirs', 2],
    ['here', 'resolveConflictOurs', 3],
    ['here', 'resolveConflictTheirs', 2],
  ] as const)(
    'keeps a binder private that was made so %s, after %s',
    async (where, resolve, total) => {
      const id = await createSaved('Hidden');
      await saveElsewhere({ ...stored(id), notes: 'Theirs', private: where === 'elsewhere' });
      collection.updateBinderCardAdd(id, second, 1);
      collection.updateBinder({ id, private: where === 'here' });
      await collection.commitChanges(id);
      await collection[resolve](stored(id));
      await sync.settled();
      const kept = { private: true, totalCards: total };
      expect([stored(id), await remote(id)]).toMatchObject([kept, kept]);
    },
  );

  it('keeps a binder private that was made so elsewhere after the first answer got lost', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { id } = await collection.createBinder({ name: 'Lost', type: 'haves' });
    isCutOff = true;
    await collection.commitChanges(id);
    isCutOff = false;
    // The server has the binder although its answer was lost, so it can be read and changed there,
    // while this device still takes its first save for failed.
    await saveElsewhere({ ...(await remote(id)), private: true });
    await sync.sync();
    expect([stored(id), await remote(id)]).toMatchObject([{ private: true }, { private: true }]);
    expect(collection.query.getSyncState(id)).toBe('SYNCED');
  });

  it('gives no conflict for edit, save, edit, discard, edit, save', async () => {
    const id = await createSaved('Steady');
    collection.updateBinderCardAdd(id, second, 1);
    await collection.commitChanges(id);
    collection.updateBinderCardAdd(id, second, 10);
    // Has to go back to the last save, not further. Then the total is 3 + 100 = 103; it would be
    // 113 if the ten stayed, and 102 if the first edit went too.
    collection.discardChanges(id);
    collection.updateBinderCardAdd(id, second, 100);
    await collection.commitChanges(id);
    expect([saves, collection.query.getSyncState(id)]).toEqual([
      ['patch 200', 'patch 200'],
      'SYNCED',
    ]);
    expect(await remote(id)).toMatchObject({ totalCards: 103 });
  });

  it.each([
    ['resolveConflictOurs', { name: 'Contested', totalCards: 3 }],
    ['resolveConflictTheirs', { name: 'Renamed elsewhere', totalCards: 2 }],
  ] as const)("holds an edit against another device's until %s", async (resolve, outcome) => {
    const id = await createSaved('Contested');
    await saveElsewhere({ ...stored(id), name: 'Renamed elsewhere' });
    collection.updateBinderCardAdd(id, second, 1);
    await collection.commitChanges(id);
    // Nothing was sent at all: the edit waits on this device until the user decides.
    expect([saves, collection.query.getSyncState(id)]).toEqual([[], 'OBSOLETE']);

    await collection[resolve](stored(id));
    expect([stored(id), await remote(id)]).toMatchObject([outcome, outcome]);
    // Either choice has to end the conflict fully, with no edit left to save.
    expect([collection.query.getSyncState(id), collection.isDirty(id)]).toEqual(['SYNCED', false]);
  });

  it('keeps the second of two deleted binders when it is brought back after the first run', async () => {
    const [a, b] = [stored(await createSaved('First')), stored(await createSaved('Second'))];
    await collection.deleteBinder(a);
    await collection.deleteBinder(b);
    // The run that the first deletion set off comes while the second can still be undone.
    await sync.syncAgain();
    expect(collection.query.getAll()).toEqual([]);

    const { id } = await collection.restore(b);
    // Two more runs, since a deletion still waiting in line would only show once a run carries it
    // out.
    await sync.syncAgain();
    await sync.syncAgain();
    const kept = { id, name: 'Second', totalCards: 2 };
    expect(collection.query.getAll()).toMatchObject([kept]);
    // The first binder is really gone from the server, so the runs did carry out the deletion that
    // was not undone.
    expect([await remote(id), await remote(a.id)]).toMatchObject([kept, null]);
  });

  it('gives the sample binders, with cards of the catalogue and their trends', async () => {
    const [sample, ...others] = await firstValueFrom(collection.loadSampleBinders$());
    if (!sample) throw new Error('There is no sample binder.');
    // There are two samples, and they take no part in the sync.
    expect([others.length, collection.query.getSyncState(sample.id)]).toEqual([1, 'DISABLED']);
    const { value = 0 } = await collection.updateBinderTotals(sample);
    const trends = await firstValueFrom(collection.loadBinderPriceTrends$(sample.id));
    expect(value).toBeGreaterThan(0);
    // The last point of the trend must match the computed value to within 0.05, about five
    // percent. A missing trend counts as 0 and fails.
    expect((trends?.daily.at(-1)?.market ?? 0) / value).toBeCloseTo(1, 1);
  });
});
