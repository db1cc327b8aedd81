/*
 * Each test plays one device against a simulated back end whose requests stay open until the test
 * settles them, so that edits, losses and other devices' saves can fall at any point of a run. The
 * helpers first change the device or the server, then start a sync without awaiting it, then
 * answer its requests by label or until none is left. `status` puts what has come of an item into
 * one string for comparison. `server` and `device` are shared by all helpers and are made anew
 * before each test, under a fake clock.
 */
import { inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, Subject } from 'rxjs';
import { drainPromises, SyncTestDevice } from '../testing/sync-test-device';
import { SyncTestServer, type Note } from '../testing/sync-test-server';
import { newMark } from './lineage';
import { SyncResults } from './sync-results';
import { UnsentItems } from './unsent-items';

let server: SyncTestServer;
let device: SyncTestDevice;

/**
 * The cast hides that the item may be gone. `status` would then throw on destructuring, so tests
 * in which an item can vanish ask `device.note` first.
 */
const stored = (id = 'a') => device.note(id) as Note;
/**
 * Gives for example `DIRTY v1 [ours,two]`, with ` unsaved` added while there are uncommitted
 * edits, and `v-` for an item that has no version yet.
 */
const status = (id = 'a') => {
  const { version, lines } = stored(id);
  const unsaved = device.sync.isUnsaved({ id }) ? ' unsaved' : '';
  return `${device.sync.getSyncState({ id })} v${version ?? '-'} [${lines}]${unsaved}`;
};
const lastResult = () => device.results.at(-1);
/**
 * Saves as another device would, behind the back of this one: the version rises by one and the
 * lines are replaced, whereas `device.edit` appends to them. Returns the stored copy.
 */
const editElsewhere = (line = 'theirs') => server.store({ id: 'a', lines: [line] });

/**
 * Settles the one request with this label. The first drain lets the device get as far as sending
 * it, the second lets the device act on the outcome before the test goes on.
 */
async function reply(label: string, how: 'answer' | 'fail' = 'answer', code?: number) {
  await drainPromises();
  server.find(label)[how](code);
  await drainPromises();
}

/**
 * Looks at the queue again after every answer, since an answer may lead to further requests: the
 * listing to a save, say, or a finished run to the next one. It ends when a drain leaves nothing
 * pending.
 */
async function answerAll() {
  for (await drainPromises(); server.pending[0]; await drainPromises()) server.pending[0].answer();
}

/**
 * The sync must not be awaited here: it cannot finish before `answerAll` has answered its
 * requests.
 */
async function run() {
  void device.sync.sync();
  await answerAll();
}

/**
 * Leaves the run that the commit starts open, so that the test decides what happens before each
 * answer.
 */
function commit(line: string, id = 'a') {
  device.edit(id, line);
  void device.sync.commitChanges(id);
}

/** Saves an edit, the answer to which gets lost. */
async function loseAnswer(id = 'a') {
  commit('ours', id);
  await reply('list');
  // `arrive` has the back end carry out the save while the request stays open. The failure after
  // it thus concerns the answer alone: the server is at v2 and the device still at v1.
  server.find(`save ${id}`).arrive();
  await reply(`save ${id}`, 'fail');
}

/**
 * The other copy has to be there before the listing is answered. The run then finds v2 `theirs`
 * against a committed edit of v1 and ends `OBSOLETE v1 [ours] unsaved`.
 */
async function makeConflict() {
  editElsewhere();
  commit('ours');
  await answerAll();
}

beforeEach(async () => {
  vi.useFakeTimers();
  server = new SyncTestServer();
  server.store({ id: 'a', lines: [] });
  device = await new SyncTestDevice(server).start();
  await run();
  // Forgets the first run, so that tests can compare the whole of both arrays or count from zero.
  server.requests.length = device.results.length = 0;
});

afterEach(() => {
  device.stop();
  vi.useRealTimers();
});

