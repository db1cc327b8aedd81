import {
  accessSync,
  chmodSync,
  closeSync,
  constants,
  existsSync,
  mkdirSync,
  openSync,
  statSync,
} from 'node:fs';
import path from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { Database } from './database';

/** Raise this when earlier versions of the back end could no longer work with the tables. */
const DATABASE_VERSION = 1;

/** SQLite's codes for a malformed database, and for a file that is none. Others may pass. */
const DAMAGED = [11, 26];

const OTHER_FOLDER = 'choose another folder with DATA_DIR';

/** Opens the data folder's database, making both at the first start. */
export function openDatabase(dataDir: string): Database {
  const file = path.join(dataDir, 'quivane.sqlite');
  const exists = existsSync(file);
  try {
    mkdirSync(dataDir, { recursive: true, mode: 0o700 });
    accessSync(dataDir, constants.W_OK);
    if (exists) accessSync(file, constants.W_OK);
    shutOthersOut(file);
  } catch (cause) {
    throw new Error(`Cannot write to ${dataDir}. Choose another folder with DATA_DIR.`, { cause });
  }
  try {
    if (exists) checkDatabase(file);
    const database = new Database(file);
    database.exec(`PRAGMA user_version = ${DATABASE_VERSION}`);
    return database;
  } catch (error) {
    if (!isSqliteError(error)) throw error;
    throw new Error(
      `Cannot open the database ${file} (${error.message}). See that the disk has room, or ${OTHER_FOLDER}.`,
      { cause: error },
    );
  }
}

/** SQLite would make a file that every user of the machine can read. A group may go on doing so. */
function shutOthersOut(file: string): void {
  closeSync(openSync(file, 'a', 0o600));
  const { mode, uid } = statSync(file);
  if (mode & 0o007 && uid === process.getuid?.()) chmodSync(file, mode & 0o770);
}

/** Refuses a database that is damaged or of a newer version, and changes nothing in it. */
function checkDatabase(file: string): void {
  const { version, damage } = examine(file);
  if (damage) {
    throw new Error(
      `The database ${file} is damaged (${damage}), and was left as it is. ` +
        `Move it and any "-wal" file beside it away, then put a backup in its place; or ${OTHER_FOLDER}.`,
    );
  }
  if (version > DATABASE_VERSION) {
    throw new Error(
      `The database ${file} was written by a newer version of Quivane, and was left as it is. ` +
        `Start that version, or ${OTHER_FOLDER}.`,
    );
  }
}

function examine(file: string): { version: number; damage?: string } {
  // Only a read-only connection leaves the latest writes in the "-wal" file when it closes.
  const connection = new DatabaseSync(file, { readOnly: true, timeout: 5000 });
  const valueOf = (pragma: string) => Object.values(connection.prepare(pragma).get() ?? {})[0];
  try {
    const version = Number(valueOf('PRAGMA user_version'));
    // Mapped, even a full catalogue is checked in half a second.
    connection.exec(`PRAGMA mmap_size = ${2 ** 30}`);
    const result = String(valueOf('PRAGMA quick_check(1)'));
    return { version, damage: result === 'ok' ? undefined : result };
  } catch (error) {
    if (isSqliteError(error) && DAMAGED.includes(error.errcode & 0xff)) {
      return { version: 0, damage: error.message };
    }
    throw error;
  } finally {
    connection.close();
  }
}

function isSqliteError(error: unknown): error is Error & { errcode: number } {
  return error instanceof Error && 'errcode' in error;
}
