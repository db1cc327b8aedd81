import { ErrorHandler, inject, InjectionToken, Service } from '@angular/core';
import { FallbackStorage } from './fallback-storage';
import { IndexedDbDriver } from './indexed-db-driver';
import type { KeyValueDriver } from './key-value-driver';
import { KeyValueStorage } from './key-value-storage';
import { LocalStorageDriver } from './local-storage-driver';
import { WriteJournal } from './write-journal';

/** Opens the driver of the storage with a name. If it fails, local storage serves for this run. */
export const KEY_VALUE_DRIVER = new InjectionToken<(name: string) => Promise<KeyValueDriver>>(
  'KeyValueDriver',
  { factory: () => (name) => IndexedDbDriver.open(name) },
);

/** Where unfinished writes are noted. Its driver must have written by the time a call returns. */
export const JOURNAL_DRIVER = new InjectionToken<KeyValueDriver>('JournalDriver', {
  factory: () => new LocalStorageDriver('quivane-journal'),
});

/** The application's key-value storages. Each is opened on first use. */
@Service()
export class KeyValueStorages {
  private readonly openDriver = inject(KEY_VALUE_DRIVER);
  private readonly errors = inject(ErrorHandler);

  /** Stores and settings. Emptied on sign-out. */
  readonly main = this.create('quivane', new WriteJournal(inject(JOURNAL_DRIVER)));
  /** Cached answers: apart, so that one too large to be written never holds up a deck. */
  readonly cache = this.create('quivane-cache');
  /** The storage for data that has to outlive a sign-out. */
  readonly kept = this.create('quivane-kept');

  /** See `KeyValueStorage.leave`. */
  leave(): void {
    for (const storage of [this.main, this.cache, this.kept]) storage.leave();
  }

  private create(name: string, journal?: WriteJournal): KeyValueStorage {
    return new KeyValueStorage(
      () => this.openDriver(name),
      (error) => this.errors.handleError(error),
      journal,
      new FallbackStorage(name),
    );
  }
}