describe('a sync run', () => {
  // The last column names the list of the result in which the item has to appear. A newer copy is
  // a conflict only if its content differs from the edit: `the same` ends like an update, and a
  // committed edit that the back end already holds counts as saved.
  it.each([
    ['nothing', false, 'SYNCED v1 []', 'unchanged'],
    ['nothing', true, 'SYNCED v2 [theirs]', 'updated'],
    ['committed', false, 'SYNCED v2 [ours]', 'saved'],
    ['committed', true, 'OBSOLETE v1 [ours] unsaved', 'obsolete'],
    ['uncommitted', true, 'OBSOLETE v1 [ours] unsaved', 'obsolete'],
    ['both', false, 'SYNCED v2 [ours,ours] unsaved', 'saved'],
    ['the same', true, 'SYNCED v2 [theirs]', 'updated'],
    // The page was closed before the answer came.
    ['a lost save', true, 'SYNCED v2 [theirs]', 'saved'],
  ] as const)(
    'with %s here and a newer copy: %s, ends %s',
    async (edits, newer, expected, list) => {
      if (newer) editElsewhere();
      const isSame = edits === 'the same' || edits === 'a lost save';
      if (edits !== 'nothing') device.edit('a', isSame ? 'theirs' : 'ours');
      // Commits through the writer, as `commitChanges` would start a run at once. The second edit
      // for `both` comes after it, so v2 is saved with one `ours` while the other stays unsaved.
      if (['committed', 'both', 'a lost save'].includes(edits)) device.sync.writer.commit('a');
      if (edits === 'both') device.edit('a', 'ours');
      await run();
      expect(status()).toBe(expected);
      expect(lastResult()).toMatchObject({ type: 'NOTE_SYNC', [list]: [{ id: 'a' }], errors: [] });
    },
  );

  it('is joined by a second call, and applies what it fetched as one change', async () => {
    for (const id of ['b', 'c']) server.store({ id, lines: [] });
    server.remove('a');
    const lists: string[] = [];
    // The subscription gives the present ids first, so two entries mean exactly one change: `a`
    // went in the same step in which `b` and `c` came.
    device.sync.writer.query.select('ids').subscribe((ids) => lists.push(ids.join()));
    const first = device.sync.sync();
    // The first run has to have sent its listing before the second call. Only then does a single
    // `list` show that the call joined it.
    await drainPromises();
    await Promise.all([first, device.sync.sync(), answerAll()]);
    expect([server.requests, lists]).toEqual([
      ['list', 'find undeleted'],
      ['a', 'b,c'],
    ]);
    expect(device.results.map(({ changes }) => changes)).toEqual([3]);
  });

  // After a removal the server counts from 1 again. The device holds v1 and is offered v1, so a
  // comparison of versions alone would miss the new content.
  it('takes an item that was deleted and saved again, though its version is the same', async () => {
    server.remove('a');
    editElsewhere();
    await run();
    expect(status()).toBe('SYNCED v1 [theirs]');
  });

  it('reads a newer item again if the adapter wants that', async () => {
    device.sync.getConfig = () => ({ fetchDocumentOnUpdate: true });
    editElsewhere();
    void device.sync.sync();
    await reply('list');
    expect(status()).toBe('LOADING v1 []');
    // Stored between the listing, which told of v2, and the answer to the second read. That answer
    // holds what is current when it is given, hence v3.
    editElsewhere('newest');
    await answerAll();
    expect(status()).toBe('SYNCED v3 [newest]');
  });

  // The disabled item is committed but not sent, so that run asks for the list alone. The run
  // after the sign-out makes no request at all and reports its error in the result.
  it('only says so when nobody is signed in, and leaves out what is disabled', async () => {
    device.sync.add({ id: 'foreign', lines: [] });
    device.sync.setSyncState({ id: 'foreign' }, 'DISABLED');
    commit('ours', 'foreign');
    await answerAll();
    await device.signOut();
    await run();
    expect(server.requests).toEqual(['list']);
    expect(lastResult()?.errors.map(String)).toEqual(['SyncError: Must be authenticated to sync.']);
  });

  // An item that the back end has never confirmed stays NEW, so that it still counts as a first
  // save; one with a version becomes FAILED.
  it('leaves a failed first save NEW and any other FAILED, and reports both', async () => {
    device.sync.add({ id: 'b', lines: [] });
    commit('ours');
    await reply('list');
    await reply('save a', 'fail');
    await reply('save b', 'fail');
    expect([status(), status('b')]).toEqual(['FAILED v1 [ours]', 'NEW v- []']);
    expect(device.errors).toHaveLength(2);
    expect(lastResult()?.errors).toEqual(device.errors);
  });

  it('deletes nothing after a failed listing', async () => {
    device.sync.markForDeletion(device.sync.add({ id: 'b', lines: [] }));
    commit('ours');
    await reply('list', 'fail');
    expect([status(), status('b')]).toEqual(['FAILED v1 [ours]', 'DELETING v- []']);
    // One error for each of the two items that waited to be sent, though a single request failed.
    const error = { message: 'Error during sync.' };
    expect(lastResult()).toMatchObject({ changes: 0, errors: [error, error] });
    void device.sync.sync();
    await reply('list');
    // The item was never saved, so the back end does not know it. A 404 to a deletion counts as
    // success and the local item goes too, unlike the 500 in a later test.
    await reply('delete b', 'fail', 404);
    await answerAll();
    expect(device.note('b')).toBeUndefined();
  });

  // A deletion gives way to a newer copy that the user had not seen when deleting. It holds if the
  // conflict had been shown, or if the newer copy is merely the device's own save whose answer was
  // lost. A save by others on top of that one (v1, lost v2, then v3) is unseen again and wins.
  it.each([
    ['only saved elsewhere', () => editElsewhere(), 'SYNCED v2 [theirs]'],
    [
      'saved elsewhere and edited here',
      () => [editElsewhere(), device.edit('a', 'ours')],
      'SYNCED v2 [theirs]',
    ],
    ['in a conflict, which was shown', makeConflict, 'none'],
    ['saved here without an answer', loseAnswer, 'none'],
    [
      'saved elsewhere on top of that',
      () => loseAnswer().then(() => editElsewhere()),
      'SYNCED v3 [theirs]',
    ],
  ])('after a late deletion of an item that was %s, ends %s', async (_, happen, ends) => {
    await happen();
    device.sync.markForDeletion(stored());
    // The mark and what was known at the time of the deletion have to outlast a reload.
    await device.restart();
    await run();
    expect(device.note('a') ? status() : 'none').toBe(ends);
    expect(server.notes.has('a')).toBe(ends !== 'none');
  });

  it('keeps an item marked whose deletion failed', async () => {
    device.sync.markForDeletion(stored());
    void device.sync.sync();
    await reply('list');
    await reply('delete a', 'fail', 500);
    await answerAll();
    expect([status(), lastResult()?.changes]).toEqual(['DELETING v1 []', 0]);
  });

  // The later commit takes the item out of its deletion, so the run sends a save instead.
  it('keeps an item that was saved after its deletion', async () => {
    device.sync.markForDeletion(stored());
    commit('ours');
    await answerAll();
    expect([status(), server.notes.get('a')?.lines]).toEqual(['SYNCED v2 [ours]', ['ours']]);
  });

  // Both sides have an item of this id, but the device has no version of it. The save must not
  // replace the other contents, and the conflict leaves the local copy without a version.
  it('shows a conflict for a new item that another device has saved with other contents', async () => {
    server.store({ id: 'b', lines: ['theirs'] });
    commit('ours', device.sync.add({ id: 'b', lines: [] }).id);
    await answerAll();
    expect([status('b'), server.notes.get('b')?.lines]).toEqual([
      'OBSOLETE v- [ours] unsaved',
      ['theirs'],
    ]);
  });

  // The back end holds `first` as v1 while the device still takes its item for new. It has to
  // recognise its own save and put `second` on top as v2; with an edit from elsewhere in between,
  // it has to show a conflict.
  it.each([
    [false, 'SYNCED v2 [first,second]'],
    [true, 'OBSOLETE v- [first,second] unsaved'],
  ])('after a lost first answer and an edit elsewhere: %s, ends %s', async (edited, expected) => {
    commit('first', device.sync.add({ id: 'b', lines: [] }).id);
    await reply('list');
    server.find('save b').arrive();
    await reply('save b', 'fail');
    if (edited) server.store({ id: 'b', lines: ['first', 'theirs'] });
    commit('second', 'b');
    await answerAll();
    expect(status('b')).toBe(expected);
  });

  it('sends nothing more and publishes nothing once its user has left', async () => {
    server.store({ id: 'b', lines: [] });
    // The user leaves while the save is under way, after the listing has been answered. The one
    // result expected at the end is that of the next user's run.
    commit('ours');
    await reply('list');
    await device.signOut();
    await device.signIn('bob');
    await run();
    expect(server.history).toHaveLength(2);
    expect([device.notes, device.errors, device.results.length]).toEqual([[], [], 1]);
  });

  it.each([
    [false, 1],
    [true, 2],
  ])('asked for thrice in its window, catching up: %s, runs %i times', async (catchUp, runs) => {
    // The calls fall at 0, 1000 and 3500 ms, and the clock then goes on to 6500 ms. Without
    // catching up they give one run between them; with it, one more follows for the calls that
    // came too early.
    for (const pause of [1000, 2500, 3000]) {
      await Promise.all([device.sync.requestSync({ catchUp }), answerAll()]);
      await vi.advanceTimersByTimeAsync(pause);
    }
    await answerAll();
    expect(server.requests).toHaveLength(runs);
  });
});

