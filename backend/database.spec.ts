/*
 * Tests the database file itself: its permissions, what survives failed transactions, which files
 * are refused, and whether a stopped backend leaves everything in the main file. Each test has its
 * own folder, and the checks look from outside, through file modes, raw bytes, a second connection
 * or a copied file. That way they see what is on the disk and not what the open connection
 * believes.
 */
import {
  chmodSync,
  copyFileSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { buildBulkCard, TestBackend } from '#backend/testing';
import { Database } from './database';
import { openDatabase } from './open-database';

let folder: string;
let file: string;
beforeEach(() => {
  folder = mkdtempSync(path.join(tmpdir(), 'quivane-'));
  file = path.join(folder, 'quivane.sqlite');
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

/**
 * The long text makes the file larger than the 50,000 bytes to which a test below cuts it.
 */
const filled = () => {
  const database = openDatabase(folder);
  database.exec('CREATE TABLE notes (text TEXT)');
  database.run('INSERT INTO notes VALUES (?)', 'x'.repeat(100_000));
  return database;
};

it('shuts the other users of the machine out, also from a file of an earlier version', () => {
  // Masks out the file type and leaves the permission bits.
  const modeOf = () => (statSync(file).mode & 0o777).toString(8);
  openDatabase(folder).close();
  expect(modeOf()).toBe('600');
  chmodSync(file, 0o644);
  openDatabase(folder).close();
  // From 644 the access of others is taken away, while the group keeps its right to read. A new
  // file starts at 600.
  expect(modeOf()).toBe('640');
});

it('loses nothing that is saved after a commit has failed', async () => {
  const database = openDatabase(folder);
  // A second connection sees committed rows alone, so a write caught in a transaction that was
  // left open would be missing here.
  const onDisk = () => {
    const other = new Database(file);
    const ids = other.all<{ id: number }>('SELECT id FROM item').map(({ id }) => id);
    other.close();
    return ids;
  };
  // Checked at the commit, which fails there just as on a full disk.
  database.exec(`CREATE TABLE item (
    id INTEGER PRIMARY KEY,
    parent INTEGER REFERENCES item DEFERRABLE INITIALLY DEFERRED
  )`);
  const add = (id: number, parent: number | null = null) =>
    database.run('INSERT INTO item VALUES (?, ?)', id, parent);

  // There is no row 99. The deferred constraint lets the INSERT pass and fails at COMMIT. Were the
  // transaction left open, the next one would become a savepoint inside it and nothing later would
  // reach the disk.
  expect(() => database.transaction(() => add(1, 99))).toThrow('FOREIGN KEY');
  await expect(database.longTransaction(async () => add(2, 99))).rejects.toThrow('FOREIGN KEY');
  database.transaction(() => {
    add(3);
    // The inner failure must undo row 4 but not row 3, and must leave the outer transaction fit
    // for row 5.
    expect(() =>
      database.transaction(() => {
        add(4);
        throw new Error('inner');
      }),
    ).toThrow('inner');
    database.transaction(() => add(5));
  });
  expect(onDisk()).toEqual([3, 5]);
  database.close();
});

it.each([
  ['is no database', () => writeFileSync(file, 'words '.repeat(1000)), 'is damaged'],
  ['is cut off', () => truncateSync(file, 50_000), 'is damaged'],
  [
    'a newer version wrote',
    () => {
      const newer = new Database(file);
      newer.exec('PRAGMA user_version = 1000');
      newer.close();
    },
    'newer version',
  ],
])(
  'refuses a file that %s by its name, with a way out, and leaves it as it is',
  (_, harm, reason) => {
    filled().close();
    harm();
    // Read after the harm is done, so the comparison covers what opening does to the file.
    const before = readFileSync(file);
    const open = () => openDatabase(folder);
    // Each part of the message is checked by another attempt to open, so repeated attempts must
    // leave the file alone too.
    for (const part of [`The database ${file} `, reason, 'choose another folder with DATA_DIR']) {
      expect(open).toThrow(part);
    }
    expect(readFileSync(file).equals(before)).toBe(true);
  },
);

it.each(['SIGINT', 'SIGTERM'] as const)(
  'leaves all in one file at %s',
  async (signal) => {
    const backend = await TestBackend.start({ cards: [buildBulkCard({ name: 'Bear' })] });
    try {
      const { user, token, email, password } = await backend.signUp();
      const body = { id: 'a', name: 'Latest' };
      await backend.request(`PUT /api/users/${user.id}/decks/a`, { body, token });
      await backend.end(signal);
      // Copies the main file without its write-ahead log. Whatever the shutdown had left in the
      // log would be missing after the restart.
      copyFileSync(path.join(backend.dataDir, 'quivane.sqlite'), file);
      await backend.restart({ DATA_DIR: folder });
      // Signing in proves that the account was in the copy; the deck, written last, proves it for
      // the latest change.
      const signedIn = await backend.request('POST /api/v1/auth/local/authenticate', {
        body: { email, password },
      });
      expect(signedIn.status).toBe(200);
      expect((await backend.request('GET /api/decks/a')).body).toMatchObject({ doc: body });
    } finally {
      await backend.stop();
    }
  },
  60_000,
);
