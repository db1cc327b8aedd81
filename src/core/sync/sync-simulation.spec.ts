/*
 * Draws random courses of user actions and network events, and plays them on two simulated devices
 * and a server. A step is a tuple of action, device and choice, which `play` hands to `act`;
 * requests wait in the server's `pending` list until a step or `answerAll` settles them. `edits`
 * is the ledger: a line enters it when written and leaves once the server's history holds it or a
 * user has dropped it. The checks after each step compare the ledger with the notes on the
 * devices. `finish` then brings the devices together and demands an empty ledger and equal
 * contents.
 */
import * as fc from 'fast-check';
import { drainPromises, SyncTestDevice } from '../testing/sync-test-device';
import { versionOf } from './sync-item';
import { type Backup, SyncTestServer, type Note } from '../testing/sync-test-server';

const { env } =
  (globalThis as { process?: { env: Record<string, string | undefined> } }).process ?? {};
const COURSES = Number(env?.['SYNC_COURSES'] ?? 300);
const SEED = Number(env?.['SYNC_SEED'] ?? 1);

/**
 * Relative odds, which add up to 75: `answer` with 20 is drawn about 27 times in 100. Changing a
 * weight or the order of the keys also changes the courses that a given seed yields.
 */
const WEIGHTS = {
  create: 2,
  edit: 8,
  commit: 7,
  discard: 1,
  delete: 1,
  undelete: 1,
  sync: 5,
  ours: 3,
  theirs: 3,
  load: 1,
  restart: 1,
  refusedToken: 1,
  switchTab: 3,
  syncBehind: 3,
  wait: 2,
  arrive: 4,
  overtake: 3,
  answer: 20,
  fail: 2,
  loseAnswer: 2,
  backUp: 1,
  restoreBackup: 1,
};
type Action = keyof typeof WEIGHTS;

/** One edit, a line that no other edit writes, for as long as somebody must answer for it. */
interface Edit {
  /**
   * One of `devices`, not the tab behind: `switchTab` hands the edit over when the two change
   * places.
   */
  device: SyncTestDevice;
  id: string;
  committed?: boolean;
  /**
   * Once set it stays set, so a later discard may drop the line even though it was committed.
   */
  shownInConflict?: boolean;
  /** The server has had it, and lost it to a restored backup. */
  lost?: boolean;
}

class Course {
  /**
   * Fields are initialised from top to bottom: the devices need the server, and the tab behind
   * needs the first device's disk.
   */
  private readonly server = new SyncTestServer();
  private readonly devices = [new SyncTestDevice(this.server), new SyncTestDevice(this.server)];
  /** The first device has two tabs. The user works in the one that is among the `devices`. */
  private behind = new SyncTestDevice(this.server, this.devices[0]?.disk);
  private readonly edits = new Map<string, Edit>();
  private readonly deleted = new Map<string, Note>();
  private readonly deletions: Edit[] = [];
  /** The notes of which a user has chosen to drop lines that the server had. */
  private readonly overruled = new Set<string>();
  /** Copies that a loader has fetched and not stored yet. */
  private readonly loaded = new Map<SyncTestDevice, Note>();
  private backup?: Backup;
  private isRestored = false;
  private count = 0;

  private get tabs(): SyncTestDevice[] {
    return [...this.devices, this.behind];
  }

  async play(steps: [Action, number, number][]): Promise<void> {
    this.server.store({ id: 'shared', lines: [] });
    for (const device of this.tabs) void (await device.start()).sync.sync();
    try {
      // The first syncs were started without waiting for them, so their requests are still pending
      // here.
      await this.answerAll();
      for (const [action, device, choice] of steps) {
        await this.act(action, this.devices[device] as SyncTestDevice, choice);
        // Lets the promise callbacks that the action set off run first, so the checks see their
        // effect.
        await drainPromises();
        this.checkEdits();
        this.checkConflicts();
      }
      // Has to come before `finish`, which settles conflicts with OURS without noting them in
      // `overruled`.
      this.checkHistory();
      await this.finish();
    } finally {
      for (const device of this.tabs) device.stop();
    }
  }

