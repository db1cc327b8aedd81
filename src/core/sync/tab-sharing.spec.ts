/*
 * Runs two test devices over one disk and one test server, and checks when both tabs and the disk
 * agree on a note and when each tab keeps its own edit. The tests compare short status texts, one
 * from each open tab and one from a third that is started on the disk. An edit reaches the other
 * tab with the write, usually brought about by a blur. Requests stay open until a test answers
 * them, which fixes the order of fetches and saves.
 */
import { EntityStoreWithUI, type EntityUI } from '#platform';
import { drainPromises, SyncTestDevice } from '../testing/sync-test-device';
import { SyncTestServer } from '../testing/sync-test-server';

describe('two tabs on one disk', () => {
  let server: SyncTestServer;
  let one: SyncTestDevice;
  let two: SyncTestDevice;

  function status(tab: SyncTestDevice, id = 'a'): string {
    const note = tab.note(id);
    if (!note) return 'none';
    const unsaved = tab.sync.isUnsaved(note) ? ' unsaved' : '';
    return `${tab.sync.getSyncState(note)} v${note.version ?? '-'} [${note.lines}]${unsaved}`;
  }

  // Only what was written shows up here, since the third tab begins with the disk. It is stopped
  // again so that it takes no part in later steps.
  async function statusOnDisk(id = 'a'): Promise<string> {
    const tab = await new SyncTestDevice(server, one.disk).start();
    const found = status(tab, id);
    tab.stop();
    return found;
  }

  const everywhere = async (id = 'a') => [status(one, id), status(two, id), await statusOnDisk(id)];
  const thrice = (text: string) => [text, text, text];

  async function run(tab: SyncTestDevice): Promise<void> {
    // Not awaited, because the sync can't finish before the loop below has answered its requests.
    // An answer may bring on further requests, hence the drain before each look at `pending`.
    void tab.sync.sync();
    for (await drainPromises(); server.pending[0]; await drainPromises()) {
      server.pending[0].answer();
    }
  }

  beforeEach(async () => {
    vi.useFakeTimers();
    server = new SyncTestServer();
    server.store({ id: 'a', lines: [] });
    one = await new SyncTestDevice(server).start();
    await run(one);
    await one.blur();
    two = await new SyncTestDevice(server, one.disk).start();
  });

  afterEach(() => {
    one.stop();
    two.stop();
    vi.useRealTimers();
  });

  // If no notes store is registered in the second tab yet, `take` returns early, and the copy must
  // come from the state that was given to `noteWritten`. Reading the status first covers the case
  // with a store.
  it.each([true, false])('edit on top of each other, the store living: %s', async (living) => {
    if (living) expect(status(two)).toBe('SYNCED v1 []');
    one.edit('a', 'first');
    window.dispatchEvent(new Event('blur'));
    await drainPromises();
    two.edit('a', 'second');
    await two.blur();
    expect(await everywhere()).toEqual(thrice('SYNCED v1 [first,second] unsaved'));
  });

  it('share an item whose table is large enough to be packed', async () => {
    const cards = Object.fromEntries(
      Array.from({ length: 1000 }, (_, n) => [`card ${n}`, { added: new Date(n) }]),
    );
    const large = { id: 'b', lines: [], cards };
    one.sync.add(large);
    one.edit('b', 'first');
    await one.blur();
    two.edit('b', 'second');
    await two.blur();
    expect(await everywhere('b')).toEqual(thrice('NEW v- [first,second] unsaved'));
    expect(one.note('b')).toMatchObject({ cards });
    two.sync.discardChanges('b');
    expect(two.note('b')).toMatchObject(large);
  });

  it('follow a discarded edit, a commit, a new item and a deletion', async () => {
    const steps: [() => unknown, string, string?][] = [
      [() => one.edit('a', 'dropped'), 'SYNCED v1 [dropped] unsaved'],
      [() => two.sync.discardChanges('a'), 'SYNCED v1 []'],
      [() => one.edit('a', 'kept'), 'SYNCED v1 [kept] unsaved'],
      [() => two.sync.writer.commit('a'), 'DIRTY v1 [kept]'],
      [() => run(one), 'SYNCED v2 [kept]'],
      [() => two.sync.add({ id: 'b', lines: [] }), 'NEW v- []', 'b'],
      [() => one.sync.markForDeletion({ id: 'a' }), 'DELETING v2 [kept]'],
      [() => run(two), 'none'],
    ];
    for (const [step, expected, id] of steps) {
      await step();
      // No tab is blurred here, so the writes have to come from timers that fire within these two
      // seconds.
      await vi.advanceTimersByTimeAsync(2000);
      expect(await everywhere(id)).toEqual(thrice(expected));
    }
  });

  it.each(['the edit', 'the newer copy'])(
    'keep an edit against a newer copy that the other fetched, %s written first',
    async (first) => {
      server.store({ id: 'a', lines: ['theirs'] });
      one.edit('a', 'ours');
      await run(two);
      // Both blurs are called before either has finished. When the fetched copy is written first,
      // the first tab refuses it. As that copy holds no edits, `receiveItems` flushes at once to
      // have 'ours' back on the disk.
      await Promise.all((first === 'the edit' ? [one, two] : [two, one]).map((tab) => tab.blur()));
      expect(await everywhere()).toEqual(thrice('SYNCED v1 [ours] unsaved'));
    },
  );

  it('each keep an edit made at the same moment, until a conflict shows it', async () => {
    one.edit('a', 'one');
    two.edit('a', 'two');
    // Each tab refuses the other's copy. As both hold edits the refused ones are contested, so no
    // flush answers them, and a further blur of the first tab must change nothing.
    for (const tab of [one, two, one]) await tab.blur();
    two.sync.writer.commit('a');
    await run(two);
    await two.blur();
    await run(one);
    expect([status(one), server.notes.get('a')?.lines]).toEqual([
      'OBSOLETE v1 [one] unsaved',
      ['two'],
    ]);
  });

  it("send an edit again that the other's slower save has overwritten", async () => {
    one.edit('a', 'first');
    void one.sync.commitChanges('a');
    await drainPromises();
    server.find('list').answer();
    await drainPromises();
    // Takes the open request out of `pending`, or `run(two)` would answer it. It is answered after
    // the second tab has saved both lines, and so puts the older text on the server.
    const [slow] = server.pending.splice(0);
    await one.blur();
    two.edit('a', 'second');
    two.sync.writer.commit('a');
    await run(two);
    await two.blur();
    slow?.answer();
    await run(one);
    expect(server.notes.get('a')?.lines).toEqual(['first', 'second']);
  });

  it('take over the work in stores that never sync, but not how a tab shows it', async () => {
    interface Table {
      id: string;
      isHosted: boolean;
      turn: number;
    }
    class TableStore extends EntityStoreWithUI<Table, EntityUI, { score: number[]; zoom: number }> {
      constructor() {
        super({ score: [], zoom: 1 }, { name: 'tables', uiDefaults: {}, shared: ['score'] });
      }
      override sharesEntity = ({ isHosted }: Table) => !isHosted;
    }
    const stores = [one, two].map((tab) => tab.make(() => new TableStore()));
    const [first, second] = stores as [TableStore, TableStore];
    const seen = () =>
      stores.map((store) => {
        const { score, zoom, entities } = store.getValue();
        return `${score} x${zoom} ${Object.values(entities).map(({ id, turn }) => id + turn)}`;
      });

    first.update({ score: [1], zoom: 2 });
    first.add([
      { id: 'local', isHosted: false, turn: 1 },
      { id: 'hosted', isHosted: true, turn: 1 },
    ]);
    await one.blur();
    expect(seen()).toEqual(['1 x2 local1,hosted1', '1 x1 local1']);

    // The second tab's changes are the later ones, though the first tab's are written first.
    first.update({ score: [1, 2] });
    first.update('local', { turn: 2 });
    second.update({ score: [1, 3] });
    second.update('local', { turn: 3 });
    // The first tab's post meets changes that still wait in the second, where `isWaiting` keeps
    // them. The second's post then finds nothing waiting in the first, so [1, 3] and turn 3 win in
    // both.
    for (const tab of [one, two]) await tab.blur();
    expect(seen()).toEqual(['1,3 x2 local3,hosted1', '1,3 x1 local3']);

    // A copy with the same content is no change.
    second.update({ score: [1, 3] });
    first.update({ score: [1, 3, 4] });
    // Had the equal array counted as a change, it would wait here and make the second tab refuse
    // [1, 3, 4].
    for (const tab of [one, two]) await tab.blur();
    expect(seen()).toEqual(['1,3,4 x2 local3,hosted1', '1,3,4 x1 local3']);

    second.remove('local');
    await two.blur();
    // The new tab starts from the disk, where zoom 2 and the hosted table were written too.
    // Sharing only limits what open tabs post to each other.
    const later = await new SyncTestDevice(server, one.disk).start();
    stores.push(later.make(() => new TableStore()));
    expect(seen()).toEqual(['1,3,4 x2 hosted1', '1,3,4 x1 ', '1,3,4 x2 hosted1']);
    later.stop();
  });

  it('take an edit of a tab that still runs an earlier version', async () => {
    const base = one.note('a');
    const item = { ...base, lines: ['early'] };
    const ui = { id: 'a', syncState: 'SYNCED', head: base, modified: new Date() };
    // The version before the first that shared `fields` of stores.
    const message = { userId: 'ada', store: 'notes', items: [{ id: 'a', base, item, ui }] };
    one.disk.openChannel().post(message);
    await drainPromises();
    expect([status(one), status(two)]).toEqual(Array(2).fill('SYNCED v1 [early] unsaved'));
    expect([...one.errors, ...two.errors]).toEqual([]);
  });

  it("take nothing of another account's", async () => {
    await two.signIn('bob');
    one.sync.add({ id: 'b', lines: [] });
    await one.blur();
    expect(status(two, 'b')).toBe('none');
  });

  it('get the later edit back when both have set the item aside', async () => {
    one.edit('a', 'early');
    await one.blur();
    // The clock stands still otherwise. With equal times `setAside` would let the copy that comes
    // second replace the first, whatever edits it holds.
    vi.advanceTimersByTime(1);
    one.edit('a', 'late');
    for (const tab of [one, two]) await tab.signOut({ forced: true });
    await one.signIn();
    expect(status(one)).toBe('SYNCED v1 [early,late] unsaved');
  });
});