describe('a save that another one has overtaken', () => {
  // The listing is answered before the other copy is stored, so the run goes into its save
  // believing that v1 is current.
  beforeEach(async () => {
    commit('ours');
    await reply('list');
  });

  // Equal content is no conflict even though the save came too late: the device takes over v2. An
  // edit committed meanwhile then goes on top of it as v3.
  it.each([
    ['theirs', false, 'OBSOLETE v1 [ours] unsaved'],
    ['ours', false, 'SYNCED v2 [ours]'],
    ['ours', true, 'SYNCED v3 [ours,more]'],
  ])('with "%s", edited further: %s, ends %s', async (line, further, expected) => {
    editElsewhere(line);
    if (further) commit('more');
    await answerAll();
    expect([status(), device.errors]).toEqual([expected, []]);
  });

  // A 409 makes the device list and save once more. After the second 409 it leaves the item DIRTY
  // for a later run, and reports no error.
  it('is tried once more, and not in a loop', async () => {
    await reply('save a', 'fail', 409);
    await reply('list');
    await reply('save a', 'fail', 409);
    expect([status(), server.pending, device.errors]).toEqual(['DIRTY v1 [ours]', [], []]);
  });
});

describe('a save whose answer got lost', () => {
  // What was sent has to be remembered across each of these interruptions. Otherwise v2, the
  // device's own lost save, would look like a foreign edit when `two` is committed, and would end
  // in a conflict instead of v3.
  it.each([
    ['at once', () => undefined],
    ['after a reload', () => device.restart()],
    ['after a forced sign-out', () => device.signOut({ forced: true }).then(() => device.signIn())],
  ])('is no conflict with what is saved on top of it %s', async (_when, interrupt) => {
    await loseAnswer();
    await interrupt();
    commit('two');
    await answerAll();
    expect(status()).toBe('SYNCED v3 [ours,two]');
  });

  it.each([
    ['a', 'nothing', 'SYNCED v4 [ours,theirs,more]'],
    ['new', 'nothing', 'SYNCED v3 [ours,theirs,more]'],
    ['a', 'draft', 'OBSOLETE v1 [ours,draft] unsaved'],
    ['a', 'committed', 'OBSOLETE v1 [ours,committed] unsaved'],
  ])('of "%s" is overtaken by others, with %s later here, ends %s', async (id, later, expected) => {
    if (id === 'new') device.sync.add({ id, lines: [] });
    await loseAnswer(id);
    await device.restart();
    // Two saves by others, so that the listed copy does not follow directly on the lost one. For
    // `a` that makes v1, the lost v2, v3 and v4; for `new`, the lost v1, v2 and v3. The device
    // must still see that its own save lies beneath them and take the copy, unless it has edits
    // made since.
    for (const lines of [
      ['ours', 'theirs'],
      ['ours', 'theirs', 'more'],
    ])
      server.store({ id, lines });
    if (later !== 'nothing') device.edit(id, later);
    if (later === 'committed') device.sync.writer.commit(id);
    await run();
    expect(status(id)).toBe(expected);
  });
});

