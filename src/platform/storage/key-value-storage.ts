import { signal } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, firstValueFrom, from } from 'rxjs';
import { failWhenSilent } from '#util';
import {
  type FallbackStorage,
  SET_ASIDE_KEY,
  type SetAside,
  setAsideChanges,
} from './fallback-storage';
import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';
import { readableStorage } from './local-storage-driver';
import type { WriteJournal } from './write-journal';

interface UnconfirmedChange {
  value: unknown;
  /** All but those that are being written go with the next write. */
  state: 'noted' | 'writing' | 'failed';
}

/**
 * "missing" in a run that does without the database and can't know what that holds; "late" once the
 * database has answered after all, so that a reload will find everything.
 */
export type DatabaseState = 'usual' | 'missing' | 'late';

/** After so many seconds without an answer a database counts as blocked. */
const MAX_OPENING_SECONDS = 8;

/** Stands in once the page has been left. */
const SILENT_DRIVER: KeyValueDriver = {
  get: never,
  keys: never,
  entries: never,
  write: never,
  clear: never,
};

/**
 * An asynchronous map from texts to structured values that outlives the page. A write that fails,
 * on a full disk for one, is reported, stays readable and is tried again with the next write.
 */
export class KeyValueStorage {
  private driver?: KeyValueDriver;
  private opening?: Promise<KeyValueDriver>;
  private readonly unconfirmed = new Map<string, UnconfirmedChange>();
  private readonly failing = new BehaviorSubject(false);
  /** The journal, while this page may change it. */
  private notes?: WriteJournal;
  private readonly state = signal<DatabaseState>('usual');

  readonly databaseState = this.state.asReadonly();
  /** Whether a write has failed and has not been made up for, so that closing the page may lose it. */
  readonly isFailing$ = this.failing.pipe(distinctUntilChanged());

  constructor(
    private readonly openDriver: () => Promise<KeyValueDriver>,
    private readonly report: (error: unknown) => void,
    private readonly journal?: WriteJournal,
    /** Used for the run if the usual driver can't be opened. */
    private readonly fallback?: FallbackStorage,
  ) {
    this.notes = journal;
  }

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
    const batch = new Map([...this.unconfirmed].filter(([, { state }]) => state !== 'writing'));
    for (const [key, value] of changes) batch.set(key, { value, state: 'writing' });
    if (!batch.size) return Promise.resolve();
    for (const [key, change] of batch) {
      change.state = 'writing';
      this.unconfirmed.set(key, change);
    }

    const written = this.use((driver) => driver.write(valuesOf(batch)));
    written.then(
      () => {
        const keys = [...batch.keys()].filter(
          (key) => this.unconfirmed.get(key) === batch.get(key),
        );
        for (const key of keys) this.unconfirmed.delete(key);
        void this.notes?.strike(keys);
        this.noteFailures();
      },
      (error) => {
        for (const change of batch.values()) change.state = 'failed';
        this.noteFailures();
        this.report(error);
      },
    );
    return written;
  }

  /** Journals the unfinished writes for the next start, in case the page is about to close. */
  secure(): void {
    if (this.unconfirmed.size) void this.notes?.note(valuesOf(this.unconfirmed));
  }

  /**
   * For a page that the browser keeps for its back button: nothing is read or written from now on.
   * Whatever came to its end only then would pass for newer than what other pages have written.
   */
  leave(): void {
    this.secure();
    this.notes = undefined;
    this.driver = SILENT_DRIVER;
  }

  /** With the id of a user whose sign-in has expired, see `FallbackStorage.noteClearing`. */
  clear(expiredId?: string): Promise<void> {
    this.unconfirmed.clear();
    this.noteFailures();
    // Where local storage is forbidden, it holds nothing either.
    this.fallback?.driver.clear().catch(() => undefined);
    return this.use((driver) => {
      const isWithout = driver === this.fallback?.driver;
      if (isWithout) void this.fallback?.noteClearing(expiredId);
      // Beside a database that could not be read, the journal holds edits of that user too.
      if (!isWithout || !expiredId) void this.journal?.clear();
      return driver.clear();
    });
  }

  /** Replaces all entries by one that holds them for the user, in a single write. */
  async setAside(userId: string): Promise<void> {
    await this.write(setAsideChanges(await this.entries(), userId));
  }

  getSetAside(): Promise<SetAside | null> {
    return this.get(SET_ASIDE_KEY);
  }

  async dropSetAside(): Promise<void> {
    if (await this.get(SET_ASIDE_KEY)) await this.remove(SET_ASIDE_KEY);
  }

  /** What earlier runs have saved while the usual driver could not be opened. */
  async leftovers(): Promise<Map<string, unknown>> {
    const entries = await this.use(async (driver) =>
      driver === this.fallback?.driver ? [] : this.fallback?.driver.entries(''),
    );
    return new Map(entries);
  }

  async dropLeftovers(keys: Iterable<string>): Promise<void> {
    const removals = new Map([...keys].map((key) => [key, undefined]));
    await this.use(async (driver) => {
      if (driver !== this.fallback?.driver) await this.fallback?.driver.write(removals);
    });
  }

  private async open(): Promise<KeyValueDriver> {
    const { fallback } = this;
    const opening = this.openUsualDriver();
    try {
      const driver = await firstValueFrom(from(opening).pipe(failWhenSilent(MAX_OPENING_SECONDS)));
      // They are readable now, and written with the next write. If another page holds that up, the
      // reads of this start must not be waiting behind it.
      for (const [key, value] of (await this.journal?.read()) ?? []) {
        if (!this.unconfirmed.has(key)) this.unconfirmed.set(key, { value, state: 'noted' });
      }
      return driver;
    } catch (error) {
      if (!fallback) throw error;
      // The journal is left for a run that can write it where it belongs.
      this.notes = undefined;
      // A browser that forbids both has kept nothing that could be missed.
      if (readableStorage()) this.state.set('missing');
      opening.then(
        () => this.state.set('late'),
        () => undefined,
      );
      return fallback.driver;
    }
  }

  private async openUsualDriver(): Promise<KeyValueDriver> {
    const driver = await this.openDriver();
    await this.fallback?.makeUpForClearing(driver, this.journal);
    // A database may open and still be blocked.
    await driver.get('');
    return driver;
  }

  private noteFailures(): void {
    this.failing.next([...this.unconfirmed.values()].some(({ state }) => state === 'failed'));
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
    return (this.opening ??= this.open()).then((driver) => operation((this.driver ??= driver)));
  }
}

function valuesOf(changes: Map<string, UnconfirmedChange>): KeyValueChanges {
  return new Map([...changes].map(([key, { value }]) => [key, value]));
}

function never(): Promise<never> {
  return new Promise(() => undefined);
}