  private async act(action: Action, device: SyncTestDevice, choice: number): Promise<unknown> {
    // Wraps the choice around the list: 11 with three entries gives index 2. For an empty list the
    // index is NaN and the result undefined, so the action does nothing.
    const pick = <T>(list: T[]): T | undefined => list[choice % list.length];
    const request = pick(this.server.pending);
    switch (action) {
      case 'arrive':
        return request?.arrive();
      case 'answer':
        return request?.answer();
      case 'overtake':
        // Answers the newest save first, while older ones may still be waiting.
        return this.server.pending.findLast(({ label }) => label.startsWith('save'))?.answer();
      case 'loseAnswer':
        // The server takes the request in, but the device sees a failure, so it can't tell whether
        // its save was stored.
        request?.arrive();
        return request?.fail();
      case 'fail':
        return request?.fail();
      case 'backUp':
        return void (this.backup = this.server.backUp());
      case 'restoreBackup':
        return this.backup && this.restore(this.backup);
      case 'wait':
        return vi.advanceTimersByTime(2000);
      case 'restart':
        return device.restart();
      case 'refusedToken':
        return this.refuseToken(device, choice % 2 === 1);
      case 'switchTab':
        return this.switchTab();
      case 'syncBehind':
        return void this.behind.sync.sync();
      case 'sync':
        // Not awaited, since the run may need answers that only later steps give. Waiting here
        // would hang the course.
        return void device.sync.sync();
      case 'create':
        // Notes and lines share one counter, and the note's id is made first: a fresh course that
        // starts with this gets `note0` and then `line1`.
        return this.edit(device, device.sync.add({ id: `note${this.count++}`, lines: [] }).id);
      case 'load': {
        // Takes two steps. The first puts a copy aside for the device, the next one stores that
        // same copy, which may be out of date by then.
        const copy = this.loaded.get(device) ?? pick([...this.server.notes.values()]);
        if (!copy || !this.loaded.delete(device)) return copy && this.loaded.set(device, copy);
        return device.sync.writer.storeLoaded([copy], { userId: 'ada', mayEdit: () => true });
      }
      case 'undelete': {
        const note = pick([...this.deleted.values()]);
        return note && void device.sync.restore(note);
      }
      case 'ours':
      case 'theirs': {
        const note = pick(this.conflicts(device));
        // Either choice drops one side's lines, so `checkHistory` can no longer hold the note to
        // its rule.
        if (note) this.overruled.add(note.id);
        if (note && action === 'theirs') this.giveUp(device, note.id, () => true);
        return (
          note && void device.sync.resolveConflict(note, action === 'ours' ? 'OURS' : 'THEIRS')
        );
      }
      default: {
        const note = pick(device.notes.filter((one) => !device.sync.isMarkedForDeletion(one)));
        return note && this.change(action, device, note);
      }
    }
  }

  /** What the server has lost, the devices that hold it have to answer for again. */
  private restore(backup: Backup): void {
    // Ends the requests from before the restore, so none of them can reach the restored server.
    // The loop relies on `fail` taking the request off the list.
    while (this.server.pending[0]) this.server.pending[0].fail();
    this.server.restore(backup);
    this.isRestored = true;
    for (const device of this.devices) {
      for (const { id, lines } of device.notes) {
        if (this.overruled.has(id)) continue;
        const edit = { device, id, committed: !device.sync.isUnsaved({ id }), lost: true };
        // Each line gets its own object, because `checkEdits` changes the id and the conflict mark
        // line by line. A line already in the ledger keeps its entry.
        for (const line of lines) if (!this.edits.has(line)) this.edits.set(line, { ...edit });
      }
    }
  }

