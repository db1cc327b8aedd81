import type { KeyValueDriver } from './key-value-driver';
import { LocalStorageDriver } from './local-storage-driver';

const CLEARED = 'cleared';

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

  /** Notes that the database is to be emptied, which a run without it can't do itself. */
  noteClearing(): void {
    // Where local storage is forbidden as well, nobody can have signed in to stay.
    this.marks.write(new Map([[CLEARED, true]])).catch(() => undefined);
  }

  /** Empties the database if a run without it was told to. */
  async makeUpForClearing(database: KeyValueDriver): Promise<void> {
    if (!(await this.marks.get(CLEARED))) return;
    await database.clear();
    await this.marks.clear();
  }
}
