import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';

/**
 * A second copy of writes that are under way, in a place that is written without waiting. Browsers
 * abort the database transactions of a page that closes, even those that it has committed.
 *
 * It is a safety net: when it is full or forbidden, the writes themselves still go ahead.
 */
export class WriteJournal {
  constructor(private readonly driver: KeyValueDriver) {}

  async note(changes: KeyValueChanges): Promise<void> {
    // Wrapped, so that a removal is noted too.
    const notes = new Map([...changes].map(([key, value]) => [key, { value }]));
    // Older notes of these keys must not outlive the attempt: they would undo the newer write.
    await this.driver.write(notes).catch(() => this.strike([...changes.keys()]));
  }

  /** Forgets these keys, whichever tab noted them, since something newer is safely stored. */
  async strike(keys: readonly string[]): Promise<void> {
    await this.driver.write(new Map(keys.map((key) => [key, undefined]))).catch(() => undefined);
  }

  async read(): Promise<KeyValueChanges> {
    const notes = await this.driver.entries('').catch(() => []);
    return new Map(notes.map(([key, note]) => [key, (note as { value?: unknown }).value]));
  }

  async clear(): Promise<void> {
    await this.driver.clear().catch(() => undefined);
  }
}