  private async refuseToken(device: SyncTestDevice, restart: boolean): Promise<void> {
    // Tabs of one device share the disk, so this is true for the first device, whichever tab is in
    // front.
    const hasTwoTabs = device.disk === this.behind.disk;
    if (hasTwoTabs) this.behind.stop();
    this.loaded.delete(device);
    // Only what was never sent outlives a sign-out.
    for (const [line, edit] of this.edits) {
      if (edit.lost && edit.device === device) this.edits.delete(line);
    }
    await drainPromises();
    await device.signOut({ forced: true });
    if (restart) await device.restart();
    await device.signIn();
    if (hasTwoTabs) await this.behind.start();
  }

  private async switchTab(): Promise<void> {
    const front = this.devices[0] as SyncTestDevice;
    await front.blur();
    // The ledger finds edits by their device object, so without this the checks and `commit` would
    // go on looking at the tab that is now behind.
    for (const edit of this.edits.values()) if (edit.device === front) edit.device = this.behind;
    [this.devices[0], this.behind] = [this.behind, front];
  }

  private change(action: Action, device: SyncTestDevice, note: Note): void {
    if (action === 'discard' || action === 'delete') this.overruled.add(note.id);
    if (action === 'edit') this.edit(device, note.id);
    else if (action === 'commit') this.commit(device, note.id);
    else if (action === 'discard') {
      // A committed line outlives a discard, unless its note was shown in conflict.
      this.giveUp(device, note.id, (edit) => !edit.committed || !!edit.shownInConflict);
      device.sync.discardChanges(note.id);
    } else {
      this.deleted.set(note.id, note);
      this.deletions.push({ device, id: note.id });
      device.sync.markForDeletion(note);
    }
  }

  private edit(device: SyncTestDevice, id: string): void {
    const line = `line${this.count++}`;
    this.edits.set(line, { device, id });
    device.edit(id, line);
  }

  private commit(device: SyncTestDevice, id: string): void {
    for (const edit of this.edits.values()) {
      if (edit.device === device && edit.id === id) edit.committed = true;
    }
    void device.sync.commitChanges(id);
  }

  private giveUp(device: SyncTestDevice, id: string, test: (edit: Edit) => boolean): void {
    for (const [line, edit] of this.edits) {
      if (edit.device === device && edit.id === id && test(edit)) this.edits.delete(line);
    }
  }

  private conflicts(device: SyncTestDevice): Note[] {
    return device.notes.filter((note) => device.sync.getSyncState(note) === 'OBSOLETE');
  }

  /** An edit stays on its device until the server has it or a user gives it up or deletes it there. */
  private checkEdits(): void {
    for (const [line, edit] of this.edits) {
      const { device } = edit;
      // A deletion excuses the lines on the same disk, whichever tab made it. Lines lost to a
      // restored backup are excused by a deletion on either device.
      const isDeleted = this.deletions.some(
        (one) => one.id === edit.id && (edit.lost || one.device.disk === device.disk),
      );
      // A note that was deleted elsewhere comes back under a new id.
      const id = (edit.id = device.notes.find(({ lines }) => lines.includes(line))?.id ?? edit.id);
      if (isDeleted || this.server.history.some(({ lines }) => lines.includes(line))) {
        this.edits.delete(line);
      } else if (!device.note(id)?.lines.includes(line)) {
        throw new Error(`${line} of ${id} is lost`);
      } else {
        // Asks both tabs, since the one behind may be the first to show the conflict.
        const tabs = this.tabs.filter(({ disk }) => disk === device.disk);
        edit.shownInConflict ||= tabs.some(({ sync }) => sync.getSyncState({ id }) === 'OBSOLETE');
      }
    }
  }

