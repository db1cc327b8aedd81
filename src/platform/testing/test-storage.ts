import type { Provider } from '@angular/core';
import { filter, map, Subject } from 'rxjs';
import {
  JOURNAL_DRIVER,
  KEY_VALUE_DRIVER,
  TAB_CHANNEL,
  type TabChannel,
  type KeyValueChanges,
  type KeyValueDriver,
} from '../storage';

/** A key-value driver in memory that needs no timers. Values are copied, as on a real disk. */
export class TestKeyValueDriver implements KeyValueDriver {
  readonly values = new Map<string, unknown>();
  /** The keys of each write that succeeded. */
  readonly writes: string[][] = [];
  /** While set, every write fails with it. */
  failure?: Error;

  async get(key: string): Promise<unknown> {
    return structuredClone(this.values.get(key));
  }

  async keys(): Promise<string[]> {
    return [...this.values.keys()].sort();
  }

  async entries(prefix: string): Promise<[string, unknown][]> {
    const keys = [...this.values.keys()].filter((key) => key.startsWith(prefix)).sort();
    return keys.map((key) => [key, structuredClone(this.values.get(key))]);
  }

  async write(changes: KeyValueChanges): Promise<void> {
    if (this.failure) throw this.failure;
    for (const [key, value] of structuredClone(changes)) {
      if (value === undefined) this.values.delete(key);
      else this.values.set(key, value);
    }
    this.writes.push([...changes.keys()]);
  }

  async clear(): Promise<void> {
    this.values.clear();
  }
}

/** The storages of one device. Give the same disk to a second injector to play a restart. */
export class TestDisk {
  private readonly drivers = new Map<string, TestKeyValueDriver>();
  private readonly posts = new Subject<{ from: TabChannel; message: unknown }>();

  readonly main = this.driver('quivane');
  readonly cache = this.driver('quivane-cache');
  readonly kept = this.driver('quivane-kept');
  readonly journal = this.driver('quivane-journal');

  /** Set it to play a browser that refuses to open databases. */
  isForbidden = false;

  async open(name: string): Promise<KeyValueDriver> {
    if (this.isForbidden) throw new Error('The database is forbidden.');
    return this.driver(name);
  }

  driver(name: string): TestKeyValueDriver {
    const driver = this.drivers.get(name) ?? new TestKeyValueDriver();
    this.drivers.set(name, driver);
    return driver;
  }

  /** One more tab's end of the channel between all tabs on this disk. */
  openChannel(): TabChannel {
    const channel: TabChannel = {
      messages$: this.posts.pipe(
        filter(({ from }) => from !== channel),
        map(({ message }) => structuredClone(message)),
      ),
      post: (message) => this.posts.next({ from: channel, message }),
    };
    return channel;
  }
}

/** Gives the key-value storages an empty disk in memory, or the one passed. */
export function provideTestStorage(disk = new TestDisk()): Provider {
  return [
    { provide: KEY_VALUE_DRIVER, useValue: (name: string) => disk.open(name) },
    { provide: JOURNAL_DRIVER, useValue: disk.journal },
    { provide: TAB_CHANNEL, useFactory: () => disk.openChannel() },
  ];
}
