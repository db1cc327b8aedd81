import { BehaviorSubject, distinctUntilChanged } from 'rxjs';
import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';
import type { WriteJournal } from './write-journal';

interface UnconfirmedChange {
  value: unknown;
  failed: boolean;
}

/**
 * An asynchronous map from texts to structured values that outlives the page. A write that fails,
 * on a full disk for one, is reported, stays readable and is tried again with the next write.
 */
export class KeyValueStorage {
  private driver?: KeyValueDriver;
  private opening?: Promise<KeyValueDriver>;
  private readonly unconfirmed = new Map<string, UnconfirmedChange>();
  private readonly failing = new BehaviorSubject(false);

  /** Whether a write has failed and has not been made up for, so that closing the page may lose it. */
  readonly isFailing$ = this.failing.pipe(distinctUntilChanged());

  constructor(
    private readonly openDriver: () => Promise<KeyValueDriver>,
    private readonly report: (error: unknown) => void,
    private readonly journal?: WriteJournal,
    /** Where an earlier run has written if it could not open the usual driver. */
    private readonly fallback?: KeyValueDriver,
  ) {}

  /** Opens the storage; every other operation does so too when it is the first. */
  async ready(): Promise<void> {
    await this.use(async () => undefined);
  }

  /** Reads a value; null when nothing is stored. The type parameter is not checked. */
  async get<T = unknown>(key: string): Promise<T | null> {
    const value = await this.use(async (driver) => {
      const change = this.unconfirmed.get(key);
      return change ? change.value : driver.get(key);
    });
    return (value ?? null) as T | null;
  }

  async keys(): Promise<string[]> {
    const keys = await this.use((driver) => driver.keys());
    return [...this.overlaid(new Map(keys.map((key) => [key, true])), '').keys()];
  }

  /** All keys that begin with the prefix, with their values. */
  async entries(prefix = ''): Promise<Map<string, unknown>> {
    return this.overlaid(new Map(await this.use((driver) => driver.entries(prefix))), prefix);
  }

  set(key: string, value: unknown): Promise<void> {
    return this.write(new Map([[key, value]]));
  }

  remove(key: string): Promise<void> {
    return this.set(key, undefined);
  }

  /** Writes all of the changes or none. A failure is reported whether or not the caller waits. */
  write(changes: KeyValueChanges): Promise<void> {
    const batch = new Map([...this.unconfirmed].filter(([, { failed }]) => failed));
    for (const [key, value] of changes) batch.set(key, { value, failed: false });
    if (!batch.size) return Promise.resolve();
    for (const [key, change] of batch) {
      change.failed = false;
      this.unconfirmed.set(key, change);
    }

    const written = this.use((driver) => driver.write(valuesOf(batch)));
    written.then(
      () => {
        const keys = [...batch.keys()].filter(
          (key) => this.unconfirmed.get(key) === batch.get(key),
        );
        for (const key of keys) this.unconfirmed.delete(key);
        void this.journal?.strike(keys);
        this.noteFailures();
      },
      (error) => {
        for (const change of batch.values()) change.failed = true;
        this.noteFailures();
        this.report(error);
      },
    );
    return written;
  }

  /** Journals the unfinished writes for the next start, in case the page is about to close. */
  secure(): void {
    if (this.unconfirmed.size) void this.journal?.note(valuesOf(this.unconfirmed));
  }

  clear(): Promise<void> {
    this.unconfirmed.clear();
    this.noteFailures();
    void this.journal?.clear();
    // Where local storage is forbidden, it holds nothing either.
    this.fallback?.clear().catch(() => undefined);
    return this.use((driver) => driver.clear());
  }

  private async open(): Promise<KeyValueDriver> {
    const driver = await this.openDriver();
    const noted = await this.journal?.read();
    if (!noted?.size) return driver;
    try {
      await driver.write(noted);
      await this.journal?.strike([...noted.keys()]);
    } catch (error) {
      for (const [key, value] of noted) {
        if (!this.unconfirmed.has(key)) this.unconfirmed.set(key, { value, failed: true });
      }
      this.noteFailures();
      this.report(error);
    }
    return driver;
  }

  private noteFailures(): void {
    this.failing.next([...this.unconfirmed.values()].some(({ failed }) => failed));
  }

  private overlaid(stored: Map<string, unknown>, prefix: string): Map<string, unknown> {
    for (const [key, { value }] of this.unconfirmed) {
      if (value === undefined) stored.delete(key);
      else if (key.startsWith(prefix)) stored.set(key, value);
    }
    return stored;
  }

  /** Once open, operations reach the driver in the same call; before, in the order they came. */
  private use<T>(operation: (driver: KeyValueDriver) => Promise<T>): Promise<T> {
    if (this.driver) return operation(this.driver);
    return (this.opening ??= this.open()).then((driver) => operation((this.driver = driver)));
  }
}

function valuesOf(changes: Map<string, UnconfirmedChange>): KeyValueChanges {
  return new Map([...changes].map(([key, { value }]) => [key, value]));
}