describe('a restored backup', () => {
  const contents = () => [...server.notes.values()].map(({ id, lines }) => [id, lines]);

  // The backup knows only `a` at v1 and empty. By the time it is restored the device has `a` at v2
  // and two items that the back end no longer holds. One of them has a draft that was never
  // committed.
  beforeEach(async () => {
    const backup = server.backUp();
    for (const id of ['made', 'uncommitted']) {
      device.sync.add({ id, lines: [] });
      commit('ours', id);
    }
    commit('ours');
    await answerAll();
    device.edit('uncommitted', 'draft');
    server.restore(backup);
  });

  // What is sent again is the last committed content: the server gets `ours` for `uncommitted`,
  // while the draft stays on the device and stays unsaved.
  it('gets back what the device has committed since', async () => {
    await run();
    expect(contents()).toEqual([
      ['a', ['ours']],
      ['made', ['ours']],
      ['uncommitted', ['ours']],
    ]);
    expect(status('uncommitted')).toMatch(/^SYNCED v\d \[ours,draft] unsaved$/);
  });

  // The restored `a` is at v1, so the saves bring it to v2, v3 or v4 against the device's v2.
  // Equal or higher, the number does not show that these copies lack the device's own save; each
  // must end in a conflict.
  it.each([1, 2, 3])('is no newer for %i saves on top of it', async (saves) => {
    for (let n = 0; n < saves; n++) editElsewhere();
    await run();
    expect(status()).toBe('OBSOLETE v2 [ours] unsaved');
  });

  it('does not let an older copy win that a tab has sent as a new item', async () => {
    // Same id and same version as on the device, but a fresh mark as its lineage, so nothing ties
    // this copy to the one that the device has saved.
    server.store({ id: 'made', lines: [], lineage: [newMark()] });
    await run();
    expect(status('made')).toBe('OBSOLETE v1 [ours] unsaved');
  });

  // Items that the list lacks may have been deleted or lost with the backup. While that question
  // fails, they must be neither dropped nor given up; the next run brings them all back.
  it('costs nothing while the back end cannot tell what was deleted', async () => {
    void device.sync.sync();
    await reply('list');
    await reply('find undeleted', 'fail', 500);
    await answerAll();
    expect(device.notes).toHaveLength(3);
    await run();
    expect(contents()).toHaveLength(3);
  });

  it('brings nothing back that was deleted before or since', async () => {
    // The restored server does not hold `made` any more, so only the record of this removal tells
    // it from `uncommitted`, which is missing as well but is sent again.
    server.remove('made');
    await run();
    expect(contents().map(([id]) => id)).toEqual(['a', 'uncommitted']);
    expect(device.note('made')).toBeUndefined();
  });
});

