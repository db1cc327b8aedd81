import { ErrorHandler, inject, InjectionToken, Service } from '@angular/core';
import { IndexedDbDriver } from './indexed-db-driver';
import type { KeyValueDriver } from './key-value-driver';
import { KeyValueStorage } from './key-value-storage';
import { LocalStorageDriver } from './local-storage-driver';
import { WriteJournal } from './write-journal';

/** Opens the driver of the storage with a name: the indexed database, else local storage. */
export const KEY_VALUE_DRIVER = new InjectionToken<(name: string) => Promise<KeyValueDriver>>(
  'KeyValueDriver',
  { factory: () => (name) => IndexedDbDriver.open(name).catch(() => new LocalStorageDriver(name)) },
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

  private create(name: string, journal?: WriteJournal): KeyValueStorage {
    return new KeyValueStorage(
      () => this.openDriver(name),
      (error) => this.errors.handleError(error),
      journal,
      new LocalStorageDriver(name),
    );
  }
}
