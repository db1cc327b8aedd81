import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';
import { LocalStorageDriver } from './local-storage-driver';
import type { WriteJournal } from './write-journal';

/** Holds true, or the id of the user whose sign-in has expired. */
const CLEARED = 'cleared';
/** Where a database keeps a `SetAside`. */
export const SET_ASIDE_KEY = 'set-aside';

/** What the database held of a user whose sign-in expired in a run without it, or was forgotten. */
export interface SetAside {
  userId: string;
  entries: Map<string, unknown>;
}

/**
 * Local storage in place of a database, for a run in which that can't be opened. The next run that
 * can open it takes over what was saved here.
 */
export class FallbackStorage {
  readonly driver: KeyValueDriver;
  private readonly marks: KeyValueDriver;

  constructor(name: string) {
    this.driver = new LocalStorageDriver(name);
    this.marks = new LocalStorageDriver(`${name}-marks`);
  }

  /**
   * Notes that the database is to be emptied, which a run without it can't do itself. With the id
   * of a user whose sign-in has expired, its entries will be set aside for that user.
   */
  async noteClearing(expiredId?: string): Promise<void> {
    // The database still belongs to the user whose sign-in ended first.
    if (expiredId && (await this.marks.get(CLEARED))) return;
    // Where local storage is forbidden as well, nobody can have signed in to stay.
    await this.marks.write(new Map([[CLEARED, expiredId ?? true]])).catch(() => undefined);
  }

  /** Empties the database if a run without it was told to. */
  async makeUpForClearing(database: KeyValueDriver, journal?: WriteJournal): Promise<void> {
    const mark = await this.marks.get(CLEARED);
    if (!mark) return;
    if (typeof mark === 'string') {
      const unfinished = (await journal?.read()) ?? [];
      const entries = new Map([...(await database.entries('')), ...unfinished]);
      await database.write(setAsideChanges(entries, mark));
    } else await database.clear();
    await journal?.clear();
    await this.marks.clear();
  }
}

/** The write that replaces all entries of a database by one that holds them for the user. */
export function setAsideChanges(stored: Map<string, unknown>, userId: string): KeyValueChanges {
  const earlier = stored.get(SET_ASIDE_KEY) as SetAside | undefined;
  const entries = new Map([...(earlier?.userId === userId ? earlier.entries : []), ...stored]);
  entries.delete(SET_ASIDE_KEY);
  const changes = new Map<string, unknown>([...stored.keys()].map((key) => [key, undefined]));
  return changes.set(SET_ASIDE_KEY, { userId, entries } satisfies SetAside);
}