describe('an item that is too large for the back end', () => {
  const requests = async () => {
    server.requests.length = 0;
    await run();
    return server.requests.join();
  };

  beforeEach(async () => {
    // 500 characters, well beyond the tolerance of 100 that `failIfStillTooLarge` allows, so that
    // emptying the item later counts as shrinking.
    commit('long '.repeat(100));
    await reply('list');
    await reply('save a', 'fail', 413);
    // The refusal has to be on the disk, or each start would send the large text again.
    await device.restart();
  });

  it('is not sent again at each start, but counts as failed', async () => {
    expect(await requests()).toBe('list');
    expect(device.sync.getSyncState({ id: 'a' })).toBe('FAILED');
    expect(lastResult()?.errors).toMatchObject([{ local: { id: 'a' }, error: { status: 413 } }]);
    // One millisecond more than a day. The comparison is strict, so at exactly a day the refusal
    // would still hold.
    await vi.advanceTimersByTimeAsync(86_400_001);
    expect(await requests()).toBe('list,save a');
  });

  it('is sent as soon as it has shrunk, and may then grow until it is refused again', async () => {
    // Replaces the lines, where `commit` only appends. The item is then far smaller than when it
    // was refused, and the save that succeeds lifts the refusal: the text of 1000 characters
    // afterwards is sent, not failed locally.
    device.sync.store.update('a', { lines: [] });
    commit('short');
    await answerAll();
    expect(status()).toBe('SYNCED v2 [short]');
    server.requests.length = 0;
    commit('long '.repeat(200));
    await answerAll();
    expect(server.requests.join()).toBe('list,save a');
  });
});

describe('an item deleted on another device', () => {
  it.each([true, false])('comes back once with its edits, committed: %s', async (committed) => {
    device.edit('a', 'ours');
    if (committed) device.sync.writer.commit('a');
    await device.blur();
    // A second tab on the same disk, which has to hold the edit by now. Both tabs find the item
    // gone and bring it back; `revivalId` gives the same new id for the same edits, so one note
    // results and not two.
    const tab = await new SyncTestDevice(server, device.disk).start();
    server.remove('a');
    void tab.sync.sync();
    await run();
    tab.stop();
    expect([...server.notes.values()].map(({ id, lines }) => [id === 'a', lines])).toEqual([
      [false, ['ours']],
    ]);
  });
});

describe('the hooks', () => {
  it('decide and trace a run', async () => {
    const log = vi.spyOn(device.sync, 'log');
    editElsewhere();
    // Refuses just the first of the two runs, which therefore sends nothing.
    vi.spyOn(device.sync, 'syncAllowed').mockResolvedValueOnce(false);
    await run();
    expect(server.requests).toEqual([]);
    await run();
    expect(log.mock.calls.map(([text]) => text)).toContain('Local version is CLEAN');
  });

  it('put no version ahead of its content, and need an open transaction', () => {
    const queued = device.sync.beginTransaction();
    device.sync.mergeFromServer(stored(), editElsewhere());
    // Has no effect, because the open transaction is about to replace the item. Taking v2 now
    // would put the new version on the old, empty content, and that would pass for being in sync.
    device.sync.setItemVersion(stored(), 2);
    expect(status()).toBe('SYNCED v1 []');
    queued.commit();
    expect(status()).toBe('SYNCED v2 [theirs]');
    expect(() => device.sync.deleteLocal(stored())).toThrow(
      'NOTE_SYNC: Transaction has not been started.',
    );
  });
});

