import { abortWhenKept } from './end-when-kept';
import type { KeyValueChanges, KeyValueDriver } from './key-value-driver';

const TABLE = 'values';

/** Keeps values in an indexed database of one table. */
export class IndexedDbDriver implements KeyValueDriver {
  private database?: IDBDatabase;
  private connecting?: Promise<IDBDatabase>;

  private constructor(private readonly name: string) {}

  static async open(name: string): Promise<IndexedDbDriver> {
    const driver = new IndexedDbDriver(name);
    await driver.connect();
    return driver;
  }

  async get(key: string): Promise<unknown> {
    return (await this.transact('readonly', (table) => table.get(key))).result;
  }

  async keys(): Promise<string[]> {
    return (await this.transact('readonly', (table) => table.getAllKeys())).result.map(String);
  }

  async entries(prefix: string): Promise<[string, unknown][]> {
    const range = IDBKeyRange.bound(prefix, prefix + '\uffff');
    const { keys, values } = await this.transact('readonly', (table) => ({
      keys: table.getAllKeys(range),
      values: table.getAll(range),
    }));
    const found: unknown[] = values.result;
    return keys.result.map((key, index) => [String(key), found[index]]);
  }

  write(changes: KeyValueChanges): Promise<void> {
    return this.transact('readwrite', (table) => {
      for (const [key, value] of changes) {
        if (value === undefined) table.delete(key);
        else put(table, key, value);
      }
    });
  }

  async clear(): Promise<void> {
    await this.transact('readwrite', (table) => table.clear());
  }

  /**
   * Runs a transaction. While connected it starts at once, so that a closing page still gets its
   * write.
   */
  private async transact<T>(
    mode: IDBTransactionMode,
    work: (table: IDBObjectStore) => T,
  ): Promise<T> {
    const transaction = this.begin(mode) ?? (await this.connect()).transaction(TABLE, mode);
    return new Promise((resolve, reject) => {
      transaction.onabort = () => reject(transaction.error ?? new Error('The storage gave up.'));
      try {
        const result = work(transaction.objectStore(TABLE));
        transaction.oncomplete = () => resolve(result);
        // Not a read: Chromium may then report it complete while a large value is still on its way.
        if (mode === 'readwrite') transaction.commit();
        else abortWhenKept(transaction);
      } catch (error) {
        transaction.abort();
        throw error;
      }
    });
  }

  private begin(mode: IDBTransactionMode): IDBTransaction | undefined {
    try {
      return this.database?.transaction(TABLE, mode);
    } catch {
      // Phones close the connections of pages in the background.
      return (this.database = undefined);
    }
  }

  private connect(): Promise<IDBDatabase> {
    return (this.connecting ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(this.name, 1);
      request.onupgradeneeded = () =>
        abortWhenKept(request.result.createObjectStore(TABLE).transaction);
      request.onerror = () => reject(request.error);
      request.onsuccess = () => resolve(request.result);
    })
      .then((database) => {
        database.onversionchange = () => database.close();
        return (this.database = database);
      })
      .finally(() => (this.connecting = undefined)));
  }
}

function put(table: IDBObjectStore, key: string, value: unknown): void {
  try {
    table.put(value, key);
  } catch (error) {
    if ((error as Error).name !== 'DataCloneError') throw error;
    // One stray function in a record must not keep it, and all written with it, from being saved.
    table.put(JSON.parse(JSON.stringify(value)), key);
  }
}