  /**
   * Nobody is asked to choose between two copies of their own, as after a lost answer. Two tabs that
   * save at once may ask all the same, so this looks at the other device.
   */
  private checkConflicts(): void {
    if (this.isRestored) return;
    // `switchTab` only swaps index 0, so this is the same device with a single tab throughout.
    const device = this.devices[1] as SyncTestDevice;
    for (const note of this.conflicts(device)) {
      const isFromElsewhere = (save: Note) =>
        save.id === note.id &&
        versionOf(save) > versionOf(note) &&
        this.server.senders.get(save) !== device;
      if (!this.server.history.some(isFromElsewhere)) {
        throw new Error(`${note.id} is in conflict with itself`);
      }
    }
  }

  /** No save wipes out another one's lines, even if it overtakes it, unless a user chose that. */
  private checkHistory(): void {
    if (this.overruled.has('shared')) return;
    const saves = this.server.history.filter(({ id }) => id === 'shared');
    // The last save must hold every line of the earlier ones. Saves of [a], [a, b] and [b] leave a
    // as wiped.
    const wiped = saves
      .flatMap(({ lines }) => lines)
      .filter((line) => !saves.at(-1)?.lines.includes(line));
    expect(wiped).toEqual([]);
  }

  private async answerAll(): Promise<void> {
    let answers = 0;
    for (await drainPromises(); this.server.pending[0]; await drainPromises()) {
      // Devices that keep triggering each other would loop for ever; the 501st answer fails the
      // course instead.
      if (++answers > 500) throw new Error(`No end of requests: ${this.server.requests.slice(-6)}`);
      this.server.pending[0].answer();
      this.checkEdits();
    }
  }

  private async finish(): Promise<void> {
    await this.answerAll();
    // Goes round three times, as a device sees what the other has saved only at its own next sync:
    // the first one's second turn brings in the saves from the second one's first turn.
    for (const device of [...this.devices, ...this.devices, ...this.devices]) {
      for (const note of device.notes)
        if (device.sync.isUnsaved(note)) this.commit(device, note.id);
      void device.sync.sync();
      await this.answerAll();
      for (const note of this.conflicts(device)) void device.sync.resolveConflict(note, 'OURS');
      await this.answerAll();
    }
    // Takes the lines that have arrived off the ledger, so what remains was never saved.
    this.checkEdits();
    expect([...this.edits.keys()], 'edits that never reached the server').toEqual([]);

    // Keyed by id, so the order of the notes doesn't matter, but version and lines must match.
    const contents = (notes: Note[]) => new Map(notes.map((n) => [n.id, [n.version, n.lines]]));
    for (const { notes, sync, errors } of this.devices) {
      expect(contents(notes)).toEqual(contents([...this.server.notes.values()]));
      expect(notes.filter((note) => sync.isDirty(note) || sync.isUnsaved(note))).toEqual([]);
      // Steps make requests fail on purpose, so a SyncError is expected; an error of another name
      // is not.
      expect(errors.filter((error) => (error as Error).name !== 'SyncError')).toEqual([]);
    }
  }
}

describe('two devices, one with two tabs, and a server', () => {
  // `wait` advances the clock by hand, which needs fake timers.
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // SYNC_COURSES=10000 plays more courses, SYNC_SEED others. A failure prints its seed and steps.
  it('lose no edit and end up agreeing, whatever happens', { timeout: 0 }, async () => {
    const action = fc.oneof(
      ...Object.entries(WEIGHTS).map(([name, weight]) => ({
        arbitrary: fc.constant(name as Action),
        weight,
      })),
    );
    // The numbers are the device, 0 or 1, and the choice, 0 to 11, so `pick` reaches no further
    // than the twelfth entry. Without the size, fast-check would keep the courses far shorter than
    // 150 steps.
    const steps = fc.array(fc.tuple(action, fc.nat(1), fc.nat(11)), {
      maxLength: 150,
      size: 'max',
    });
    await fc.assert(
      fc.property(steps, (course) => new Course().play(course)),
      { numRuns: COURSES, seed: SEED },
    );
  });
});