describe('an edit made during a run', () => {
  it.each(['a', 'new'])('is sent by one more run if committed while "%s" is saved', async (id) => {
    if (id === 'new') device.sync.add({ id, lines: [] });
    commit('one', id);
    await reply('list');
    // Comes too late for the save under way, which carries `one` alone. Its answer must therefore
    // leave the item DIRTY, and one more run sends both lines.
    commit('two', id);
    await reply(`save ${id}`);
    expect(status(id)).toMatch(/^DIRTY v\d \[one,two]$/);
    await answerAll();
    expect(server.notes.get(id)?.lines).toEqual(['one', 'two']);
    expect(server.requests).toEqual(['list', `save ${id}`, 'list', `save ${id}`]);
  });

  // Discarding goes back to the content that was saved during the run, `one` at v2, and not to v1,
  // from which the edits began. A field that the draft added has to disappear as well.
  it('stays uncommitted, and is discarded without going back in version', async () => {
    commit('one');
    await reply('list');
    device.sync.store.update('a', { lines: ['one', 'two'], remark: 'first remark' });
    await answerAll();
    expect(status()).toBe('SYNCED v2 [one,two] unsaved');
    device.sync.discardChanges('a');
    expect([status(), stored().remark]).toEqual(['SYNCED v2 [one]', undefined]);
  });

  it('is kept against a newer copy, even one that no diff sees, for the next run to find', async () => {
    editElsewhere();
    // Its save keeps the run open after the listing, which leaves time to edit `a` before the
    // fetched copies are applied.
    device.sync.add({ id: 'slow', lines: [] });
    void device.sync.sync();
    await reply('list');
    // The remark is a field that `isDifferent` does not look at, so the status does not say
    // `unsaved`. The writer must still notice the edit and hold back the newer copy; the commit
    // then makes the conflict visible.
    device.sync.store.update('a', { remark: 'ours' });
    await answerAll();
    expect([status(), lastResult()?.updated]).toEqual(['SYNCED v1 []', []]);
    await Promise.all([device.sync.commitChanges('a'), answerAll()]);
    expect([status(), stored().remark]).toEqual(['OBSOLETE v1 [] unsaved', 'ours']);
  });

  // Neither SYNCED after an answer nor FAILED after an error may replace the mark set in the
  // meantime, or the deletion would be lost.
  it.each(['answer', 'fail'] as const)('stays a deletion when the save gets "%s"', async (how) => {
    commit('one');
    await reply('list');
    device.sync.markForDeletion(stored());
    await reply('save a', how);
    expect(status()).toMatch(/^DELETING/);
  });
});

describe('a resolution', () => {
  beforeEach(makeConflict);

  // Keeping `OURS` saves it on top of the other copy, v2, and so makes v3. `THEIRS` takes v2 as it
  // is.
  it.each([
    ['OURS', 'SYNCED v3 [ours]', { saved: [{ version: 3 }] }],
    ['THEIRS', 'SYNCED v2 [theirs]', { updated: [{ version: 2 }] }],
  ] as const)('%s waits for the run and ends %s', async (resolution, expected, result) => {
    void device.sync.sync();
    void device.sync.resolveConflict(stored(), resolution);
    await drainPromises();
    expect(server.pending.map(({ label }) => label)).toEqual(['list']);
    await answerAll();
    expect(status()).toBe(expected);
    expect(lastResult()).toMatchObject({ changes: 1, obsolete: [], ...result });
  });

  it.each([
    ['OURS', 'OBSOLETE', 'Error loading item from server'],
    ['THEIRS', 'FAILED', 'Error processing update from remote server'],
  ] as const)('%s without a document leaves the item %s', async (resolution, state, message) => {
    const before = stored();
    // The document is gone when it is read again. The local copy has to stay the very same object,
    // and the failed resolution adds no result to the one from `makeConflict`.
    server.notes.clear();
    await Promise.all([device.sync.resolveConflict(before, resolution), answerAll()]);
    expect(stored()).toBe(before);
    expect([device.sync.getSyncState(before), device.results.length]).toEqual([state, 1]);
    expect(device.errors).toMatchObject([{ message }]);
  });

  // The choice covered the content at that moment. An edit made while the document is being read
  // reopens the conflict instead of being overwritten.
  it('THEIRS does not give up what was edited after the choice', async () => {
    void device.sync.resolveConflict(stored(), 'THEIRS');
    await drainPromises();
    device.edit('a', 'later');
    await answerAll();
    expect(status()).toBe('OBSOLETE v1 [ours,later] unsaved');
  });
});

describe('the guarded writer', () => {
  // Stores a copy as a page that has fetched it would. Only items whose source is this user count
  // as editable.
  const load = (copy: Note) =>
    device.sync.writer.storeLoaded([copy], {
      userId: 'ada',
      mayEdit: ({ sourceId }) => sourceId === 'ada',
    });

  it('has the head on the disk with the very first edit', async () => {
    device.edit('a', 'ours');
    await device.restart();
    expect(status()).toBe('SYNCED v1 [ours] unsaved');
    device.sync.discardChanges('a');
    expect([status(), device.sync.writer.query.ui.getEntity('a')?.head]).toEqual([
      'SYNCED v1 []',
      null,
    ]);
  });

  it('has a commit on the disk at once', async () => {
    commit('ours');
    // One turn of the promise queue and no time on the clock: a commit may not wait for a delayed
    // write, since the page might close.
    await Promise.resolve();
    expect(device.disk.main.values.get('state:["notes","entities","a"]')).toMatchObject({
      lines: ['ours'],
    });
  });

  // The first copy, v1, comes after v2 and is ignored for its age. The third, v3, is newer but is
  // ignored for the edit.
  it('lets a loader replace only what has no edits and is not newer', () => {
    const first = stored();
    load(editElsewhere());
    load(first);
    expect(status()).toBe('SYNCED v2 [theirs]');
    device.edit('a', 'ours');
    load(editElsewhere('newest'));
    expect(status()).toBe('SYNCED v2 [theirs,ours] unsaved');
  });

  // The foreign item was edited too and is replaced all the same: it is DISABLED for sync, so no
  // edit of it has to be kept for sending.
  it("puts a loaded item of the user's under sync, and always refreshes those of others", () => {
    load(server.store({ id: 'own', lines: [] }));
    load(server.store({ id: 'foreign', lines: [] }, 'bob'));
    device.edit('foreign', 'ours');
    load(server.store({ id: 'foreign', lines: ['theirs'] }, 'bob'));
    expect([status('own'), status('foreign')]).toEqual(['SYNCED v1 []', 'DISABLED v2 [theirs]']);
  });

  // A deletion that never left the device is simply taken back under the old id. Once the back end
  // has deleted the item, whether or not the device heard of it, the item returns under a new id.
  it.each(['not sent', 'done', 'done unanswered'])('undoes a deletion that was %s', async (how) => {
    commit('ours');
    await answerAll();
    const note = stored();
    device.sync.markForDeletion(note);
    if (how === 'done') await run();
    if (how === 'done unanswered') server.remove('a');
    await device.sync.restore(note);
    await run();
    await run();
    expect(device.notes).toEqual([...server.notes.values()]);
    expect(device.notes.map(({ id, lines }) => [id === 'a', lines])).toEqual([
      [how === 'not sent', ['ours']],
    ]);
  });

  it.each([
    ['the offer ends', []],
    ['the user undoes it', ['a']],
    ['the user signs out', []],
  ])('deletes nothing whose undo is still on offer, until %s', async (happens, ids) => {
    const note = stored();
    const offer = new Subject<void>();
    // The deletion waits for this promise, so the run leaves the item marked and does not touch
    // the server's copy.
    device.sync.markForDeletion(note, firstValueFrom(offer));
    await run();
    expect([status(), server.notes.has('a')]).toEqual(['DELETING v1 []', true]);
    if (happens.includes('undoes')) await device.sync.restore(note);
    // The offer ends after an undo as well, and must not set off the deletion that `restore` has
    // cancelled. On a sign-out nothing ends it, yet the deletion is sent.
    if (happens.includes('signs out')) void device.make(() => inject(UnsentItems)).trySending();
    else offer.next();
    await answerAll();
    expect(
      [device.notes, [...server.notes.values()]].map((all) => all.map(({ id }) => id)),
    ).toEqual([ids, ids]);
  });

  // Undoing must not hide the newer copy that was saved while the item was marked. Without edits
  // the device takes it; with an edit from before or after, it shows a conflict.
  it.each([
    ['nothing', 'SYNCED v2 [theirs]'],
    ['an edit before the deletion', 'OBSOLETE v1 [ours] unsaved'],
    ['an edit after the undo', 'OBSOLETE v1 [ours] unsaved'],
  ])('undoes a deletion over a newer copy: with %s, ends %s', async (edit, expected) => {
    const commitIf = (isDue: boolean) => {
      if (isDue) device.edit('a', 'ours');
      if (isDue) device.sync.writer.commit('a');
    };
    commitIf(edit.includes('before'));
    device.sync.markForDeletion(stored());
    editElsewhere();
    await device.restart();
    await device.sync.restore(stored());
    // A run that gets no listing, followed by a reload, must not lose what the undo has noted
    // down.
    void device.sync.sync();
    await reply('list', 'fail', 0);
    await device.restart();
    commitIf(edit.includes('after'));
    await run();
    expect(status()).toBe(expected);
  });

  // Committing the local side does not settle a conflict, so the differences have to stay visible
  // before and after the run.
  it('still tells what differs after a commit in a conflict', async () => {
    await makeConflict();
    void device.sync.commitChanges('a');
    expect(status()).toBe('OBSOLETE v1 [ours] unsaved');
    await answerAll();
    expect(status()).toBe('OBSOLETE v1 [ours] unsaved');
  });

  it('keeps a restored item if the page closes during the run that deletes it', async () => {
    commit('ours');
    await answerAll();
    const note = stored();
    device.sync.markForDeletion(note);
    void device.sync.sync();
    await reply('list');
    // The back end has deleted the item, but the device never learns of it: the undo and the
    // reload come before the answer. Only the lines are compared at the end, as the id may have
    // changed.
    server.find('delete a').arrive();
    void device.sync.restore(note);
    await device.restart();
    await run();
    await run();
    expect([...server.notes.values()].map(({ lines }) => lines)).toEqual([['ours']]);
    expect(device.notes).toEqual([...server.notes.values()]);
  });
});

describe('a sign-out that the user did not ask for', () => {
  const ids = () => device.notes.map(({ id }) => id);

  // One item of each kind: `clean` has nothing unsent and need not be kept, while a deletion, a
  // draft and a committed edit do.
  beforeEach(async () => {
    for (const id of ['clean', 'deleted', 'uncommitted']) server.store({ id, lines: [] });
    await run();
    device.edit('uncommitted', 'ours');
    device.edit('a', 'ours');
    device.sync.writer.commit('a');
    device.sync.markForDeletion({ id: 'deleted' });
  });

  it.each([
    [true, true],
    [true, false],
    [false, true],
    [false, false],
  ])('keeps unsent items, the store living then: %s, at sign-in: %s', async (then, atSignIn) => {
    if (!then) await device.restart();
    await device.signOut({ forced: true });
    await device.restart();
    // Reading the notes brings the store to life before the sign-in; in the other cases it first
    // starts afterwards. The unsent items have to reach it either way.
    if (atSignIn) expect(ids()).toEqual([]);
    await device.signIn();
    expect(ids().map(status)).toEqual([
      'DIRTY v1 [ours]',
      'DELETING v1 []',
      'SYNCED v1 [ours] unsaved',
    ]);
    // Once taken back they may no longer lie in the separate store, and the restart shows that
    // they are on the main disk instead.
    expect([...device.disk.kept.values]).toEqual([]);
    await device.restart();
    expect(ids()).toHaveLength(3);
  });

  it('keeps them for their account while another signs in', async () => {
    await device.signOut({ forced: true });
    await device.signIn('bob');
    expect(ids()).toEqual([]);
    await device.signOut();
    await device.signIn();
    expect(ids()).toHaveLength(3);
  });

  // Each move between the two stores may let go of the source only after the target is written. A
  // failed write therefore rejects and leaves everything in place, so that the same step succeeds
  // when tried again.
  it('lets go of nothing that could not be written', async () => {
    device.disk.kept.failure = new Error('The disk is full.');
    await expect(device.signOut({ forced: true })).rejects.toThrow('full');
    device.disk.kept.failure = undefined;
    await device.signOut({ forced: true });
    device.disk.main.failure = new Error('The disk is full.');
    await expect(device.signIn()).rejects.toThrow('full');
    await device.restart();
    device.disk.main.failure = undefined;
    await device.signIn();
    expect(ids()).toHaveLength(3);
  });
});

it('tells its results also to those who know only its event key', async () => {
  const heard: unknown[] = [];
  TestBed.inject(SyncResults)
    .ofType('NOTE_SYNC')
    .subscribe((result) => heard.push(result));
  await run();
  expect(heard).toEqual([lastResult()]);
});
